/*
 * Puts four tiles and two text lines on the equipment screen and keeps them on one hero. Show
 * moves them all to another hero, while a change of equipment reaches them through the static
 * event of HeroPlayer, which is heard only while this component is active. Both ways end in the
 * views themselves, which read the stats anew, so no numbers are kept here.
 */
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Stats;

/// <summary>A hero's numbers on the equipment screen.</summary>
public sealed class HeroStats : Component
{
    public required List<HeroValueView_StatTag> Values { get; init; }
    public required List<HeroStatPanel> Lines { get; init; }

    /// <summary>Shows another hero's at once, and lets those of the same one count to what has changed.</summary>
    public void Show(int heroID)
    {
        // The first tile answers for all the views, as they change hero only together. Before the
        // first call its HeroID is null, so any hero counts as another one.
        if (Values[0].HeroID != heroID)
        {
            Values.ForEach(value => value.ShowHero(heroID));
            Lines.ForEach(line => line.ShowHero(heroID));
        }
        else if (heroID != PartySaveData.LeaderID) // who tells by himself once he has dressed
        {
            RefreshView();
        }
    }

    protected override void OnActivated() => HeroPlayer.OnEquipmentRefreshed += RefreshView;

    protected override void OnDeactivated() => HeroPlayer.OnEquipmentRefreshed -= RefreshView;

    private void RefreshView()
    {
        // The tiles count and point an arrow at the change, while the lines jump to the new value.
        Values.ForEach(value => value.UpdateDPS());
        Lines.ForEach(line => line.RefreshView());
    }

    /// <param name="frame">The hero's picture, at whose foot the lesser stats stand.</param>
    internal static HeroStats Add(Pane parent, SceneObject frame)
    {
        var tiles = parent.Grid("Stats", columns: 4);
        var lines = new Pane(frame.AddChild("Lines", new ColumnLayout { Spacing = 6f }).Sized().At(Spot.BottomLeft, 21f, 21f).Object);
        // Show reads the first tile, so Values must not be empty.
        return tiles.Object.Add(new HeroStats
        {
            Values = [AddTile(tiles, "Attack"), AddTile(tiles, "MATK"), AddTile(tiles, "MaxHealth"), AddTile(tiles, "MovementSpeedBoost")],
            Lines = [HeroStatPanel.Add(lines, "CriticalChance"), HeroStatPanel.Add(lines, "CriticalDamage")],
        });
    }

    private static HeroValueView_StatTag AddTile(Pane parent, string statTag)
    {
        var figure = HeroFigure.Of(statTag);
        var tile = parent.Panel(statTag, padding: 12f);
        tile.Object.Get<ColumnLayout>().Spacing = 0f;
        tile.Text("StatTag/" + figure.Term, "Name", Letters.Small with { Align = TextAlign.Center, Wrap = false }, Palette.FadedInk);
        var row = tile.Row(spacing: 6f);
        return tile.Object.Add(new HeroValueView_StatTag
        {
            Figure = figure,
            ValueText = row.Text("", "Value", Letters.Heading with { Wrap = false }),
            ImproveArrow = AddArrow(row, "ArrowUp", TextColors.Gain),
            DisproveArrow = AddArrow(row, "ArrowDown", TextColors.Missing),
        });
    }

    private static SceneObject AddArrow(Pane row, string icon, string color)
    {
        // A tile's arrows start hidden and appear only when UpdateDPS finds a gain or a loss.
        var arrow = row.Icon(icon, 33f, icon);
        (arrow.Color, arrow.Object.Active) = (color.GetColorFromHex(), false);
        return arrow.Object;
    }
}
