using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.EndlessDungeon;

/// <summary>The endless dungeon as the rest of the game sees it: a run from its start to the way home, its HUD and its board.</summary>
public static class EndlessDungeonFeature
{
    [KeyOf(typeof(AreaData))] public const string AreaKey = "EndlessDungeon";

    /// <summary>The main mission whose objective opens the cellar doors.</summary>
    public const int UnlockMissionId = 18;

    /// <summary>How long a player who leaves waits for the board.</summary>
    private const float LeaveTimeoutSeconds = 5f;

    private const string LogPrefix = "[EndlessDungeonFeature]";

    [ThreadStatic] private static EndlessDungeonRunTracker? _tracker;
    [ThreadStatic] private static LeaderboardService? _leaderboard;
    [ThreadStatic] private static EndlessDungeonGameView? _gameView;
    [ThreadStatic] private static (AreaData Area, Vector3 Position)? _exit;

    /// <summary>Comes for each cleared level, also for one that is no record.</summary>
    [field: ThreadStatic]
    public static event Action? OnCurrentSeasonRecordChanged;

    /// <summary>Something waits for a player who has been told so: where no mission needs the arrow, it leads to the cellar door until he has stood there.</summary>
    [field: ThreadStatic]
    public static bool IsDoorSought { get; set; }

    /// <summary>Whoever has stood there since the start needs no way to it for a free run alone.</summary>
    [field: ThreadStatic]
    public static bool IsDoorKnown { get; set; }

    public static EndlessDungeonRunTracker Tracker => _tracker ??= new EndlessDungeonRunTracker();
    public static LeaderboardService Leaderboard =>
        _leaderboard ??= new LeaderboardService(new FirebaseRealtimeLeaderboardRepository(), new LeaderboardSeasonRepository(), Tracker);
    public static EndlessDungeonRunState CurrentRunState => Tracker.CurrentRunState;
    public static int CurrentRunLevel => CurrentRunState.CurrentRunLevel;
    public static bool IsInEndlessDungeon => LevelManager.Instance?.CurrentGameMode == GameMode.EndlessDungeon;

    /// <summary>The last foe has fallen and is gone, and the next are not there yet.</summary>
    public static bool IsBetweenFloors => IsInEndlessDungeon && Tracker.IsFighting
        && GetActiveEnemyCount() == 0 && !QuietMoment.IsHunted() && QuietMoment.IsScreenFree && !BossFall.IsUnderway;

    private static EndlessDungeonProgressSaveData Progress => EndlessDungeonProgressSaveData.GetCurrentSeasonSave();

    public static void Initialize(SceneObject menuButtonsRoot)
    {
        _gameView = Template.Named(nameof(EndlessDungeonGameView)).Instantiate(menuButtonsRoot, active: false).Get<EndlessDungeonGameView>();
        (_tracker, _leaderboard, IsDoorSought, IsDoorKnown) = (null, null, false, false); // after a takeover a run may be left, and the account be another
        menuButtonsRoot.Add<SeasonKeeper>();
        TellOfCutOffRunAsync().Forget();
    }

    public static int GetCheckpointStartLevel() => Progress.CheckpointRunLevel;

    public static int GetHighestClearedRunLevel() => Progress.HighestClearedRunLevel;

    /// <summary>The area whose packs are fought, unless the mode names another.</summary>
    public static string GetDefaultEnemySourceAreaKey() => AreaKey;

    /// <summary>The foes of the wave that are still to be beaten, parked ones too. 0 outside the dungeon.</summary>
    public static int GetActiveEnemyCount() => GameMode_EndlessDungeon.Instance?.ActiveEnemyCount ?? 0;

    public static int GetCurrentWaveEnemyCount() => GameMode_EndlessDungeon.Instance?.CurrentWaveTotalEnemyCount ?? 0;

    /// <returns>Null for an area that is built from its own template.</returns>
    public static string? GetRuntimeAreaTemplatePath(AreaData area) => area.GetGameMode() == GameMode.EndlessDungeon
        ? DungeonRooms.GetAreaTemplatePathForRunLevel(Tracker.HasActiveRun ? CurrentRunLevel : GetCheckpointStartLevel())
        : null;

    /// <summary>Each room asks for it. A run that has begun in an earlier room goes on.</summary>
    public static void BeginRun(AreaData area, string enemySourceAreaKey, int startRunLevel)
    {
        if (!Tracker.HasActiveRun)
            Tracker.StartRun(area, enemySourceAreaKey, startRunLevel);
    }

