using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Experiments;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Telemetry;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Missions.Records;

/// <summary>The player's place in the chain of main missions. It moves on only when a reward is claimed.</summary>
[SavedIn("MainMissionSave")]
public sealed class MainMissionSaveData : MissionSaveData
{
    public const int Mission0Id = 0, Mission1Id = 1, Mission2Id = 2;

    private const string RecordKey = "MainMission";
    private const int CurrentMissionIdMigrationVersion = 1;
    private const int CurrentMissionTelemetrySchemaVersion = 2;
    private const int CurrentMissionOrderVersion = 3;
    private const int LegacyMissionZeroInsertionOffset = 1; // old saves began with what is now mission 1

    /// <summary>The Sorting Hall came before missions that lie on the way to it.</summary>
    private static readonly (int From, int To)[] MovedMissions = [(187, 188), (257, 258), (324, 326)];

    /// <summary>The waystone was the last of these missions once, and is the first now. The others come one later.</summary>
    private static readonly (int First, int Last)[] WaystonesMovedForward = [(16, 17), (93, 95), (134, 135), (148, 149), (162, 164)];

    public int MissionIdMigrationVersion;
    public int MissionOrderVersion;
    public int MissionTelemetrySchemaVersion;
    public int LastObservedStartedMissionId = -1;

    /// <summary>What was counted for a mission that comes later by now. It goes on from there.</summary>
    public int CountAhead;
    public int CountAheadMissionId;

    /// <summary>Bits of <see cref="Mission1TelemetryMilestone"/>.</summary>
    public int Mission1MilestoneMask;

    /// <summary>The account was new when this record was made, so its first missions are reported in detail.</summary>
    public bool MissionTelemetryCohortEligible;

    public bool Mission1FirstWolfReached;
    public bool Mission1PerformanceSampleCaptured;
    public string Mission1PerformanceVariantId = "";
    public int Mission1PerformanceTargetFps;
    public float Mission1PerformanceAverageFps;
    public float Mission1PerformanceP99FrameMilliseconds;
    public float Mission1PerformanceStutterPercentage;
    public string Mission1PerformanceBucket = "";

    /// <summary>Kills that this mission or a later one asks for: a foe who falls early need not fall again.</summary>
    public List<SpecificEnemyDefeatCount> SpecificEnemyDefeatCounts = [];

    private readonly StoredKills _kills;

    [field: ThreadStatic]
    public static event Action? OnMainMissionProgressChanged;

    /// <summary>Hears the ID of the claimed mission, when the record stands on the next one already.</summary>
    [field: ThreadStatic]
    public static event Action<int>? OnMainMissionCompleted;

    /// <summary>The ID of the current mission, or -1 before the account is loaded.</summary>
    public static int CurrentMissionId => GetSave()?.ID ?? -1;

    /// <summary>The whole table of missions, as <see cref="MainMissionSequence"/> takes it.</summary>
    public static IReadOnlyList<MissionData>? Rows =>
        GameDataManager.IsInitialized ? GameDataManager.Instance.GetAllGameData<MissionData>() : null;

    internal MainMissionTelemetry Telemetry { get; }

    /// <summary>The one foe that the mission names was beaten before it began.</summary>
    internal bool HasFallenAlready => FindHunt() is { TargetValue: 1 } hunt && _kills.Count(hunt) > 0;

    public MainMissionSaveData()
    {
        KEY = RecordKey;
        _kills = new StoredKills(this);
        Telemetry = new MainMissionTelemetry(this);
    }

    /// <summary>The account's one record, made or brought up to date where needed. Null before the account is loaded.</summary>
    public static MainMissionSaveData? GetSave()
    {
        if (!SaveHandler.IsInitialized)
            return null;

        var stored = SaveHandler.GetWithKey<MainMissionSaveData>(RecordKey);
        var save = stored ?? Create();
        var hasChanged = stored is null;
        hasChanged |= save.Migrate();
        hasChanged |= save.SkipUnavailableMissions();
        if (hasChanged)
        {
            SaveHandler.Set(save);
            save.ReconcileMissionTelemetry();
        }

        return save;
    }

    /// <summary>An experiment may set the target of mission 1; all others have that of their row.</summary>
    public static int ResolveEffectiveTargetValue(int rawTarget, int missionId) =>
        missionId == Mission1Id && FindMission1Assignment() is { } party ? party.Mission1ABTestAssignedTargetValue : rawTarget;

