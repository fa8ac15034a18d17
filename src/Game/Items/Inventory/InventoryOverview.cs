using Velmoor.Game.CoreRunes;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Inventory;

/// <summary>All that the player holds: currencies, then materials from the rarest down.</summary>
public sealed class InventoryOverview : PopUpView
{
    private List<InventoryEntry> _entries = [];

    public required CardGrid Cards { get; set; }
    public required SceneObject Tip { get; set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        RawItemSaveData.OnSaveDataChanged += RefreshView;
        CurrencySaveData.OnAmountChanged += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        RawItemSaveData.OnSaveDataChanged -= RefreshView;
        CurrencySaveData.OnAmountChanged -= RefreshView;
        base.OnDeactivated();
    }

    public static List<InventoryEntry> ListEntries()
    {
        var currencies =
            from currency in Enum.GetValues<CurrencyType>()
            where currency != CurrencyType.Stamina
            select new InventoryEntry(ItemLook.Of(currency), Wallet.Amount(currency), currency);
        var materials =
            from record in SaveHandler.GetAll<RawItemSaveData>()
            let row = GameDataManager.Instance.GetGameDataWithID<RawItemData>(record.ID)
            where row is not null && (CoreRuneFeature.IsEnabled || !CoreRuneFeature.IsMaterialId(row.ID))
            orderby row.Rarity descending, row.ID
            select new InventoryEntry(ItemLook.Of(row), record.amount, RawItem: row);
        return [.. currencies.Concat(materials).Where(static entry => entry.Amount > 0)];
    }

    private void RefreshView()
    {
        _entries = ListEntries();
        Tip.Active = _entries.Count > 0;
        Cards.Fill(_entries.Count, ShowEntry, emptyTerm: "Inventory/Empty");
    }

    private void ShowEntry(Card card, int index)
    {
        var (look, amount, _, material) = _entries[index];
        if (look.Icon is null) // a downloaded table may name one that the game lacks
        {
            var (name, type) = material is null ? (look.Name, "Currency") : (material.Key, "RawItem");
            Log.Error($"[InventoryOverview] Missing icon for item '{name}' of type '{type}'.");
        }

        card.Item = look.Name;
        card.Show(look.Icon, look.Rarity, "x" + amount.CompactAbbreviate());
    }

    private void TellAbout(int index)
    {
        var entry = _entries[index];
        if (entry.RawItem is { } material)
            ItemInfoView.Show(material, entry.Amount);
        else
            ItemInfoView.Show(entry.Currency, entry.Amount);
    }

    [Template(nameof(InventoryOverview))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Inventory/Title", isFull: true);
        var view = window.AsPopup(new InventoryOverview
        {
            Cards = window.Cards("Things"),
            Tip = window.Text("Inventory/Tip", style: Letters.Centered, color: Palette.FadedInk).Object,
        });
        view.Cards.OnTapped.Wire(view.TellAbout);
    }

    /// <param name="Currency">Counts where <paramref name="RawItem"/> is null.</param>
    public sealed record InventoryEntry(ItemLook Look, long Amount, CurrencyType Currency = default, RawItemData? RawItem = null);
}
