/*
 * Turns a text with tags into a TextLayout of placed glyphs, lines and a box for each character.
 * Compose leads: Arrange splits the text into paragraphs, finds their letters and breaks them into
 * rows, StackRows gives the rows their heights, Cut shortens what is too big and Place computes
 * the final positions. When a text may shrink, Arrange runs again for each size tried. The steps
 * share the lists below, which every Arrange refills, so they must run in this order and an
 * instance can compose only one text at a time.
 */
using System.Runtime.InteropServices;
using System.Text;
using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Text;

/// <summary>Lays texts out: takes out the tags, finds the letters, breaks the lines and puts everything in its place.</summary>
internal sealed class TextComposer
{
    /// <summary>Side of an inline icon, for a size of 1.</summary>
    private const float IconSide = 1.2f;

    /// <summary>A box that was measured for its text must hold it in spite of rounding.</summary>
    private const float Slack = 0.01f;

    /// <summary>The dots at the end of a cut text stand for no character of it.</summary>
    private const int NoCharacter = -1;

    private readonly TextMarkup _markup = new();
    /// <summary>
    /// In reading order, for the whole text. Rows point into it by index, so nothing may be
    /// inserted once lines are broken.
    /// </summary>
    private readonly List<Letter> _letters = [];
    private readonly List<Row> _rows = [];
    private readonly List<ShapedGlyph> _shaped = [];
    private readonly List<Letter> _line = [];
    private readonly List<TextGlyph> _glyphs = [];
    /// <summary>
    /// The direction level of each character of _text; odd ones run from right to left. It only
    /// grows and keeps old values, so each paragraph must fill or clear its part.
    /// </summary>
    private byte[] _levels = new byte[64];
    private string _text = "";
    /// <summary>
    /// Whether a word had to be split between two letters because it is wider than a line.
    /// </summary>
    private bool _hasBrokenWord;

    public TextLayout Compose(string text, TextStyle style, float width, float height)
    {
        var size = style.Size;
        Arrange(text, style, size, width);
        // A MinSize of 0, or one not below the size, turns shrinking off.
        if (style.MinSize > 0f && style.MinSize < size && !Fits(width, height))
        {
            size = LargestThatFits(text, style, width, height);
            // The last size tried need not be the one chosen, so the letters and rows must be made
            // anew.
            Arrange(text, style, size, width);
        }
        var isCut = style.Overflow != TextOverflow.Show && Cut(style, width, height);
        return Place(style, size, width, height, isCut);
    }

    /// <summary>
    /// Binary search between low, which is taken to fit, and high, which does not. From 20 down to
    /// 12 it tries 16; if that fits, 18; if that doesn't, 17. The smallest size is returned
    /// untested when nothing larger fits.
    /// </summary>
    private float LargestThatFits(string text, TextStyle style, float width, float height)
    {
        int low = 0, high = (int)MathF.Ceiling(style.Size - style.MinSize); // whole units above the smallest size
        while (high - low > 1)
        {
            var middle = (low + high) / 2;
            Arrange(text, style, style.MinSize + middle, width);
            if (Fits(width, height))
                low = middle;
            else
                high = middle;
        }
        return style.MinSize + low;
    }

    private bool Fits(float width, float height)
    {
        foreach (var row in _rows)
        {
            if (row.Width > width + Slack)
                return false;
        }
        // A split word counts as not fitting although its rows are narrow enough, so the text
        // shrinks before words are torn. There is always a last row, since even an empty text gets
        // one.
        return !_hasBrokenWord && _rows[^1].Bottom <= height + Slack;
    }

    /// <summary>Finds letters and lines for one size.</summary>
    private void Arrange(string text, TextStyle style, float size, float width)
    {
        _text = _markup.Read(text, style, size);
        _letters.Clear();
        _rows.Clear();
        _hasBrokenWord = false;
        if (_levels.Length < _text.Length)
            _levels = new byte[_text.Length * 2];

        // Each line feed ends a paragraph and belongs to none. A text that ends with one gets an
        // empty last paragraph, and so an empty row.
        var start = 0;
        while (true)
        {
            var length = _text.AsSpan(start).IndexOf('\n');
            var end = length < 0 ? _text.Length : start + length;
            AddParagraph(style, start, end, style.Wrap ? width : float.PositiveInfinity);
            if (length < 0)
                break;
            start = end + 1;
        }
        StackRows(style);
    }

