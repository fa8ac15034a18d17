using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Experiments;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Missions;

/// <summary>
/// Lets people speak when a main mission begins, is reached or is claimed, and foes when the hero faces them. It also teaches a new
/// player to walk and to heal.
/// </summary>
public sealed class TutorialManager : Singleton
{
    private const int FinalClaimMissionTutorialMissionId = 2;

    private readonly DialogueQueue _dialogues;
    private readonly FoeTalks _foeTalks;
    private readonly DragToMoveLesson _dragToMove = new();
    private readonly HealingLesson _healing;
    private int _lastObservedMissionId = -1;
    private bool _lastObservedObjectiveReached;
    private int _lastRequestedMissionStartDialogueId = -1;

    public static TutorialManager? Instance => Newest<TutorialManager>();

    /// <summary>Reached missions claim themselves, so nobody is led to the claim button.</summary>
    public static bool IsClaimMissionTutorialEnabled => false;

    /// <summary>Somebody speaks, or is about to say what fits only now.</summary>
    public static bool HasActiveOrQueuedDialogue => Instance is { _dialogues.IsBusy: true } or { _foeTalks.IsPending: true };

    public bool PlayCurrentMissionStartOnActivate { get; set; } = true;
    public bool EnableDebugLogs { get; set; } = true;
    public string TutorialPanelResourcePath { get; set; } = "TutorialPanel";

    internal static IReadOnlyList<TutorialDialogueData> Rows =>
        (GameDataManager.IsInitialized ? GameDataManager.Instance.GetAllGameData<TutorialDialogueData>() : null) ?? [];

    public TutorialManager()
    {
        _dialogues = new DialogueQueue(this);
        _foeTalks = new FoeTalks(this, _dialogues);
        _healing = new HealingLesson(this);
    }

    protected override void OnActivated()
    {
        LevelManager.OnDungeonCreated += HandleDungeonCreated;
        PartyManager.OnHeroBuilt += HandleHeroBuilt;
        MainMissionSaveData.OnMainMissionProgressChanged += HandleMainMissionProgressChanged;
        MainMissionSaveData.OnMainMissionCompleted += HandleMainMissionCompleted;
        GameManager.OnGameDataInitialized += HandleGameDataInitialized;
        GameManager.OnAllSaveLoadedCompleted += HandleAllSaveLoadedCompleted;
        Enemy.OnEnemyAlerted += _foeTalks.Meet;
        EnemySpawnPoint_ProjectBase.OnHeroNoticed += _foeTalks.Meet;
        Enemy.OnEnemyKilled += _foeTalks.Beat;
        Trace("Activated, and subscribed to the events of area, hero, main mission, game data and saves.");
        TryInitializeMissionTracking(nameof(OnActivated));
    }

    protected override void OnStarted()
    {
        if (_lastObservedMissionId < 0)
            TryInitializeMissionTracking(nameof(OnStarted));
    }

    protected override void OnFrameUpdate()
    {
        _dialogues.Update();
        _healing.Update();
    }

    protected override void OnDeactivated()
    {
        LevelManager.OnDungeonCreated -= HandleDungeonCreated;
        PartyManager.OnHeroBuilt -= HandleHeroBuilt;
        MainMissionSaveData.OnMainMissionProgressChanged -= HandleMainMissionProgressChanged;
        MainMissionSaveData.OnMainMissionCompleted -= HandleMainMissionCompleted;
        GameManager.OnGameDataInitialized -= HandleGameDataInitialized;
        GameManager.OnAllSaveLoadedCompleted -= HandleAllSaveLoadedCompleted;
        Enemy.OnEnemyAlerted -= _foeTalks.Meet;
        EnemySpawnPoint_ProjectBase.OnHeroNoticed -= _foeTalks.Meet;
        Enemy.OnEnemyKilled -= _foeTalks.Beat;
        _dragToMove.End();
        _healing.End();
        _dialogues.Clear();
    }

    /// <param name="isUrgent">Words that fit only now; otherwise those that can wait.</param>
    public static bool HasTalk(bool isUrgent) => Instance?._dialogues.HasNext(isUrgent) == true;

    public static void BeginTalk(bool isUrgent) => Instance!._dialogues.BeginNext(isUrgent);

    public static bool HasDragToMoveLesson() => Instance is { _dragToMove.IsDue: true };

    public static void BeginDragToMoveLesson() => Instance!._dragToMove.Begin();

    /// <summary>Plays every sequence of this trigger in the next quiet moment.</summary>
    public void PlayDialogueByTriggerKey(string? triggerKey)
    {
        if (string.IsNullOrWhiteSpace(triggerKey))
        {
            Trace("PlayDialogueByTriggerKey skipped because triggerKey is empty.");
            return;
        }

        if (!PlayTriggered(triggerKey, $"PlayDialogueByTriggerKey. triggerKey={triggerKey}"))
            Log.Warning($"[TutorialManager] Dialogue trigger '{triggerKey}' was not found.");
    }

    public void PlayDialogueByConditionKey(string? conditionKey) => PlayDialogueByTriggerKey(conditionKey);

    public void PlaySequenceByKey(string? sequenceKey)
    {
        if (string.IsNullOrWhiteSpace(sequenceKey))
            return;

        if (FindSequence(sequenceKey) is { } sequence)
            _dialogues.PlaySequenceNow(sequence);
        else
            Log.Warning($"[TutorialManager] Dialogue sequence '{sequenceKey}' was not found.");
    }

    public static void NotifyMainMissionRewardClaimed(int claimedMissionId)
    {
        if (claimedMissionId != FinalClaimMissionTutorialMissionId)
            return;
        if (TutorialSaveData.SetOnce(static save => ref save.ClaimMissionTutorialCompleted))
            RecordTutorialCompleted();
    }

