using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.Hud.Badges;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>A dot on the way to the cellar door while a first-clear chest waits there.</summary>
public sealed class FirstClearNotification : RedDotNotificationBase
{
    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += SetView;
        SetView();
    }

    protected override void OnDeactivated() => GameTimerManager.OnTicked -= SetView;

    internal static void Add(SceneObject mapButton)
    {
        var dot = MenuBadges.AddDot(mapButton);
        Box.Of(dot).At(Spot.TopLeft, 24f, -6f).Pivot = new Vector2(0.5f); // on the right is the sign of the difficulty
        mapButton.Add(new FirstClearNotification { RedDot = dot });
    }

    protected override bool ShowRedDot() => EndlessDungeonProgressSaveData.HasChestToClaim();
}
