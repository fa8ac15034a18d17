using System.Text.RegularExpressions;

namespace Velmoor.Game.Ui;

/// <summary>Marks up texts for the player.</summary>
public static partial class StringExtension
{
    public static string ColorChange(this string text, string color) => $"<color={color}>{text}</color>";

    /// <summary>Marks an amount that the player is short of.</summary>
    public static string RedIf(this string text, bool isShort) => isShort ? text.ColorChange(TextColors.Missing) : text;

    /// <summary>The icon of this name, to stand in a text.</summary>
    public static string AsSpriteTag(this string iconName) => $"<sprite name=\"{iconName}\">";

    /// <summary>Also the parts that have a colour of their own.</summary>
    public static string ColorAll(this string text, string color) => ColorTag.Replace(text, "").ColorChange(color);

    /// <summary>For what players have typed: it is shown as it stands, even where it looks like a tag.</summary>
    public static string EscapeRichText(this string text) => text.Replace("&", "&amp;").Replace("<", "&lt;").Replace(">", "&gt;");

    public static string SizeChange(this string text, int size) => $"<size={size}>{text}</size>";

    public static string ChangeToItalic(this string text) => $"<i>{text}</i>";

    /// <summary>Reads the first six digits; the colour is always solid.</summary>
    public static Color GetColorFromHex(this string hex) => Color.Hex(Convert.ToUInt32(hex.Replace("#", "")[..6], 16));

    /// <summary>Minutes and seconds: "02:05".</summary>
    public static string GetDisplayTime(this float seconds) => $"{MathF.Floor(seconds / 60f):00}:{MathF.Floor(seconds % 60f):00}";

    /// <summary>"1.5k" and "2M", with at most so many decimals.</summary>
    public static string CompactAbbreviate(this long value, int maxDecimal = 1)
    {
        if (value < 1000)
            return $"{value}";

        var (unit, suffix) = UnitOf(value, "k");
        return CutOff(value, unit, maxDecimal).ToString("0." + new string('#', maxDecimal), PlayerCulture.Current) + suffix;
    }

    /// <summary>"1.50K" and "2M". A text that is no whole number stays as it is.</summary>
    public static string Abbreviate(this string text) => Abbreviate(text, "K", decimals: 2);

    /// <summary>"1.2k" and "2M", with exactly so many decimals unless there are none.</summary>
    public static string SmallAbbreviate(this string text, int maxDecimal = 1) => Abbreviate(text, "k", maxDecimal);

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

    private static string Abbreviate(string text, string thousands, int decimals)
    {
        if (!long.TryParse(text, out var value) || value < 1000)
            return text;

        var (unit, suffix) = UnitOf(value, thousands);
        return CutOff(value, unit, decimals).ToString(value % unit == 0 ? "0" : $"F{decimals}", PlayerCulture.Current) + suffix;
    }

    /// <summary>Never rounds up: whoever reads "25.00K" must be able to pay 25,000.</summary>
    private static decimal CutOff(long value, int unit, int decimals) => decimal.Round((decimal)value / unit, decimals, MidpointRounding.ToZero);

    private static (int Unit, string Suffix) UnitOf(long value, string thousands) =>
        value >= 1_000_000_000 ? (1_000_000_000, "B") : value >= 1_000_000 ? (1_000_000, "M") : (1000, thousands);

    [GeneratedRegex("</?color[^>]*>")]
    private static partial Regex ColorTag { get; }

    [GeneratedRegex(@"{\d+}")]
    private static partial Regex FormatArgument { get; }
}
