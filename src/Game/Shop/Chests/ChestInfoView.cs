using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Chests;

/// <summary>Lists all that a chest may hold, each with its chance.</summary>
public sealed class ChestInfoView : PopUpView
{
    public required Label ChestTitle { get; init; }
    public required VirtualGrid Grid { get; init; }

    public static void Open(string sourceKey, string chestTitle)
    {
        if (UIController.IsShowing(nameof(ChestInfoView)))
            return;

        if (UIController.PopupUI(Template.Named(nameof(ChestInfoView)), UILayers.Details) is { } popup)
            popup.Get<ChestInfoView>().Populate(sourceKey, chestTitle);
        else
            Log.Warning("[ShopView] Could not open 'ChestInfoView'.");
    }

    public void Populate(string sourceKey, string chestTitle)
    {
        ChestTitle.Text = string.IsNullOrWhiteSpace(chestTitle) ? sourceKey : chestTitle;
        if (GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(sourceKey) is not { } chest)
        {
            Log.Warning($"[ChestInfoView] Could not find GetItemsData '{sourceKey}'.");
            return;
        }

        var entries = ChestPoolEntry.BuildEntries(chest);
        Grid.Fill(entries.Count, () => ContentPanel.Add(Grid.Object), (panel, index) => panel.Show(entries[index]));
    }

    [Template(nameof(ChestInfoView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "", isFull: true);
        window.Text("Shop/Chances", "Note", Letters.Centered, Palette.FadedInk);
        var content = ScrollPane.Hollow(window.Object, "Contents").Object.AddChild("ContentGridRoot", new GridLayout
        {
            CellSize = new Vector2(414f, 132f), // two in portrait, three in a wide window
            Spacing = new Vector2(9f),
            Padding = new Margins(9f, 18f),
            Alignment = Spot.Top,
        });
        var grid = ScrollPane.Attach(content.Object.Add(new VirtualGrid { Grid = content }));
        window.AsPopup(new ChestInfoView { ChestTitle = window.Title, Grid = grid });
    }

    private sealed class ContentPanel : Component
    {
        public required ItemCardReference Card { get; init; }
        public required Label ItemTitle { get; init; }
        public required Label Chance { get; init; }

        public void Show(ChestPoolEntry entry)
        {
            Object.Name = "ChestContentPanel_" + entry.Key.Replace('/', '_').Replace('\\', '_').Replace(':', '_');
            Card.Show(entry.Look);
            (ItemTitle.Text, Chance.Text) = (entry.Look.Name, ChestPoolEntry.FormatProbability(entry.Probability));
            ItemTitle.Color = Chance.Color = entry.Look.Rarity == 0 ? Palette.Ink : Palette.RarityInk(entry.Look.Rarity);
        }

        public static ContentPanel Add(SceneObject grid)
        {
            var row = new ListRow(grid, "ChestContentPanel", icon: null, title: "", note: "");
            row.Title.Style = row.Title.Style with { Size = 30f };
            var card = row.ItemCard("EquipmentTypeIcon", 102f);
            card.Object.SiblingIndex = 0;
            return row.Object.Add(new ContentPanel { Card = card, ItemTitle = row.Title, Chance = row.Note! });
        }
    }
}
