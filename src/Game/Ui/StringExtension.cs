using System.Text.RegularExpressions;

namespace Velmoor.Game.Ui;

/// <summary>Marks up texts for the player.</summary>
public static partial class StringExtension
{
    public static string ColorChange(this string text, string color) => $"<color={color}>{text}</color>";
    public static string SizeChange(this string text, int size) => $"<size={size}>{text}</size>";

    /// <summary>The text of a term. A missing one catches the eye.</summary>
    public static string GetTranslation(this string term) => Terms.Find(term) ?? ("ADD TRANSLATION AT: " + term).ColorChange(TextColors.Missing);

    /// <summary>Whether there is a {0} to fill.</summary>
    public static bool HasFormatArguments(this string? text) => !string.IsNullOrEmpty(text) && FormatArgument.IsMatch(text);

    /// <summary>Puts a value into {0}, in green. A suffix that already stands behind it is not written twice.</summary>
    public static string FillValue(this string text, string value, string suffix = "")
    {
        if (suffix.Length == 0 && value.EndsWith('%'))
            (value, suffix) = (value[..^1], "%");
        var isWritten = Regex.IsMatch(text, @"\{0\}\s*" + Regex.Escape(suffix));
        return text.Replace("{0}", (isWritten ? value : value + suffix).ColorChange(TextColors.Gain));
    }

    [GeneratedRegex(@"{\d+}")]
    private static partial Regex FormatArgument { get; }
}
