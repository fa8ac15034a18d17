/*
 * Offers two buttons that change how the bag is sorted, by type or rarity and up or down. The
 * choice lives in the device's preferences and not in fields, so Type and Direction read it
 * afresh. Store writes it, then tells the listeners, then redraws the buttons.
 */
using Velmoor.Engine.Storage;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>Chooses the order of the bag, which this device remembers.</summary>
public sealed class SortButtons : Component
{
    private const string DirectionKey = "UniqueEquipmentSortDirection";
    private const string TypeKey = "UniqueEquipmentSortType";

    public required Label FilterTypeText { get; init; }
    public required Image Arrow { get; init; }

    public EventList OnChanged { get; } = new();

    /// <summary>
    /// Descending until the player chooses. The enum is stored as its number, so renumbering its
    /// members would change the meaning of choices already stored.
    /// </summary>
    public SortDirection Direction => (SortDirection)Preferences.GetInt(DirectionKey, (int)SortDirection.Descending);
    public SortType Type => (SortType)Preferences.GetInt(TypeKey, (int)SortType.ByType);

    protected override void OnActivated() => UpdateSortUI();

    private void ToggleSortDirection() =>
        Store(DirectionKey, (int)(Direction == SortDirection.Ascending ? SortDirection.Descending : SortDirection.Ascending));

    /// <summary>
    /// Switches between two types only. A stored BySocketCount is still shown by its name, and the
    /// next tap turns it into ByType.
    /// </summary>
    private void ToggleSortType() => Store(TypeKey, (int)(Type == SortType.ByType ? SortType.ByRarity : SortType.ByType));

    private void Store(string key, int value)
    {
        // Written before OnChanged, because the listening screen reads Type and Direction back
        // from the preferences.
        Preferences.SetInt(key, value);
        Preferences.Save();
        OnChanged.Invoke();
        UpdateSortUI();
    }

    private void UpdateSortUI()
    {
        Arrow.Sprite = Direction == SortDirection.Ascending ? "ArrowUp" : "ArrowDown";
        LocalizedText.Write(FilterTypeText, Type switch
        {
            SortType.ByRarity => "EquipmentView_SortByRarity",
            SortType.BySocketCount => "EquipmentView_SortBySocketCount",
            _ => "EquipmentView_SortByType",
        });
    }

    internal static SortButtons Add(Pane row)
    {
        var type = row.Button("SortType", "EquipmentView_SortByType", Meaning.Plain, "Sort").Sized(300f, 96f);
        var direction = row.Button("SortDirection", "", Meaning.Plain, "ArrowDown").Sized(102f, 96f);
        var sort = row.Object.Add(new SortButtons { FilterTypeText = type.Caption!, Arrow = direction.Object.GetInChildren<Image>() });
        type.OnClick.Wire(sort.ToggleSortType);
        direction.OnClick.Wire(sort.ToggleSortDirection);
        return sort;
    }
}
