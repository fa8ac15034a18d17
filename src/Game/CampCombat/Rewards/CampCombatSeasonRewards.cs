using Velmoor.Engine.Json;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Scores;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Mail;

namespace Velmoor.Game.CampCombat.Rewards;

/// <summary>What a finished season pays: one mail for the rank inside the camp, and one for all of the winning camp.</summary>
public static class CampCombatSeasonRewards
{
    public const string RankBoard = "CampCombat_Rank";
    public const string WinAllBoard = "CampCombat_CampWin";

    /// <summary>Monday 2026-10-26. Seasons that ended before it pay nothing.</summary>
    public const long RewardStartSeason = 1_792_972_800;

    /// <summary>The oldest first.</summary>
    public static List<CampSeasonSelection> GetRewardEligibleSelections(IEnumerable<CampSeasonSelection> history, long now) =>
    [
        .. history
            .Where(past => past.SeasonKey >= RewardStartSeason - CampCombatSeason.WeekSeconds && CampCombatSeason.IsFinished(past.SeasonKey, now))
            .DistinctBy(past => past.SeasonKey).OrderBy(past => past.SeasonKey),
    ];

    /// <summary>From the best rank down.</summary>
    public static List<LeaderboardRewardTierData> GetTiers(IEnumerable<LeaderboardRewardTierData> rows, string board) =>
    [
        .. rows.Where(row => IsOf(row, board) && !string.IsNullOrWhiteSpace(row.RewardItems))
            .OrderBy(row => row.MinRank).ThenBy(row => row.MaxRank == -1 ? int.MaxValue : row.MaxRank).ThenBy(row => row.ID),
    ];

    /// <summary>Changes with any row of the two boards. A season that was settled under it needs no second look.</summary>
    public static string GetFingerprint(IEnumerable<LeaderboardRewardTierData> rows) =>
        CampJournal.Digest(JsonFormat.Rows.Write(rows.Where(row => IsOf(row, RankBoard) || IsOf(row, WinAllBoard)).OrderBy(row => row.ID).ToList()));

    /// <param name="rank">0 for the mail of the winning camp.</param>
    public static MailSaveData BuildMail(long season, string board, LeaderboardRewardTierData tier, long now, int rank) => new()
    {
        KEY = $"campcombat_{CampCombatSeason.KeyString(season)}_{board}",
        Title = !string.IsNullOrWhiteSpace(tier.MailTitle) ? tier.MailTitle : board == RankBoard ? "CampCombatRankRewards" : "CampCombatFactionRewards",
        RewardRank = rank,
        Type = MailType.Leaderboard,
        RewardItems = tier.RewardItems,
        RewardViewID = Math.Max(0, tier.RewardViewID),
        CreatedAtUnix = now,
        ExpireAtUnix = now + (long)Math.Max(1, tier.MailExpireDays) * MailTimeUtility.DaySeconds,
    };

    private static bool IsOf(LeaderboardRewardTierData row, string board) => row.BoardId.Equals(board, StringComparison.OrdinalIgnoreCase);
}
