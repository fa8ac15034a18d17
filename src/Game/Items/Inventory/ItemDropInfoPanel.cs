using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Inventory;

/// <summary>One place where a material is found, with the foes that drop it there.</summary>
internal static class ItemDropInfoPanel
{
    private const float PortraitSide = 108f;

    public static void Add(Pane list, ItemDropSource source)
    {
        if (source.IsCrafting)
        {
            list.ListRow("Crafting", "Crafting", "Crafting/Title", "Inventory/Crafted");
            return;
        }

        var row = list.Panel(source.AreaKeys[0], padding: 18f).Row(alignment: Spot.Left);
        row.Icon(Icons.Find("AreaView/" + source.IconPath), 120f, "Region");
        var lines = row.Column("Lines", alignment: Spot.Left);
        lines.Box.FlexibleWidth = 1f;
        lines.Text(string.Join(", ", source.AreaKeys.Select(AreaData.GetTranslatedAreaName)), "Title", Letters.Text with { Weight = 900 });
        if (source.CharacterKeys.Count == 0)
            return;

        var cards = new GridLayout { CellSize = new Vector2(PortraitSide), Spacing = new Vector2(12f), Columns = 5 };
        var foes = Kit.In(lines.Object.AddChild("Enemies", cards).Object);
        foreach (var key in source.CharacterKeys)
        {
            if (Icons.Find("EnemyPortraits/" + key) is { } portrait)
                foes.Panel("Enemy_" + key, Palette.Frame with { Radius = 24f, EdgeWidth = 4f }, padding: 6f).Icon(portrait, PortraitSide - 12f);
            else
                Log.Warning($"[ItemDropInfoPanel] Missing enemy portrait for '{key}'.");
        }
    }
}
