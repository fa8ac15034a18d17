using System.Text.RegularExpressions;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Rows;

/// <summary>An offer of the shop.</summary>
[Table("IAPData")]
public sealed class IAPData : IGameData, ICheckedRow
{
    public const string FreePrice = "Free";

    private const string SingleRewardPrefix = "Single_";
    private const string TitlePrefix = "ShopRelated/Offer_";

    public int ID { get; init; }

    [Term(TitlePrefix)]
    public string Key { get; init; } = "";

    public string ProductID { get; init; } = "";

    /// <summary>The price: "Free", or a single reward such as "Single_Gems_50" that is taken instead of given.</summary>
    public string StoreProductType { get; init; } = "";

    /// <summary>What it gives: the key of a reward row, or a single reward such as "Single_Gems_50".</summary>
    [RewardKey]
    public string RewardGetItemsData { get; init; } = "";

    /// <summary>Gold in its price is minutes of play: see <see cref="MinuteOfPlay"/>.</summary>
    public bool InMinutes { get; init; }

    public bool OneTimeOnly { get; init; }
    public string ShopSaveKey { get; init; } = "";

    [OneOf(typeof(ContentType))]
    public string ContentType { get; init; } = "";

    public int Amount { get; init; }

    /// <summary>The hero that it brings.</summary>
    public int ItemID { get; init; }

    public bool IsAvailable { get; init; }

    [OneOf(typeof(IAPPurchaseRefreshPeriod))]
    public string PurchaseRefreshPeriod { get; init; } = "";

    /// <summary>The timer that says how long the offer stands.</summary>
    [KeyOf(typeof(GameTimerData))]
    public string DurationTimerKey { get; init; } = "";

    public string EntitlementEffects { get; init; } = "";

    [RewardKey]
    public string DailyRewardGetItemsData { get; init; } = "";

    [MadeFrom]
    public string DailyRewardPopUpPath { get; init; } = "";

    public ContentType GetContentType() => Names.Parse<ContentType>(ContentType);
    public IAPPurchaseRefreshPeriod GetPurchaseRefreshPeriod() => Names.Parse<IAPPurchaseRefreshPeriod>(PurchaseRefreshPeriod);
    public bool GetOneTimeOnlyResolved() => OneTimeOnly || GetContentType() == Shop.ContentType.RemoveAds;
    public bool HasDuration() => !string.IsNullOrWhiteSpace(DurationTimerKey);
    public bool HasDailyReward() => !string.IsNullOrWhiteSpace(DailyRewardGetItemsData);

    public string GetShopSaveKeyResolved()
    {
        if (!string.IsNullOrWhiteSpace(ShopSaveKey))
            return ShopSaveKey;
        return GetContentType() == Shop.ContentType.RemoveAds ? "removeads" : Key;
    }

    /// <summary>How much the offer gives, where it gives one thing; otherwise 0.</summary>
    public int GetResolvedAmount()
    {
        if (Amount > 0)
            return Amount;
        if (TryParseSingleRewardKey(RewardGetItemsData, out _, out var amount))
            return amount;
        if (string.IsNullOrWhiteSpace(RewardGetItemsData) || !GameDataManager.IsInitialized)
            return 0;
        var rewards = GetItemsData.FetchGetItemList(GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(RewardGetItemsData)?.GetItems);
        return rewards is [var only] ? Math.Max(1, only.value) : 0;
    }

    /// <summary>Every row of the table has a term. A popup's own present may do without: "Lost_VIPTicket" reads "Lost VIPTicket".</summary>
    public string GetTitle() => Terms.Find(TitlePrefix + Key)
        ?? Regex.Replace(Regex.Replace(Key, "PopupBundleData$", "").Replace('_', ' '), @"(?<=[^\s\p{Lu}])\p{Lu}", " $0");

    /// <summary>The items that it gives. A hero, a ticket and a round have none.</summary>
    public List<GetItem> GetRewards() => ReadReward(RewardGetItemsData)
        ?? (GetContentType() == Shop.ContentType.Gems ? [new GetItem { itemType = ItemType.Gems, value = GetResolvedAmount() }] : []);

    public List<GetItem> GetDailyRewards() => ReadReward(DailyRewardGetItemsData) ?? [];

    /// <summary>What its card and its question show: of a round, what comes each day.</summary>
    public List<GetItem> GetShownRewards() => HasDailyReward() ? GetDailyRewards() : GetRewards();

    /// <summary>Says what cards can't; empty where there is nothing to add.</summary>
    public string GetNote() => Terms.Find("Shop/Note_" + Key) ?? "";

    public bool TryGetPrice(out CurrencyType currency, out int amount)
    {
        (currency, amount) = (CurrencyType.Gold, 0);
        if (StoreProductType == FreePrice)
            return true;
        if (!TryParseSingleRewardKey(StoreProductType, out var kind, out amount) || amount < 1 || !GetItemsData.TryGetCurrencyType(kind, out currency))
            return false;

        if (InMinutes && currency == CurrencyType.Gold)
            amount = MinuteOfPlay.Gold(amount);
        return true;
    }

    public string? FindMistake() =>
        TryGetPrice(out _, out _) ? null : $"StoreProductType: found \"{StoreProductType}\", expected Free or a price such as Single_Gems_50";

    /// <summary>Reads "Single_Gems_50". Also true when the kind is unheard of, and then None.</summary>
    public static bool TryParseSingleRewardKey(string? rewardKey, out ItemType kind, out int amount)
    {
        kind = ItemType.None;
        amount = 0;
        rewardKey = rewardKey?.Trim() ?? "";
        if (!rewardKey.StartsWith(SingleRewardPrefix, StringComparison.OrdinalIgnoreCase)
            || rewardKey[SingleRewardPrefix.Length..].Split(['_', '-'], StringSplitOptions.RemoveEmptyEntries) is not [var name, var number, ..]
            || !int.TryParse(number, out amount))
            return false;

        amount = Math.Max(0, amount);
        kind = name.ToLowerInvariant() switch
        {
            "gem" => ItemType.Gems,
            "coins" => ItemType.Gold,
            _ => Names.Parse<ItemType>(name),
        };
        return true;
    }

    private List<GetItem>? ReadReward(string key)
    {
        if (TryParseSingleRewardKey(key, out var kind, out var amount))
            return [new GetItem { itemType = kind, value = amount }];
        return GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(key) is { } reward ? GetItemsData.FetchGetItemList(reward.GetItems) : null;
    }
}
