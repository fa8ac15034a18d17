using Velmoor.Game.Analytics;
using Velmoor.Game.CampCombat;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Props.Spikes;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Levels.Transition;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Ui;
using Velmoor.Services.Reports;

namespace Velmoor.Game.Levels;

/// <summary>Knows the area, act and tier that are played, and is the only way to change the area.</summary>
public sealed class LevelManager : Component
{
    public const int LastActID = 3;
    public const int EndGameAct = 99;
    [KeyOf(typeof(AreaData))] public const string TutorialAreaKey = "TutorialMap";
    [KeyOf(typeof(AreaData))] public const string FirstPlayableAreaKey = "Area0";
    [KeyOf(typeof(AreaData))] public const string CampSelectionAreaKey = "CampSelection";

    /// <summary>The entry that opens an act in the tier's record before any of its areas was entered.</summary>
    private const string HOME = "Home";

    private const string SessionTimer = "area_session";

    [ThreadStatic] private static LevelManager? _instance;

    private readonly AreaTransition _transition;

    /// <summary>An area change is about to destroy the old area. Comes for the first area too.</summary>
    [field: ThreadStatic]
    public static event Action? OnDungeonCleared;

    /// <summary>Comes just before <see cref="OnDungeonCreated"/>.</summary>
    [field: ThreadStatic]
    public static event Action? OnDungeonNavmeshCreated;

    /// <summary>The hero stands in the new area, and the game runs.</summary>
    [field: ThreadStatic]
    public static event Action? OnDungeonCreated;

    /// <summary>The tier was read from the account, or has changed.</summary>
    [field: ThreadStatic]
    public static event Action? OnDifficultyChanged;

    /// <summary>Null until <see cref="Initialize"/>.</summary>
    public static LevelManager? Instance => _instance.OrNull();

    /// <summary>In the order in which they are played, the end game last.</summary>
    public static IEnumerable<int> Acts => Enumerable.Range(0, LastActID + 1).Append(EndGameAct);

    /// <summary>Areas are made below it.</summary>
    public required SceneObject LevelContainer { get; init; }

    /// <summary>Darkens all but the hero's surroundings in the areas that ask for it.</summary>
    public SceneObject? LightRadiusMask { get; init; }

    /// <summary>The area that is built, or is being built.</summary>
    public AreaData? CurrentAreaData { get; private set; }

    public AreaData? PreviousAreaData { get; private set; }

    /// <summary>The mode of <see cref="CurrentAreaData"/>, for those who ask every frame.</summary>
    public GameMode CurrentGameMode { get; private set; }

    /// <summary>Null between two areas.</summary>
    public Area? ClonedArea { get; internal set; }

    public int CurrentTier { get; private set; }

    /// <summary>0 to <see cref="LastActID"/>, or <see cref="EndGameAct"/>.</summary>
    public int CurrentAct { get; private set; }

    /// <summary>False from the start of an area change until the new area can be played.</summary>
    public bool IsReady { get; private set; }

    /// <summary>Also true while the old area still runs and the next one is only asked for.</summary>
    public bool IsAreaTransitionPending => _transition.IsPending;

    /// <summary>By place of loose gold, in real time. Kept here because each visit builds the area anew.</summary>
    internal Dictionary<string, float> GoldRestsUntil { get; } = [];

    /// <summary>The place of the hero in the next area, for one use.</summary>
    internal Vector3? NextAreaSpawnOverride { get; set; }

    public LevelManager() => _transition = new AreaTransition(this);

    protected override void OnFrameUpdate()
    {
        if (TimeScale.Current > 0f)
            FpsPreference.RecordTutorialFpsFrame(Time.UnscaledDelta);
    }

    protected override void OnTeardown() => _transition.Dispose();

    public void Initialize()
    {
        _instance = this;
        GoldRestsUntil.Clear(); // the account may be another
        EnemySpawnDirector.EnsureOn(this);
    }

    /// <summary>Builds the area in which a session begins: that of the last waystone, else the first.</summary>
    public void ResumeLevel()
    {
        var party = PartySaveData.GetPartySaveData();
        CurrentTier = party.currentTier;
        CurrentAct = party.currentAct;
        OnDifficultyChanged?.Invoke();
        RecordWaystonesOfMissions();
        if (AreaData.Find(party.LastWayStoneLocation) is { HaveWaystone: true } last)
            DifficultySystem.RecordWaystone(CurrentTier, last.Act, last.Key, party.TryGetLastWaystonePosition(out var at) ? at : null);

        var area = ResolveResumeArea(party.LastWayStoneLocation, party.CurrentLocation, AreaData.Find, out var resumeAtWaystone);
        Respawn(area, resumeAtWaystone);
    }

