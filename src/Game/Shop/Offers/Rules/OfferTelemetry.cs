using Velmoor.Game.Analytics;
using Velmoor.Game.Experiments;
using Velmoor.Game.Shop.Offers.Records;
using Velmoor.Game.Shop.Offers.Views;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>Tells analytics, and the experiment on how often offers come, what became of each.</summary>
internal sealed class OfferTelemetry(PopupBundleManager manager)
{
    private const long ContextualAttributionWindowMilliseconds = 1_800_000;

    /// <summary>Null for a player who takes no part in the experiment.</summary>
    public PopupBundleFrequencyProfile? AssignedProfile { get; private set; }

    public static void TrackContextualOfferEvent(PopupBundleContextualCondition condition, string stage, string detail)
    {
        if (condition == PopupBundleContextualCondition.None)
            return;

        var cleaned = string.Concat(detail.Select(static sign => char.IsLetterOrDigit(sign) || sign == '-' ? sign : '_'));
        var ending = string.IsNullOrWhiteSpace(detail) ? "" : ":" + cleaned;
        GameAnalyticEventHandler.SendDesignEvent($"ContextualOffer:{condition}:{stage}{ending}", repeatable: true);
    }

    /// <summary>Offers come also when the experiment fails: then within the usual limits.</summary>
    public async Task InitializePopupBundleFrequencyProfileAsync()
    {
        ExperimentAssignment? assignment = null;
        try
        {
            assignment = await ExperimentService.EnsurePopupBundleFrequencyAssignmentAsync();
        }
        catch (Exception failure)
        {
            Log.Warning($"[PopupBundleManager] Failed to initialize popup bundle frequency experiment. error={failure.Message}");
        }

        AssignedProfile = assignment is { IsAssigned: true, IntValue: var profile } ? PopupBundleFrequencyConfig.ResolveProfile(profile) : null;
        if (AssignedProfile is not null)
            ExperimentService.RecordPopupBundleFrequencySessionOutcomesAsync().Forget();
        manager.Trace($"Popup bundle frequency profile resolved. profile={manager.GetPopupBundleFrequencyProfile()}, "
            + $"variant={AssignedProfile?.VariantId ?? "<fallback>"}, assigned={AssignedProfile is not null}, "
            + $"reason={assignment?.Reason ?? "assignment_unavailable"}");
    }

    public void TrackPopupBundleFrequencyMetric(string metricId, string detail)
    {
        if (AssignedProfile is not null)
            ExperimentService.RecordPopupBundleFrequencyEventAsync(metricId, detail).Forget();
    }

    public void TrackEligible(PopupBundleContextualCondition condition, PopupBundleData data) =>
        TrackPopupBundleFrequencyMetric(PopupBundleFrequencyConfig.MetricEligible, $"{condition}:{data.Key}");

    public void TrackBlocked(PopupBundleContextualCondition condition, string reason, bool isCounted = true)
    {
        TrackContextualOfferEvent(condition, "Blocked", reason);
        if (isCounted)
            TrackPopupBundleFrequencyMetric(PopupBundleFrequencyConfig.MetricBlocked, reason);
    }

    /// <summary>A close counts against the last popup that came unasked.</summary>
    public void TrackDismissed(PopupBundleData data)
    {
        var record = PopupBundleThrottleSaveData.GetSave();
        if (!IsAttributedToContextualPopup(record, data))
            return;

        if (Enum.TryParse<PopupBundleContextualCondition>(record.LastContextualCondition, out var condition))
            TrackContextualOfferEvent(condition, "Dismissed", data.Key);
        TrackPopupBundleFrequencyMetric(PopupBundleFrequencyConfig.MetricDismissed, data.Key);
    }

    /// <summary>Whether the last popup was this one, and not long ago.</summary>
    private bool IsAttributedToContextualPopup(PopupBundleThrottleSaveData record, PopupBundleData data)
    {
        var age = PopupBundleManager.ResolveProactivePopupTimestamp() - record.LastContextualPopupTime;
        return age is >= 0 and <= ContextualAttributionWindowMilliseconds
            && manager.GetBundleByKey(record.LastContextualBundleKey) is { } last
            && (last == data || PopupBundleView.SharesPopupView(last, data));
    }
}