    /// <summary>For after the account was read anew, when the record may hold another mission than it listens for.</summary>
    public static void NotifyMainMissionProgressChanged()
    {
        GetSave()?.UnsubscribeToAllTriggers();
        OnMainMissionProgressChanged?.Invoke();
    }

    /// <summary>Hears of every foe that dies, and keeps the kills that a main mission asks for, now or later.</summary>
    public static void CheckSpecificEnemyKilled(CharacterData? enemyData)
    {
        if (string.IsNullOrWhiteSpace(enemyData?.Key) || !GameDataManager.IsInitialized || GetSave() is not { } save)
            return;
        if (!save._kills.TryAdd(enemyData.Key))
            return;

        if (!save.ObjectiveReached && save.FindHunt() is { } hunt && hunt.DataID == enemyData.Key && hunt.CountsInCurrentTier())
            save.AddMissionValue(1);
        else
            SaveHandler.Set(save);
    }

    /// <summary>For what fell in a difficulty that the hero has left: the event of a material counts only in the one that he plays.</summary>
    internal void CountMaterialsFrom(int tier, int amount)
    {
        if (GetMissionData() is { } row && row.GetMissionObjective() == MissionObjective.CollectRaw
            && row.CountsIn(tier) && !row.CountsInCurrentTier())
            AddMissionValue(amount);
    }

    public int GetObjectiveUnlockMissionId() => MainMissionSequence.GetObjectiveUnlockMissionId(ID, ObjectiveReached, Rows);

    public bool HasCompletedMissionObjective(int missionId) =>
        MainMissionSequence.HasCompletedMissionObjective(ID, ObjectiveReached, missionId);

    public bool HasClaimedMissionReward(int missionId) => MainMissionSequence.HasClaimedMissionReward(ID, missionId);

    /// <summary>Sends every event that the record's state implies; those that were sent before are dropped on the way.</summary>
    public void ReconcileMissionTelemetry() => Telemetry.Reconcile();

    public override int GetEffectiveTargetValue() => ResolveEffectiveTargetValue(base.GetEffectiveTargetValue(), ID);

    public override void SubscribeToTriggers()
    {
        if (FindHunt() is { } hunt)
            UpdateSpecificEnemyProgress(hunt); // further kills come through CheckSpecificEnemyKilled
        else
            base.SubscribeToTriggers();
    }

    public override void AddMissionValue(int amount)
    {
        base.AddMissionValue(amount);
        SaveHandler.Set(this);
        OnMainMissionProgressChanged?.Invoke();
    }

    public override void SetToObjectiveReached()
    {
        if (ObjectiveReached)
            return;

        var previousMask = Mission1MilestoneMask;
        base.SetToObjectiveReached();
        Telemetry.AddMission1Milestone(Mission1TelemetryMilestone.ObjectiveReached);
        SaveHandler.Set(this);
        Telemetry.SendNewMission1GameplayEvents(previousMask);
        ReconcileMissionTelemetry();
        if (ID == Mission0Id)
            ExperimentService.PrepareMission1EnrollmentAsync().Forget();
        OnMainMissionProgressChanged?.Invoke();
    }

    /// <summary>Moves on to the next mission. <see cref="MainMissionChain"/>, which has paid the reward, makes the record listen again.</summary>
    public override void MissionComplete()
    {
        var claimed = ID;
        var previousMask = Mission1MilestoneMask;
        Telemetry.AddMission1Milestone(Mission1TelemetryMilestone.Completed);
        if (claimed == Mission0Id)
            ExperimentService.LockMission1EnrollmentForStart();
        if (FindHunt() is { } hunt)
            _kills.Remove(hunt);
        BeginMission(MainMissionSequence.GetNextMissionId(claimed, Rows));
        SaveHandler.Set(this);

        MainMissionTelemetry.TrySendMainMissionEvent(MainMissionTelemetryEvents.GetCompletedEventName(claimed));
        Telemetry.SendNewMission1GameplayEvents(previousMask);
        ReconcileMissionTelemetry();
        OnMainMissionCompleted?.Invoke(claimed);
        OnMainMissionProgressChanged?.Invoke();
    }

    /// <summary>The party's record, when an experiment has settled the target of mission 1 in it.</summary>
    internal static PartySaveData? FindMission1Assignment() =>
        PartySaveData.GetExistingPartySaveData() is { Mission1EnrollmentState: Mission1EnrollmentState.ExposedLocked } party
        && ExperimentService.IsValidMission1PersistedAssignment(party)
            ? party
            : null;

