namespace Velmoor.Game.CoreRunes;

/// <summary>The five rarities of runes and of their supports. They are numbers, since they are stored and counted up.</summary>
public static class CoreRuneRarity
{
    public const int Normal = 1;
    public const int Great = 2;
    public const int Rare = 3;
    public const int Epic = 4;
    public const int Legendary = 5;

    public static bool IsValid(int rarity) => rarity is >= Normal and <= Legendary;

    public static int Clamp(int rarity) => Math.Clamp(rarity, Normal, Legendary);
}
