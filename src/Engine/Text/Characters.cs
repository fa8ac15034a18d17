namespace Velmoor.Engine.Text;

/// <summary>What the scripts of the world ask of single characters.</summary>
internal static class Characters
{
    /// <summary>Whether a line may end between a character and the one before.</summary>
    public static bool CanBreakBefore(string text, int at)
    {
        var (before, next) = (text[at - 1], text[at]);
        if (next is ' ' or '\t' or '\u3000')
            return false;
        if (before is ' ' or '\t' or '\u3000' or '\u200B')
            return true;
        if (before is '-' or '\u2013' or '\u00AD')
            return char.IsLetter(next) && at > 1 && char.IsLetter(text[at - 2]);
        return (IsIdeograph(before) || IsIdeograph(next)) && !"、。，．：；？！）」』】》〉…ー%".Contains(next) && !"（「『【《〈".Contains(before)
            && next != TextMarkup.IconCharacter && before != TextMarkup.IconCharacter;
    }

    /// <summary>Scripts whose letters change with their neighbours or carry signs above and below.</summary>
    public static bool IsJoined(int character) => character is >= 0x590 and <= 0x109F or >= 0x1780 and <= 0x17FF
        or >= 0x1A00 and <= 0x1AFF or >= 0xAA00 and <= 0xAAFF or >= 0xFB1D and <= 0xFDFF or >= 0xFE70 and <= 0xFEFC or 0x200C or 0x200D;

    public static bool IsInvisible(int character) =>
        character is 0xAD or 0xFEFF or >= 0x200B and <= 0x200F or >= 0x202A and <= 0x202E or >= 0xFE00 and <= 0xFE0F;

    /// <summary>Most machines have them only in a font of coloured bitmaps, which can't be drawn.</summary>
    public static bool IsEmoji(int character) => character is >= 0x2600 and <= 0x27BF or >= 0x1F000 and <= 0x1FAFF or >= 0xE0020 and <= 0xE007F;

    public static int Mirrored(int character)
    {
        const string pairs = "()[]{}<>«»";
        var at = character < 0x100 ? pairs.IndexOf((char)character) : -1;
        return at < 0 ? character : pairs[at ^ 1];
    }

    private static bool IsIdeograph(char character) => character is >= '\u2E80' and <= '\uA4CF' or >= '\uAC00' and <= '\uD7A3'
        or >= '\uF900' and <= '\uFAFF' or >= '\uFF00' and <= '\uFFEF';
}
