using Velmoor.Engine.Json;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services.Database;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>Settlements and prize mails, in the database. Its access rules refuse the second write of either.</summary>
internal sealed class LeaderboardSeasonRepository : ILeaderboardSeasonRepository
{
    private const float TimeoutSeconds = FirebaseRealtimeLeaderboardRepository.TimeoutSeconds;

    private static DatabaseReference Root => HostedServices.Database.Root();

    public async Task<DateTime> ReadServerTimeAsync()
    {
        var offset = await Root.ReadServerTimeOffsetAsync().Within(TimeoutSeconds, "read the server's time");
        return Time.UtcNow + offset;
    }

    public async Task<bool> SettlementExistsAsync(string boardId, string seasonId) =>
        (await GetSettlementReference(boardId, seasonId).ReadAsync().Within(TimeoutSeconds, "read the settlement")).Exists;

    public async Task UpsertSettlementAsync(LeaderboardSeasonSettlement settlement)
    {
        var isNew = await TryCreateAsync(GetSettlementReference(settlement.BoardId, settlement.SeasonId), JsonFormat.Rows.Write(settlement));
        if (!isNew && !await SettlementExistsAsync(settlement.BoardId, settlement.SeasonId))
            throw new DatabaseException(DatabaseError.PermissionDenied, "The settlement was refused.");
    }

    public async Task<bool> MailExistsAsync(string playerGuid, string mailKey) =>
        (await Root.Child($"users/{playerGuid}/MailSaves/{mailKey}/KEY").ReadAsync().Within(TimeoutSeconds, "look for a mail")).Exists;

    public async Task<bool> SendMailAsync(string playerGuid, MailSaveData mail)
    {
        var (place, content) = (Root.Child($"users/{playerGuid}/MailSaves/{mail.KEY}"), mail.ToNode());
        if (playerGuid != SaveHandler.UserGuid)
            return await TryCreateAsync(place, content.ToJsonString()); // another's mailbox can't be read

        await place.SetRawJsonAsync(content.ToJsonString()).Within(TimeoutSeconds, "write the own mail");
        Log.Info("[FirebaseRealtimeLeaderboardRepository] Mail write succeeded for current user. MailKey=" + mail.KEY);
        MailSaveData.NotifyMailboxChanged();
        return true;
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
