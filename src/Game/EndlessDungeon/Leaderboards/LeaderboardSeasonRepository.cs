using Velmoor.Engine.Json;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services.Database;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>What the end of a season reads and writes in the database. Of several games that write the same, only the first gets through.</summary>
internal static class LeaderboardSeasonRepository
{
    private const float TimeoutSeconds = FirebaseRealtimeLeaderboardRepository.TimeoutSeconds;

    private static DatabaseReference Root => HostedServices.Database.Root();

    /// <summary>The one clock that no player can turn.</summary>
    public static async Task<DateTime> ReadServerTimeAsync()
    {
        var offset = await Root.ReadServerTimeOffsetAsync().Within(TimeoutSeconds, "read the server's time");
        return Time.UtcNow + offset;
    }

    public static async Task<bool> SettlementExistsAsync(string boardId, string seasonId) =>
        (await GetSettlementReference(boardId, seasonId).ReadAsync().Within(TimeoutSeconds, "read the settlement")).Exists;

    public static Task UpsertSettlementAsync(LeaderboardSeasonSettlement settlement) =>
        TryCreateAsync(GetSettlementReference(settlement.BoardId, settlement.SeasonId), JsonFormat.Rows.Write(settlement));

    /// <returns>False when it is there already, or when its player is gone.</returns>
    public static async Task<bool> SendMailAsync(string playerGuid, MailSaveData mail)
    {
        var (place, content) = (Root.Child($"users/{playerGuid}/MailSaves/{mail.KEY}"), mail.ToNode());
        if (playerGuid != SaveHandler.UserGuid)
            return await TryCreateAsync(place, content.ToJsonString()); // another's mailbox can't be read

        // The rules let an owner overwrite anything, so the own mail has to be asked for.
        var isNew = await place.TransactAsync(stored => stored.Exists ? Transaction.Abort : Transaction.Commit(content))
            .Within(TimeoutSeconds, "write the own mail");
        if (isNew)
            Log.Info("[FirebaseRealtimeLeaderboardRepository] Mail write succeeded for current user. MailKey=" + mail.KEY);
        MailSaveData.NotifyMailboxChanged();
        return isNew;
    }

    private static DatabaseReference GetSettlementReference(string boardId, string seasonId) =>
        Root.Child($"leaderboards/{boardId}/settlements/{seasonId}");

    private static async Task<bool> TryCreateAsync(DatabaseReference place, string json)
    {
        try
        {
            await place.SetRawJsonAsync(json).Within(TimeoutSeconds, "write " + place.Key);
            return true;
        }
        catch (DatabaseException refusal) when (refusal.Error == DatabaseError.PermissionDenied)
        {
            return false;
        }
    }
}

/// <summary>Tells all later games that a board's season has been paid.</summary>
/// <param name="AwardedPlayerCount">The mails that this game wrote; others may have written the rest.</param>
internal sealed record LeaderboardSeasonSettlement(
    string SeasonId, string BoardId, long SettledAtUnix, int AwardedPlayerCount, int RewardTierCount, string TriggeredByPlayerGuid);