    internal void Trace(string line)
    {
        if (EnableDebugLogs)
            Log.Info("[TutorialManager] " + line);
    }

    private static void RecordTutorialCompleted() => ExperimentService.RecordStarterHeroOutcomeAsync("tutorial_completed", 1).Forget();

    private void HandleDungeonCreated() => TryPlayCurrentMissionStartDialogue("OnDungeonCreated");

    private void HandleHeroBuilt() => _dragToMove.FollowLeader();

    private void HandleMainMissionProgressChanged()
    {
        if (!GameManager.HasCompletedSaveLoad)
        {
            Trace("HandleMainMissionProgressChanged skipped because save load is not complete.");
            return;
        }

        if (MainMissionSaveData.GetSave() is not { } save)
        {
            Trace("HandleMainMissionProgressChanged skipped because save is null.");
            return;
        }

        Trace($"HandleMainMissionProgressChanged. missionId={save.ID}, objectiveReached={save.ObjectiveReached}, "
            + $"lastObservedMissionId={_lastObservedMissionId}, lastObservedObjectiveReached={_lastObservedObjectiveReached}");
        var isAnotherMission = save.ID != _lastObservedMissionId;
        var isNewlyReached = save.ObjectiveReached && !_lastObservedObjectiveReached;
        Observe(save);
        if (isAnotherMission)
            TryPlayCurrentMissionStartDialogue("MissionChanged");
        else if (isNewlyReached)
            EnqueueMissionDialogues(save.ID, "MissionObjectiveReached");
    }

    private void HandleMainMissionCompleted(int completedMissionId)
    {
        Trace($"HandleMainMissionCompleted. completedMissionId={completedMissionId}");
        NotifyMainMissionRewardClaimed(completedMissionId);
        _lastObservedObjectiveReached = false;
        EnqueueMissionDialogues(completedMissionId, "MissionCompleted");
    }

    private void HandleGameDataInitialized()
    {
        Trace("HandleGameDataInitialized received. Reinitializing mission tracking.");
        TryInitializeMissionTracking("OnGameDataInitialized");
    }

    private void HandleAllSaveLoadedCompleted()
    {
        Trace("HandleAllSaveLoadedCompleted received. Reinitializing mission tracking.");
        if (TutorialSaveData.GetSave() is { ClaimMissionTutorialCompleted: true })
            RecordTutorialCompleted();
        TryInitializeMissionTracking("OnAllSaveLoadedCompleted");
    }

    private void TryInitializeMissionTracking(string source)
    {
        if (!GameManager.HasCompletedSaveLoad)
            Trace($"TryInitializeMissionTracking deferred from {source} because save load is not complete yet.");
        else
            InitializeMissionTracking(source);
    }

    private void InitializeMissionTracking(string source)
    {
        // First, or the area would begin a later talk before them.
        foreach (var owed in TutorialSaveData.GetOrCreateSave().OwedDialogueKeys.Select(FindSequence).OfType<TutorialDialogueSequence>().ToList())
            _dialogues.PlaySequence(owed);

        if (MainMissionSaveData.GetSave() is not { } save)
        {
            Trace($"InitializeMissionTracking skipped from {source} because MainMissionSaveData.GetSave() returned null.");
            return;
        }

        Observe(save);
        Trace($"InitializeMissionTracking from {source}. missionId={save.ID}, objectiveReached={save.ObjectiveReached}, "
            + $"playsMissionStart={PlayCurrentMissionStartOnActivate}");
        TryPlayCurrentMissionStartDialogue(source);
    }

    private void Observe(MainMissionSaveData save)
    {
        _lastObservedMissionId = save.ID;
        _lastObservedObjectiveReached = save.ObjectiveReached;
    }

    /// <summary>Some wait for the hero in the mission's area to say their words. Nobody sends him to a foe whom he has beaten.</summary>
    private void TryPlayCurrentMissionStartDialogue(string source)
    {
        if (!PlayCurrentMissionStartOnActivate || LevelManager.Instance is not { IsReady: true } level)
            return;
        if (MainMissionSaveData.GetSave() is not { ID: >= 0, ObjectiveReached: false, HasFallenAlready: false } save)
            return;

        if (save.ID != _lastRequestedMissionStartDialogueId)
        {
            _lastRequestedMissionStartDialogueId = save.ID;
            Trace($"Playing mission-start dialogue from {source}. missionId={save.ID}");
            EnqueueMissionDialogues(save.ID, "MissionStarted");
        }

        if (save.GetMissionData() is { } mission && mission.AreaKey == level.CurrentAreaData?.Key && mission.CountsInCurrentTier())
            EnqueueMissionDialogues(save.ID, "MissionAreaReached");
    }

    private void EnqueueMissionDialogues(int missionId, string type)
    {
        var triggerKey = $"{type}:{missionId}";
        PlayTriggered(triggerKey, $"EnqueueMissionDialogues. missionId={missionId}, triggerTypeName={type}, triggerKey={triggerKey}");
    }

    private static TutorialDialogueSequence? FindSequence(string key) => TutorialDialogueSequence.BuildSequences(
        Rows.Where(row => row.ResolvedSequenceKey.Equals(key, StringComparison.OrdinalIgnoreCase))).FirstOrDefault();

    /// <returns>Whether any row has the trigger.</returns>
    private bool PlayTriggered(string triggerKey, string trace)
    {
        var rows = Rows.Where(row => row.MatchesTriggerKey(triggerKey)).ToList();
        var sequences = TutorialDialogueSequence.BuildSequences(rows);
        Trace($"{trace}, totalRows={Rows.Count}, matchedRows={rows.Count}, sequenceCount={sequences.Count}");
        sequences.ForEach(_dialogues.PlaySequence);
        return sequences.Count > 0;
    }
}
