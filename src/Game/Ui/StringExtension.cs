using System.Text.RegularExpressions;

namespace Velmoor.Game.Ui;

/// <summary>Marks up texts for the player.</summary>
public static partial class StringExtension
{
    public static string ColorChange(this string text, string color) => $"<color={color}>{text}</color>";
    public static string SizeChange(this string text, int size) => $"<size={size}>{text}</size>";

    /// <summary>The text of a term. A missing one catches the eye.</summary>
    public static string GetTranslation(this string term) => Terms.Find(term) ?? ("ADD TRANSLATION AT: " + term).ColorChange("#B43D3D");

    /// <summary>Whether there is a {0} to fill.</summary>
    public static bool HasFormatArguments(this string? text) => !string.IsNullOrEmpty(text) && FormatArgument.IsMatch(text);

    [GeneratedRegex(@"{\d+}")]
    private static partial Regex FormatArgument { get; }
}
