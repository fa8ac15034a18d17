using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;

namespace Velmoor.Engine.Ui;

/// <summary>A text, with tags for colours, sizes and icons unless its style says otherwise.</summary>
public sealed class Label : Graphic, IContent
{
    private const char FirstIdeograph = '\u2E80'; // from here on a line may break anywhere, if not after every character
    private const float LongestWord = 10f; // in heights of its letters: an address, or what somebody has typed without a space, may break

    private TextLayout? _layout;
    private (string Text, TextStyle Style, Vector2 Size) _laidOut;

    public Label()
    {
        CatchesPointer = false;
    }

    public string Text { get; set => Ask(ref field, value); } = "";

    public TextStyle Style { get; set => Ask(ref field, value); } = new();

    /// <summary>Width of a dark border around the letters.</summary>
    public float Outline { get; set => Show(ref field, value); }

    public Color OutlineColor { get; set => Show(ref field, value); } = TextInk.Dark;

    /// <summary>How many characters of the plain text are seen, from the first. The others keep their room.</summary>
    public int ShownCharacters { get; set => Show(ref field, value); } = int.MaxValue;

    /// <summary>Where each letter and line stands now, from the upper left corner of the box, y down.</summary>
    public TextLayout Layout
    {
        get
        {
            var now = (Text, Style, Box.Size);
            if (_layout is null || !ReferenceEquals(_laidOut.Text, now.Text) || !ReferenceEquals(_laidOut.Style, now.Style) || _laidOut.Size != now.Size)
                (_layout, _laidOut) = (TextLayout.Of(now.Text, now.Style, now.Size.X, now.Size.Y), now);
            return _layout;
        }
    }

    /// <summary>Colours each letter of the plain text on its own; empty for none. Set it again after changing its entries.</summary>
    public Shade[] LetterShades
    {
        get;
        set
        {
            field = value;
            Changes.MarkLook();
        }
    } = [];

    public Extent Width => new(MathF.Ceiling(LeastWidth()), MathF.Ceiling(TextLayout.Measure(Text, Style).X));

    public Extent HeightFor(float width) => Extent.Fixed(MathF.Ceiling(TextLayout.Measure(Text, Style, width).Y));

    /// <summary>What the longest word takes in the smallest size, so that a row or column breaks no real word.</summary>
    private float LeastWidth()
    {
        if (Style.Overflow != TextOverflow.Show)
            return 0f;
        var smallest = Style.MinSize > 0f ? Style with { Size = Style.MinSize, MinSize = 0f } : Style;
        if (!Style.Wrap)
            return TextLayout.Measure(Text, smallest).X;

        var (width, start) = (0f, 0);
        for (var i = 0; i <= Text.Length; i++)
        {
            if (i < Text.Length && Text[i] is not (' ' or '\n' or '-' or '<'))
                continue;
            if (i > start)
            {
                width = MathF.Max(width, Text[start] < FirstIdeograph
                    ? TextLayout.Measure(Text[start..i], smallest).X
                    : TextLayout.Measure(Text[start..Math.Min(i, start + 4)], Style).X); // a short name stays on one line
            }

            if (i < Text.Length && Text[i] == '<' && Style.RichText && Text.IndexOf('>', i) is > 0 and var end)
                i = end; // a tag
            start = i + 1;
        }

        return MathF.Min(width, LongestWord * smallest.Size);
    }

    protected internal override void Draw(UiPainter painter, Vector2 size)
    {
        if (Text.Length > 0)
            painter.Text(Layout, Vector2.Zero, new TextInk(Ink, Outline) { OutlineColor = OutlineColor }, LetterShades, ShownCharacters);
    }
}