    private void AddParagraph(TextStyle style, int start, int end, float width)
    {
        var text = _text.AsSpan(start, end - start);
        // Without a direction in the style, the paragraph's own text decides.
        var isRight = style.RightToLeft ?? (TextDirections.NeedsLevels(text) && TextDirections.StartsRight(text));
        var levels = _levels.AsSpan(start, text.Length);
        if (isRight || TextDirections.NeedsLevels(text))
            TextDirections.Find(text, isRight, levels);
        else
            levels.Clear();

        var first = _letters.Count;
        AddLetters(style, start, end);
        BreakLines(first, start, end, isRight, width);
    }

    private void AddLetters(TextStyle style, int start, int end)
    {
        var looks = _markup.Looks;
        // The last look that starts at or before the paragraph. From here the index only moves
        // forward with the characters, which needs looks sorted by start.
        var look = looks.FindLastIndex(entry => entry.Start <= start);
        for (var i = start; i < end;)
        {
            while (look + 1 < looks.Count && looks[look + 1].Start <= i)
                look++;
            var now = looks[look].Look;
            Rune.DecodeFromUtf16(_text.AsSpan(i), out var rune, out var length);
            // The icon character counts as an icon only where the markup recorded one; anywhere
            // else it is laid out as a letter.
            if (rune.Value == TextMarkup.IconCharacter && _markup.Icons.Find(icon => icon.At == i).Name is { } icon)
            {
                AddIcon(style, now, i, icon);
                i += length;
                continue;
            }

            var face = style.Font.FaceFor(rune.Value, now.Weight, now.Italic);
            if (TextLayout.Shaper is { } shaper && Characters.IsJoined(rune.Value))
            {
                // A joined word is shaped as a whole with one face, look and direction, so it ends
                // where any of these changes. Without a shaper such letters are set one by one.
                var until = look + 1 < looks.Count ? Math.Min(end, looks[look + 1].Start) : end;
                var word = i + length;
                while (word < until && Characters.IsJoined(_text[word]) && _levels[word] == _levels[i] && face.Has(_text[word]))
                    word++;
                AddWord(shaper, face, now, i, word);
                i = word;
                continue;
            }

            AddLetter(face, rune.Value, now, i);
            i += length;
        }
    }

    private void AddIcon(TextStyle style, TextMarkup.Look look, int at, string name)
    {
        var side = IconSide * look.Size;
        // Negative is above the base line. With capitals of 0.7 and a size of 10, the side is 12
        // and the top -9.5, so icon and capitals share the middle at -3.5.
        var top = -(style.Font.Face(look.Weight).CapitalHeight * look.Size + side) / 2f; // centred on the capitals
        _letters.Add(new Letter(at, null, 0, side, new Vector2(0f, top), look, _levels[at], name));
    }

    private void AddLetter(FontFace face, int character, TextMarkup.Look look, int at)
    {
        var isRight = (_levels[at] & 1) == 1;
        // In text from right to left an opening bracket must be drawn as its mirror image.
        var glyph = character < ' ' ? (ushort)0 : face.GlyphOf(isRight ? Characters.Mirrored(character) : character);
        var isInvisible = Characters.IsInvisible(character) || (glyph == 0 && Characters.IsEmoji(character)); // a name reads better without boxes
        var advance = character == '\t' ? 4f * face.AdvanceOf(face.GlyphOf(' '))
            : character < ' ' || isInvisible ? 0f
            : face.AdvanceOf(glyph);
        // Kerning changes the advance of the letter before: -0.05 at size 20 takes 1 from it. Both
        // must share face and size and be direct neighbours in the text, which also keeps pairs
        // from forming across a line feed.
        if (_letters.Count > 0 && !isRight)
        {
            ref var before = ref CollectionsMarshal.AsSpan(_letters)[^1];
            if (before.Face == face && before.Look.Size == look.Size && before.Character == at - 1)
                before.Advance += face.KerningOf(before.Glyph, glyph) * look.Size;
        }
        var isBlank = character is <= ' ' or '\u00A0' or '\u3000' || isInvisible;
        _letters.Add(new Letter(at, face, glyph, advance * look.Size, Vector2.Zero, look, _levels[at], null, isBlank));
    }

