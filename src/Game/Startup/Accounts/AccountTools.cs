using Velmoor.Game.Save;
using Velmoor.Game.Shop.Passes.Records;

namespace Velmoor.Game.Startup.Accounts;

/// <summary>What developers and support may do with an account. No button of the game leads here.</summary>
public static class AccountTools
{
    /// <summary>
    /// Copies the signed-in account into the test database, under the same id, for the rules allow no other. The copy is played
    /// with <c>--database</c>.
    /// </summary>
    public static async Task CloneUserAccountFromLiveToTest()
    {
        var settings = HostedServices.Host.Settings;
        if (HostedServices.Accounts.Current?.Id is not { } id)
            Log.Error("Source or target account ID is empty.");
        else if (settings.TestDatabaseUrl.Length == 0)
            Log.Error("Live or test Firebase database URL is empty.");
        else if (HostedServices.Host.IsInsideGame || IsSamePlace(settings.DatabaseUrl, settings.TestDatabaseUrl))
            Log.Error("Live and test database are the same store. Clone cancelled."); // clearing the target would delete the source
        else
            await CloneAsync(id, settings.TestDatabaseUrl);
    }

    /// <summary>Forgets which rewards of the passes were claimed, and nothing else.</summary>
    public static void ResetAccount() => SaveHandler.RemoveAll<BattlePassRewardSaveData>();

    private static bool IsSamePlace(string first, string second) =>
        HostedServices.Database.Root(first).Url == HostedServices.Database.Root(second).Url;

    private static async Task CloneAsync(string id, string testDatabaseUrl)
    {
        var source = await HostedServices.Database.Root().Child($"users/{id}").ReadAsync();
        if (!source.Exists)
        {
            Log.Error("Source user data not found in live DB.");
            GameManager.NotifySaveDataCloned();
            return;
        }

        if (AccountSaveIntegrityValidator.ValidateAccountSnapshot(source) is { } sourceFault)
        {
            Log.Error($"Source user '{id}' failed integrity validation. Clone cancelled: {sourceFault}");
            return;
        }

        var target = HostedServices.Database.Root(testDatabaseUrl).Child($"users/{id}");
        await target.RemoveAsync(); // the rules refuse some records on top of older ones
        await target.SetRawJsonAsync(source.RawJson);
        if (AccountSaveIntegrityValidator.ValidateAccountSnapshot(await target.ReadAsync()) is { } targetFault)
        {
            await target.RemoveAsync();
            Log.Error($"Target user '{id}' failed integrity validation after clone. Target data rolled back: {targetFault}");
            return;
        }

        Log.Info($"Account '{id}' was copied to the test database.");
        GameManager.NotifySaveDataCloned();
    }
}
