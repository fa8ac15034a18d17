/*
 * Takes an offer from its trigger to an open popup in two stages. TryPopBundle and
 * TryShowProactivePopup check the offer and put a request into a sorted queue. ShowNext later
 * takes the first one out, checks it again, since things may have changed while it waited, and
 * opens it if the frequency limits allow. A chance that has passed is noted in the request, so the
 * second check doesn't roll again. Only an opened popup is activated, saved and counted, and
 * IsOpening is true for as long as that takes.
 */
using Velmoor.Game.Items;
using Velmoor.Game.Missions;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers.Records;
using Velmoor.Game.Shop.Offers.Views;
using Velmoor.Game.Startup;
using static Velmoor.Game.Shop.Offers.PopupBundleContextualCondition;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>The way from a trigger to an open popup: the dice, the wait for its turn, and the limits that keep offers rare.</summary>
internal sealed class ProactivePopups(PopupBundleManager manager)
{
    /// <summary>
    /// TryShowProactivePopup is the only place that adds, and it sorts after each addition by the
    /// requests' own comparison. List.Sort is not stable, so two requests that compare as equal may
    /// come out in either order.
    /// </summary>
    private readonly List<ContextualPopupRequest> _queue = []; // the best first, one for each offer
    /// <summary>
    /// Rises only when a counted popup has really opened. It is not saved, so it starts from zero
    /// with each new instance.
    /// </summary>
    private int _shownThisSession;

    /// <summary>What a popup sets off while it opens must not open another in between.</summary>
    public bool IsOpening { get; private set; }

    public bool HasWaiting => _queue.Count > 0;

    public static bool HasOpenBundlePopup() => Scene.Find<PopupBundleView>() is not null;

    public bool IsQueued(PopupBundleContextualCondition condition, string detail, CurrencyType? currency) =>
        _queue.Exists(request => request.Matches(condition, detail, currency));

    /// <summary>
    /// Goes by the offer alone, so a request is removed whatever its condition or source.
    /// </summary>
    public void Drop(Predicate<PopupBundleData> isDropped) => _queue.RemoveAll(request => isDropped(request.BundleData));

    /// <summary>Most offers become active only when their popup opens; silent ones and those of a login at once.</summary>
    public void TryPopBundle(PopupBundleData data, bool isCounted = true)
    {
        // An offer tied to a chapter waystone neither rolls nor queues here. The refresh of the
        // chapter offers decides about it.
        if (data.RequireChapterWaystone)
        {
            manager.RefreshChapterBundlePopups();
            return;
        }

        if (!PopupBundleManager.IsMainMissionRequirementMet(data))
        {
            manager.Trace($"TryPopBundle mission requirement not met. bundleKey={data.Key}, "
                + $"requiredCompletedMissionId={data.RequiredMainMissionId}");
            return;
        }

        // The order matters: an offer that is not on sale returns before any dice are thrown.
        if (!data.IsOnSale() || !RollPopupChance(data, nameof(TryPopBundle)))
            return;

        // Only login offers get a condition, and the sign of RequiredOfflineHours picks it: 0
        // gives None, -1 gives FirstLogin, 24 gives ReturningPlayer. An offer with any other
        // objective gets None, whatever its hours say.
        var condition = data.Objective != MissionObjective.LoginGame || data.RequiredOfflineHours == 0 ? None
            : data.RequiredOfflineHours < 0 ? FirstLogin
            : ReturningPlayer;
        // A suppressed offer has to be activated here, because MayPop will refuse its popup and
        // the activation that follows an opening would never come.
        if (condition != None || data.SuppressProactivePopup)
            manager.Active.ActivateBundleAtOnce(data, PopupBundleManager.ResolveProactivePopupTimestamp());

        if (condition == None)
        {
            manager.Telemetry.TrackEligible(None, data);
            // The dice were already thrown above. Without PopupChancePassed the queue would throw
            // them again, and a chance of 0.5 would shrink to 0.25.
            TryShowProactivePopup(new(data, $"{nameof(TryPopBundle)}:{data.Key}") { PopupChancePassed = true, IsCounted = isCounted });
            return;
        }

        var hoursAway = GameManager.PreviousSessionOfflineDurationMilliseconds / TimeSpan.MillisecondsPerHour;
        var detail = condition == FirstLogin ? data.Key : $"OfflineHours{hoursAway}";
        // Carries the passed roll along, for the same reason as in the branch without a condition.
        var request = ContextualPopupRequest.For(data, condition, detail) with { PopupChancePassed = true, IsCounted = isCounted };
        OfferTelemetry.TrackContextualOfferEvent(condition, "Observed", detail);
        manager.Requests.TryPresentContextualRequest(request);
    }

    /// <summary>Its popup waits for its turn. The best that waits comes first.</summary>
    public void TryShowProactivePopup(ContextualPopupRequest request)
    {
        // The check comes before the search for a duplicate, so a request may roll even though its
        // offer already waits. The one that waits stays, and the newcomer is dropped even if its
        // condition differs.
        if (!IsWorthShowing(request) || _queue.Exists(queued => queued.BundleData.MatchesKey(request.BundleData.Key)))
            return;

        _queue.Add(request);
        _queue.Sort();
        manager.Trace($"Popup queued until automatic presentation is safe. bundleKey={request.BundleData.Key}, "
            + $"source={request.Source}, pendingCount={_queue.Count}");
    }

