using Velmoor.Engine.Ui;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.WorldMap;

/// <summary>The map of the act that is played, without the tabs of the world map.</summary>
public sealed class AreaView_AreaSelect : PopUpView
{
    public required SceneObject AreaViewContainer { get; init; }

    protected override void OnStarted()
    {
        base.OnStarted();
        var level = LevelManager.Instance!;
        Template.Named(AreaView.GetTemplateName(level.CurrentAct)).Instantiate(AreaViewContainer).Get<AreaView>()
            .SetView(level.CurrentTier, level.CurrentAct, level.CurrentAreaData, centerOnCurrentArea: true);
    }

    [Template(nameof(AreaView_AreaSelect))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "WorldMap/Title", isFull: true, isBroad: true);
        var map = window.Object.AddChild("Map", new Box()).Flexible(width: 1f, height: 1f);
        window.AsPopup(new AreaView_AreaSelect { AreaViewContainer = map.Object });
    }
}