    /// <summary>
    /// Stores it at once: however the run ends, the level stays cleared. A run that has outlasted its season takes nothing into
    /// the next, where its depth would open chests and checkpoints that were never fought for.
    /// </summary>
    public static void UpdateCheckpointForClearedRunLevel(int clearedRunLevel)
    {
        var save = Progress;
        var (highest, checkpoint) = (save.HighestClearedRunLevel, save.CheckpointRunLevel);
        if (!Tracker.HasActiveRun || !CurrentRunState.HasOutlastedSeason)
        {
            save.SetHighestClearedRunLevel(clearedRunLevel);
            save.SetCheckpointRunLevel(Math.Max(checkpoint, clearedRunLevel));
        }

        Log.Info($"{LogPrefix} Current season record updated. clearedRunLevel={clearedRunLevel}, "
            + $"highestCleared={highest}->{save.HighestClearedRunLevel}, "
            + $"checkpoint={checkpoint}->{save.CheckpointRunLevel}, hasListeners={OnCurrentSeasonRecordChanged is not null}");
        OnCurrentSeasonRecordChanged?.Invoke();
    }

    public static void AdvanceRunLevel(int runLevel) => Tracker.AdvanceToRunLevel(runLevel);

    public static bool TryRebuildAreaForRunLevelChange(int previous, int next)
    {
        if (!IsInEndlessDungeon || !DungeonRooms.ShouldRebuildAreaForRunLevelChange(previous, next))
            return false;

        LevelManager.Instance!.BuildArea(LevelManager.Instance.CurrentAreaData);
        return true;
    }

    public static void HandleGameOver() => Leaderboard.SubmitCurrentRunAsync().Forget();

    /// <summary>Sends the run and takes the hero out in full health, whatever becomes of the submission.</summary>
    public static async Task LeaveCurrentRunAsync()
    {
        try
        {
            await Leaderboard.SubmitCurrentRunAsync().Within(LeaveTimeoutSeconds, "submit the run");
        }
        catch (TimeoutException late)
        {
            Log.Warning($"{LogPrefix} The run is put aside. {late.Message}");
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
        }

        Tracker.Reset();
        IsDoorSought = EndlessDungeonProgressSaveData.HasChestToClaim();
        RestorePartyHealthToFull();
        var level = LevelManager.Instance!;
        if (_exit is { } exit)
            level.SetNextAreaSpawnOverride(exit.Position);
        level.LeaveFor(_exit?.Area ?? FindWayBack(level));
        ClearExitReturnTarget();
    }

    public static void SetExitReturnTarget(AreaData area, Vector3 position) => _exit = (area, position);

    public static void ClearExitReturnTarget() => _exit = null;

    /// <summary>Another area has become the current one. A run does not outlast the dungeon, however that was left.</summary>
    public static void HandleAreaChanged()
    {
        if (!IsInEndlessDungeon)
            Tracker.Reset();
        SyncRuntimeView();
    }

    /// <summary>Shows the run's HUD in the dungeon and the menus anywhere else, also where a boss has kept them away.</summary>
    public static void SyncRuntimeView()
    {
        _gameView.OrNull()?.Object.Active = IsInEndlessDungeon;
        StatsBarBoss.SetMenuButtonsVisible(!IsInEndlessDungeon, stays: static child => child == _gameView?.Object);
    }

    public static void OpenLeaderboard()
    {
        Log.Info("[EndlessDungeonFeature] OpenLeaderboard called. HasService=True");
        Leaderboard.SubmitUnsentRunAsync().Forget();
        LeaderboardView.Show(Leaderboard);
    }

    public static void OpenEndlessDungeonEntrance()
    {
        if (AreaData.Find(AreaKey) is { } dungeon)
            EndlessDungeonEntranceView.Show(dungeon, UILayers.Overlays);
        else
            Log.Error("Endless dungeon area 'EndlessDungeon' was not found.");
    }

    public static Task SyncCurrentPlayerLeaderboardNameAsync() => Leaderboard.SyncCurrentPlayerNameAsync();

    /// <summary>Who was thrown out thinks that the run is over.</summary>
    private static async Task TellOfCutOffRunAsync()
    {
        var game = _gameView;
        while (game.Exists() && !QuietMoment.IsNow)
            await Time.RealDelay(0.5f);
        if (game.Exists() && !Tracker.HasActiveRun && OpenRunSaveData.FindCutOff() is { } cutOff)
            HintViewManager.PlayRawMessage(Translate.T("Leaderboard/CutOffRun", cutOff.RunLevel), displayDurationSeconds: 5f, expandToFit: true);
    }

    private static void RestorePartyHealthToFull()
    {
        PartyManager.Instance?.LeaderHeroPlayer?.SetHealthByRatio(100);
        PartySaveData.GetPartySaveData().SaveHeroHealth(100);
    }

    private static AreaData? FindWayBack(LevelManager level) =>
        level.PreviousAreaData is { } previous && previous.GetGameMode() != GameMode.EndlessDungeon ? previous : LevelManager.FindEntryArea();
}
