using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Shop.Sections;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Shop.Views;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Shows while something in the shop is to be had for nothing.</summary>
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

    /// <summary>For the same things as the dots on the shop's own tabs.</summary>
    protected override bool ShowRedDot() =>
        DailyAdsGemBundleController.HasStepLeft || ShopPages.FreeTimers.Any(static timer => new RefillingUses(timer).HasAnyNow);
}
