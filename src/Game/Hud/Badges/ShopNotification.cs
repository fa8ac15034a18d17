using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Shop.Views;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Shows while the day's present waits in the shop. The day's gems have a button of their own.</summary>
public sealed class ShopNotification : RedDotNotificationBase
{
    protected override void OnActivated()
    {
        GameTimerSaveData.OnGameTimerSaveDataChanged += SetView;
        GameTimerManager.OnTicked += SetView;
        SetView();
    }

    protected override void OnDeactivated()
    {
        GameTimerSaveData.OnGameTimerSaveDataChanged -= SetView;
        GameTimerManager.OnTicked -= SetView;
    }

    protected override bool ShowRedDot() => ShopView.MarksFreeThings && new RefillingUses(ShopPages.PresentTimer).HasAnyNow;
}
