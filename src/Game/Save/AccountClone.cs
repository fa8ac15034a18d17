using System.Text.Json.Nodes;
using Velmoor.Engine.Storage;
using Velmoor.Game.Startup;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>
/// Moves a save to another id, which binding it to an e-mail address needs. Wherever this is cut short, the device names a
/// place that holds everything, and the next game removes the other.
/// </summary>
internal static class AccountClone
{
    private const string LeftoverKey = "CLONE_LEFTOVER";

    public static async Task MoveAsync(FirebaseSaveManager manager, string newUserGuid)
    {
        var oldUserGuid = manager.UserGuid;
        var flush = await manager.FlushPendingWritesAsync();
        if (!flush.CompletedSuccessfully)
            throw new InvalidOperationException($"Clone aborted because account '{oldUserGuid}' could not be saved. {flush}");

        using (await manager.HoldAsync()) // what changes meanwhile goes to the new place
        {
            try
            {
                Remember(oldUserGuid, leftover: newUserGuid);
                await CopyAsync(manager.Account, Find(newUserGuid));
                Remember(newUserGuid, leftover: oldUserGuid);
            }
            catch
            {
                Preferences.SetText(SaveHandler.UserGuidKey, oldUserGuid);
                Preferences.SetText(LeftoverKey, newUserGuid);
                await RemoveLeftoverAsync(); // a login that has a save can't be bound to this one any more
                throw;
            }

            manager.ChangeSaveManagerGUID(newUserGuid);
        }

        Log.Info($"Data cloned from {oldUserGuid} to {newUserGuid} and userGuid updated.");
        await RemoveLeftoverAsync();
    }

    /// <summary>Removes the place that the account has left, or never got to.</summary>
    public static async Task RemoveLeftoverAsync()
    {
        var userGuid = Preferences.GetText(LeftoverKey);
        if (userGuid.Length == 0)
            return;

        var device = AccountSessionManager.GetOrCreateDeviceId();
        try
        {
            await Find(userGuid).TransactAsync(account =>
                account.Child("Session/Current/DeviceId").Value is string player && player != device
                    ? Transaction.Abort // somebody has signed in elsewhere, and plays it
                    : Transaction.Commit(null));
            if (Guid.TryParse(userGuid, out _))
                await HostedServices.Database.Root().Child($"accountOwners/{userGuid}").RemoveAsync();
            Preferences.Delete(LeftoverKey);
            Preferences.Save();
        }
        catch (DatabaseException failure)
        {
            Log.Warning($"An old copy of the account is still there: {failure.Message}");
        }
    }

    /// <summary>Both at once, so that the device never names the wrong one.</summary>
    private static void Remember(string userGuid, string leftover)
    {
        Preferences.SetText(SaveHandler.UserGuidKey, userGuid);
        Preferences.SetText(LeftoverKey, leftover);
        if (!Preferences.Save())
            throw new IOException("This device can't remember where the account lies.");
    }

    private static async Task CopyAsync(DatabaseReference source, DatabaseReference target)
    {
        var account = await source.ReadAsync();
        Check(account, "source");

        var copy = JsonNode.Parse(account.RawJson)!.AsObject();
        copy.Remove("Session"); // who plays there is yet to be told
        await target.SetRawJsonAsync(copy.ToJsonString());
        Check(await target.ReadAsync(), "target");
    }

    private static void Check(DatabaseSnapshot account, string role)
    {
        if (AccountSaveIntegrityValidator.ValidateAccountSnapshot(account) is { } fault)
            throw new InvalidOperationException($"Clone aborted because {role} account '{account.Key}' failed integrity validation: {fault}");
    }

    private static DatabaseReference Find(string userGuid) => HostedServices.Database.Root().Child($"users/{userGuid}");
}
