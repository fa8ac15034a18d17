/*
 * Turns the saved record of the main missions into analytics events, along two paths. Live events
 * leave as progress is observed, while Reconcile derives events from what the record holds and may
 * be run again. Only the cohort gets the detailed events of mission 1; upgrade levels and the
 * checkpoints of missions 16 and 17 go out without it. ObserveProgress and the performance methods
 * change the record, store it and then reconcile. ObserveMissionStarted and AddMission1Milestone
 * only change it and leave storing and sending to the caller.
 */
using Velmoor.Game.Analytics;
using Velmoor.Game.Experiments;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using static Velmoor.Game.Missions.Telemetry.MainMissionTelemetryEvents;
using static Velmoor.Game.Missions.Telemetry.Mission1PerformanceTelemetry;
using Milestone = Velmoor.Game.Missions.Telemetry.Mission1TelemetryMilestone;

namespace Velmoor.Game.Missions.Telemetry;

/// <summary>
/// Reports the way through the main missions. Nothing is queued: the record holds enough to send every event again, and each
/// leaves only once for an account.
/// </summary>
internal sealed class MainMissionTelemetry(MainMissionSaveData save)
{
    private bool IsInCohort => save.MissionTelemetryCohortEligible;
    private bool IsCohortMission1 => IsInCohort && save.ID == Mission1Id;

    public static void TrySendMainMissionEvent(string eventName, float value = 0f) =>
        GameAnalyticEventHandler.SendDesignEvent(eventName, value);

    /// <summary>
    /// Changes nothing itself, so the caller can compare the result with the old mask. Bits are
    /// only added: going from 0 to 4 kills on an empty mask gives Kill1 and Kill4, which is 6.
    /// </summary>
    public static int AddProgressMilestones(int existingMask, int previousValue, int currentValue)
    {
        return existingMask | Crossed(1, Milestone.Kill1) | Crossed(4, Milestone.Kill4) | Crossed(6, Milestone.Kill6);

        int Crossed(int kills, Milestone milestone) =>
            DidCrossDefeatCheckpoint(Mission1Id, kills, previousValue, currentValue) ? (int)milestone : 0;
    }

    public void Reconcile()
    {
        if (!SaveHandler.IsInitialized)
            return;

        // Only an observed start of this very mission counts. Mission 1 of the cohort is left out
        // because SendNewMission1GameplayEvents sends its plain start event live.
        if (save.LastObservedStartedMissionId == save.ID && !IsCohortMission1)
            TrySendMainMissionEvent(GetStartedEventName(save.ID));
        ReconcileUpgradeLevelTelemetry();
        if (save.ObjectiveReached)
            TrySendMainMissionEvent(GetObjectiveReachedEventName(save.ID));
        if (!IsInCohort)
            return;

        // From here on nothing depends on save.ID, so a player who has moved on to a later mission
        // still has missions 0 and 1 reported.
        if (save.HasCompletedMissionObjective(MainMissionSaveData.Mission0Id))
            TrySendMainMissionEvent(GetObjectiveReachedEventName(MainMissionSaveData.Mission0Id));
        if (save.HasClaimedMissionReward(MainMissionSaveData.Mission0Id))
            TrySendMainMissionEvent(GetCompletedEventName(MainMissionSaveData.Mission0Id));
        ReconcileMission1PerformanceTelemetry();
        // The names of mission 1 carry the save prefix here, which keeps them apart from the live
        // ones. Its start is the one milestone without an experiment metric.
        SendSaved(Milestone.Started, GetStartedEventName(Mission1Id, saveEvent: true), metric: null);
        SendSaved(Milestone.Kill1, GetDefeatCheckpointEventName(Mission1Id, 1, saveEvent: true), "mission1_kill_1");
        SendSaved(Milestone.Kill4, GetDefeatCheckpointEventName(Mission1Id, 4, saveEvent: true), "mission1_kill_4");
        SendSaved(Milestone.Kill6, GetDefeatCheckpointEventName(Mission1Id, 6, saveEvent: true), "mission1_kill_6");
        SendSaved(Milestone.ObjectiveReached, GetObjectiveReachedEventName(Mission1Id, saveEvent: true), "mission1_objective_reached");
        SendSaved(Milestone.Completed, GetCompletedEventName(Mission1Id, saveEvent: true), "mission1_completed");
        SendSaved(Milestone.Mission2Started, GetStartedEventName(Mission2Id), "mission2_started");
    }

    public void ObserveMissionStarted(int missionId)
    {
        save.LastObservedStartedMissionId = missionId;
        // The pattern covers both ids, so outside the cohort neither bit is set.
        if (IsInCohort && missionId is Mission1Id or Mission2Id)
            save.Mission1MilestoneMask |= (int)(missionId == Mission1Id ? Milestone.Started : Milestone.Mission2Started);
    }

    /// <summary>Counts only while a new player is in mission 1.</summary>
    public void AddMission1Milestone(Milestone milestone)
    {
        if (IsCohortMission1)
            save.Mission1MilestoneMask |= (int)milestone;
    }

    public void ObserveProgress(int previousValue, int currentValue)
    {
        if (!TracksDefeatCheckpoints(save.ID))
            return;
        if (save.ID != Mission1Id)
        {
            SendDefeatProgressEvents(previousValue, currentValue);
            return;
        }

        var mask = AddProgressMilestones(save.Mission1MilestoneMask, previousValue, currentValue);
        // An unchanged mask means that no checkpoint was reached for the first time, so progress
        // that only repeats old ones ends here.
        if (!IsInCohort || mask == save.Mission1MilestoneMask)
            return;
        // Stored before anything is sent, so that Reconcile finds the new bits and can derive the
        // saved events again after a break.
        save.Mission1MilestoneMask = mask;
        SaveHandler.Set(save);
        SendDefeatProgressEvents(previousValue, currentValue);
        Reconcile();
    }

