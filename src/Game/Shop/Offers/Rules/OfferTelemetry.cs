using Velmoor.Engine.Timing;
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

    public async Task ResolveProfileAsync()
    {
        var assignment = await ExperimentService.EnsurePopupBundleFrequencyAssignmentAsync();
        AssignedProfile = assignment.IsAssigned ? PopupBundleFrequencyConfig.ResolveProfile(assignment.IntValue) : null;
        if (assignment.IsAssigned)
            ExperimentService.RecordPopupBundleFrequencySessionOutcomesAsync().Forget();
        manager.Trace($"Popup bundle frequency profile resolved. profile={manager.GetPopupBundleFrequencyProfile()}, "
            + $"variant={AssignedProfile?.VariantId ?? "<fallback>"}, assigned={assignment.IsAssigned}, reason={assignment.Reason}");
    }

    public void TrackMetric(string metricId, string detail)
    {
        if (AssignedProfile is not null)
            ExperimentService.RecordPopupBundleFrequencyEventAsync(metricId, detail).Forget();
    }

    public void TrackBlocked(PopupBundleContextualCondition condition, string reason, bool isCounted = true)
    {
        TrackContextualOfferEvent(condition, "Blocked", reason);
        if (isCounted)
            TrackMetric(PopupBundleFrequencyConfig.MetricBlocked, reason);
    }

    /// <summary>A close counts against the last popup that came unasked, if that was this one and not long ago.</summary>
    public void TrackDismissed(PopupBundleData data)
    {
        var record = PopupBundleThrottleSaveData.GetSave();
        if (manager.GetBundleByKey(record.LastContextualBundleKey) is not { } last || (last != data && !PopupBundleView.SharesPopupView(last, data))
            || PopupBundleManager.Now - record.LastContextualPopupTime is < 0 or > ContextualAttributionWindowMilliseconds)
        {
            return;
        }

        if (Enum.TryParse<PopupBundleContextualCondition>(record.LastContextualCondition, out var condition))
            TrackContextualOfferEvent(condition, "Dismissed", data.Key);
        TrackMetric(PopupBundleFrequencyConfig.MetricDismissed, data.Key);
    }
}
