using Velmoor.Game.Gear.Inventory;

namespace Velmoor.Game.Items.Purchases;

/// <summary>Buys a chest and opens it, without a question.</summary>
public sealed class PurchaseWithCurrency_Chests : PurchaseWithCurrency
{
    public required GetItemHandler GetItemHandler { get; set; }

    public override void Purchase()
    {
        if (TryPurchaseOverride() || InventoryControllerBase.UniqueInventoryIsFull())
            return;
        if (!GetItemHandler.CheckReward() || !Wallet.TryPay(CurrencyType, AmountNeed))
            return;

        GetItemHandler.GetItemsWithRewardBurst();
        NotifyPurchaseSucceeded();
    }
}
