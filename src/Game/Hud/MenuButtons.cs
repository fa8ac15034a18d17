using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Dailies;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Hud;

/// <summary>What lies around the play area. A boss fight hides its direct children, but for the mission and the wanted poster.</summary>
internal static class MenuButtons
{
    [Template("MenuButtons")]
    private static void Build(SceneObject root)
    {
        Box.Of(root).CoversWindow = true;
        Template.Named("MainMissionPanel").Instantiate(root).Get<MainMissionPanel>().At(Spot.TopLeft, 24f, -132f);
        WantedButton.Add(root).At(Spot.TopRight, -24f, -132f);
        var dailies = Kit.Button(root, "Dailies", "Missions/DailyButton", Meaning.Plain, "Calendar", isStacked: true).Sized(170f, 160f);
        DailyMissionManager.AddTo(dailies.At(Spot.TopRight, -24f, -356f).Object);
    }
}