    /// <summary>Goes to an area, unless it is closed. The newest request counts.</summary>
    /// <param name="pay">Takes the price of the way in. It is called only once the area is certain to be built.</param>
    public void BuildArea(AreaData? newArea, Action? pay = null) => Request(newArea is null ? null : new AreaRequest(newArea) { Pay = pay });

    /// <summary>Brings the hero back to the last waystone, or to the first area, in full health.</summary>
    public void ReturnToLastWaystone()
    {
        var area = AreaData.Find(PartySaveData.GetPartySaveData().LastWayStoneLocation);
        Respawn(area, atWaystone: area is not null);
    }

    /// <summary>
    /// Leads out of a place where the hero can't stay. If the area is closed or can't be built, the last waystone takes its
    /// place, and then the first area.
    /// </summary>
    public void LeaveFor(AreaData? area)
    {
        if (area is null || ClosedPlaces.FindReason(area.Key, CurrentTier) is not null)
            ReturnToLastWaystone();
        else
            Respawn(area, atWaystone: false);
    }

    /// <param name="tier">Another tier to play. It counts only once the area is certain to be built.</param>
    public void TeleportToWaystone(AreaData? destinationArea, int? tier = null)
    {
        if (destinationArea is null)
            Log.Error("[LevelManager] Cannot teleport to a null waystone area.");
        else
            Request(new AreaRequest(destinationArea) { Heals = true, AtWaystone = true, SavesAtWaystone = true, Tier = tier });
    }

    public void SetNextAreaSpawnOverride(Vector3 position) => NextAreaSpawnOverride = position;

    /// <summary>The leader has fallen. No window that he has just opened hides it.</summary>
    public void ShowGameOverView(bool canRevive)
    {
        if (CurrentGameMode == GameMode.EndlessDungeon)
        {
            EndlessDungeonRecordView.Show(EndlessDungeonRecordView.ViewMode.Defeat);
            return;
        }

        UIController.PopupOverAll(Template.Named("GameOverView"), UILayers.Screens)?.Get<GameOverView>().Init(canRevive);
    }

    /// <summary>The player leaves the act for the next. The area stays.</summary>
    public void AddAct()
    {
        EndSession(ProgressionStatus.Complete, $"Act_{CurrentAct}");
        CurrentAct = CurrentAct >= LastActID ? EndGameAct : CurrentAct + 1;
        LevelSaveData.CreateNewSave(CurrentTier, CurrentAct, HOME);
    }

    public void SetAct(int act)
    {
        CurrentAct = act;
        PartySaveData.GetPartySaveData().ChangeAct(act);
    }

    public void AddTier()
    {
        var next = CurrentTier + 1;
        if (!DifficultySystem.IsUnlocked(next))
        {
            HintViewManager.PlayMessage("TierNotReached");
            return;
        }

        EndSession(ProgressionStatus.Complete);
        DifficultySystem.EnsureUnlockedTierEntry(next);
        SetTier(next);
    }

    /// <summary>A tier that is not open is ignored.</summary>
    public void SetTier(int tier)
    {
        if (tier == CurrentTier || !DifficultySystem.IsUnlocked(tier))
            return;

        CurrentTier = tier;
        PartySaveData.GetPartySaveData().ChangeTier(tier);
        OnDifficultyChanged?.Invoke();
    }

    public static string GetDungeonName(AreaData areaData) => Translate.T(areaData.Key + "_Name");

    /// <returns>Null for a party that has been nowhere yet.</returns>
    public static AreaData? ResolveResumeArea(
        string? lastWaystoneLocation, string? currentLocation, Func<string, AreaData?> resolveArea, out bool resumeAtWaystone)
    {
        ArgumentNullException.ThrowIfNull(resolveArea);
        var key = ResolveResumeAreaKey(lastWaystoneLocation, currentLocation);
        var area = key.Length == 0 ? null : resolveArea(key);
        resumeAtWaystone = area is not null && key == lastWaystoneLocation;
        return key.Length == 0 ? null : area ?? resolveArea(FirstPlayableAreaKey);
    }

    /// <summary>Where the party stood is no place to resume by itself: only a waystone is, or the first area.</summary>
    public static string ResolveResumeAreaKey(string? lastWaystoneLocation, string? currentLocation)
    {
        if (string.IsNullOrWhiteSpace(lastWaystoneLocation))
            return string.IsNullOrWhiteSpace(currentLocation) ? "" : FirstPlayableAreaKey;

        var isTutorial = lastWaystoneLocation.Trim().Equals(TutorialAreaKey, StringComparison.OrdinalIgnoreCase);
        return isTutorial ? FirstPlayableAreaKey : lastWaystoneLocation;
    }

