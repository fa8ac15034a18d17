namespace Velmoor.Game.CoreRunes;

/// <summary>What kind of fighting a rune serves. The names are part of the keys of affixes and embryos.</summary>
public enum CoreRuneFamily
{
    None = 0,
    Fire = 1,
    Ice = 2,
    Poison = 3,
    Lightning = 4,
    Physical = 5,
    Shadow = 6,
    Guardian = 7,
    Summon = 8,
}
