using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Items.Drops.Kinds;

/// <summary>A scroll for one kind of equipment.</summary>
public sealed class DropItemCurrency_UpgradeMaterial : DropItemCurrency
{
    /// <summary>What is no scroll changes nothing.</summary>
    public void SetUpgradeMaterialType(ItemType itemType)
    {
        if (!GetItemsData.TryGetCurrencyType(itemType, out var scroll) || !CurrencyItem.IsUpgradeMaterialCurrencyType(scroll))
            return;

        (CurrencyType, Look.IconSprite) = (scroll, GetItemsData.GetCurrencyIcon(scroll));
        RefreshLabel();
    }

    protected override void Collect()
    {
        Look.FlyToInventory();
        base.Collect();
    }
}
