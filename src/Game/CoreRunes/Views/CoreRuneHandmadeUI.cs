/*
 * Turns runes, materials, costs and failures into the icons, texts and popups that the rune
 * screens show. It holds no state of its own: material lookups go through RowOf, and both reward
 * methods build a list with MaterialReward and hand it to ShowRewardsInQuickView. Missing data
 * mostly gives a fallback such as null, 0 or "--" rather than an exception, so screens can bind
 * empty slots without checking first.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>The icons, names and messages that all screens of runes share.</summary>
public static class CoreRuneHandmadeUI
{
    public static string RetryText => CoreRuneLocalization.Error("OperationFailedRetry", "The operation failed. Please try again.");

    /// <summary>
    /// A null rune takes the icon of family None.
    /// </summary>
    public static Sprite? GetRuneIcon(CoreRuneSaveData? rune) => (rune?.Family ?? CoreRuneFamily.None).GetFamilyIcon();

    public static Sprite? GetRawItemIcon(string key) => RowOf(key)?.GetIcon();

    /// <summary>
    /// An unknown key gives 0, which a caller cannot tell from a row whose rarity is 0.
    /// </summary>
    public static int GetRawItemRarity(string key) => RowOf(key)?.Rarity ?? 0;

    /// <summary>
    /// A null rune and a rune without a core affix give the same text.
    /// </summary>
    public static string FormatRuneDisplayName(CoreRuneSaveData? rune) => rune?.GetCoreAffix() is { } core
        ? CoreRuneDisplayText.GetDisplayName(core.Key)
        : CoreRuneLocalization.Ui("NoCoreAffix", "No core affix");

    public static string FormatRuneTypeName(CoreRuneSaveData rune) =>
        $"{CoreRuneLocalization.GetFamilyName(rune.Family)} {CoreRuneLocalization.Ui("CoreRunes", "Core Runes")}";

    /// <summary>
    /// A null affix or a blank key stops at "--" before the description is looked up.
    /// </summary>
    public static string FormatAffix(AffixSave? affix) =>
        string.IsNullOrWhiteSpace(affix?.Key) ? "--" : CoreRuneDisplayText.ColorizeNumbers(CoreRuneDisplayText.GetDescription(affix));

    /// <summary>
    /// Turns red only when the player has too little: 3 of 5 gives a red "3/5", while 5 of 5 stays
    /// plain.
    /// </summary>
    public static string FormatRequiredAmount(long owned, long needed) => PlayerCulture.Write($"{owned:N0}/{needed:N0}").RedIf(owned < needed);

    public static string FormatMaterialCost(string spriteName, long owned, long needed) =>
        $"{spriteName.AsSpriteTag()} {FormatRequiredAmount(owned, needed)}";

    /// <summary>
    /// Takes the needed amount first, the reverse of FormatRequiredAmount. Both are long, so
    /// swapped arguments compile and merely show the wrong number and colour.
    /// </summary>
    public static string FormatNeededCost(long needed, long owned) => PlayerCulture.Write($"{needed:N0}").RedIf(owned < needed);

    /// <summary>
    /// Null before the saves are initialized, as well as when Find has no hero for the leader's ID.
    /// </summary>
    public static HeroSaveData? GetLeaderHeroSave() =>
        SaveHandler.IsInitialized ? HeroSaveData.Find(PartySaveData.LeaderID) : null;

    public static bool IsWornByLeader(CoreRuneSaveData rune) => GetLeaderHeroSave()?.EquippedCoreRuneKey == rune.KEY;

    /// <summary>
    /// Picks the first arm that fits, from the typed shortage down to the raw message. The middle
    /// arms recognise failures by English words in the exception text, so rewording a thrown
    /// message makes it fall through and reach the player untranslated. A blank message becomes
    /// RetryText.
    /// </summary>
    public static string ToPlayerMessage(Exception failure)
    {
        return failure switch
        {
            CoreRuneResourceShortageException lack => FormatResourceShortage(lack.Shortage),
            _ when Says("Not enough") => CoreRuneLocalization.Error("NotEnoughResources", "Not enough resources."),
            _ when Says("At least one support") =>
                CoreRuneLocalization.Error("KeepOneUnlocked", "At least one support affix must remain unlocked."),
            _ when Says("at most three") => CoreRuneLocalization.Error("MaxThreeLocked", "A maximum of three support affixes can be locked."),
            _ when Says("leader hero") => CoreRuneLocalization.Error("LeaderNotFound", "The current leader hero could not be found."),
            _ when string.IsNullOrWhiteSpace(failure.Message) => RetryText,
            _ => failure.Message,
        };

        bool Says(string words) => failure.Message.Contains(words, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// The sentence comes first and the amounts follow in brackets, available before required, so 3
    /// available of 5 required ends in "(3/5)".
    /// </summary>
    public static string FormatResourceShortage(CoreRuneResourceShortage shortage)
    {
        var name = CoreRuneLocalization.GetResourceName(shortage.ResourceKey);
        var sentence = CoreRuneLocalization.Get("HintMessage/NotEnough", "Not enough {0}.", name);
        return PlayerCulture.Write($"{sentence} ({shortage.AvailableAmount:N0}/{shortage.RequiredAmount:N0})");
    }

    public static string FormatResourceShortages(IEnumerable<CoreRuneResourceShortage> shortages) =>
        string.Join("  ", shortages.Select(FormatResourceShortage));

    public static void ShowNotice(string text) => HintViewManager.PlayRawMessage(text);

    public static void ShowRawItemReward(string key, int amount) => ShowRewardsInQuickView([MaterialReward(key, amount)], "exchange");

    /// <summary>
    /// All three rewards are listed even when their amount is 0, because ShowRewardsInQuickView
    /// drops those.
    /// </summary>
    public static void ShowSalvageRewards(CoreRuneDisenchantResult result) => ShowRewardsInQuickView(
    [
        MaterialReward(CoreRuneTransactionService.CoreMemoryKey, result.CoreMemory),
        MaterialReward(CoreRuneTransactionService.RuneDustKey, result.RuneDust),
        new CurrencyItem { currencyType = CurrencyType.Gold, amount = result.Gold },
    ], "salvage");

    /// <summary>The rewards are the player's already, so a view that fails must not make the operation look failed.</summary>
    private static void ShowRewardsInQuickView(List<GameItem?> rewards, string operation)
    {
        try
        {
            // OfType removes the nulls that MaterialReward returns for unknown keys, and the
            // filter removes amounts of 0 or less.
            GetItemHandler.ShowItemsInView(rewards.OfType<GameItem>().Where(static item => item.amount > 0).ToList(), GetItemHandler.QuickView);
        }
        catch (Exception failure)
        {
            Log.Warning($"[CoreRuneUI] Core Rune {operation} succeeded, but its GetItemView could not be shown: {failure.Message}");
        }
    }

    /// <summary>
    /// Builds an item for display from the row's ID, using the ID as text for KEY instead of the
    /// key passed in. An unknown key is logged and gives null, so the other rewards can still be
    /// shown.
    /// </summary>
    private static RawItemSaveData? MaterialReward(string key, int amount)
    {
        if (RowOf(key) is { } row)
            return new RawItemSaveData { ID = row.ID, KEY = $"{row.ID}", amount = amount };

        Log.Warning($"[CoreRuneUI] Cannot show reward because RawItemData '{key}' is unavailable.");
        return null;
    }

    private static RawItemData? RowOf(string key) => GameDataManager.Instance.GetGameDataWithKey<RawItemData>(key);
}