    /// <summary>
    /// The caller must take previousMask before it adds milestones. With 1 before and 17 now, only
    /// ObjectiveReached is new and one event leaves. Kill checkpoints are missing here because
    /// ObserveProgress sends them.
    /// </summary>
    public void SendNewMission1GameplayEvents(int previousMask)
    {
        SendIfNew(Milestone.Started, GetStartedEventName(Mission1Id));
        SendIfNew(Milestone.ObjectiveReached, GetObjectiveReachedEventName(Mission1Id));
        SendIfNew(Milestone.Completed, GetCompletedEventName(Mission1Id));

        void SendIfNew(Milestone milestone, string eventName)
        {
            if (MainMission1TelemetryAudit.WasNewlyAdded(previousMask, save.Mission1MilestoneMask, milestone))
                TrySendMainMissionEvent(eventName);
        }
    }

    public void ReconcileUpgradeLevelTelemetry()
    {
        if (save.GetMissionData() is not { } row || !IsTrackedUpgradeMission(save.ID, row.DataID) || save.FindUpgrade() is not { } upgrade)
            return;
        // Sends each level up to the present one, as several may have been gained since the last
        // call. Level 7 with a target of 5 gives the events 1 to 5.
        for (var level = 1; level <= GetHighestTrackedUpgradeLevel(upgrade.Level, save.GetEffectiveTargetValue()); level++)
            TrySendMainMissionEvent(GetUpgradeLevelReachedEventName(save.ID, row.DataID, level));
    }

    /// <returns>Whether this player's frame times are wanted.</returns>
    public bool TryRecordMission1PerformanceEntry(string variantId, int targetFps)
    {
        // Until a sample is captured, a further entry is let in and replaces variant and target,
        // so a sampling that was cut off can start anew.
        if (!IsCohortMission1 || save.Mission1PerformanceSampleCaptured)
            return false;

        save.Mission1PerformanceVariantId = variantId;
        save.Mission1FirstWolfReached = true;
        save.Mission1PerformanceTargetFps = targetFps;
        SaveHandler.Set(save);
        Reconcile();
        return true;
    }

    public void RecordMission1PerformanceSample(Mission1PerformanceSample sample)
    {
        // The current mission is not checked, so a sample that ends after mission 1 still counts.
        // Variant and target must match the entry, or the figures would be reported under the
        // wrong names.
        var isAwaited = IsInCohort && save is { Mission1FirstWolfReached: true, Mission1PerformanceSampleCaptured: false };
        if (!isAwaited || sample.VariantId != save.Mission1PerformanceVariantId || sample.TargetFps != save.Mission1PerformanceTargetFps)
            return;

        // Shuts out later entries and samples, so the first complete one stands.
        save.Mission1PerformanceSampleCaptured = true;
        save.Mission1PerformanceAverageFps = sample.AverageFps;
        save.Mission1PerformanceP99FrameMilliseconds = sample.P99FrameMilliseconds;
        save.Mission1PerformanceStutterPercentage = sample.StutterPercentage;
        save.Mission1PerformanceBucket = sample.Bucket.ToString();
        SaveHandler.Set(save);
        Reconcile();
    }

    private void SendSaved(Milestone milestone, string eventName, string? metric)
    {
        if ((save.Mission1MilestoneMask & (int)milestone) == 0)
            return;
        TrySendMainMissionEvent(eventName);
        if (metric is not null)
            ExperimentService.RecordMission1OutcomeAsync(metric).Forget();
    }

    private void SendDefeatProgressEvents(int previousValue, int currentValue)
    {
        // One update may cover several kills, so each is looked at. In mission 16, going from 2 to
        // 6 with a target of 6 sends 3 and 6; kills beyond the target are ignored.
        var last = Math.Min(currentValue, save.GetEffectiveTargetValue());
        for (var kills = Math.Max(0, previousValue) + 1; kills <= last; kills++)
        {
            if (IsDefeatCheckpoint(save.ID, kills))
                TrySendMainMissionEvent(GetDefeatCheckpointEventName(save.ID, kills));
        }
    }

    private void ReconcileMission1PerformanceTelemetry()
    {
        if (!save.Mission1FirstWolfReached)
            return;
        TrySendMainMissionEvent(FirstWolfReachedEventName);

        var variant = save.Mission1PerformanceVariantId;
        var fps = save.Mission1PerformanceTargetFps;
        // For a string, IsDefined accepts only the exact names of the enum, so a bucket that
        // passes can be parsed below without throwing.
        var isBucket = Enum.IsDefined(typeof(Mission1PerformanceBucket), save.Mission1PerformanceBucket);
        if (!save.Mission1PerformanceSampleCaptured || !IsSupportedContext(variant, fps) || !isBucket)
            return;
        var bucket = Enum.Parse<Mission1PerformanceBucket>(save.Mission1PerformanceBucket);
        TrySendMainMissionEvent(GetBucketEventName(variant, fps, bucket), save.Mission1PerformanceAverageFps);
        TrySendMainMissionEvent(GetP99EventName(variant, fps), save.Mission1PerformanceP99FrameMilliseconds);
        TrySendMainMissionEvent(GetStutterEventName(variant, fps), save.Mission1PerformanceStutterPercentage);
    }
}
