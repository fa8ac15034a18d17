using Velmoor.Engine.Ui;
using Velmoor.Game.Attacks;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Tests.Levels;

namespace Velmoor.Game.Tests.EndlessDungeon;

/// <summary>Plays runs in the running game.</summary>
internal static class Dungeon
{
    public static LeaderboardService Board => EndlessDungeonFeature.Leaderboard;

    public static void Enter(this GameHost game)
    {
        game.Run(0.5f);
        game.Tap("EndlessDungeonEntranceView/Window/EnterButton");
        game.Arrive();
    }

    public static void ClearLevel(this GameHost game)
    {
        game.RunUntil(() => GameMode_EndlessDungeon.Instance?.ActiveEnemyCount > 0, what: "The wave");
        foreach (var enemy in GameMode_EndlessDungeon.Instance!.SpawnedEnemies.ToList())
            enemy.KillGameActor(new AttackMessage { attacker = Travel.Hero, defender = enemy });
    }

    public static void GoBackUp(this GameHost game)
    {
        game.Run(1f);
        game.Tap("EndlessDungeonRecordView/Window/Back");
        game.RunUntil(() => !EndlessDungeonFeature.IsInEndlessDungeon, what: "The way home");
        game.Arrive();
    }

    /// <summary>A run that ends at a level, without the fights.</summary>
    public static Task SubmitAsync(int runLevel)
    {
        EndlessDungeonFeature.Tracker.Reset();
        EndlessDungeonFeature.BeginRun(AreaData.Find(EndlessDungeonFeature.AreaKey)!, EndlessDungeonFeature.AreaKey, runLevel);
        return Board.SubmitCurrentRunAsync();
    }
}
