/*
 * Carries the player through the enrollment states kept in the party save. TickRefresh calls
 * PrepareEnrollmentAsync, which stores a fetched variant, and LockEnrollment later either locks it
 * or excludes the player. Once locked, the exposure is written and retried until it is marked as
 * recorded, and outcomes wait for that write.
 */
using Velmoor.Game.Analytics;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using static Velmoor.Game.Heroes.Records.Mission1EnrollmentState;

namespace Velmoor.Game.Experiments.Features;

/// <summary>
/// How many wolves the first mission asks for. The variant is fetched while mission 0 ends, and locked when it is claimed if the
/// registry has confirmed it within the last minute. Who misses that moment plays the table's target, for good.
/// </summary>
internal static class Mission1Experiment
{
    private const string Id = ExperimentService.Mission1TargetExperimentId;
    private const int ControlTarget = 8, TreatmentTarget = 6;
    private const long ValidationSeconds = 60;
    /// <summary>
    /// Shorter than ValidationSeconds, so a renewed variant has 15 seconds to arrive before the
    /// earlier one gets too old to lock.
    /// </summary>
    private const float RefreshSeconds = 45f;

    /// <summary>
    /// Set while a fetch is awaited, so that an overlapping call returns false and starts no second
    /// one.
    /// </summary>
    [ThreadStatic] private static bool _isPreparing;
    [ThreadStatic] private static float _nextRefreshAt;
    [ThreadStatic] private static Task<bool>? _exposureWrite;

    private static PartySaveData? Party => PartySaveData.GetExistingPartySaveData();

    public static bool TryCreateMission1Assignment(PartySaveData party, out ExperimentAssignment assignment)
    {
        // Rebuilt from the saved fields and marked as assigned even if they are empty, so the
        // assignment counts only when the method returns true.
        assignment = ExperimentAssignment.Assigned(
            party.Mission1ABTestID, party.Mission1ABTestRevision, party.Mission1ABTestVariantID, party.Mission1ABTestAssignedTargetValue);
        return IsValidMission1Assignment(assignment);
    }

    public static bool IsValidMission1Assignment(ExperimentAssignment assignment) => assignment.IsFor(Id)
        && (assignment.VariantId, assignment.IntValue) is ("control_8", ControlTarget) or ("treatment_6", TreatmentTarget);

    /// <returns>Whether a variant is fetched or locked now.</returns>
    public static async Task<bool> PrepareEnrollmentAsync()
    {
        // ExcludedControl is final: nothing is fetched for such a player again.
        if (_isPreparing || Party is not { Mission1EnrollmentState: not ExcludedControl } party || MainMissionSaveData.GetSave() is not { } mission)
            return false;
        if (party.Mission1EnrollmentState == ExposedLocked)
        {
            RetryExposureAsync().Forget();
            return true;
        }

        // The target must be settled before mission 1 begins, so a player who is already there, or
        // isn't in the eligible cohort, is excluded.
        if (!mission.MissionTelemetryCohortEligible || mission.ID >= MainMissionSaveData.Mission1Id)
        {
            party.SetMission1EnrollmentState(ExcludedControl);
            return false;
        }

        _isPreparing = true;
        var assignment = await ResolveMission1TargetAssignmentAsync();
        _isPreparing = false;
        // The state is read again because LockEnrollment can run during the wait; storing the
        // result regardless could undo its decision.
        if (party.Mission1EnrollmentState is ExposedLocked or ExcludedControl) // mission 0 was claimed meanwhile, and that counts
            return party.Mission1EnrollmentState == ExposedLocked;

        var now = Participant.NowUnix;
        if (assignment.IsAssigned)
            party.SetMission1ABTestAssignment(assignment.ExperimentId, assignment.VariantId, assignment.IntValue, assignment.Revision, now, now);
        else
            party.ClearMission1ABTestPrefetch();
        return assignment.IsAssigned;
    }

    public static void TickRefresh()
    {
        if (Time.UnscaledNow < _nextRefreshAt || AccountSessionManager.AreWritesSuspended)
            return;

        // Set before the party is looked up, so a missing party also waits 45 seconds. While
        // writes are suspended the time stays put, and the first frame afterwards can act.
        _nextRefreshAt = Time.UnscaledNow + RefreshSeconds;
        if (Party is not { } party)
            return;
        if (party.Mission1EnrollmentState == ExposedLocked)
            RetryExposureAsync().Forget();
        else if (MainMissionSaveData.GetSave() is { ID: MainMissionSaveData.Mission0Id, ObjectiveReached: true })
            PrepareEnrollmentAsync().Forget();
    }

