namespace Velmoor.Game.Abilities;

/// <summary>Where on a body a status shows.</summary>
public enum StatusEffectPosition
{
    None = 0,
    Head = 1,
    Body = 2,
    Feet = 3,
}
