using System.Text.Json.Nodes;
using Velmoor.Game.Startup.Accounts;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save.Cloud;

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
        return account.Child(AccountSaveIntegrityValidator.PlayerSavePath).Exists && account.Child(CopyOf).Value as string != userGuid;
    }

    /// <returns>False when nothing is stored that could move.</returns>
    public static async Task<bool> MoveAsync(FirebaseSaveManager manager, AccountVisit login)
    {
        var (oldUserGuid, newUserGuid) = (manager.UserGuid, login.Account.Id);
        var flush = await manager.FlushPendingWritesAsync();
        if (!flush.HasStoredAllThatFits)
            throw new InvalidOperationException($"Clone aborted because account '{oldUserGuid}' could not be saved.", flush.Exception);

        IRealtimeDatabase former;
        using (var hold = manager.Hold()) // what changes meanwhile goes to the new place
        {
            await hold.Turn;
            var account = await manager.Account.ReadAsync();
            if (!account.Exists)
            {
                Log.Error("No data found for the old user ID.");
                return false;
            }

            await CopyAsync(account, Find(login.Database, newUserGuid));
            await PublicPlaces.LeaveAsync(newUserGuid); // the new id takes them again
            former = login.Stay();
            SaveHandler.SetUSERGUID(newUserGuid);
        }

        Log.Info($"Data cloned from {oldUserGuid} to {newUserGuid} and userGuid updated.");
        await RemoveAsync(Find(former, oldUserGuid));
        return true;
    }

    private static async Task CopyAsync(DatabaseSnapshot account, DatabaseReference target)
    {
        if (AccountSaveIntegrityValidator.ValidateAccountSnapshot(account) is { } sourceFault)
            throw new InvalidOperationException($"Clone aborted because source account '{account.Key}' failed integrity validation: {sourceFault}");

        var copy = JsonNode.Parse(account.RawJson)!;
        (copy["Session"] ??= new JsonObject())["CopyOf"] = account.Key;
        await target.RemoveAsync(); // the rules refuse to write some records over those of a move that was cut short
        await target.SetRawJsonAsync(copy.ToJsonString());
        try
        {
            if (AccountSaveIntegrityValidator.ValidateAccountSnapshot(await target.ReadAsync()) is { } fault)
            {
                throw new InvalidOperationException(
                    $"Clone aborted because target account '{target.Key}' failed integrity validation after copy: {fault}");
            }
        }
        catch
        {
            await RemoveAsync(target);
            throw;
        }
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

    private static DatabaseReference Find(IRealtimeDatabase database, string userGuid) => database.Root().Child(SavePaths.OfAccount(userGuid));
}
