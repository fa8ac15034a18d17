using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Text;

/// <summary>
/// All that decides where the letters of a text stand. Colours and borders are not among it,
/// so a text that fades or glows is laid out once.
/// </summary>
public sealed record TextStyle
{
    public Font Font { get; init; } = Font.Roboto;
    public int Weight { get; init; } = 700;
    public bool Italic { get; init; }
    public float Size { get; init; } = 34f;

    /// <summary>Above 0: the text shrinks down to this size until it fits its box.</summary>
    public float MinSize { get; init; }

    public TextAlign Align { get; init; }
    public TextAlign VerticalAlign { get; init; }
    public bool Wrap { get; init; } = true;

    /// <summary>What happens to a text that does not fit at its smallest size.</summary>
    public TextOverflow Overflow { get; init; }

    /// <summary>Distance of the lines, 1 for the font's own.</summary>
    public float LineSpacing { get; init; } = 1f;

    /// <summary>Whether tags such as &lt;b&gt; act, or show as they stand.</summary>
    public bool RichText { get; init; } = true;

    /// <summary>The paragraph's direction; null: that of its first letter.</summary>
    public bool? RightToLeft { get; init; }
}

/// <summary>Start is the top, and the left or, in a paragraph from right to left, the right.</summary>
public enum TextAlign
{
    Start,
    Center,
    End,
    Left,
    Right,
}

public enum TextOverflow
{
    /// <summary>Goes on outside the box.</summary>
    Show,

    /// <summary>Ends in "…".</summary>
    Ellipsis,
}
