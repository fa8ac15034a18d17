namespace Velmoor.Game.Items.Drops.Kinds;

/// <summary>A drop that goes into the wallet.</summary>
public class DropItemCurrency : DropItem
{
    private string _labelPrefix = "";

    public CurrencyType CurrencyType { get; set; }
    public int Amount { get; set; }

    protected override (string Key, int Amount)? Loot => ($"{CurrencyType}", Amount);

    public override void Initialize(string prefix, int amount)
    {
        (_labelPrefix, Amount) = (prefix, amount);
        base.Initialize(prefix, amount);
        RefreshLabel();
    }

    public bool CanMergeWith(DropItemCurrency other) =>
        other != this && other.Exists() && other.CurrencyType == CurrencyType && other.IsGiven == IsGiven && other.IsKept == IsKept
        && IsDropItemLanded && other.IsDropItemLanded && !IsPickUpTriggered && !other.IsPickUpTriggered;

    public void MergeAmountFrom(DropItemCurrency other)
    {
        if (!CanMergeWith(other))
            return;

        Amount = int.CreateSaturating((long)Amount + other.Amount);
        RefreshLabel();
    }

    /// <summary>A single one shows only its name.</summary>
    public void RefreshLabel() => Look.Write(_labelPrefix, Amount > 1 ? Amount : 0);

    protected override void Give() => ItemSystem.GetCurrency(CurrencyType, Amount);
}