    /// <summary>Tells analytics how the stay in the area has ended, and how long it lasted.</summary>
    internal void EndSession(ProgressionStatus status, string? act = null, string? areaKey = null)
    {
        var seconds = (int)(HostedServices.Analytics.StopTimer(SessionTimer) / 1000);
        GameAnalyticEventHandler.SendProgressionEvent(status, $"Tier_{CurrentTier}", act, areaKey, seconds);
    }

    internal void SetNotReady() => IsReady = false;

    /// <summary>The world stands still until the next area is ready.</summary>
    internal void Suspend() => _transition.Suspend();

    internal static void AnnounceCleared() => OnDungeonCleared?.Invoke();

    /// <summary>From here on the new area is the current one, even if another request cuts its construction short.</summary>
    internal void CommitBuildArea(AreaRequest request)
    {
        var area = request.Area;
        if (request.Tier is { } newTier)
            SetTier(newTier);
        request.Pay?.Invoke();
        PreviousAreaData = CurrentAreaData;
        CurrentAreaData = area;
        CurrentGameMode = area.GetGameMode();
        EndlessDungeonFeature.HandleAreaChanged();
        CurrentAct = area.Act;

        var tier = $"Tier_{CurrentTier}";
        var act = $"Act_{CurrentAct}";
        if (GameAnalyticEventHandler.EnsureInitialized())
        {
            HostedServices.Analytics.SetDimension(1, tier);
            HostedServices.Analytics.SetDimension(2, act);
            HostedServices.Analytics.StartTimer(SessionTimer);
        }

        GameAnalyticEventHandler.SendProgressionEvent(ProgressionStatus.Start, tier, act, area.Key);
        BossRoomTelemetry.TrackEntered(area.Key, area.BossKey);
        LevelSaveData.CreateNewSave(CurrentTier, CurrentAct, area.Key);
    }

    internal void BecomeReady()
    {
        IsReady = true;
        FpsPreference.BeginTutorialFpsEvaluation(CurrentAreaData?.Key);
        FpsPreference.TryApplyAutomaticFpsAfterTutorial(PreviousAreaData?.Key, CurrentAreaData?.Key);
        // A listener that throws must not leave the area without its camps, its HUD or its arrow.
        OnDungeonNavmeshCreated.InvokeEach();
        OnDungeonCreated.InvokeEach();
    }

    internal static AreaData? FindEntryArea()
    {
        if (AreaData.Find(FirstPlayableAreaKey) is { } area)
            return area;
        Log.Warning("[LevelManager] First playable area 'Area0' was not found. Falling back to AreaData ID 0.");
        return GameDataManager.Instance.GetGameDataWithID<AreaData>(0);
    }

    /// <summary>
    /// A mission of Nightmare or Hell could once be finished at the same waystone in Normal. What it said was reached is reached:
    /// no later mission leads to the waystone that opens Hell.
    /// </summary>
    private static void RecordWaystonesOfMissions()
    {
        foreach (var mission in MainMissionSaveData.Rows!)
        {
            if (mission.GetMissionObjective() == MissionObjective.ReachWaystone && mission.GetTier() is { } tier
                && MainMissionSaveData.GetSave()!.HasCompletedMissionObjective(mission.ID)
                && !DifficultySystem.HasReachedWaystone(LevelSaveData.OfTier(tier), mission.DataID))
            {
                DifficultySystem.RecordWaystone(tier, AreaData.Find(mission.DataID)!.Act, mission.DataID);
            }
        }
    }

    private void Respawn(AreaData? area, bool atWaystone)
    {
        area ??= FindEntryArea();
        Request(area is null ? null : new AreaRequest(area) { Heals = true, AtWaystone = atWaystone, MustArrive = true });
    }

    /// <summary>A request that is refused has changed nothing.</summary>
    /// <param name="request">Null when the area that was asked for has no row.</param>
    private void Request(AreaRequest? request)
    {
        var camp = CampCombatFeature.Instance;
        if (camp is not null && (!camp.Ready || CampCombatFeature.NeedsInitialSelection) && request?.Area.Key != CampSelectionAreaKey)
        {
            camp.StartEntryFlow();
            return;
        }

        if (request is null)
        {
            Log.Error("[LevelManager] Cannot build a null area.");
            return;
        }

        if (!request.MustArrive && ClosedPlaces.FindReason(request.Area.Key, request.Tier ?? CurrentTier) is { } reason)
        {
            NextAreaSpawnOverride = null;
            HintViewManager.PlayRawMessage(reason);
            return;
        }

        camp?.PreloadSeasonResultAsync().Forget();
        _transition.Begin(request);
    }

    [Template("LevelManager")]
    private static void Build(SceneObject root)
    {
        root.Add(new LevelManager { LevelContainer = root.AddChild("Level"), LightRadiusMask = Views.LightRadiusMask.Add(root) });
        root.Add<RatingPrompts>();
        root.Add<SpikedFloorManager>();
    }
}
