/*
 * Builds the term names of core runes and looks up their text, with Get as the place where a term
 * is resolved and its arguments are filled in. The text methods pass a fallback on to Get, so a
 * missing translation still gives readable text. GetResourceName tests for a blank key first, then
 * for fixed names, then for a family embryo, and hands back an unknown key unchanged.
 * RequiredTerms builds its check list from the same prefixes and term methods.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Ui;

namespace Velmoor.Game.CoreRunes.Texts;

/// <summary>The terms of core runes. Where one is missing or broken, the player reads the English fallback.</summary>
public static class CoreRuneLocalization
{
    public const string UiPrefix = "CoreRune/UI/";
    public const string StatusPrefix = "CoreRune/Status/";
    public const string ErrorPrefix = "CoreRune/Error/";

    private static readonly string[] RewordedCores = [CoreKeys.LightningStormChain, CoreKeys.LightningOvercharge, CoreKeys.LightningThunderhead];

    /// <param name="arguments">Fill {0}, {1} and so on; without any the braces stay.</param>
    public static string Get(string? term, string fallback, params ReadOnlySpan<object?> arguments)
    {
        // A blank translation counts as missing.
        var text = term is not null && Terms.Find(term) is { } found && !string.IsNullOrWhiteSpace(found) ? found : fallback;
        if (arguments.IsEmpty)
            return text;

        // A translation can ask for {1} when one argument was given, or carry a stray brace; then
        // the fallback is used. A fallback with such a mistake still throws.
        try
        {
            return string.Format(PlayerCulture.Current, text, arguments);
        }
        catch (FormatException)
        {
            return string.Format(PlayerCulture.Current, fallback, arguments);
        }
    }

    public static string Ui(string suffix, string fallback, params ReadOnlySpan<object?> arguments) =>
        Get(UiPrefix + suffix, fallback, arguments);

    public static string Status(string suffix, string fallback, params ReadOnlySpan<object?> arguments) =>
        Get(StatusPrefix + suffix, fallback, arguments);

    public static string Error(string suffix, string fallback, params ReadOnlySpan<object?> arguments) =>
        Get(ErrorPrefix + suffix, fallback, arguments);

    /// <summary>By the term that the label was built with.</summary>
    public static string FromTemplate(Label label, string fallback, params ReadOnlySpan<object?> arguments) =>
        Get(label.Find<LocalizedText>()?.Term, fallback, arguments);

    public static string GetFamilyTerm(CoreRuneFamily family) => "CoreRune/Family/" + family;

    /// <summary>
    /// None and numbers outside the enum read as Unknown unless their term exists.
    /// </summary>
    public static string GetFamilyName(CoreRuneFamily family) =>
        Get(GetFamilyTerm(family), family != CoreRuneFamily.None && Enum.IsDefined(family) ? family.ToString() : "Unknown");

    public static string GetAffixNameTerm(string? key) => $"CoreRune/Affix/{key}/Name";

    public static string GetAffixDisplayName(string? key, string fallback) => Get(GetAffixNameTerm(key), fallback);

    /// <summary>
    /// These cores take their text from the term DescriptionV2, so an edit to their plain
    /// Description does not show. A null key is simply not among them.
    /// </summary>
    public static bool UsesCriticalLightningDescriptionV2(string? key) => RewordedCores.Contains(key, StringComparer.OrdinalIgnoreCase);

    public static string GetAffixDescriptionTerm(string? key) =>
        $"CoreRune/Affix/{key}/{(UsesCriticalLightningDescriptionV2(key) ? "DescriptionV2" : "Description")}";

    /// <summary>
    /// The rolled value fills {0}, in the fallback as in the translation.
    /// </summary>
    public static string GetAffixDescription(string? key, string fallback, int rolledValue) =>
        Get(GetAffixDescriptionTerm(key), fallback, rolledValue);

    public static string GetItemTerm(string rawItemKey) => "Items/" + rawItemKey;

    public static string Item(string rawItemKey, string fallback) => Get(GetItemTerm(rawItemKey), fallback);

    /// <summary>The name of gold or of a material of runes.</summary>
    public static string GetResourceName(string? key) => key switch
    {
        _ when string.IsNullOrWhiteSpace(key) => "resources",
        "CoreEmbryo" or "CoreMemory" or "RuneDust" or "RuneEssence" or "LockStone" or "RekindlingCatalyst" or "Gold" =>
            Item(key, CoreRuneDisplayText.HumanizeKey(key)),
        _ when key.StartsWith(CoreRuneTransactionService.FamilyEmbryoPrefix, StringComparison.Ordinal)
            && Enum.TryParse(key[CoreRuneTransactionService.FamilyEmbryoPrefix.Length..], out CoreRuneFamily family) =>
            Item(key, GetFamilyName(family) + " Core Embryo"),
        _ => key,
    };
}
