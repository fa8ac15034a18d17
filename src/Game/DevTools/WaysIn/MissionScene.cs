using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.ServerGate;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>
/// The real game on an account that stands at a main mission: <c>./play --scene mission:7</c>, and in a test
/// <c>using var game = MissionScene.Play(7);</c>. It writes the account first; the game then enters it like any other.
/// </summary>
public sealed class MissionScene : Component
{
    private AreaData? _areaAhead;
    private bool _isNewAccount;

    public int MissionID { get; init; }

    /// <summary>The hero stands in the area, and the player could move.</summary>
    public static bool IsPlaying => GameManager.HasGameStarted && LevelManager.Instance is { IsReady: true, IsAreaTransitionPending: false };

    protected override void OnActivated()
    {
        ServerStatusChecker.OnServerCheckUpCompleted += Enter;
        GameManager.OnGameStart += GoToMission;
        LevelManager.OnDungeonCreated += OpenPassedGates;
    }

    protected override void OnDeactivated()
    {
        ServerStatusChecker.OnServerCheckUpCompleted -= Enter;
        GameManager.OnGameStart -= GoToMission;
        LevelManager.OnDungeonCreated -= OpenPassedGates;
    }

    /// <summary>Starts a game without a window, and plays until the hero stands in the mission's area.</summary>
    public static GameHost Play(int missionID, GameOptions? options = null)
    {
        var game = new GameHost(options);
        try
        {
            Scene.Load($"mission:{missionID}");
            game.RunUntil(() => IsPlaying, what: $"The start at mission {missionID}");
            return game;
        }
        catch
        {
            game.Dispose();
            throw;
        }
    }

    internal static void Build(SceneObject root, int missionID)
    {
        root.Add(new MissionScene { MissionID = missionID });
        root.SurvivesSceneLoads = true;
        Template.Named(BootScene.Name).Instantiate(root);
    }

    private void Enter() => GameManager.LoadSaveDataAfter(WriteAccountAsync).Forget();

    private void GoToMission()
    {
        if (_areaAhead is not null)
            LevelManager.Instance!.BuildArea(_areaAhead);
        _areaAhead = null; // the game starts again when another device gives the account back
    }

    private void OpenPassedGates()
    {
        if (_isNewAccount)
            RoadAtMission.OpenPassedGates(MissionID);
        _isNewAccount = false;
    }

    private async Task WriteAccountAsync()
    {
        await SaveHandler.InitializeAsync();
        await GameTimerManager.InitializeAsync();
        _isNewAccount = !SaveHandler.HasLoadedAnySaveData(); // with --data it may be there from the last time
        if (_isNewAccount)
            _areaAhead = await AccountAtMission.WriteAsync(MissionID);
    }

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from mission in ShippedTables.RowsOf<MissionData>("MissionData")
        where MainMissionSequence.IsMainMission(mission)
        select new Template($"mission:{mission.ID}", root => Build(root, mission.ID), "Scene", BootScene.Label);
}
