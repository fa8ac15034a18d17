using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Items.Trade.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Trade;

/// <summary>One offer or request of a board: what it takes, what it gives, and the exchange itself.</summary>
public sealed class Deal(AuctionHouseData row, AuctionItemSaveData record)
{
    public AuctionHouseData Row => row;
    public AuctionItemSaveData Record => record;
    public bool IsOpen => AuctionHouseManager.IsOpen(record);

    // Both go by key: the number 0 is a row of its own, and can't stand for one that is missing.
    public GetItem Cost { get; } = new() { itemType = row.GetCostItemType(), itemKey = row.GetCostItemKey(), value = row.CostAmount };
    public GetItem Result { get; } = new() { itemType = row.GetResultItemType(), itemKey = row.Result_ItemKey, value = row.ResultAmount };

    /// <summary>How much of the cost the player could give.</summary>
    public long Owned =>
        row.TryGetCostCurrencyType(out var currency) ? Wallet.Amount(currency)
        : Cost.itemType == ItemType.RawItem ? RawItemSaveData.GetAmount(row.GetCostItemKey())
        : FindSparePieces().Count;

    /// <summary>Tells the player what is missing.</summary>
    public bool CheckCost()
    {
        if (row.TryGetCostCurrencyType(out var currency))
            return Wallet.CheckPrice(currency, row.CostAmount);

        var isEnough = Owned >= row.CostAmount;
        if (!isEnough)
            HintViewManager.PlayMessage("NotEnough", ItemLook.Of(Cost).Name);
        return isEnough;
    }

    /// <summary>Pays, counts and grants in one frame, so that all is stored together or not at all.</summary>
    public bool TryMake()
    {
        if (!IsOpen || !CheckCost())
            return false;
        if (!GetItemHandler.CanGrant(Result))
        {
            Log.Warning($"[AuctionPanel] The result of '{row.Key}' cannot be granted.");
            return false;
        }

        Pay();
        AuctionHouseManager.MarkAuctionCompleted(record, row);
        var entries = ItemLook.PieceOf(Result) is null ? 1 : row.ResultAmount; // an entry of equipment gives one piece, whatever its count
        GetItemHandler.GetItemsFromCode([.. Enumerable.Repeat(Result, entries)], GetItemHandler.NoView);
        return true;
    }

    private void Pay()
    {
        if (row.TryGetCostCurrencyType(out var currency))
            Wallet.Take(currency, row.CostAmount);
        else if (Cost.itemType == ItemType.RawItem)
            Wallet.TakeMaterials((row.GetCostItemKey(), row.CostAmount));
        else
            FindSparePieces()[..row.CostAmount].ForEach(piece => piece.Salvage());
    }

    private List<UniqueEquipmentSaveData> FindSparePieces() => ItemLook.PieceOf(Cost) is { } kind
        ? SaveHandler.GetAll<UniqueEquipmentSaveData>().FindAll(piece => piece.ID == kind.ID && !piece.IsWorn && !piece.Favourited)
        : [];
}
