using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Trade.Records;

/// <summary>One slot of a board. An offer only names its row; a request carries its own price and reward.</summary>
[SavedIn("AuctionItems")]
public sealed class AuctionItemSaveData : ISaveDataInstance
{
    public string HouseKey = "";
    public string AreaKey = "";
    public bool IsRequest;
    public int SlotIndex = -1;
    public int ID;
    public bool Purchased;
    public string TitleKey = "";
    public bool IsRandomAuction;
    public string CostItemType = nameof(ItemType.RawItem);
    public string CostRawItemKey = "";
    public int CostAmount;
    public string RewardItemType = "";
    public string RewardRawItemKey = "";
    public int RewardAmount;
    public string DisplayRank = "";
    public string RegionKey = "";
    [Moment] public long PickedAtTime;

    public string KEY { get; set; } = "";

    /// <returns>Null for an offer that has left the table.</returns>
    public AuctionHouseData? GetOfferData() =>
        IsRandomAuction ? AuctionHouseData.FromRandomRequest(this) : GameDataManager.Instance.GetGameDataWithID<AuctionHouseData>(ID);
}
