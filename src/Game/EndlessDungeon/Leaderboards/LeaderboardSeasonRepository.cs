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
        var write = GetSettlementReference(settlement.BoardId, settlement.SeasonId).SetRawJsonAsync(JsonFormat.Rows.Write(settlement));
        var isNew = await TryCreateAsync(write, "write the settlement");
        if (!isNew && !await SettlementExistsAsync(settlement.BoardId, settlement.SeasonId))
            throw new DatabaseException(DatabaseError.PermissionDenied, "The settlement was refused.");
    }

    public async Task<bool> MailExistsAsync(string playerGuid, string mailKey) =>
        (await Root.Child($"users/{playerGuid}/MailSaves/{mailKey}/KEY").ReadAsync().Within(TimeoutSeconds, "look for a mail")).Exists;

    public async Task<bool> SendMailAsync(string playerGuid, MailSaveData mail)
    {
        if (playerGuid != SaveHandler.UserGuid)
            return await SendMailsAsync([(playerGuid, mail)]);

        var place = Root.Child(PlaceOf(playerGuid, mail));
        await place.SetRawJsonAsync(mail.ToNode().ToJsonString()).Within(TimeoutSeconds, "write the own mail");
        Log.Info("[FirebaseRealtimeLeaderboardRepository] Mail write succeeded for current user. MailKey=" + mail.KEY);
        MailSaveData.NotifyMailboxChanged();
        return true;
    }

    public Task<bool> SendMailsAsync(IEnumerable<(string PlayerGuid, MailSaveData Mail)> mails)
    {
        var places = mails.ToDictionary(sent => PlaceOf(sent.PlayerGuid, sent.Mail), object? (sent) => sent.Mail.ToNode());
        return TryCreateAsync(Root.UpdateAsync(places), "write the mails");
    }

    private static string PlaceOf(string playerGuid, MailSaveData mail) => $"users/{playerGuid}/{mail.GetSavePath()}";

    private static DatabaseReference GetSettlementReference(string boardId, string seasonId) =>
        Root.Child($"leaderboards/{boardId}/settlements/{seasonId}");

    private static async Task<bool> TryCreateAsync(Task write, string what)
    {
        try
        {
            await write.Within(TimeoutSeconds, what);
            return true;
        }
        catch (DatabaseException refusal) when (refusal.Error == DatabaseError.PermissionDenied || refusal.IsTooLarge) // for an account that is full
        {
            return false;
        }
    }
}