    public static bool LockEnrollment(long exposedAtUnix)
    {
        if (Party is not { } party)
            return false;
        if (exposedAtUnix < 1)
            exposedAtUnix = Participant.NowUnix;
        // A variant that is missing, invalid or too old excludes the player here, and no later
        // fetch can bring them back.
        if (!IsMission1PrefetchFresh(party, exposedAtUnix))
        {
            party.SetMission1EnrollmentState(ExcludedControl);
            return false;
        }

        // Must come before the two calls below: both go through TryGetMission1Context, which
        // refuses a party that isn't locked.
        party.LockMission1ABTestExposure(exposedAtUnix);
        RetryExposureAsync().Forget();
        ApplyCrashGuardrailAsync().Forget();
        return true;
    }

    /// <summary>Callers share the write that is on its way.</summary>
    public static Task<bool> RetryExposureAsync() =>
        _exposureWrite is { IsCompleted: false } ? _exposureWrite : _exposureWrite = RetryMission1ExposureCoreAsync();

    public static async Task RecordOutcomeAsync(string metricId, double value = 1d)
    {
        // The context is read after the wait for the exposure, so the outcome uses the state as it
        // is by then.
        if (!FirebaseExperimentRepository.IsValidFirebaseKey(metricId)
            || !await RetryExposureAsync()
            || !TryGetMission1Context(out _, out var assignment))
            return;

        var warning = $"[ExperimentService] Mission 1 outcome write failed without blocking gameplay. metric='{metricId}',";
        await Participant.RecordOutcomeAsync(assignment, metricId, value, warning);
    }

    public static async Task RecordSessionOutcomesAsync()
    {
        // Counts full 24 hours since the exposure: 25 hours later is day 1 and records
        // "d1_returned", 49 hours is day 2 and records nothing. Without an exposure the day is -1.
        if (ExperimentTrackingUtility.GetElapsedDay(Party?.Mission1ABTestExposedAtUnix ?? 0, Participant.NowUnix) is var day and (1 or 3 or 7))
            await RecordOutcomeAsync($"d{day}_returned");
    }

    public static async Task ApplyCrashGuardrailAsync()
    {
        if (TryGetMission1Context(out _, out var assignment))
            await Participant.TagCrashReportsAsync(assignment, "[ExperimentService] Mission 1 crash guardrail failed without blocking gameplay.");
    }

    private static Task<ExperimentAssignment> ResolveMission1TargetAssignmentAsync() => Participant.ResolveAsync(
        Id,
        fallback: ControlTarget,
        IsValidMission1Assignment,
        "mission1_target_assignment_invalid",
        $"[ExperimentService] Mission 1 registry read failed; using target {ControlTarget}.",
        "Mission 1 experiment registry read timed out.");

    /// <summary>
    /// Validated at 1000, a variant can be locked from 1000 to 1060. A time before the validation,
    /// as after the clock is set back, fails too.
    /// </summary>
    private static bool IsMission1PrefetchFresh(PartySaveData party, long nowUnix) =>
        party is { Mission1EnrollmentState: Prefetched, Mission1ABTestValidatedAtUnix: > 0 } && TryCreateMission1Assignment(party, out _)
        && nowUnix - party.Mission1ABTestValidatedAtUnix is >= 0 and <= ValidationSeconds;

    /// <returns>False unless the player is locked into a variant.</returns>
    private static bool TryGetMission1Context(out PartySaveData party, out ExperimentAssignment assignment)
    {
        party = PartySaveData.GetPartySaveData();
        return TryCreateMission1Assignment(party, out assignment)
            && party is { Mission1EnrollmentState: ExposedLocked, Mission1ABTestExposedAtUnix: > 0 }
            && Participant.CanCurrentUserWrite();
    }

    private static async Task<bool> RetryMission1ExposureCoreAsync()
    {
        if (!TryGetMission1Context(out var party, out var assignment))
            return false;

        GameAnalyticEventHandler.SendDesignEvent($"AB:{Id}:{assignment.VariantId}:Exposed");
        if (party.Mission1ABTestExposureRecorded)
            return true;
        // Passes the saved time of the lock, so a late retry still reports when the player was
        // really exposed.
        if (!await Participant.RecordExposureAsync(assignment, party.Mission1ABTestExposedAtUnix))
            return false;
        // Marked only after the write succeeded; until then each retry tries it again.
        party.MarkMission1ABTestExposureRecorded(party.Mission1ABTestExposedAtUnix);
        return true;
    }
}
