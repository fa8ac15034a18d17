using System.Collections.Immutable;
using Velmoor.Engine.Assets;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Sections;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Offers;

/// <summary>The situation that asks for an offer. The names are stored, and sent to analytics.</summary>
public enum PopupBundleContextualCondition
{
    None = 0,
    CurrencyShortage = 1,
    RepeatedDeath = 2,
    ReturningPlayer = 3,
    MissionNearComplete = 4,
    HeroUnlocked = 5,
    CraftCompleted = 6,
    EquipmentMerged = 7,
    RareEquipmentAcquired = 8,
    FirstLogin = 10,
    UniversalCraftingMaterialShortage = 11,
}

public enum PopupBundleMenuButtonStyle
{
    PopupBundle = 0,
    ChapterBundle = 1,
}

/// <summary>An offer that comes by itself, as a popup, and then stays as a button for a while.</summary>
public sealed record PopupBundleData
{
    public const int DefaultMinimumCompletedMainMissionId = 5;
    public const float DefaultProactivePopupChance = 0.25f;

    private const string File = "settings/PopupBundles.json";

    [SharedByAllGames]
    private static readonly Lazy<ImmutableArray<PopupBundleData>> All = new(static () => [.. DesignFile.Read<PopupBundleData[]>(File)]);

    public static ImmutableArray<PopupBundleData> Shipped => All.Value;

    public required string Key { get; init; }

    /// <summary>What it was called before: records may still lie under these.</summary>
    public string[] LegacySaveKeys { get; init; } = [];

    // What it gives: a row of the catalogue, or else a present that the four fields after it describe
    public string IAPDataKey { get; init; } = "";
    public ContentType RewardContentType { get; init; } = ContentType.Bundle;
    public int RewardAmount { get; init; }
    public int RewardItemID { get; init; }
    public string RewardShopSaveKey { get; init; } = "";

    /// <summary>It exists once this mission lies behind the player; with 0, always.</summary>
    public int RequiredMainMissionId { get; init; } = DefaultMinimumCompletedMainMissionId;

    /// <summary>It comes when this mission is claimed.</summary>
    public int CompletedMainMissionId { get; init; }

    // The deed that brings it. DataID names the person, area, foe, upgrade or gate.
    public MissionObjective Objective { get; init; }
    public string DataID { get; init; } = "";
    public bool RequireEliteEnemy { get; init; }
    public int TargetValue { get; init; }

    /// <summary>For logins: negative is the very first, 0 is every one.</summary>
    public int RequiredOfflineHours { get; init; }

    // A chapter's offer comes with a waystone
    public string AreaKey { get; init; } = "";
    public bool RequireChapterWaystone { get; init; }
    public ChapterDifficulty ChapterDifficulty { get; init; }
    public int ChapterWaystoneIndexInArea { get; init; }

    // The popup
    public string PopupViewPath { get; init; } = "";
    public int PopupViewLayer { get; init; } = UILayers.Screens;
    public bool FadeOtherUIs { get; init; }
    public float PopChance { get; init; } = DefaultProactivePopupChance;

    /// <summary>It only gets its button.</summary>
    public bool SuppressProactivePopup { get; init; }

    public bool BypassProactivePopupThrottle { get; init; }

    // The button
    public bool HideMenuButton { get; init; }
    public PopupBundleMenuButtonStyle MenuButtonStyle { get; init; }
    public string MenuButtonIcon { get; init; } = "";

    // The situations that it answers; the higher priority wins
    public PopupBundleContextualCondition[] ContextualConditions { get; init; } = [];
    public CurrencyType[] ContextualCurrencyTypes { get; init; } = [];
    public bool ContextualPopupAvailableWithoutActivation { get; init; }
    public int ContextualPopupPriority { get; init; }

    // How long it stays
    public string TimerGameDataKey { get; init; } = "";
    public string MenuButtonTimerGameDataKey { get; init; } = "";
    public bool UnlimitedTime { get; init; }

    public string ProductKey => string.IsNullOrWhiteSpace(IAPDataKey) ? Key : IAPDataKey;