    private void AddWord(IScriptShaper shaper, FontFace face, TextMarkup.Look look, int start, int end)
    {
        _shaped.Clear();
        var isRight = (_levels[start] & 1) == 1;
        shaper.Shape(face, _text.AsSpan(start, end - start), isRight, _shaped);
        if (isRight)
            _shaped.Reverse(); // letters are kept in reading order; placing a line turns them round again
        foreach (var glyph in _shaped)
        {
            // The shaper counts characters from the start of the word. Several glyphs may name the
            // same one, such as a letter and its accent.
            _letters.Add(new Letter(start + glyph.Character, face, glyph.Glyph, glyph.Advance * look.Size,
                glyph.Offset * look.Size, look, _levels[start], null));
        }
    }

    /// <summary>
    /// Fills each line as far as it goes and returns to the last possible break when a letter
    /// sticks out. With letters of 10 and a width of 50, "aaa bb" reaches 60 at the second b, so
    /// the line ends before the first b with a width of 30, and both b's are measured again.
    /// </summary>
    private void BreakLines(int first, int start, int end, bool isRight, float width)
    {
        var letters = CollectionsMarshal.AsSpan(_letters);
        float x = 0f, inkEnd = 0f; // blanks at the end of a line take no room
        int lineStart = first, breakAt = -1;
        float widthAtBreak = 0f;
        for (var i = first; i < letters.Length; i++)
        {
            var character = letters[i].Character;
            // Glyphs of one character are never parted. The width noted is that up to the last
            // ink, without the blanks before the break.
            if (i > lineStart && character != letters[i - 1].Character && Characters.CanBreakBefore(_text, character))
                (breakAt, widthAtBreak) = (i, inkEnd);

            x += letters[i].Advance;
            if (_text[character] is ' ' or '\t' or '\u3000')
                continue;

            inkEnd = x;
            // The first letter of a line stays even when it is too wide; otherwise the loop would
            // never get on.
            if (x <= width + Slack || i == lineStart)
                continue;

            if (breakAt < 0) // one long word
            {
                _hasBrokenWord = true;
                (breakAt, widthAtBreak) = (i, x - letters[i].Advance);
            }
            EndLine(breakAt, letters[breakAt].Character, widthAtBreak);
            (x, inkEnd) = (0f, 0f);
            // The loop adds 1, so the next line starts with the letter at the break.
            i = breakAt - 1;
            breakAt = -1;
        }
        // Ends the last line, or the only and empty one of a paragraph without letters.
        EndLine(letters.Length, end, inkEnd);

        void EndLine(int next, int nextCharacter, float lineWidth)
        {
            _rows.Add(new Row { First = lineStart, End = next, Start = start, Length = nextCharacter - start, Width = lineWidth, IsRight = isRight });
            (lineStart, start) = (next, nextCharacter);
        }
    }

    private void StackRows(TextStyle style)
    {
        var rows = CollectionsMarshal.AsSpan(_rows);
        var letters = CollectionsMarshal.AsSpan(_letters);
        var face = style.Font.Face(style.Weight, style.Italic); // of all letters, so that a foreign one moves no line
        var bottom = 0f;
        for (var i = 0; i < rows.Length; i++)
        {
            // The largest letter sets the height of the line; an empty line takes the size of the
            // look that holds at its start.
            var size = 0f;
            foreach (var letter in letters[rows[i].First..rows[i].End])
                size = MathF.Max(size, letter.Look.Size);
            var start = rows[i].Start;
            if (size == 0f)
                size = _markup.Looks.FindLast(entry => entry.Start <= start).Look.Size;

            var height = (face.Ascent + face.Descent) * size;
            // Spacing moves every line but the first by a share of its own height: a height of 20
            // and a spacing of 1.5 leave a gap of 10.
            rows[i].Top = i == 0 ? 0f : bottom + height * (style.LineSpacing - 1f);
            rows[i].Baseline = rows[i].Top + face.Ascent * size;
            rows[i].Bottom = bottom = rows[i].Top + height;
        }
    }

