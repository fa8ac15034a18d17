using Velmoor.Engine.Text;

namespace Velmoor.Engine.Ui;

/// <summary>A text, with tags for colours, sizes and icons unless its style says otherwise.</summary>
public sealed class Label : Graphic, IContent
{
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

    /// <summary>Colours each letter of the plain text on its own; empty for none.</summary>
    public Shade[] LetterShades { get; set => Show(ref field, value); } = [];

    public Extent Width => new(0f, MathF.Ceiling(TextLayout.Measure(Text, Style).X));

    public Extent HeightFor(float width) => Extent.Fixed(MathF.Ceiling(TextLayout.Measure(Text, Style, width).Y));

    protected internal override void Draw(UiPainter painter, Vector2 size)
    {
        if (Text.Length > 0)
            painter.Text(Layout, Vector2.Zero, new TextInk(Ink, Outline) { OutlineColor = OutlineColor }, LetterShades);
    }
}