    internal override void CheckUpgradeLevelUp(UpgradeSaveData upgradeSaveData)
    {
        Telemetry.ReconcileUpgradeLevelTelemetry();
        base.CheckUpgradeLevelUp(upgradeSaveData);
    }

    protected override void OnMissionValueChanged(int previousValue, int currentValue) =>
        Telemetry.ObserveProgress(previousValue, currentValue);

    private static MainMissionSaveData Create() => new()
    {
        MissionIdMigrationVersion = CurrentMissionIdMigrationVersion,
        MissionOrderVersion = CurrentMissionOrderVersion,
        MissionTelemetrySchemaVersion = CurrentMissionTelemetrySchemaVersion,
        LastObservedStartedMissionId = Mission0Id,
        MissionTelemetryCohortEligible = GameManager.Instance is { isNewSave: true },
    };

    /// <returns>Whether the record was of an older kind.</returns>
    private bool Migrate()
    {
        var hasOldIds = MissionIdMigrationVersion < CurrentMissionIdMigrationVersion;
        if (hasOldIds)
        {
            if (ID >= 0)
                ID += LegacyMissionZeroInsertionOffset;
            MissionIdMigrationVersion = CurrentMissionIdMigrationVersion;
        }

        var hasOldTelemetry = MissionTelemetrySchemaVersion < CurrentMissionTelemetrySchemaVersion;
        if (hasOldTelemetry)
        {
            MissionTelemetryCohortEligible = false;
            MissionTelemetrySchemaVersion = CurrentMissionTelemetrySchemaVersion;
            LastObservedStartedMissionId = ID;
            Mission1MilestoneMask = 0;
        }

        var hasOldOrder = MissionOrderVersion < CurrentMissionOrderVersion;
        if (hasOldOrder)
            FollowMovedMissions();
        return hasOldIds || hasOldTelemetry || hasOldOrder;
    }

    /// <summary>
    /// Nobody misses a mission that has moved forward, and no count is lost. Who has been in the Sorting Hall goes there once more,
    /// on the way to the Registrar.
    /// </summary>
    private void FollowMovedMissions()
    {
        foreach (var (from, to) in MissionOrderVersion < 1 ? MovedMissions : [])
        {
            if (ID == from)
            {
                KeepCountFor(to);
                ObjectiveReached = false;
            }
            else if (ID > from && ID <= to)
            {
                ID--;
            }
        }

        foreach (var (first, last) in WaystonesMovedForward)
        {
            var isFromBefore = MissionOrderVersion < 2 && ID >= first && ID <= last;
            var isMistaken = ID == first && CurrentValue > 1; // version 2 took the count for the waystone's
            if ((isFromBefore && ID < last) || isMistaken)
                KeepCountFor(ID + 1);
            ObjectiveReached |= isFromBefore && ID > first;
        }

        MissionOrderVersion = CurrentMissionOrderVersion;
    }

    private void KeepCountFor(int missionId) => (CountAheadMissionId, CountAhead, CurrentValue) = (missionId, CurrentValue, 0);

    /// <returns>Whether the record has moved.</returns>
    private bool SkipUnavailableMissions()
    {
        if (GetMissionData() is { Available: true } row && MainMissionSequence.IsMainMission(row))
            return false; // every listener of a kill comes here, and need not walk the whole chain

        var available = MainMissionSequence.ResolveCurrentMissionId(ID, Rows);
        if (available == ID)
            return false;
        BeginMission(available);
        return true;
    }

    private void BeginMission(int missionId)
    {
        UnsubscribeToAllTriggers();
        ID = missionId;
        ObjectiveReached = false;
        CurrentValue = missionId == CountAheadMissionId ? CountAhead : 0;
        Telemetry.ObserveMissionStarted(missionId);
    }

    /// <summary>The current mission, when it names a foe.</summary>
    private MissionData? FindHunt() =>
        GetMissionData() is { } row && row.GetMissionObjective() == MissionObjective.DefeatSpecificEnemy ? row : null;

    /// <summary>Makes the counter and the stored kills agree on the higher of the two.</summary>
    private void UpdateSpecificEnemyProgress(MissionData hunt)
    {
        var stored = _kills.Count(hunt);
        if (stored < CurrentValue)
        {
            _kills.Set(hunt, CurrentValue);
            SaveHandler.Set(this);
        }

        if (ObjectiveReached)
            return;
        if (CurrentValue < stored)
            AddMissionValue(stored - CurrentValue);
        else if (CurrentValue >= GetEffectiveTargetValue())
            SetToObjectiveReached();
    }
}
