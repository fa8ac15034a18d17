namespace Velmoor.Engine.Text;

/// <summary>
/// Where each letter of a text stands: x to the right and y down from the top left corner of its box. The same with and
/// without a window. Never changes; ask <see cref="Of"/> again for another text or box, which costs nothing when it is known.
/// </summary>
public sealed class TextLayout
{
    [ThreadStatic] private static LayoutStore? _known;
    [ThreadStatic] private static TextComposer? _composer;
    [ThreadStatic] private static IScriptShaper? _shaper;

    private readonly TextGlyph[] _glyphs;
    private readonly TextLine[] _lines;
    private readonly TextCharacter[] _characters;

    /// <summary>Joins the letters of scripts such as Arabic. Without one, as in a game without a window, they stand apart.</summary>
    internal static IScriptShaper? Shaper
    {
        get => _shaper;
        set
        {
            _shaper = value;
            ForgetAll();
        }
    }

    /// <summary>What is to be read, without tags. An icon counts as one character.</summary>
    public string Text { get; }

    /// <summary>What the lines take up, whatever the size of the box.</summary>
    public Vector2 Size { get; }

    /// <summary>The style's size, or what it had to shrink to.</summary>
    public float FontSize { get; }

    /// <summary>Whether some of the text had to be left out.</summary>
    public bool IsCut { get; }

    public ReadOnlySpan<TextLine> Lines => _lines;

    /// <summary>By their place in <see cref="Text"/>.</summary>
    public ReadOnlySpan<TextCharacter> Characters => _characters;

    internal ReadOnlySpan<TextGlyph> Glyphs => _glyphs;

    internal TextLayout(string text, Vector2 size, float fontSize, bool isCut, TextGlyph[] glyphs, TextLine[] lines, TextCharacter[] characters)
    {
        Text = text;
        Size = size;
        FontSize = fontSize;
        IsCut = isCut;
        _glyphs = glyphs;
        _lines = lines;
        _characters = characters;
    }

    /// <summary>Lays a text out in a box. Without a width it never wraps and aligns within itself.</summary>
    public static TextLayout Of(string text, TextStyle style, float width = float.PositiveInfinity, float height = float.PositiveInfinity)
    {
        _known ??= new LayoutStore();
        var key = (text, style, width, height);
        if (_known.TryGet(key, out var known))
            return known;

        _composer ??= new TextComposer();
        var layout = _composer.Compose(text, style, width, height);
        _known.Keep(key, layout);
        return layout;
    }

    /// <summary>The room that a text would like, at its full size.</summary>
    public static Vector2 Measure(string text, TextStyle style, float width = float.PositiveInfinity) => Of(text, style, width).Size;

    internal static void ForgetAll() => _known = null;

    /// <summary>Where a caret stands in front of a character, or behind the last: an upright without width.</summary>
    public Rect CaretAt(int index)
    {
        index = Math.Clamp(index, 0, Text.Length);
        if (index < Text.Length)
        {
            var next = _characters[index];
            return Upright(next.IsRightToLeft ? next.Right : next.Left, _lines[next.Line]);
        }

        var last = _lines[^1];
        if (last.Length == 0)
            return Upright(last.Left, last);
        var before = _characters[^1];
        return Upright(before.IsRightToLeft ? before.Left : before.Right, last);

        static Rect Upright(float x, TextLine line) => new(x, line.Top, 0f, line.Bottom - line.Top);
    }

    /// <summary>The place in the text where a tap puts the caret.</summary>
    public int IndexAt(Vector2 point)
    {
        var row = 0;
        while (row < _lines.Length - 1 && point.Y >= _lines[row].Bottom)
            row++;

        var line = _lines[row];
        var (best, distance) = (line.Start, float.PositiveInfinity);
        for (var i = line.Start; i <= line.Start + line.Length; i++)
        {
            var caret = CaretAt(i);
            if (MathF.Abs(caret.X - point.X) >= distance || (caret.Y != line.Top && i > line.Start))
                continue;
            (best, distance) = (i, MathF.Abs(caret.X - point.X));
        }
        return best;
    }

    /// <summary>
    /// Remembers the layouts in use. Damage numbers are ever new strings, so what nobody has asked for lately is dropped:
    /// when the young ones are many, the old ones go and the young ones are old.
    /// </summary>
    private sealed class LayoutStore
    {
        private const int MostYoung = 1000;

        private Dictionary<(string, TextStyle, float, float), TextLayout> _young = [];
        private Dictionary<(string, TextStyle, float, float), TextLayout> _old = [];

        public bool TryGet((string, TextStyle, float, float) key, out TextLayout layout)
        {
            if (_young.TryGetValue(key, out layout!))
                return true;
            if (!_old.TryGetValue(key, out layout!))
                return false;

            Keep(key, layout);
            return true;
        }

        public void Keep((string, TextStyle, float, float) key, TextLayout layout)
        {
            if (_young.Count == MostYoung)
            {
                (_young, _old) = (_old, _young);
                _young.Clear();
            }
            _young[key] = layout;
        }
    }
}

/// <summary>A line of a text, with its place in the box.</summary>
public readonly record struct TextLine(int Start, int Length, float Left, float Right, float Top, float Bottom);

/// <summary>A character of a text, with its place in the box. Blanks and what was cut are not visible.</summary>
public readonly record struct TextCharacter(int Line, float Left, float Right, bool IsVisible, bool IsRightToLeft);

/// <summary>Something to draw: a glyph of a face with its origin on the base line, or an icon with its top left corner.</summary>
internal readonly record struct TextGlyph(FontFace? Face, ushort Glyph, float X, float Y, float Size, int Character, Color? Color, string? Icon);

/// <summary>Chooses and places the glyphs of a word whose letters change with their neighbours.</summary>
internal interface IScriptShaper
{
    /// <summary>Gives the glyphs in drawing order, from left to right, for a size of 1.</summary>
    void Shape(FontFace face, ReadOnlySpan<char> word, bool isRightToLeft, List<ShapedGlyph> glyphs);
}

/// <summary>Character is the first one, within the word, that the glyph stands for.</summary>
internal readonly record struct ShapedGlyph(ushort Glyph, int Character, float Advance, Vector2 Offset);