    /// <summary>Drops the lines below the box, and the letters beside it. True when something is missing.</summary>
    private bool Cut(TextStyle style, float width, float height)
    {
        var count = _rows.Count;
        // The first line stays even when it is too tall for the box.
        while (count > 1 && _rows[count - 1].Bottom > height + Slack)
            count--;
        var isCut = count < _rows.Count;
        _rows.RemoveRange(count, _rows.Count - count);

        var rows = CollectionsMarshal.AsSpan(_rows);
        for (var i = 0; i < rows.Length; i++)
        {
            // When lines below were dropped, the last one kept gets dots even if it fits itself.
            var goesOn = isCut && i == rows.Length - 1;
            if (rows[i].Width <= width + Slack && !goesOn)
                continue;
            Shorten(ref rows[i], style, width);
            isCut = true;
        }
        return isCut;
    }

    private void Shorten(ref Row row, TextStyle style, float width)
    {
        var letters = CollectionsMarshal.AsSpan(_letters);
        Letter? dots = null;
        // The dots take the look of the row's last letter; an empty row has none to copy and gets
        // no dots.
        if (row.End > row.First)
        {
            var look = letters[row.End - 1].Look;
            var face = style.Font.FaceFor('…', look.Weight, look.Italic);
            var glyph = face.GlyphOf('…');
            dots = new Letter(NoCharacter, face, glyph, face.AdvanceOf(glyph) * look.Size, Vector2.Zero, look, (byte)(row.IsRight ? 1 : 0), null);
        }

        // The dots' width is set aside first: in a width of 100 with dots of 10, letters may fill
        // 90. When not even the dots fit, they stand alone.
        var room = width - (dots?.Advance ?? 0f);
        var (end, used) = (row.First, 0f);
        while (end < row.End && used + letters[end].Advance <= room + Slack)
            used += letters[end++].Advance;
        while (end > row.First && letters[end - 1].IsBlank)
            used -= letters[--end].Advance; // no blank before the dots
        // Only the letters end earlier. Start and Length stay, so the characters cut away still
        // belong to this line.
        row.End = end;
        row.Width = used + (dots?.Advance ?? 0f);
        row.Dots = dots;
    }

    private TextLayout Place(TextStyle style, float size, float width, float height, bool isCut)
    {
        var used = new Vector2(0f, _rows[^1].Bottom);
        foreach (var row in _rows)
            used.X = MathF.Max(used.X, row.Width);
        // Without a limit the widest row is the box, so shorter rows can still be centred or set
        // to the right of it.
        var boxWidth = float.IsFinite(width) ? width : used.X;
        var down = !float.IsFinite(height) ? 0f : style.VerticalAlign switch
        {
            TextAlign.Center => (height - used.Y) / 2f,
            TextAlign.End => height - used.Y,
            _ => 0f,
        };

        _glyphs.Clear();
        var lines = new TextLine[_rows.Count];
        var characters = new TextCharacter[_text.Length];
        // A line of -1 marks a character without a place. PlaceLine sets those with glyphs,
        // FillGaps takes the rest of a line from their neighbours, and the last loop catches those
        // of dropped lines.
        Array.Fill(characters, new TextCharacter(-1, 0f, 0f, false, false));
        for (var i = 0; i < lines.Length; i++)
        {
            var row = _rows[i];
            var left = LeftOf(row, style.Align, boxWidth);
            lines[i] = new TextLine(row.Start, row.Length, left, left + row.Width, row.Top + down, row.Bottom + down);
            PlaceLine(row, i, left, row.Baseline + down, characters);
            FillGaps(lines[i], i, characters);
        }
        for (var i = 0; i < characters.Length; i++) // what was cut stands behind the end
        {
            if (characters[i].Line < 0)
                characters[i] = new TextCharacter(lines.Length - 1, lines[^1].Right, lines[^1].Right, false, false);
        }
        return new TextLayout(_text, used, size, isCut, [.. _glyphs], lines, characters);
    }

    /// <summary>
    /// Start and End follow the direction of the row, while Right is always the right side. A row
    /// of 40 centred in a box of 100 starts at 30.
    /// </summary>
    private static float LeftOf(in Row row, TextAlign align, float boxWidth)
    {
        var isAtRight = align == TextAlign.Right || (align == TextAlign.Start && row.IsRight) || (align == TextAlign.End && !row.IsRight);
        return align == TextAlign.Center ? (boxWidth - row.Width) / 2f : isAtRight ? boxWidth - row.Width : 0f;
    }

