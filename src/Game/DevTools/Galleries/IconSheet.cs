/*
 * Lays out icons in a grid, with three cards of different size and rarity for an icon. All groups
 * the icon files by folder and adds the portraits, Pages cuts such a list into templates of one
 * page, and Build fills a page when its template is instantiated.
 */
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>
/// Icons on cards of every rarity, as large and as small as screens show them: <c>icons:items</c> is a folder,
/// <c>icons:items/2</c> its second page, <c>icons:portraits</c> is everybody.
/// </summary>
internal static class IconSheet
{
    private const int InARow = 4;
    private const int OnAPage = 11 * InARow;

    private static readonly (Spot Spot, float Side)[] Cards = [(Spot.Left, 150f), (Spot.TopRight, 100f), (Spot.BottomRight, 64f)];

    [TemplateFamily]
    private static IEnumerable<Template> All()
    {
        // The second part of the path is the folder: icons/items/Gem.svg becomes Gem under items.
        var folders = Content.List("icons", ".svg").GroupBy(file => file.Split('/')[1], file => Path.GetFileNameWithoutExtension(file));
        return folders.SelectMany(folder => Pages(folder.Key, folder)).Concat(Pages("portraits", RecipeBook.NamesIn("people")));
    }

    private static IEnumerable<Template> Pages(string name, IEnumerable<string> icons) =>
        icons.Chunk(OnAPage)
            .Select((page, i) => new Template(i == 0 ? $"icons:{name}" : $"icons:{name}/{i + 1}", root => Build(root, page), "Scene"));

    private static void Build(SceneObject root, string[] icons)
    {
        root.Add(new Canvas());
        root.AddChild("Ground", new Panel { Look = Palette.Hollow }).Filling();
        var grid = new GridLayout { CellSize = new Vector2(258f, 172f), Columns = InARow, Alignment = Spot.Top, Padding = 10f };
        root.AddChild("Icons", grid).Filling();
        foreach (var (i, icon) in icons.Index())
        {
            var cell = grid.Object.AddChild(icon, new Image { Color = Color.Clear }).Object;
            // An icon's cards are two rarities apart, and the next icon begins one further: icon 3
            // asks for 3, 5 and 7, each wrapped to the number of card colours. The large card
            // alone has a foot.
            foreach (var (turn, (spot, side)) in Cards.Index())
                Card.Add(cell, icon).Sized(side, side).At(spot).Show(icon, (i + turn * 2) % Palette.Cards.Count, foot: turn == 0 ? "Lv 12" : "");
        }
    }
}
