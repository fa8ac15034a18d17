namespace Velmoor.Game.Attacks;

/// <summary>What a hit is made of.</summary>
public enum ElementalType
{
    None = 0,
    Fire = 1,
    Ice = 2,
    Lightning = 3,
    Physical = 4,
    Arcane = 5,
}