    /// <summary>It may have been taken meanwhile, or come too soon after another.</summary>
    public void ShowNext()
    {
        if (_queue is not [var request, ..])
            return;

        // Taken out before anything is checked or opened, so each request gets one try. One that
        // is refused, throttled or fails does not come back by itself and cannot block those
        // behind it.
        _queue.RemoveAt(0);
        if (!IsWorthShowing(request))
            return;

        IsOpening = true;
        try
        {
            OpenWithinLimits(request);
        }
        catch (Exception failure)
        {
            // The failure ends here and is only logged. If it went further up, the line that
            // clears IsOpening would be skipped and the flag would stay true.
            Log.Error($"[PopupBundleManager] Proactive popup failed. bundleKey={request.BundleData.Key}, source={request.Source}, "
                + $"error={failure.Message}");
        }

        IsOpening = false;
    }

    /// <summary>A situation may show an active offer again.</summary>
    private bool IsWorthShowing(ContextualPopupRequest request)
    {
        var data = request.BundleData;
        // Asked before the roll, so an offer that may not pop at all costs no dice.
        if (!MayPop(data, request.Source))
            return false;

        // Rolls only if the request has not passed yet, and writes a success into it. With a
        // failed roll the request is never queued.
        request.PopupChancePassed = request.PopupChancePassed || RollPopupChance(data, request.Source);
        // Without a condition, an offer that became active while it waited is no longer worth a
        // popup. With one, being active does not matter.
        return request.PopupChancePassed && data.IsOnSale() && (request.Condition != None || !PopupBundleManager.IsBundleActive(data));
    }

    private bool MayPop(PopupBundleData data, string source)
    {
        if (!PopupBundleManager.IsMainMissionRequirementMet(data))
        {
            manager.Trace($"Proactive popup blocked by main mission requirement. bundleKey={data.Key}, source={source}, "
                + $"requiredCompletedMissionId={data.RequiredMainMissionId}");
            return false;
        }

        // Stops only the popup. The offer itself may already be active, since TryPopBundle
        // activates suppressed offers directly.
        if (data.SuppressProactivePopup)
        {
            manager.Trace($"Proactive popup suppressed by bundle data. bundleKey={data.Key}, source={source}");
            return false;
        }

        return manager.Chapters.MayPop(data);
    }

    private bool RollPopupChance(PopupBundleData data, string source)
    {
        var roll = Dice.Value;
        // The chance is forced into 0 to 1, so 1.5 counts as 1 and -0.2 as 0. The comparison is
        // strict: at a chance of 0.25 a roll of 0.24 passes and one of 0.25 fails, and at 0 even a
        // roll of 0 fails.
        var passed = roll < Math.Clamp(data.PopChance, 0f, 1f);
        if (manager.EnableDebugLogs) // kills and coins roll, so the line is not even built otherwise
        {
            manager.Trace($"Popup chance roll. bundleKey={data.Key}, source={source}, "
                + $"random={roll}, popChance={data.PopChance}, passed={passed}");
        }

        return passed;
    }

    private void OpenWithinLimits(ContextualPopupRequest request)
    {
        // One moment serves the limits, the activation and the record, so the three cannot
        // disagree about when the popup was shown.
        var (data, now) = (request.BundleData, PopupBundleManager.ResolveProactivePopupTimestamp());
        var record = PopupBundleThrottleSaveData.GetSave();
        // Either side can exempt a popup: the request by not being counted, or the offer by its
        // bypass. An exempt popup skips the limits and leaves the session count alone.
        var isCounted = request.IsCounted && !data.BypassProactivePopupThrottle;
        var limits = manager.GetPopupBundleFrequencyProfileDefinition();
        // A null reason means that no limit objects. The limits are asked before the opening, so a
        // throttled offer is neither activated nor recorded.
        if (isCounted && limits.GetProactivePopupBlockReason(record, data.Key, now, _shownThisSession) is { } reason)
        {
            manager.Trace($"Proactive popup throttled. bundleKey={data.Key}, source={request.Source}, reason={reason}");
            manager.Telemetry.TrackBlocked(request.Condition, reason);
            return;
        }

        // Everything below depends on a popup that is really open. If the opening fails, the
        // offer's time does not start and none of the player's allowance is used up.
        if (!manager.OpenBundlePopup(data))
        {
            manager.Telemetry.TrackBlocked(request.Condition, "OpenFailed", isCounted);
            return;
        }

        // Gets the same record that is stored further down, so it has to run before
        // SaveHandler.Set for its changes to be kept.
        manager.Chapters.MarkShown(data, record);
        manager.Active.ActivateBundleAfterPopupOpened(data, now, request.Source);
        manager.Mission3Funnel.MarkShown(data);
        // An uncounted popup is still noted with its condition and source, but through a separate
        // call.
        if (isCounted)
            record.RecordPopup(data.Key, now, request.Condition, request.Source);
        else
            record.RecordContextualAttribution(data.Key, now, request.Condition, request.Source);
        SaveHandler.Set(record);
        OfferTelemetry.TrackContextualOfferEvent(request.Condition, "Shown", data.Key);
        if (!isCounted)
        {
            manager.Trace($"Proactive popup shown without throttle. bundleKey={data.Key}, source={request.Source}");
            return;
        }

        _shownThisSession++;
        manager.Telemetry.TrackPopupBundleFrequencyMetric(PopupBundleFrequencyConfig.MetricShown, data.Key);
        manager.Trace($"Proactive popup recorded. bundleKey={data.Key}, source={request.Source}, sessionCount={_shownThisSession}, "
            + $"dailyCount={record.DailyPopupCount}");
    }
}
