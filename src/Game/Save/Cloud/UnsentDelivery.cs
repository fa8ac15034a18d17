using System.Text.Json.Nodes;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save.Cloud;

/// <summary>Sends what an earlier session has left. Nobody will come to mend what is refused of it, so only that stays behind.</summary>
/// <param name="session">Signs all that is sent.</param>
internal sealed class UnsentDelivery(DatabaseReference account, string session)
{
    /// <returns>False when the account takes nothing of this session: it is another's by now, or gone.</returns>
    public async Task<bool> TrySendAsync(IReadOnlyDictionary<string, JsonNode?> changes)
    {
        KeyValuePair<string, JsonNode?>[] records = [.. changes];
        if (await SendAsync(records) is not { } refusal)
            return true;
        if (await SendAsync([]) is { Error: DatabaseError.PermissionDenied }) // not even the signature, so nobody need try each record
            return false;
        await SendHalvesAsync(records, refusal);
        return await SendAsync([]) is null; // it may have become another's meanwhile
    }

    /// <summary>One half after the other, down to single records.</summary>
    private async Task SendHalvesAsync(KeyValuePair<string, JsonNode?>[] records, DatabaseException refusal)
    {
        if (records.Length < 2)
        {
            Log.Warning($"[UnsentChanges] {records[0].Key} was kept on this device, and is refused: {refusal.Message}");
            return;
        }

        var middle = records.Length / 2;
        foreach (var half in (KeyValuePair<string, JsonNode?>[][])[records[..middle], records[middle..]])
        {
            if (await SendAsync(half) is { } another)
                await SendHalvesAsync(half, another);
        }
    }

    /// <returns>The refusal, where another try would be refused too.</returns>
    private async Task<DatabaseException?> SendAsync(KeyValuePair<string, JsonNode?>[] records)
    {
        var update = records.ToDictionary(static record => record.Key, static record => (object?)record.Value);
        update["Session/Writer"] = session;
        try
        {
            await account.UpdateAsync(update);
            return null;
        }
        catch (DatabaseException refusal) when (refusal is { IsFinal: true, Error: DatabaseError.OperationFailed or DatabaseError.PermissionDenied })
        {
            return refusal;
        }
    }
}
