using System.Text.Json.Nodes;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>
/// Moves a save to a login that has none. Until the last step, which is a single one on this device, the player still
/// plays the old place: wherever this is cut short, everything is there, and it can begin again.
/// </summary>
internal static class AccountClone
{
    /// <summary>Names the save that a copy was made of, until somebody plays the copy.</summary>
    private const string CopyOf = "Session/CopyOf";

    /// <summary>Whether a login has a save of its own, which nobody may overwrite.</summary>
    public static async Task<bool> HasSaveAsync(AccountVisit login, string userGuid)
    {
        var account = await Find(login.Database, login.Account.Id).ReadAsync();
        return account.Child("PlayerSave/Player").Exists && account.Child(CopyOf).Value as string != userGuid;
    }

    public static async Task MoveAsync(FirebaseSaveManager manager, AccountVisit login)
    {
        var (oldUserGuid, newUserGuid) = (manager.UserGuid, login.Account.Id);
        var flush = await manager.FlushPendingWritesAsync();
        if (!flush.CompletedSuccessfully)
            throw new InvalidOperationException($"Clone aborted because account '{oldUserGuid}' could not be saved. {flush}");

        IRealtimeDatabase former;
        using (await manager.HoldAsync()) // what changes meanwhile goes to the new place
        {
            await CopyAsync(manager.Account, Find(login.Database, newUserGuid));
            former = login.Stay();
            manager.ChangeSaveManagerGUID(newUserGuid);
            AccountSessionManager.MoveTo(newUserGuid);
        }

        Log.Info($"Data cloned from {oldUserGuid} to {newUserGuid} and userGuid updated.");
        await RemoveAsync(Find(former, oldUserGuid));
    }

    private static async Task CopyAsync(DatabaseReference source, DatabaseReference target)
    {
        var account = await source.ReadAsync();
        Check(account, "source");

        var copy = JsonNode.Parse(account.RawJson)!;
        (copy["Session"] ??= new JsonObject())["CopyOf"] = account.Key;
        await target.RemoveAsync(); // the rules refuse to write some records over those of a move that was cut short
        await target.SetRawJsonAsync(copy.ToJsonString());
        try
        {
            Check(await target.ReadAsync(), "target");
        }
        catch
        {
            await RemoveAsync(target);
            throw;
        }
    }

    private static void Check(DatabaseSnapshot account, string role)
    {
        if (AccountSaveIntegrityValidator.ValidateAccountSnapshot(account) is { } fault)
            throw new InvalidOperationException($"Clone aborted because {role} account '{account.Key}' failed integrity validation: {fault}");
    }

    /// <summary>A copy that stays where nobody plays does no harm.</summary>
    private static async Task RemoveAsync(DatabaseReference account)
    {
        try
        {
            await account.RemoveAsync();
        }
        catch (DatabaseException failure)
        {
            Log.Warning($"An old copy of the account is still there: {failure.Message}");
        }
    }

    private static DatabaseReference Find(IRealtimeDatabase database, string userGuid) => database.Root().Child($"users/{userGuid}");
}
