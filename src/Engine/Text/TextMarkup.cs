/*
 * Turns a rich text into plain characters and two lists that index into them, the looks and the
 * icons. Read scans from left to right and hands possible tags to TryTag and ampersands to
 * TryEntity; both write to the shared plain text themselves and report whether they took the
 * input. Opening or closing a formatting tag changes the list of open tags, from which ChangeLook
 * works out the look of what follows. Read clears both lists first, so a caller must be done with
 * them before it reads again with the same instance.
 */
using System.Globalization;
using System.Text;
using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Text;

/// <summary>
/// Takes the tags out of a rich text: &lt;b&gt;, &lt;i&gt;, &lt;color=#RRGGBB&gt;, &lt;size=30&gt;, &lt;size=70%&gt; with their
/// ends, &lt;sprite name="Gold"&gt;, &lt;br&gt;, and &amp;lt; &amp;gt; &amp;amp;. What is no tag stays as it stands.
/// </summary>
internal sealed class TextMarkup
{
    /// <summary>Stands in the plain text where an icon stands.</summary>
    public const char IconCharacter = '\uFFFC';

    private readonly StringBuilder _plain = new();
    private readonly List<Tag> _open = [];
    private Look _start;

    /// <summary>Where a new look begins, up to the next entry.</summary>
    public List<(int Start, Look Look)> Looks { get; } = [];
    public List<(int At, string Name)> Icons { get; } = [];

    /// <summary>
    /// Percentages are taken of the size given here, not of style.Size, so they follow a smaller
    /// one; sizes written as plain numbers do not.
    /// </summary>
    public string Read(string text, TextStyle style, float size)
    {
        _plain.Clear();
        _open.Clear();
        Looks.Clear();
        Icons.Clear();
        _start = new Look(size, style.Weight, style.Italic, null);
        Looks.Add((0, _start));
        if (!style.RichText || text.AsSpan().IndexOfAny('<', '&') < 0)
            return text;

        for (var i = 0; i < text.Length;)
        {
            var rest = text.AsSpan(i);
            // An end above 1 leaves at least one character between the brackets, which TryTag
            // needs for its look at tag[0].
            if (rest[0] == '<' && rest.IndexOf('>') is > 1 and var end && TryTag(rest[1..end]))
                i += end + 1;
            else if (rest[0] == '&' && TryEntity(rest, out var length))
                i += length;
            else
            {
                // Only one character is passed over, so a tag that begins behind a stray bracket
                // is still found.
                _plain.Append(text[i]);
                i++;
            }
        }
        return _plain.ToString();
    }

    private bool TryTag(ReadOnlySpan<char> tag)
    {
        if (tag[0] == '/')
            return TryClose(tag[1..]);

        var equals = tag.IndexOf('=');
        var name = equals < 0 ? tag : tag[..equals];
        var value = equals < 0 ? [] : tag[(equals + 1)..].Trim('"');
        if (Is(name, "br"))
            _plain.Append('\n');
        else if (Is(name, "sprite name"))
        {
            // Noted before the append, so that At is the index of the icon's own character.
            Icons.Add((_plain.Length, value.ToString()));
            _plain.Append(IconCharacter);
        }
        else if (Is(name, "b"))
            Open(new Tag("b"));
        else if (Is(name, "i"))
            Open(new Tag("i"));
        else if (Is(name, "color") && Color.TryParse(value, out var color))
            Open(new Tag("color", Color: color));
        else if (Is(name, "size") && TrySize(value, out var size))
            Open(new Tag("size", Size: size));
        else
            return false;
        return true;
    }

    private void Open(Tag tag)
    {
        _open.Add(tag);
        ChangeLook();
    }

    /// <summary>Tags may overlap: an end closes the last one of its own kind. Without a beginning it vanishes.</summary>
    private bool TryClose(ReadOnlySpan<char> name)
    {
        if (!(Is(name, "b") || Is(name, "i") || Is(name, "color") || Is(name, "size")))
            return false;

        for (var i = _open.Count - 1; i >= 0; i--)
        {
            if (!Is(name, _open[i].Name))
                continue;
            // Tags opened later stay open: with b, then i, then the end of b, the text goes on in
            // italics alone.
            _open.RemoveAt(i);
            ChangeLook();
            break;
        }
        return true;
    }

    private void ChangeLook()
    {
        // Replayed from the start because a tag may close out of order. The last colour and size
        // win, while weights add up: 400 becomes 700 in one b and 900 in two. A new kind of tag
        // needs its own arm, or it is taken for a size.
        var look = _start;
        foreach (var tag in _open)
        {
            look = tag.Name switch
            {
                "b" => look with { Weight = Math.Max(look.Weight + 200, 700) },
                "i" => look with { Italic = true },
                "color" => look with { Color = tag.Color },
                _ => look with { Size = tag.Size },
            };
        }
        // Tags without text between them share a start; keeping only the last look makes the
        // starts strictly rise. Read's entry at 0 ensures that there is one to compare.
        if (Looks[^1].Start == _plain.Length)
            Looks.RemoveAt(Looks.Count - 1);
        Looks.Add((_plain.Length, look));
    }

    private bool TrySize(ReadOnlySpan<char> value, out float size)
    {
        // The range holds for the number as written, before the percentage: with a start size of
        // 40, 70% gives 28, even inside another size tag.
        var isPercent = value.EndsWith("%");
        if (!float.TryParse(isPercent ? value[..^1] : value, NumberStyles.Float, CultureInfo.InvariantCulture, out size) || size is not (> 0f and < 1000f))
            return false;

        size = isPercent ? _start.Size * size / 100f : size;
        return true;
    }

    private bool TryEntity(ReadOnlySpan<char> rest, out int length)
    {
        (length, var character) = rest switch
        {
            ['&', 'l', 't', ';', ..] => (4, '<'),
            ['&', 'g', 't', ';', ..] => (4, '>'),
            ['&', 'a', 'm', 'p', ';', ..] => (5, '&'),
            _ => (0, '&'),
        };
        // Goes straight to the plain text and is not scanned again, so an escaped bracket cannot
        // begin a tag.
        if (length > 0)
            _plain.Append(character);
        return length > 0;
    }

    private static bool Is(ReadOnlySpan<char> name, string wanted) => name.Equals(wanted, StringComparison.OrdinalIgnoreCase);

    /// <summary>How letters look from some place on. Without a colour they take the text's own.</summary>
    public readonly record struct Look(float Size, int Weight, bool Italic, Color? Color);

    private readonly record struct Tag(string Name, float Size = 0f, Color? Color = null);
}
