/*
 * Keeps one shared colour for each element, so that a shot, its trail and a flash of the same
 * element match. The template builders pass them on, and a change here recolours every user at
 * once.
 */
namespace Velmoor.Game.Heroes.Skills.Templates;

/// <summary>The colours of the skills' shots and trails, by element.</summary>
internal static class SkillColors
{
    public static readonly Color Arcane = Color.Hex(0xFF6FD8);
    public static readonly Color Fire = Color.Hex(0xFF7A1F);
    public static readonly Color Ice = Color.Hex(0x8FE0FF);
    public static readonly Color Lightning = Color.Hex(0xFFE45A);
    public static readonly Color Poison = Color.Hex(0x9BE22E);
    public static readonly Color Earth = Color.Hex(0xD9A566);
    public static readonly Color Steel = Color.Hex(0x7FB4F5);
    public static readonly Color Gold = Color.Hex(0xFFC93C);
    public static readonly Color Danger = Color.Hex(0xF0503C);
}
