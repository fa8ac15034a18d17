/*
 * Opens the dungeon's screens and its board by scene name, first setting up the state that a
 * screen needs. The leave and result scenes begin a real run through StartRun, because their views
 * belong to a run in progress. The filled board and the two detail scenes show entries from
 * MakeRival, which dresses rivals in the player's current loadout, so an account must be loaded by
 * then.
 */
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Loadouts;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens of the endless dungeon and its board.</summary>
internal static class EndlessScreens
{
    [ScreenScene("dungeon-entrance")]
    private static void OpenEntrance()
    {
        // Progress is written before the entrance opens, so that it can show a checkpoint for
        // cleared level 12 and a reward already claimed at 5.
        EndlessDungeonFeature.UpdateCheckpointForClearedRunLevel(12);
        EndlessDungeonProgressSaveData.GetCurrentSeasonSave().MarkFirstClearRewardClaimed(5);
        EndlessDungeonFeature.OpenEndlessDungeonEntrance();
    }

    [ScreenScene("dungeon-leave")]
    private static void OpenLeave()
    {
        StartRun();
        EndlessDungeonLeaveGameModeConfirmView.Show();
    }

    [ScreenScene("dungeon-result")]
    private static void OpenResult()
    {
        StartRun();
        EndlessDungeonRecordView.Show(EndlessDungeonRecordView.ViewMode.Defeat);
    }

    [ScreenScene("leaderboard")]
    private static void OpenBoard() => EndlessDungeonFeature.OpenLeaderboard();

    /// <summary>With made-up rivals, who are in no database.</summary>
    [ScreenScene("leaderboard-full")]
    private static void OpenFullBoard()
    {
        var top = Enumerable.Range(1, LeaderboardConstants.DefaultTopLimit).Select(MakeRival).ToList();
        // Neighbours on the board get different heroes: ranks 1, 2, 3 and 4 become hero IDs 1, 2,
        // 3 and 0, and then it repeats.
        foreach (var entry in top)
            entry.LoadoutSnapshot!.HeroId = entry.Rank % 4;
        // The player's own entry is the one of rank 5, so it is also among the top rows. The top
        // limit must be at least 5 for this index.
        LeaderboardView.Open()!.ShowBoard(top, own: top[4]);
    }

    [ScreenScene("leaderboard-hero")]
    private static void OpenHero() => LeaderboardPlayerDetailsView.Show(MakeRival(rank: 1));

    [ScreenScene("leaderboard-loadout")]
    private static void OpenLoadout() => LeaderboardLoadoutView.Show(MakeRival(rank: 1));

    private static void StartRun() => EndlessDungeonFeature.BeginRun(AreaData.Find(EndlessDungeonFeature.AreaKey)!, EndlessDungeonFeature.AreaKey, 15);

    private static LeaderboardEntry MakeRival(int rank)
    {
        var loadout = LeaderboardLoadoutSnapshot.CaptureCurrent()!;
        loadout.BadgeItemKey = $"Badge_top{rank}";
        var name = rank == 1 ? new string('W', 64) : PlayerSaveData.GetRandomName(); // the database takes longer ones than the game
        // Whole-number division makes levels fall as ranks rise: rank 1 has 10,000, rank 3 has
        // 3,333. Ranks must start at 1, as 0 would throw.
        return new LeaderboardEntry { Rank = rank, PlayerName = name, EndlessRunLevel = 10_000 / rank, LoadoutSnapshot = loadout };
    }
}
