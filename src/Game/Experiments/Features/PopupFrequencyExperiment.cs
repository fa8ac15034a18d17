using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;

namespace Velmoor.Game.Experiments.Features;

/// <summary>
/// How often offers may pop up. The party keeps its first assignment for good, but it acts only in a run in which the registry
/// still says the same.
/// </summary>
internal static class PopupFrequencyExperiment
{
    private const string Id = ExperimentService.PopupBundleFrequencyExperimentId;
    private const int DefaultProfile = 0;

    [ThreadStatic] private static bool _isSessionActive;

    private static PartySaveData Party => PartySaveData.GetPartySaveData();

    private static ExperimentAssignment? Stored => ExperimentAssignment.Assigned(
            Party.PopupBundleFrequencyABTestID,
            Party.PopupBundleFrequencyABTestRevision,
            Party.PopupBundleFrequencyABTestVariantID,
            Party.PopupBundleFrequencyABTestProfile) is var stored && stored.IsFor(Id) && HasValidProfile(stored) ? stored : null;

    private static ExperimentAssignment? Current => _isSessionActive ? Stored : null;

    private static bool IsExposed => Party is { PopupBundleFrequencyABTestExposureRecorded: true, PopupBundleFrequencyABTestExposedAtUnix: > 0 };

    public static async Task<ExperimentAssignment> EnsureAssignmentAsync()
    {
        _isSessionActive = false;
        if (PartySaveData.GetExistingPartySaveData() is null)
            return ExperimentAssignment.Fallback(DefaultProfile, SaveHandler.IsInitialized ? "party_save_missing" : "save_handler_missing");

        var assignment = await Participant.ResolveAsync(
            Id, DefaultProfile, HasValidProfile, "popup_frequency_profile_invalid", "Popup frequency registry read failed; using fallback profile.");
        if (Stored is { } stored)
        {
            if (stored != assignment)
                return ExperimentAssignment.Fallback(DefaultProfile, "persisted_assignment_not_active");
        }
        else if (assignment.IsAssigned)
        {
            Party.SetPopupBundleFrequencyABTestAssignment(
                assignment.ExperimentId, assignment.VariantId, assignment.IntValue, assignment.Revision, Participant.NowUnix);
        }

        _isSessionActive = assignment.IsAssigned;
        return assignment;
    }

    public static async Task RecordEventAsync(string metricId, string detail, double value)
    {
        if (!FirebaseExperimentRepository.IsValidFirebaseKey(metricId) || Current is not { } assignment || !await RecordExposureAsync(assignment))
            return;
        await Participant.RecordEventAsync(
            assignment, metricId, detail, value, $"Popup frequency event write failed without blocking gameplay. metric='{metricId}',");
    }

    public static async Task RecordSessionOutcomesAsync()
    {
        var day = ExperimentTrackingUtility.GetUtcCohortDay(Party.PopupBundleFrequencyABTestExposedAtUnix, Participant.NowUnix);
        if (Current is not { } assignment || !IsExposed || day is not (1 or 7))
            return;
        var metricId = $"d{day}_returned";
        await Participant.RecordOutcomeAsync(
            assignment, metricId, 1d, $"Popup frequency outcome write failed without blocking gameplay. metric='{metricId}',");
    }

    public static async Task RecordPurchaseAsync(PurchasedProduct product)
    {
        if (Current is not { } assignment || !IsExposed || product.IsRestored)
            return;
        if (product.HasPrice && product.TransactionKey.Length > 0)
            await Participant.RecordPurchaseAsync(assignment, product, "Popup frequency revenue write failed without blocking the purchase.");
        else
            Participant.Warn("Popup frequency revenue was skipped because stable transaction or price metadata is unavailable.");
    }

    private static bool HasValidProfile(ExperimentAssignment assignment) => PopupBundleFrequencyConfig.IsValidProfileValue(assignment.IntValue);

    private static async Task<bool> RecordExposureAsync(ExperimentAssignment assignment)
    {
        if (IsExposed)
            return true;

        var now = Participant.NowUnix;
        if (!await Participant.RecordExposureAsync(assignment, now))
            return false;
        Party.MarkPopupBundleFrequencyExposureRecorded(now);
        Participant.TagCrashReportsAsync(assignment).Forget();
        return true;
    }
}
