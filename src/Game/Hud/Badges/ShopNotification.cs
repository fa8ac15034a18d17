using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Shows while the shop has its daily present.</summary>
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

    /// <summary>The record is only refilled while the shop is open, so yesterday's may still be there.</summary>
    protected override bool ShowRedDot() =>
        SaveHandler.GetWithKey<GameTimerSaveData>("ShopFreeShards") is not { CountRemain: <= 0 } taken
        || GameTimerManager.DayHasPassed(taken.SavedTime);
}
