using Velmoor.Game.EndlessDungeon.Loadouts;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>A finished run on its way to the board. The service fills in who played it, and with what.</summary>
public class LeaderboardSubmission
{
    public string PlayerGuid = "";

    /// <summary>A player wrote it: show it without markup.</summary>
    public string PlayerName = "";

    // Both hold the cleared level, for other readers of the database. The game goes by EndlessRunLevel.
    public int Score;
    public int HighestDefeatedEnemyLevel;

    public long CompletedAtUnix;
    public int RunDurationSeconds;

    /// <summary>For which the run counts: the one in which it began, unless that was by a wrong clock.</summary>
    public string SeasonId = "";
    public string BoardId = "";

    /// <summary>The level that was being fought when the run ended.</summary>
    public int EndlessRunLevel;

    public LeaderboardLoadoutSnapshot? LoadoutSnapshot;

    public long StartedAtUnix => CompletedAtUnix - RunDurationSeconds;
    public int ClearedRunLevel => LeaderboardRankingUtility.GetClearedRunLevel(EndlessRunLevel);
}

/// <summary>A player's best run of a season, as a board holds it.</summary>
public sealed class LeaderboardEntry : LeaderboardSubmission
{
    /// <summary>Sorts as the ranking does, so that the database can hand out the best.</summary>
    public string RankKey = "";

    /// <summary>From 1, in the list in which it was read. It is stored as 0.</summary>
    public int Rank;

    public string DisplayName => (string.IsNullOrWhiteSpace(PlayerName) ? PlayerGuid : PlayerName).ReplaceLineEndings(" ");
}
