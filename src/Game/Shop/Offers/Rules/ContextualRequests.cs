using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>Picks the offer that best answers a situation, such as an empty purse. While the screen is taken it holds one, the best.</summary>
internal sealed class ContextualRequests(PopupBundleManager manager)
{
    private ContextualPopupRequest? _held;

    public bool IsHolding => _held is not null;

    private OfferTelemetry Telemetry => manager.Telemetry;

    public void Request(PopupBundleContextualCondition condition, string detail, CurrencyType? currency)
    {
        if (!GameManager.HasCompletedSaveLoad || _held?.Matches(condition, detail, currency) == true
            || manager.Popups.IsQueued(condition, detail, currency))
        {
            return;
        }

        OfferTelemetry.TrackContextualOfferEvent(condition, "Observed", detail);
        if (SelectBest(condition, currency) is { } data)
        {
            if (data.SuppressProactivePopup)
                manager.Active.ActivateBundleAtOnce(data, PopupBundleManager.ResolveProactivePopupTimestamp());
            else
                TryPresentContextualRequest(ContextualPopupRequest.For(data, condition, detail) with { CurrencyType = currency });
            return;
        }

        manager.Trace($"No contextual bundle matched condition={condition}, detail={(string.IsNullOrWhiteSpace(detail) ? "<none>" : detail)}.");
        OfferTelemetry.TrackContextualOfferEvent(condition, "NoCandidate", detail);
    }

    public void TryPresentContextualRequest(ContextualPopupRequest request)
    {
        if (!request.FrequencyEligibilityTracked)
            Telemetry.TrackEligible(request.Condition, request.BundleData);
        request.FrequencyEligibilityTracked = true;

        if (manager.Popups.IsOpening)
            Telemetry.TrackBlocked(request.Condition, "Busy");
        else if (ProactivePopups.HasOpenBundlePopup())
            Telemetry.TrackBlocked(request.Condition, "BundlePopupOpen");
        else if (QuietMoment.IsNow)
            manager.Popups.TryShowProactivePopup(request);
        else if (request.CompareTo(_held) < 0)
            Hold(request);
        else
            Telemetry.TrackBlocked(request.Condition, "QueueHeld");
    }

    /// <summary>For a quiet moment.</summary>
    public void Release()
    {
        if (_held is not { } request)
            return;

        _held = null;
        TryPresentContextualRequest(request);
    }

    private void Hold(ContextualPopupRequest request)
    {
        _held = request;
        OfferTelemetry.TrackContextualOfferEvent(request.Condition, "Queued", "ModalOpen");
        Telemetry.TrackPopupBundleFrequencyMetric(PopupBundleFrequencyConfig.MetricQueued, "ModalOpen");
    }

    private PopupBundleData? SelectBest(PopupBundleContextualCondition condition, CurrencyType? currency) =>
        manager.Active.Bundles.Union(manager.BundleDatas.Where(static data => data.ContextualPopupAvailableWithoutActivation))
            .Where(data => data.SupportsContextualCondition(condition))
            .Where(static data => PopupBundleManager.IsMainMissionRequirementMet(data) && data.IsOnSale())
            .Where(data => condition != PopupBundleContextualCondition.CurrencyShortage
                || (currency is { } missing && data.SupportsContextualCurrency(missing)))
            .OrderByDescending(static data => data.ContextualPopupPriority)
            .ThenByDescending(static data => data.CompletedMainMissionId)
            .ThenBy(static data => data.Key, StringComparer.Ordinal)
            .FirstOrDefault();
}
