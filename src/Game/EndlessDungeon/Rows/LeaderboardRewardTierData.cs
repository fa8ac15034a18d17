using System.Text.RegularExpressions;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Mail;

namespace Velmoor.Game.EndlessDungeon.Rows;

/// <summary>What players of some ranks get by mail when a season ends.</summary>
[Table("LeaderboardRewardTierData")]
public sealed partial class LeaderboardRewardTierData : IGameData, ICheckedRow
{
    private const int MaxMailFieldLength = 300;

    public int ID { get; init; }
    public string Key { get; init; } = "";

    /// <summary>Without one it counts for every board that has no rows of its own.</summary>
    public string BoardId { get; init; } = "";

    public int MinRank { get; init; }

    /// <summary>-1 goes down to the last.</summary>
    public int MaxRank { get; init; }

    [Reward]
    public string RewardItems { get; init; } = "";

    public string MailTitle { get; init; } = "";
    public int MailExpireDays { get; init; } = 30;
    public int RewardViewID { get; init; }

    /// <summary>The worst rank that still earns it.</summary>
    public int LastRank => MaxRank == -1 ? int.MaxValue : Math.Max(FirstRank, MaxRank);

    public int FirstRank => Math.Max(1, MinRank);

    public bool HasReward => !string.IsNullOrWhiteSpace(RewardItems);

    public bool IsOwnOf(string board) => BoardId.Equals(board, StringComparison.OrdinalIgnoreCase);

    public bool MatchesBoard(string board) => string.IsNullOrWhiteSpace(BoardId) || IsOwnOf(board);

    public bool MatchesRank(int rank) => rank >= FirstRank && rank <= LastRank;

    public MailSaveData CreateMail(string key, int rank, long nowUnix) => new()
    {
        KEY = key,
        Title = MailTitle,
        RewardRank = rank,
        Type = MailType.Leaderboard,
        RewardItems = RewardItems,
        RewardViewID = Math.Max(0, RewardViewID),
        CreatedAtUnix = nowUnix,
        ExpireAtUnix = nowUnix + (long)Math.Max(1, MailExpireDays) * MailTimeUtility.DaySeconds,
    };

    /// <summary>A board's own rows, or those for every board, from the best rank down.</summary>
    public static List<LeaderboardRewardTierData> GetRewardTiers(string board)
    {
        var rows = GameDataManager.IsInitialized ? GameDataManager.Instance.GetAllGameData<LeaderboardRewardTierData>() ?? [] : [];
        var own = rows.Where(row => row.IsOwnOf(board)).ToList();
        return [.. (own.Count > 0 ? own : rows.Where(row => row.MatchesBoard(board))).OrderBy(row => row.MinRank).ThenBy(row => row.MaxRank)];
    }

    /// <summary>The dungeon's mails are written by other players, and the database's rules take only these from them.</summary>
    public string? FindMistake() =>
        !string.IsNullOrWhiteSpace(BoardId) && !LeaderboardConstants.IsKnownEndlessDungeonBoardId(BoardId) ? null
        : !PrizeTitle().IsMatch(MailTitle) ? $"MailTitle: found \"{MailTitle}\", expected \"MailBox/Leaderboard/\" and one word"
        : RewardItems.Length > MaxMailFieldLength ? $"RewardItems: found {RewardItems.Length} characters, expected at most {MaxMailFieldLength}"
        : HasReward && !PrizeItems().IsMatch(RewardItems) ? $"RewardItems: found \"{RewardItems}\", expected a list such as \"Gems(300);MagicKey(5)\""
        : null;

    [GeneratedRegex("^MailBox/Leaderboard/[A-Z][a-z]+$")]
    private static partial Regex PrizeTitle();

    [GeneratedRegex("^([A-Z][A-Za-z_]*[(][A-Za-z0-9_:]+[)];?)+$")]
    private static partial Regex PrizeItems();
}
