/*
 * Decides which popup frequency profile this party plays with, and reports its events, its returns
 * on day 1 or 7 and its purchases. EnsureAssignmentAsync has to come first: it compares the
 * registry's answer with the party save and sets the session flag, without which the recording
 * methods return with nothing written. An event records the exposure first if there is none yet,
 * while outcomes and purchases go ahead only when one is in the save already. Writes go through
 * Participant, which turns a failure into a warning, so callers need no catch for them.
 */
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
    /// <summary>
    /// Created on first use. A pair whose write failed is taken out again, so it stays only while
    /// its write is running or has succeeded.
    /// </summary>
    [ThreadStatic] private static HashSet<(string MetricId, string Detail)>? _notedUnseen;

    private static PartySaveData Party => PartySaveData.GetPartySaveData();

    /// <summary>
    /// Both are needed, because the cohort day is counted from the time, and a time of 0 gives
    /// nothing to count from.
    /// </summary>
    private static bool IsExposed => Party is { PopupBundleFrequencyABTestExposureRecorded: true, PopupBundleFrequencyABTestExposedAtUnix: > 0 };

    public static async Task<ExperimentAssignment> EnsureAssignmentAsync()
    {
        // Cleared before anything can return, so a second call that ends in a fallback also stops
        // the recording that an earlier one allowed.
        _isSessionActive = false;
        if (PartySaveData.GetExistingPartySaveData() is null)
            return ExperimentAssignment.Fallback(DefaultProfile, SaveHandler.IsInitialized ? "party_save_missing" : "save_handler_missing");

        var assignment = await ResolvePopupBundleFrequencyAssignmentAsync();
        if (TryCreatePopupBundleFrequencyAssignment(Party, out var stored))
        {
            // The save is left as it is here. With revision 1 stored and revision 2 from the
            // registry, the player gets profile 0 and the session stays inactive, but revision 1
            // is still there to match in a later run.
            if (stored != assignment)
                return ExperimentAssignment.Fallback(DefaultProfile, "persisted_assignment_not_active");
        }
        else if (assignment.IsAssigned)
        {
            // Reached only when the save holds no valid assignment for this experiment, so a
            // usable one is not overwritten.
            Party.SetPopupBundleFrequencyABTestAssignment(
                assignment.ExperimentId, assignment.VariantId, assignment.IntValue, assignment.Revision, Participant.NowUnix);
        }

        // False when the registry gave a fallback; the caller still gets that fallback with its
        // reason.
        _isSessionActive = assignment.IsAssigned;
        return assignment;
    }

    public static bool HasValidProfile(ExperimentAssignment assignment) => PopupBundleFrequencyConfig.IsValidProfileValue(assignment.IntValue);

    /// <summary>
    /// Looks only at the save and not at the session flag, so it can give a profile that the
    /// registry has not confirmed in this run.
    /// </summary>
    public static int GetStoredProfile(PartySaveData? party) =>
        party is not null && TryCreatePopupBundleFrequencyAssignment(party, out var stored) ? stored.IntValue : DefaultProfile;

    public static async Task RecordEventAsync(string metricId, string detail, double value)
    {
        // The exposure comes last because it may write to the database. An event with a bad key or
        // without an active assignment must not count as an exposure.
        if (!FirebaseExperimentRepository.IsValidFirebaseKey(metricId)
            || !TryGetPopupBundleFrequencyContext(out var assignment)
            || !await RecordPopupBundleFrequencyExposureAsync(assignment))
            return;

        // Offers that never appear come in thousands on one road, so each detail is noted once in a run.
        var isUnseen = metricId
            is PopupBundleFrequencyConfig.MetricEligible or PopupBundleFrequencyConfig.MetricQueued or PopupBundleFrequencyConfig.MetricBlocked;
        // Added before the write is awaited, so that the same pair coming again in the meantime is
        // dropped too.
        if (isUnseen && !(_notedUnseen ??= []).Add((metricId, detail)))
            return;

        var warning = $"[ExperimentService] Popup frequency event write failed without blocking gameplay. metric='{metricId}',";
        if (!await Participant.RecordEventAsync(assignment, metricId, detail, value, warning))
            _notedUnseen?.Remove((metricId, detail)); // the next one like it tries again
    }

    public static async Task RecordSessionOutcomesAsync()
    {
        // Counted from the exposure, not from the assignment. On day 3 nothing is written; on day
        // 7 the metric is "d7_returned", and later sessions that day leave the first record in
        // place.
        var day = ExperimentTrackingUtility.GetUtcCohortDay(Party.PopupBundleFrequencyABTestExposedAtUnix, Participant.NowUnix);
        if (!TryGetPopupBundleFrequencyContext(out var assignment) || !IsExposed || day is not (1 or 7))
            return;

        var metricId = $"d{day}_returned";
        var warning = $"[ExperimentService] Popup frequency outcome write failed without blocking gameplay. metric='{metricId}',";
        await Participant.RecordOutcomeAsync(assignment, metricId, 1d, warning);
    }

    public static async Task RecordPurchaseAsync(PurchasedProduct product)
    {
        if (!TryGetPopupBundleFrequencyContext(out var assignment) || !IsExposed || product.IsRestored)
            return;

        // The transaction key becomes a step of the record's path, and HasPrice also ensures the
        // currency code that Participant reads without a null check.
        if (!product.HasPrice || product.TransactionKey.Length == 0)
        {
            Log.Warning("[ExperimentService] Popup frequency revenue was skipped because stable transaction or price metadata is unavailable.");
            return;
        }

        await Participant.RecordPurchaseAsync(
            assignment, product, "[ExperimentService] Popup frequency revenue write failed without blocking the purchase.");
    }

    private static Task<ExperimentAssignment> ResolvePopupBundleFrequencyAssignmentAsync() => Participant.ResolveAsync(
        Id,
        DefaultProfile,
        HasValidProfile,
        "popup_frequency_profile_invalid",
        "[ExperimentService] Popup frequency registry read failed; using fallback profile.");

    /// <summary>
    /// Rebuilds the assignment from the four saved fields. The out value is filled even when the
    /// result is false, so callers must look at the result first.
    /// </summary>
    private static bool TryCreatePopupBundleFrequencyAssignment(PartySaveData party, out ExperimentAssignment assignment)
    {
        assignment = ExperimentAssignment.Assigned(
            party.PopupBundleFrequencyABTestID,
            party.PopupBundleFrequencyABTestRevision,
            party.PopupBundleFrequencyABTestVariantID,
            party.PopupBundleFrequencyABTestProfile);
        return assignment.IsFor(Id) && HasValidProfile(assignment);
    }

    /// <returns>False unless the registry has confirmed the stored assignment in this run.</returns>
    private static bool TryGetPopupBundleFrequencyContext(out ExperimentAssignment assignment) =>
        TryCreatePopupBundleFrequencyAssignment(Party, out assignment) && _isSessionActive;

    private static async Task<bool> RecordPopupBundleFrequencyExposureAsync(ExperimentAssignment assignment)
    {
        if (IsExposed)
            return true;

        // Taken once, so that the database record and the save carry the same time.
        var now = Participant.NowUnix;
        if (!await Participant.RecordExposureAsync(assignment, now))
            return false;
        // Marked only after the write has succeeded; after a failure the next event tries the
        // exposure again.
        Party.MarkPopupBundleFrequencyExposureRecorded(now);
        ApplyPopupBundleFrequencyCrashGuardrailAsync(assignment).Forget();
        return true;
    }

    private static Task ApplyPopupBundleFrequencyCrashGuardrailAsync(ExperimentAssignment assignment) =>
        Participant.TagCrashReportsAsync(assignment, "[ExperimentService] Popup frequency crash guardrail failed without blocking gameplay.");
}
