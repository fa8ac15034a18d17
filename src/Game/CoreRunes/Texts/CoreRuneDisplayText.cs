using System.Text.RegularExpressions;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.Gear;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Texts;

/// <summary>The name, the description and the colour of a rune's affix, as the player reads them.</summary>
public static class CoreRuneDisplayText
{
    /// <summary>Coloured spans and other tags match too, so that the numbers inside them do not.</summary>
    private static readonly Regex TagOrNumber =
        new(@"<color(?:=[^>]*)?>.*?</color>|<[^>]+>|[+-]?\d+(?:[.,]\d+)*%?", RegexOptions.IgnoreCase | RegexOptions.Singleline);

    private static readonly Regex WordGap = new(@"[_-]+|(?<=\p{Ll})(?=\p{Lu})");

    public static string GetDisplayName(string? key) => CoreRuneLocalization.GetAffixDisplayName(key, CoreRuneContentCatalog.GetDisplayName(key));

    public static string HumanizeKey(string? key) =>
        string.IsNullOrWhiteSpace(key) ? CoreRuneLocalization.Ui("UnknownAffix", "Unknown Affix") : WordGap.Replace(key.TrimStart('_', '-'), " ");

    public static string GetDescription(string? key, int rolledValue) => CoreRuneContentCatalog.TryGetDefinition(key, out var definition)
        ? CoreRuneLocalization.GetAffixDescription(key, definition.DescriptionTemplate, rolledValue)
        : CoreRuneContentCatalog.GetDescription(key, rolledValue);

    /// <summary>An old support that adds its plain value to health or armour reads without the percent sign.</summary>
    public static string GetDescription(AffixSave? affix)
    {
        if (affix is null)
            return "";

        var text = GetDescription(affix.Key, affix.rolledValue);
        var isPlain = !affix.UsesPercentSupportCalculation
            && CoreRuneContentCatalog.FindCandidate(affix.Key) is { } candidate
            && CoreRuneContentCatalog.UsesPercentSupportCalculation(candidate.StatTag);
        return isPlain ? text.Replace("%", "") : text;
    }

    public static string ColorizeNumbers(string text) =>
        TagOrNumber.Replace(text, match => match.Value.StartsWith('<') ? match.Value : match.Value.ColorChange(TextColors.Value));

    public static Color GetRarityColor(AffixSave? affix) => Palette.Cards[CoreRuneContentCatalog.GetSupportAffixRarity(affix) - 1].Body.TopLeft;
}
