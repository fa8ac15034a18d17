namespace Velmoor.Game.Items.Purchases;

/// <summary>A purchase that is paid in gems.</summary>
public sealed class PurchaseWithGem : PurchaseWithCurrency
{
    public PurchaseWithGem() => CurrencyType = CurrencyType.Gem;

    public int GemCost { get => AmountNeed; set => AmountNeed = value; }
}
