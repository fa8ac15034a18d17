using System.Security.Cryptography;
using System.Text;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items.Trade.Records;

namespace Velmoor.Game.Items.Rows;

/// <summary>An offer of the trade boards: this for that.</summary>
[Table("AuctionHouseData")]
public sealed class AuctionHouseData : IGameData, ICheckedRow
{
    public int ID { get; init; }

    /// <summary>Kind, area and name, joined by "-". The area "Common" is everywhere.</summary>
    public string Key { get; init; } = "";

    /// <summary>Older rows have the key of a material here, and no key of its own.</summary>
    public string Cost_ItemType { get; init; } = "";

    [KeyOf(typeof(RawItemData), typeof(EquipmentData))]
    public string Cost_ItemKey { get; init; } = "";

    [Within(1)]
    public int CostAmount { get; init; }

    [KeyOf(typeof(RawItemData), typeof(EquipmentData))]
    public string Result_ItemKey { get; init; } = "";

    [ItemKind]
    public string Result_ItemType { get; init; } = "";

    [Within(1)]
    public int ResultAmount { get; init; }

    /// <summary>How often a board offers it; 0 is without end.</summary>
    public int Limited { get; init; }

    public float Weight { get; init; }

    /// <summary>Comes before anything is drawn.</summary>
    public bool MustShow { get; init; }

    public string OverrideTitleKey { get; init; } = "";

    /// <summary>B, A, S or S+.</summary>
    public string Ranking { get; init; } = "";

    public bool? IsAvailable { get; init; }

    /// <summary>A request as if it were a row, so that screens treat both alike.</summary>
    public static AuctionHouseData FromRandomRequest(AuctionItemSaveData request) => new()
    {
        ID = request.ID,
        Key = $"Request-{request.AreaKey}-Random",
        Cost_ItemType = request.CostItemType,
        Cost_ItemKey = request.CostRawItemKey,
        CostAmount = request.CostAmount,
        Result_ItemType = request.RewardItemType,
        Result_ItemKey = request.RewardRawItemKey,
        ResultAmount = request.RewardAmount,
        Ranking = request.DisplayRank,
    };

    public bool IsRequest() => GetKeyPart(0) == "Request";
    public string GetAreaKey() => GetKeyPart(1);
    public string GetKeyPart(int index) => Key.Split('-').ElementAtOrDefault(index) ?? "";
    public bool IsAvailableForRoll() => IsAvailable ?? true;
    public string GetCostItemKey() => Cost_ItemKey.Length > 0 ? Cost_ItemKey : Cost_ItemType;

    public ItemType GetCostItemType() => GetItemsData.ParseItemType(Cost_ItemType) is var type and not ItemType.None ? type
        : FindCostMaterial() is null ? ItemType.None : ItemType.RawItem;

    public bool TryGetCostCurrencyType(out CurrencyType currency) => GetItemsData.TryGetCurrencyType(GetCostItemType(), out currency);

    /// <summary>The number of the currency or of the material's row; 0 without any.</summary>
    public int GetCostItemID() => TryGetCostCurrencyType(out var currency) ? (int)currency : FindCostMaterial()?.ID ?? 0;

    public ItemType GetResultItemType() => GetItemsData.ParseItemType(Result_ItemType);

    /// <summary>The number of the currency, or of the row of what is given; 0 without any.</summary>
    public int GetResultItemID() => GetResultItemType() switch
    {
        var type when GetItemsData.TryGetCurrencyType(type, out var currency) => (int)currency,
        ItemType.UniqueEquipment or ItemType.MonthlyUniqueEquipment or ItemType.Mount or ItemType.MonthlyMount =>
            Find<EquipmentData>(Result_ItemKey)?.ID ?? 0,
        ItemType.RawItem => Find<RawItemData>(Result_ItemKey)?.ID ?? 0,
        _ => 0,
    };

    /// <summary>Tells offers apart by what they say, so that saves still know one whose row has got another number or weight.</summary>
    public string GetOfferSignatureKey()
    {
        object[] fields =
        [
            IsRequest() ? 1 : 0, GetAreaKey(), Key, GetCostItemKey(), CostAmount, Result_ItemType, Result_ItemKey, ResultAmount,
            Limited, MustShow ? 1 : 0, OverrideTitleKey, Ranking,
        ];
        var text = string.Join('|', fields.Select(static value => Convert.ToString(value)));
        return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
    }

    public string? FindMistake() => Cost_ItemType.Length > 0 && GetCostItemType() == ItemType.None
        ? $"Cost_ItemType: found \"{Cost_ItemType}\", expected a kind of thing such as Gold, or the key of a material"
        : null;

    private RawItemData? FindCostMaterial() => Find<RawItemData>(GetCostItemKey());

    private static T? Find<T>(string key) where T : class, IGameData =>
        key.Length > 0 && GameDataManager.IsInitialized ? GameDataManager.Instance.GetGameDataWithKey<T>(key) : null;
}
