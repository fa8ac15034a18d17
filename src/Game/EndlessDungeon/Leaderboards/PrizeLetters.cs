using System.Text.RegularExpressions;
using Velmoor.Engine.Json;
using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Mail;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>
/// The letters that pay a season's ranks. The game that settles a season writes everybody's, so any stranger can write one too. It counts
/// only when it says and holds what the tables give to its board and rank, and once the player's own game has looked after the rank.
/// </summary>
internal static partial class PrizeLetters
{
    private const string Prefix = "leaderboard_";

    public static string BuildKey(string boardId, string seasonId, string player) => BuildKeyStart(boardId, seasonId) + player;

    /// <summary>What stands before the player's id, which is another once the save has moved to a login.</summary>
    public static string BuildKeyStart(string boardId, string seasonId) => $"{Prefix}{boardId.Replace(':', '_')}_{seasonId.Replace(':', '_')}_";

    /// <summary>Whether strangers could have written it. They can write no other letters.</summary>
    public static bool IsOne(MailSaveData letter) => letter.KEY.StartsWith(Prefix, StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether this game would have written the same.</summary>
    public static bool IsInOrder(MailSaveData letter) => ReadKey(letter.KEY) is { } prize && IsOfTables(letter, prize);

    /// <summary>Whether the mailbox lists it.</summary>
    public static bool IsDue(MailSaveData letter, long nowUnix) =>
        ReadKey(letter.KEY) is { } prize && prize.EndedAtUnix <= nowUnix && IsOfTables(letter, prize)
        && !EndlessDungeonProgressSaveData.GetUnpaidSeasons().Contains(prize.SeasonId);

    /// <returns>Null for a key that no season has.</returns>
    private static (string BoardId, string SeasonId, long EndedAtUnix)? ReadKey(string key)
    {
        var parts = KeyParts().Match(key).Groups;
        var seasonId = $"{parts["season"]}:{parts["version"]}";
        return LeaderboardConstants.FindSeasonEndDateUtc(seasonId) is { } end
            ? (parts["board"].Value.Replace("dungeon_", "dungeon:"), seasonId, GameTimeUtlity.ToUnixSeconds(end))
            : null;
    }

    private static bool IsOfTables(MailSaveData letter, (string BoardId, string SeasonId, long EndedAtUnix) prize)
    {
        var written = LeaderboardRewardTierData.GetRewardTiers(prize.BoardId).Find(tier => tier.MatchesRank(letter.RewardRank))
            ?.CreateMail(letter.KEY, letter.RewardRank, letter.CreatedAtUnix);
        written?.Claimed = letter.Claimed;
        return letter.CreatedAtUnix >= prize.EndedAtUnix && JsonFormat.Records.Write(written) == JsonFormat.Records.Write(letter);
    }

    [GeneratedRegex(@"^leaderboard_(?<board>endless_dungeon(_[a-z]+)?)_(?<season>[-\dd]+)_(?<version>[a-z\d]+)_")]
    private static partial Regex KeyParts();
}
