using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Shop.Rows;

namespace Velmoor.Game.Shop.Products;

/// <summary>Writes what an offer holds: that of its own key, else that of the product button which it belongs to.</summary>
public abstract class OfferText : Component
{
    public string IAPDataKey { get; set; } = "";

    /// <summary>Null takes the one on this object or above it.</summary>
    public IAPHandler? IAPHandler { get; set; }

    protected override void OnActivated() => Refresh();

    public void SetIAPDataKey(string key, bool refresh = true)
    {
        IAPDataKey = key;
        if (refresh)
            Refresh();
    }

    public abstract void Refresh();

    protected IAPData? ResolveIAPData() => GameDataManager.Instance.GetGameDataWithKey<IAPData>(IAPDataKey)
        ?? (IAPHandler ??= Object.FindInParents<IAPHandler>(includeInactive: true))?.GetIAPData();

    /// <summary>An ID below 1 and a blank key fit every item.</summary>
    protected static bool IsSameItem(int itemID, string itemKey, GetItem entry) =>
        (itemID < 1 || itemID == entry.itemID)
        && (string.IsNullOrWhiteSpace(itemKey) || itemKey.Equals(entry.itemKey, StringComparison.OrdinalIgnoreCase));
}
