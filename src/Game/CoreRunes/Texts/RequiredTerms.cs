/*
 * Lists the terms that must exist and reports the absent ones as content mistakes. Three arrays
 * hold suffixes by hand, and GetRequiredTermKeys joins them with their prefixes, then adds terms
 * derived from the rune families and the affix catalog. FindMistakes compares that list with
 * Terms.Find, the same lookup that CoreRuneLocalization.Get uses before it falls back.
 */
using Velmoor.Engine.Assets;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.Ui;
using static Velmoor.Game.CoreRunes.Texts.CoreRuneLocalization;

namespace Velmoor.Game.CoreRunes.Texts;

/// <summary>The check list of the terms that core runes need. Their fallbacks would hide a missing one.</summary>
internal static class RequiredTerms
{
    /// <summary>
    /// Kept by hand: a new suffix passed to Ui has to be added here, or its absence goes unnoticed
    /// behind the fallback. Title stands for CoreRune/UI/Title.
    /// </summary>
    private static readonly string[] UiSuffixes =
    [
        "Title", "Subtitle", "Inventory", "EmptyInventory", "SupportAffixes", "CoreRunes", "Craft", "MemoryExchange", "Status", "Ready",
        "Lock", "SelectedNone", "SelectedTitleFormat", "CraftToBegin", "FocusedCraftType", "RandomCraftType", "FocusedEmbryo",
        "RandomEmbryo", "SelectedMetaFormat", "CoreAffix", "MainAffixes", "UnknownAffix", "ResourceFormat", "CraftRandomFormat",
        "CraftFamilyFormat", "ExchangeRandomFormat", "ExchangeFamilyFormat", "ReforgeUnavailable", "ReforgeFormat",
        "ReforgeTitleFormat", "ReforgeCostFormat", "LockedCountFormat", "LockCost", "RerollSelected", "RerollSelectedTitle", "Reforge",
        "Manage", "LeaveManage", "Back", "Equip", "Unequip", "RerollAll", "RerollAllGoldCost", "Salvage", "SalvageConfirm",
        "ListItemFormat", "NoCoreAffix", "Equipped", "RollFormat", "ExchangeAmount", "Identification", "IdentificationResultTitle",
        "SelectAll", "DeselectAll", "MergeTitle", "Merge", "MergeSuccessChance", "UseRekindlingCatalyst",
        "RekindlingCatalystDescription", "RekindlingCatalystOwned",
    ];

    /// <summary>
    /// The same rule holds for suffixes passed to Status.
    /// </summary>
    private static readonly string[] StatusSuffixes =
    [
        "SupportLocked", "SupportUnlocked", "SupportRerolled", "RerolledCount", "CraftedRandom", "CraftedFamily", "Unequipped",
        "EquippedFamily", "ConfirmSalvage", "ConfirmSalvagePopup", "Salvaged", "ExchangedRandom", "ExchangedFamily", "MemoryExchanged",
        "RuneIdentified", "RuneKept", "MergeFailedMainKept", "MergeRetrySucceeded", "MergeRetryFailedMainKept",
        "MergeSucceededCatalystConsumed",
    ];

    /// <summary>
    /// And for those passed to Error.
    /// </summary>
    private static readonly string[] ErrorSuffixes =
    [
        "OperationFailed", "NotEnoughResources", "KeepOneUnlocked", "MaxThreeLocked", "LeaderNotFound", "OperationFailedRetry",
        "NotEnoughMemory", "NoRunesToReforge", "NotEnoughRekindlingCatalyst",
    ];

    /// <summary>
    /// Families and affixes come from the enum and the catalog, so new ones are asked for without
    /// an edit here. None is a member of the enum and needs its term too. GetAffixDescriptionTerm
    /// picks the DescriptionV2 term for the reworded cores, so their plain Description is not
    /// required.
    /// </summary>
    public static IEnumerable<string> GetRequiredTermKeys() =>
    [
        "HintMessage/ReachToUnlock",
        "HintMessage/CoreRuneSlotEmpty",
        .. UiSuffixes.Select(static suffix => UiPrefix + suffix),
        .. StatusSuffixes.Select(static suffix => StatusPrefix + suffix),
        .. ErrorSuffixes.Select(static suffix => ErrorPrefix + suffix),
        GetItemTerm("RekindlingCatalyst"),
        .. Enum.GetValues<CoreRuneFamily>().Select(GetFamilyTerm),
        .. CoreRuneContentCatalog.AllDefinitions.Select(static affix => affix.Candidate.Key)
            .SelectMany(static key => new[] { GetAffixNameTerm(key), GetAffixDescriptionTerm(key) }),
    ];

    /// <summary>
    /// One message for each absent term, and none when all are found.
    /// </summary>
    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => GetRequiredTermKeys()
        .Where(static term => Terms.Find(term) is null).Select(static term => $"terms/en: core runes need the term \"{term}\"");
}
