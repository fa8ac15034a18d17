using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Text;

/// <summary>The colours of a text, and a border around its letters, as wide as Outline on every side.</summary>
public readonly record struct TextInk(Shade Color, float Outline = 0f)
{
    /// <summary>Nearly black, with the warmth of everything around it.</summary>
    public static readonly Color Dark = Engine.Color.Hex(0x2A1C24, 235);

    public Color OutlineColor { get; init; } = Dark;
}
