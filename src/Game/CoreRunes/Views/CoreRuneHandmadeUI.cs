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
    private const float NoticeSeconds = 1.5f;

    public static Sprite? GetFamilyIcon(CoreRuneFamily family) => family.GetIcon();

    public static Sprite? GetRuneIcon(CoreRuneSaveData? rune) => GetFamilyIcon(rune?.Family ?? CoreRuneFamily.None);

    public static Sprite? GetRawItemIcon(string key) => RowOf(key).GetIcon();

    public static int GetRawItemRarity(string key) => RowOf(key).Rarity;

    public static string FormatRuneDisplayName(CoreRuneSaveData? rune) =>
        rune?.GetCoreAffix() is { } core ? CoreRuneDisplayText.GetDisplayName(core.Key) : CoreRuneLocalization.Ui("NoCoreAffix", "No core affix");

    public static string FormatRuneTypeName(CoreRuneSaveData rune) =>
        $"{CoreRuneLocalization.GetFamilyName(rune.Family)} {CoreRuneLocalization.Ui("CoreRunes", "Core Runes")}";

    public static string FormatAffix(AffixSave? affix) =>
        string.IsNullOrWhiteSpace(affix?.Key) ? "--" : CoreRuneDisplayText.ColorizeNumbers(CoreRuneDisplayText.GetDescription(affix));

    public static string FormatRequiredAmount(long owned, long needed) => $"{owned:N0}/{needed:N0}".RedIf(owned < needed);

    public static string FormatMaterialCost(string spriteName, long owned, long needed) =>
        $"{spriteName.AsSpriteTag()} {FormatRequiredAmount(owned, needed)}";

    public static string FormatNeededCost(long needed, long owned) => $"{needed:N0}".RedIf(owned < needed);

    public static HeroSaveData? GetLeaderHeroSave() => SaveHandler.IsInitialized ? HeroSaveData.Find(PartySaveData.GetPartySaveData().LeaderHeroID) : null;

    public static bool IsWornByLeader(CoreRuneSaveData rune) => GetLeaderHeroSave()?.EquippedCoreRuneKey == rune.KEY;

    public static string ToPlayerMessage(Exception failure)
    {
        return failure switch
        {
            CoreRuneResourceShortageException lack => FormatResourceShortage(lack.Shortage),
            _ when Says("Not enough") => CoreRuneLocalization.Error("NotEnoughResources", "Not enough resources."),
            _ when Says("At least one support") => CoreRuneLocalization.Error("KeepOneUnlocked", "At least one support affix must remain unlocked."),
            _ when Says("at most three") => CoreRuneLocalization.Error("MaxThreeLocked", "A maximum of three support affixes can be locked."),
            _ when Says("leader hero") => CoreRuneLocalization.Error("LeaderNotFound", "The current leader hero could not be found."),
            _ when string.IsNullOrWhiteSpace(failure.Message) => CoreRuneLocalization.Error("OperationFailedRetry", "The operation failed. Please try again."),
            _ => failure.Message,
        };

        bool Says(string words) => failure.Message.Contains(words, StringComparison.OrdinalIgnoreCase);
    }

    public static string FormatResourceShortage(CoreRuneResourceShortage shortage)
    {
        var sentence = CoreRuneLocalization.Get("HintMessage/NotEnough", "Not enough {0}.", CoreRuneLocalization.GetResourceName(shortage.ResourceKey));
        return $"{sentence} ({shortage.AvailableAmount:N0}/{shortage.RequiredAmount:N0})";
    }

    public static string FormatResourceShortages(IEnumerable<CoreRuneResourceShortage> shortages) =>
        string.Join("  ", shortages.Select(FormatResourceShortage));

    public static void ShowNotice(string text) => HintViewManager.PlayRawMessage(text, NoticeSeconds);

    public static void ShowRawItemReward(string key, int amount) => ShowRewards([Material(key, amount)]);

    public static void ShowSalvageRewards(CoreRuneDisenchantResult result) => ShowRewards(
    [
        Material(CoreRuneTransactionService.CoreMemoryKey, result.CoreMemory),
        Material(CoreRuneTransactionService.RuneDustKey, result.RuneDust),
        new CurrencyItem { currencyType = CurrencyType.Gold, amount = result.Gold },
    ]);

    private static void ShowRewards(List<GameItem> items) => GetItemHandler.ShowItemsInView(items.FindAll(static item => item.amount > 0), GetItemHandler.QuickView);

    private static RawItemSaveData Material(string key, int amount) => new() { ID = RowOf(key).ID, KEY = $"{RowOf(key).ID}", amount = amount };

    private static RawItemData RowOf(string key) => GameDataManager.Instance.GetGameDataWithKey<RawItemData>(key) ?? throw new CoreRuneRawItemDefinitionMissingException(key);
}
