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

    public static bool Pays(long season) => season >= RewardStartSeason - CampCombatSeason.WeekSeconds;

    /// <summary>The oldest first.</summary>
    public static List<CampSeasonSelection> GetRewardEligibleSelections(IEnumerable<CampSeasonSelection> history, long now) =>
    [
        .. history
            .Where(past => Pays(past.SeasonKey) && CampCombatSeason.IsFinished(past.SeasonKey, now))
            .DistinctBy(past => past.SeasonKey).OrderBy(past => past.SeasonKey),
    ];

    /// <summary>From the best rank down.</summary>
    public static List<LeaderboardRewardTierData> GetTiers(IEnumerable<LeaderboardRewardTierData> rows, string board) =>
    [
        .. rows.Where(row => row.IsOwnOf(board) && !string.IsNullOrWhiteSpace(row.RewardItems))
            .OrderBy(row => row.MinRank).ThenBy(row => row.LastRank).ThenBy(row => row.ID),
    ];

    /// <summary>Changes with any row of the two boards. A season that was settled under it needs no second look.</summary>
    public static string GetFingerprint(IEnumerable<LeaderboardRewardTierData> rows)
    {
        var campRows = rows.Where(row => row.IsOwnOf(RankBoard) || row.IsOwnOf(WinAllBoard)).OrderBy(row => row.ID).ToList();
        return CampJournal.Digest(JsonFormat.Rows.Write(campRows));
    }

    /// <param name="rank">0 for the mail of the winning camp.</param>
    public static MailSaveData BuildMail(long season, string board, LeaderboardRewardTierData tier, long now, int rank)
    {
        var mail = tier.CreateMail($"campcombat_{CampCombatSeason.KeyString(season)}_{board}", rank, now);
        if (string.IsNullOrWhiteSpace(mail.Title))
            mail.Title = board == RankBoard ? "CampCombatRankRewards" : "CampCombatFactionRewards";
        return mail;
    }
}