    /// <summary>What the checkout sells for it. Only a row has a price, so an offer without one is free, once.</summary>
    public IAPData Product => GetResolvedIAPData() ?? new IAPData
    {
        Key = ProductKey,
        StoreProductType = IAPData.FreePrice,
        ContentType = $"{RewardContentType}",
        Amount = RewardAmount,
        ItemID = RewardItemID,
        ShopSaveKey = RewardShopSaveKey,
        OneTimeOnly = true,
        IsAvailable = true,
    };

    public GameTimerData? Timer => Row<GameTimerData>(TimerGameDataKey);

    public GameTimerData? MenuButtonTimer => Row<GameTimerData>(GetResolvedMenuButtonTimerGameDataKey());

    /// <summary>Null when it has no end, or has never come.</summary>
    public long? SecondsLeft =>
        !UnlimitedTime && PopupBundleManager.ResolveSaveData(this) is { } save ? Timer?.GetRemainingTime(save.LastEventTime) : null;

    public IAPData? GetResolvedIAPData() => Row<IAPData>(IAPDataKey);

    public string GetResolvedMenuButtonTimerGameDataKey() =>
        string.IsNullOrWhiteSpace(MenuButtonTimerGameDataKey) ? TimerGameDataKey : MenuButtonTimerGameDataKey;

    public bool MatchesKey(string? key) =>
        !string.IsNullOrWhiteSpace(key)
        && (Key.Equals(key, StringComparison.OrdinalIgnoreCase) || LegacySaveKeys.Contains(key, StringComparer.OrdinalIgnoreCase));

    public bool SupportsContextualCondition(PopupBundleContextualCondition condition) =>
        condition != PopupBundleContextualCondition.None
        && (ContextualConditions.Contains(condition)
            || (condition == PopupBundleContextualCondition.CurrencyShortage && ContextualCurrencyTypes.Length > 0));

    public bool SupportsContextualCurrency(CurrencyType currency) => ContextualCurrencyTypes.Contains(currency);

    /// <summary>Whether its row of the catalogue says what it gives.</summary>
    public bool HasCentralizedRewards() => GetResolvedIAPData() is { } row && row.GetContentType() switch
    {
        _ when !string.IsNullOrWhiteSpace(row.RewardGetItemsData) => true,
        ContentType.Gems => row.GetResolvedAmount() > 0,
        ContentType.Hero => row.ItemID > 0,
        _ => !string.IsNullOrWhiteSpace(row.ShopSaveKey),
    };

    /// <summary>True for an offer that belongs to no chapter.</summary>
    public bool IsChapterUnlocked() =>
        !RequireChapterWaystone || ChapterBundleController.ChapterUnlockRule.Of(this).IsUnlocked(LevelSaveData.OfTier((int)ChapterDifficulty));

    /// <summary>Its row is switched on, and the player has not had it as often as it can be had.</summary>
    public bool IsOnSale() => Checkout.CanTake(Product);

    public bool IsRunningSince(long startTime) => UnlimitedTime || Timer?.HasPassed(startTime) == false;

    private static T? Row<T>(string key) where T : class, IGameData =>
        GameDataManager.IsInitialized && !string.IsNullOrWhiteSpace(key) ? GameDataManager.Instance.GetGameDataWithKey<T>(key) : null;

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() =>
        from offer in Shipped
        from mistake in (string?[])
        [
            Shipped.Count(other => other.MatchesKey(offer.Key)) > 1 ? "key: another offer has it too" : null,
            FindMissingRow<IAPData>("iapDataKey", offer.IAPDataKey),
            FindMissingRow<AreaData>("areaKey", offer.AreaKey),
            FindMissingRow<GameTimerData>("timerGameDataKey", offer.TimerGameDataKey),
            FindMissingRow<GameTimerData>("menuButtonTimerGameDataKey", offer.MenuButtonTimerGameDataKey),
            offer is { UnlimitedTime: false, TimerGameDataKey: "" } ? "expected timerGameDataKey or unlimitedTime" : null,
        ]
        where mistake is not null
        select $"{File}, offer \"{offer.Key}\", {mistake}";

    private static string? FindMissingRow<T>(string field, string key) where T : class, IGameData =>
        key.Length == 0 || ShippedTables.RowsOf<T>(typeof(T).Name).Any(row => row.Key == key)
            ? null
            : $"{field}: found \"{key}\", expected a key of {typeof(T).Name}";
}
