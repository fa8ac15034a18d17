using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;

namespace Velmoor.Game.Shop.Chests;

/// <summary>Shows a chest's key button while there are keys for it, and another in its place while there are not.</summary>
public sealed class ChestKeysManager : Component
{
    public required PurchaseButton PurchaseButton { get; init; }
    public required PurchaseButton DefaultPurchaseButton { get; init; }
    public CurrencyType CurrencyType { get; set; }
    public int AmountNeed { get; set; } = 1;

    protected override void OnActivated()
    {
        CurrencySaveData.OnAmountChanged += SetView;
        SetView();
    }

    protected override void OnDeactivated() => CurrencySaveData.OnAmountChanged -= SetView;

    public void SetView()
    {
        var hasKeys = Wallet.Amount(CurrencyType) >= AmountNeed;
        (PurchaseButton.Object.Active, DefaultPurchaseButton.Object.Active) = (hasKeys, !hasKeys);
        var shown = hasKeys ? PurchaseButton : DefaultPurchaseButton;
        shown.SetCost(CurrencyType, AmountNeed, showCost: true, highlightCurrentWhenInsufficient: true);
    }
}
