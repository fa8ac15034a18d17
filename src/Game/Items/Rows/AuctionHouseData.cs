using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Items.Rows;

/// <summary>An offer of the trade boards: this for that.</summary>
[Table("AuctionHouseData")]
public sealed class AuctionHouseData : IGameData
{
    public int ID { get; init; }

    /// <summary>Kind, area and name, joined by "-". The area "Common" is everywhere.</summary>
    public string Key { get; init; } = "";

    /// <summary>Older rows have the key of a material here, and no key of its own.</summary>
    [ItemKind]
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

    public bool IsRequest() => GetKeyPart(0) == "Request";
    public string GetAreaKey() => GetKeyPart(1);
    public string GetKeyPart(int index) => Key.Split('-').ElementAtOrDefault(index) ?? "";
    public bool IsAvailableForRoll() => IsAvailable ?? true;
    public string GetCostItemKey() => Cost_ItemKey.Length > 0 ? Cost_ItemKey : Cost_ItemType;
    public ItemType GetResultItemType() => GetItemsData.ParseItemType(Result_ItemType);
}
