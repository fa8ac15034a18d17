using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.WorldMap;

/// <summary>A tab of the world map. Unlike those of a tab bar it may be refused, so its owner says which one is chosen.</summary>
public sealed class MapTab : TapButton
{
    public required Panel Panel { get; init; }
    public required Label Caption { get; init; }
    public required SceneObject Lock { get; init; }

    /// <summary>Shows while the main mission lies behind this tab.</summary>
    public required SceneObject MissionMark { get; init; }

    public void Show(bool isChosen, bool isOpen, bool leadsToMission)
    {
        MissionMark.Active = leadsToMission && !isChosen;
        Panel.Look = isChosen ? Palette.ChosenTab : Palette.Tab;
        (Caption.Color, Caption.Outline) = isChosen ? (Palette.Cream, 3.5f) : (isOpen ? Palette.Ink : Palette.FadedInk, 0f);
        Lock.Active = !isOpen;
    }

    /// <summary>Its tabs stand side by side, or one below the other where it is narrow.</summary>
    internal static Pane AddGroup(Pane parent, string name)
    {
        var group = parent.Column(name, spacing: 9f);
        group.Object.Get<ColumnLayout>().RowFrom = 800f;
        return group;
    }

    internal static MapTab Add(Pane row, string name, string text)
    {
        var panel = row.Object.AddChild(name, new Panel { Look = Palette.Tab }).Sized(height: 90f).Flexible(width: 1f);
        panel.Object.Add(new RowLayout { Padding = new Margins(9f, 4f), Spacing = 6f, Alignment = Spot.Center });
        return panel.Object.Add(new MapTab
        {
            Panel = panel,
            TargetGraphic = panel,
            Lock = Kit.Icon(panel.Object, "Lock", "Lock", 33f, isOnPaper: true).Object,
            MissionMark = Kit.Icon(panel.Object, "MissionMark", "GoldStar", 45f).Object,
            Caption = Kit.Label(panel.Object, "Caption", text, Letters.Caption with { Size = 34f, Wrap = false }),
            Sound = "interface/Tab",
        });
    }
}
