using Velmoor.Game.Actors;
using Velmoor.Game.Analytics;
using Velmoor.Game.Heroes;
using Velmoor.Game.Save;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>Tells, once for an account, whether a new player plays on after the first offer: shown, closed, moved.</summary>
internal sealed class MainMission3PopupBundleTelemetry : Component
{
    public const int CompletedMissionId = 3;
    public const string ShownEvent = "MainMission:3:PopupBundleShown";
    public const string ClosedEvent = "MainMission:3:PopupBundleClosed";
    public const string MovedAfterCloseEvent = "MainMission:3:MovedAfterPopupBundleClose";

    private PopupBundleData? _awaitingDismissal;
    private HeroPlayer? _trackedHero;

    public required PopupBundleManager Manager { get; init; }
    public bool IsAwaitingMoveAfterClose { get; private set; }

    protected override void OnActivated() => PartyManager.OnHeroBuilt += FollowLeader;

    protected override void OnDeactivated() => PartyManager.OnHeroBuilt -= FollowLeader;

    /// <summary>Goes on where the last session ended.</summary>
    public void Restore()
    {
        var isOpen = WasSent(ShownEvent) && !WasSent(ClosedEvent);
        _awaitingDismissal = Manager.BundleDatas.FirstOrDefault(data => isOpen && data.CompletedMainMissionId == CompletedMissionId);
        AwaitMove(WasSent(ClosedEvent) && !WasSent(MovedAfterCloseEvent));
        if (_awaitingDismissal is not null)
            Manager.Trace($"Mission 3 popup funnel restored awaiting close. bundleKey={_awaitingDismissal.Key}");
        if (IsAwaitingMoveAfterClose)
            Manager.Trace("Mission 3 popup funnel restored awaiting move after close.");
    }

    public void MarkShown(PopupBundleData data)
    {
        if (data.CompletedMainMissionId != CompletedMissionId)
            return;

        _awaitingDismissal = data;
        GameAnalyticEventHandler.SendDesignEvent(ShownEvent);
        Manager.Trace($"Mission 3 popup funnel shown. bundleKey={data.Key}");
    }

    public void MarkClosed(string bundleKey)
    {
        if (_awaitingDismissal?.MatchesKey(bundleKey) != true)
            return;

        _awaitingDismissal = null;
        GameAnalyticEventHandler.SendDesignEvent(ClosedEvent);
        Manager.Trace($"Mission 3 popup funnel closed. bundleKey={bundleKey}");
        AwaitMove(true);
    }

    private static bool WasSent(string eventName) => SaveHandler.GetWithKey<GARecordSaveData>(eventName) is { triggerTimes: > 0 };

    private void MarkMovedAfterClose()
    {
        GameAnalyticEventHandler.SendDesignEvent(MovedAfterCloseEvent);
        Manager.Trace("Mission 3 popup funnel detected first player move after close.");
        AwaitMove(false);
    }

    private void AwaitMove(bool isAwaited)
    {
        IsAwaitingMoveAfterClose = isAwaited;
        FollowLeader();
    }

    private void FollowLeader()
    {
        _trackedHero?.OnStartMoving.Remove(MarkMovedAfterClose);
        _trackedHero = IsAwaitingMoveAfterClose ? PartyManager.Instance?.LeaderHeroPlayer : null;
        _trackedHero?.OnStartMoving.Add(MarkMovedAfterClose);
    }
}
