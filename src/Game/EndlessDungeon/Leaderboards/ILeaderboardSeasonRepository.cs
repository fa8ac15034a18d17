using Velmoor.Game.Mail;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>What the end of a season reads and writes. Of several games that write the same, only the first gets through.</summary>
public interface ILeaderboardSeasonRepository
{
    /// <summary>The one clock that no player can turn.</summary>
    Task<DateTime> ReadServerTimeAsync();

    Task<bool> SettlementExistsAsync(string boardId, string seasonId);

    /// <summary>It is a success too when another game was first.</summary>
    Task UpsertSettlementAsync(LeaderboardSeasonSettlement settlement);

    Task<bool> MailExistsAsync(string playerGuid, string mailKey);

    /// <summary>In the own mailbox it takes the place of one that is there.</summary>
    /// <returns>False when the database refuses it: it is there already, its player is gone, or this game may send none.</returns>
    Task<bool> SendMailAsync(string playerGuid, MailSaveData mail);

    /// <summary>Sends other players their mails in one update, all or none.</summary>
    /// <returns>False when the database refuses one.</returns>
    Task<bool> SendMailsAsync(IEnumerable<(string PlayerGuid, MailSaveData Mail)> mails);
}

/// <summary>Tells all later games that a board's season has been paid.</summary>
/// <param name="AwardedPlayerCount">The mails that this game wrote; others may have written the rest.</param>
public sealed record LeaderboardSeasonSettlement(
    string SeasonId, string BoardId, long SettledAtUnix, int AwardedPlayerCount, int RewardTierCount, string TriggeredByPlayerGuid);
