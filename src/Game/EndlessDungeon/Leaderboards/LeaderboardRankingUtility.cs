namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>What a run is worth: more cleared levels win, then the earlier end, then the smaller id.</summary>
public static class LeaderboardRankingUtility
{
    private const int RankKeyMaxPrimaryValue = 999_999;
    private const long RankKeyMaxCompletedAtUnix = 9_999_999_999;

    public static int GetClearedRunLevel(int endlessRunLevel) => Math.Max(1, endlessRunLevel) - 1;

    public static bool IsEligibleForLeaderboard(LeaderboardSubmission run) => run.ClearedRunLevel > 0;

    /// <summary>Its numbers have a fixed width, so the order of keys as texts is the ranking.</summary>
    public static string BuildRankKey(LeaderboardSubmission run)
    {
        var primary = RankKeyMaxPrimaryValue - Math.Min(run.ClearedRunLevel, RankKeyMaxPrimaryValue);
        var time = Math.Clamp(run.CompletedAtUnix, 0, RankKeyMaxCompletedAtUnix);
        return $"{primary:D6}_{time:D10}_{run.PlayerGuid}";
    }

    /// <returns>Negative when the left one ranks higher.</returns>
    public static int CompareEntries(LeaderboardEntry left, LeaderboardEntry right) =>
        left.ClearedRunLevel != right.ClearedRunLevel ? right.ClearedRunLevel.CompareTo(left.ClearedRunLevel)
        : left.CompletedAtUnix != right.CompletedAtUnix ? left.CompletedAtUnix.CompareTo(right.CompletedAtUnix)
        : string.CompareOrdinal(left.PlayerGuid, right.PlayerGuid);

    /// <returns>Positive when the submission is the better run of one player. Here a run without a time loses a tie.</returns>
    public static int CompareSubmissionAgainstEntry(LeaderboardSubmission submission, LeaderboardSubmission existing)
    {
        return submission.ClearedRunLevel != existing.ClearedRunLevel
            ? submission.ClearedRunLevel.CompareTo(existing.ClearedRunLevel)
            : TimeOf(existing).CompareTo(TimeOf(submission));

        static long TimeOf(LeaderboardSubmission run) => run.CompletedAtUnix > 0 ? run.CompletedAtUnix : long.MaxValue;
    }

    /// <summary>Brings the fields up to date that follow from the others.</summary>
    public static void BackfillEntry(LeaderboardEntry entry) =>
        (entry.Score, entry.HighestDefeatedEnemyLevel, entry.RankKey) = (entry.ClearedRunLevel, entry.ClearedRunLevel, BuildRankKey(entry));

    /// <summary>The eligible ones, the best first, each with its rank.</summary>
    public static List<LeaderboardEntry> RankEntries(IEnumerable<LeaderboardEntry> entries)
    {
        var ranking = entries.Where(IsEligibleForLeaderboard).ToList();
        ranking.Sort(CompareEntries);
        foreach (var (index, entry) in ranking.Index())
            entry.Rank = index + 1;
        return ranking;
    }
}
