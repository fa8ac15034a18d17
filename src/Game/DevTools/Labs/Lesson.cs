namespace Velmoor.Game.DevTools.Labs;

/// <summary>What becomes of a blow. Most of them leave a buff of the same name.</summary>
public enum Lesson
{
    Hit,
    Dodge,
    Block,
    Shield,
    Ignite,
    Poison,
    Bleed,
    Freeze,
    Stun,
}
