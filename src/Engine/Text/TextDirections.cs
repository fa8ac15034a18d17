using System.Text;
using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Text;

/// <summary>
/// Decides which way each character runs, after the Unicode rules without their explicit marks. A level is even from
/// left to right and odd from right to left; 2 is a number or a Latin word inside a text from right to left.
/// </summary>
internal static class TextDirections
{
    private enum Kind : byte
    {
        Left,
        Right,
        Number,
        NumberSign, // %, + and currencies go with the number beside them
        Neutral,
    }

    public static bool NeedsLevels(ReadOnlySpan<char> text) => text.IndexOfAnyInRange('\u0590', '\u08FF') >= 0
        || text.IndexOfAnyInRange('\uFB1D', '\uFEFC') >= 0;

    /// <summary>The paragraph's own direction: that of its first letter.</summary>
    public static bool StartsRight(ReadOnlySpan<char> text)
    {
        foreach (var rune in text.EnumerateRunes())
        {
            var kind = KindOf(rune);
            if (kind is Kind.Left or Kind.Right)
                return kind == Kind.Right;
        }
        return false;
    }

    /// <summary>The level of every character of one paragraph.</summary>
    public static void Find(ReadOnlySpan<char> text, bool isRight, Span<byte> levels)
    {
        Span<Kind> kinds = text.Length <= 1024 ? stackalloc Kind[text.Length] : new Kind[text.Length];
        for (var i = 0; i < text.Length;)
        {
            Rune.DecodeFromUtf16(text[i..], out var rune, out var length);
            kinds.Slice(i, length).Fill(KindOf(rune));
            i += length;
        }
        JoinNumbers(text, kinds);

        var own = isRight ? Kind.Right : Kind.Left;
        var before = own;
        for (var i = 0; i < kinds.Length; i++) // a number after a Latin word is part of it
        {
            if (kinds[i] is Kind.Left or Kind.Right)
                before = kinds[i];
            else if (kinds[i] == Kind.Number && before == Kind.Left)
                kinds[i] = Kind.Left;
        }
        for (var i = 0; i < kinds.Length;) // what stands between two of a kind joins them; else the paragraph's own
        {
            if (kinds[i] is not (Kind.Neutral or Kind.NumberSign))
            {
                i++;
                continue;
            }
            var end = i;
            while (end < kinds.Length && kinds[end] is Kind.Neutral or Kind.NumberSign)
                end++;
            var left = i == 0 ? own : Side(kinds[i - 1]);
            var right = end == kinds.Length ? own : Side(kinds[end]);
            kinds[i..end].Fill(left == right ? left : own);
            i = end;
        }
        PairBrackets(text, kinds);
        for (var i = 0; i < kinds.Length; i++)
            levels[i] = kinds[i] switch { Kind.Right => 1, Kind.Left when !isRight => 0, _ => 2 };
    }

    private static Kind Side(Kind kind) => kind == Kind.Left ? Kind.Left : Kind.Right;

    /// <summary>Makes 1,250.5 and 12% one number each.</summary>
    private static void JoinNumbers(ReadOnlySpan<char> text, Span<Kind> kinds)
    {
        for (var i = 1; i + 1 < kinds.Length; i++)
        {
            if (text[i] is '.' or ',' or ':' or '/' && kinds[i - 1] == Kind.Number && kinds[i + 1] == Kind.Number)
                kinds[i] = Kind.Number;
        }
        for (var i = 1; i < kinds.Length; i++)
        {
            if (kinds[i] == Kind.NumberSign && kinds[i - 1] == Kind.Number)
                kinds[i] = Kind.Number;
        }
        for (var i = kinds.Length - 2; i >= 0; i--)
        {
            if (kinds[i] == Kind.NumberSign && kinds[i + 1] == Kind.Number)
                kinds[i] = Kind.Number;
        }
    }

    /// <summary>A bracket closes on the side where its partner has opened.</summary>
    private static void PairBrackets(ReadOnlySpan<char> text, Span<Kind> kinds)
    {
        Span<int> open = stackalloc int[8];
        var depth = 0;
        for (var i = 0; i < text.Length; i++)
        {
            if (text[i] is '(' or '[' && depth < open.Length)
                open[depth++] = i;
            else if (text[i] is ')' or ']' && depth > 0)
                kinds[i] = kinds[open[--depth]];
        }
    }

    private static Kind KindOf(Rune rune) => rune.Value switch
    {
        >= '0' and <= '9' or >= 0x660 and <= 0x669 or >= 0x6F0 and <= 0x6F9 => Kind.Number,
        '\u066B' or '\u066C' => Kind.Number, // the Arabic point and comma
        '%' or '\u066A' or '+' or '-' or '#' or '$' or '£' or '€' or '¥' => Kind.NumberSign,
        >= 0x590 and <= 0x8FF or >= 0xFB1D and <= 0xFDFF or >= 0xFE70 and <= 0xFEFC => Kind.Right,
        _ => Rune.IsLetter(rune) ? Kind.Left : Kind.Neutral,
    };
}
