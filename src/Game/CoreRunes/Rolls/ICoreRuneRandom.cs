namespace Velmoor.Game.CoreRunes.Rolls;

/// <summary>Where the rolls of runes get their chance, so that a test can decide it.</summary>
public interface ICoreRuneRandom
{
    int NextInt(int minInclusive, int maxExclusive);
}

/// <summary>The game's dice.</summary>
public sealed class EngineCoreRuneRandom : ICoreRuneRandom
{
    public int NextInt(int minInclusive, int maxExclusive) => Dice.Range(minInclusive, maxExclusive);
}