    private void PlaceLine(in Row row, int lineIndex, float x, float baseline, TextCharacter[] characters)
    {
        _line.Clear();
        // A copy, because levels and order change here while the rows' indexes into _letters must
        // stay valid.
        _line.AddRange(CollectionsMarshal.AsSpan(_letters)[row.First..row.End]);
        var hanging = 0; // blanks at the end lie outside on the side where the line ends
        while (hanging < _line.Count && _line[^(hanging + 1)].IsBlank)
            hanging++;
        var line = CollectionsMarshal.AsSpan(_line);
        foreach (ref var letter in line[^hanging..])
        {
            // Blanks at the end take the direction of the row, so that reordering leaves them at
            // its outer end. From right to left that is the left side, and x starts further left
            // by their width, so the ink still begins at the row's edge.
            letter.Level = (byte)(row.IsRight ? 1 : 0);
            x -= row.IsRight ? letter.Advance : 0f;
        }
        if (row.Dots is { } dots)
            _line.Add(dots);
        // Adding the dots may move the list to a new array, so the old span can't be used any
        // more.
        line = CollectionsMarshal.AsSpan(_line);
        Reorder(line);

        foreach (var letter in line)
        {
            if (!letter.IsBlank)
            {
                var at = new Vector2(x, baseline) + letter.Offset;
                // An icon is drawn as large as its side, which is also its advance.
                var size = letter.Icon is null ? letter.Look.Size : letter.Advance;
                _glyphs.Add(new TextGlyph(letter.Face, letter.Glyph, at.X, at.Y, size, letter.Character, letter.Look.Color, letter.Icon));
            }

            var right = x + letter.Advance;
            if (letter.Character != NoCharacter)
            {
                ref var character = ref characters[letter.Character];
                character = character.Line < 0
                    ? new TextCharacter(lineIndex, x, right, !letter.IsBlank, (letter.Level & 1) == 1)
                    : character with { Left = MathF.Min(character.Left, x), Right = MathF.Max(character.Right, right) }; // an accent on its letter
            }
            x = right;
        }
    }

    /// <summary>Characters without a glyph of their own stand behind the one before.</summary>
    private static void FillGaps(TextLine line, int lineIndex, TextCharacter[] characters)
    {
        var end = Math.Min(characters.Length, line.Start + line.Length + 1); // with the line feed
        for (var i = line.Start; i < end; i++)
        {
            if (characters[i].Line >= 0)
                continue;
            var x = line.Left;
            var isRight = false;
            if (i > line.Start)
            {
                var before = characters[i - 1];
                isRight = before.IsRightToLeft;
                // Behind means on the left in text from right to left. A gap at the start of a
                // line has nothing before it and takes the line's left edge.
                x = isRight ? before.Left : before.Right;
            }
            characters[i] = new TextCharacter(lineIndex, x, x, false, isRight);
        }
    }

    /// <summary>From reading order to the order from left to right: turns round every stretch of a level, the highest first.</summary>
    private static void Reorder(Span<Letter> line)
    {
        // In a right-to-left row, "AB12" has the levels 1 1 2 2. The first pass gives "AB21" and
        // the second turns the whole into "12BA", so the number still reads from left to right.
        for (var level = 2; level >= 1; level--)
        {
            for (var i = 0; i < line.Length; i++)
            {
                var end = i;
                while (end < line.Length && line[end].Level >= level)
                    end++;
                line[i..end].Reverse();
                i = end;
            }
        }
    }

    /// <summary>
    /// Advance and Offset are already multiplied by the size. Character is an index into the text
    /// without tags, and Face is null for an icon.
    /// </summary>
    private record struct Letter(
        int Character, FontFace? Face, ushort Glyph, float Advance, Vector2 Offset,
        TextMarkup.Look Look, byte Level, string? Icon, bool IsBlank = false);

    /// <summary>
    /// End is the first letter no longer in the row. Length counts the blanks at the end of the
    /// line, but Width leaves them out. As a struct in a list, a row must be changed by reference.
    /// </summary>
    private struct Row
    {
        public int First; // letters
        public int End;
        public int Start; // characters
        public int Length;
        public float Width;
        public float Top;
        public float Baseline;
        public float Bottom;
        public bool IsRight;
        public Letter? Dots;
    }
}
