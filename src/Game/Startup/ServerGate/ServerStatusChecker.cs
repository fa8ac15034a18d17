/*
 * Decides at startup whether the player may go on. When the game data is ready, or TryAgain asks,
 * CheckStatus starts the local services, reads the server status, compares versions and looks for
 * the player, in that order. Each step that fails to let the player through ends the run with a
 * block or a notice; only a run that gets to the end raises OnServerCheckUpCompleted. A failed
 * status read counts as closed, while a failed version check or player search lets the player
 * pass.
 */
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Passes;
using Velmoor.Game.Startup.Entry;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Accounts;
using Velmoor.Services.Database;

namespace Velmoor.Game.Startup.ServerGate;

/// <summary>
/// Asks the operators' database whether the service is open and this version still welcome, before Start is offered.
/// Without a clear "open" nobody gets in; without a clear "too old" everybody does.
/// </summary>
public sealed class ServerStatusChecker : Component
{
    private const long Open = 200;
    private const float ReadSeconds = 20f;
    /// <summary>
    /// How long a silent service is waited for before the notice appears; the read itself goes on
    /// after that.
    /// </summary>
    private const float PatienceSeconds = 8f;
    private const string VersionNode = "GameVersion/Android";

    /// <summary>The player may come in.</summary>
    [field: ThreadStatic]
    public static event Action? OnServerCheckUpCompleted;

    /// <summary>Where operators announce, switch and close.</summary>
    public static DatabaseReference ServerSettingDatabaseReference =>
        HostedServices.Database.Root(HostedServices.Host.Settings.ServerSettingsDatabaseUrl);

    /// <summary>
    /// Runs again on each activation, so OnDeactivated has to remove the handler, or a check would
    /// be started twice.
    /// </summary>
    protected override void OnActivated() => GameManager.OnGameDataInitialized += CheckStatus;

    protected override void OnDeactivated() => GameManager.OnGameDataInitialized -= CheckStatus;

    public void CheckStatus() => CheckStatusAsync().Forget();

    private static async Task CheckStatusAsync()
    {
        // The store comes first: if it can't be used, the run ends before any database is asked.
        var store = await HostedServices.Host.StartAsync();
        if (store == ServiceStatus.StoreIsNewer)
        {
            EntryBlock.Block("A newer version of the game has saved here, and this one can't read it. Please start the newer one.", "DB-NEWER", "Stage: server status");
            return;
        }

        if (store == ServiceStatus.StoreUnavailable) // no operator could mend that
        {
            var reason = HostedServices.Host.FindWayBackToDataFolder() ?? "It may be full or read-only.";
            EntryBlock.Block($"The game can't write to its data folder, {GameHost.Current.Options.DataFolder}. {reason}", "DB-STORE", "Stage: server status");
            return;
        }

        // Null means that a notice is already up or that a newer check has taken over, so this run
        // must show nothing more.
        if (await ReadStatusOrTellAsync() is not { } status)
            return;
        // Any status but 200 is passed on as an end time. A 0 therefore opens the notice without
        // an estimate, and a time that has passed still keeps the player out until operators write
        // 200.
        if (status != Open)
            MaintanceView.Open(status);
        else if (await IsUpdateAvailableAsync())
            UpdateNotificationView.Open();
        else
            await OfferStartAsync();
    }

    private static async Task OfferStartAsync()
    {
        try
        {
            // This wait is bounded, and running out of time is only logged, so a slow account
            // service can't withhold Start.
            await HostedServices.Host.FindPlayerAsync().Within(ReadSeconds, "look for the player");
        }
        catch (Exception failure) when (failure is AccountException or TimeoutException)
        {
            Log.Warning($"{EntryBlock.Uptime} Nobody can tell yet who plays here: {failure.Message}"); // whoever presses Start asks again
        }

        OnServerCheckUpCompleted?.Invoke();
    }

    /// <summary>Tells soon of a service that doesn't answer. If it does after all, the notice goes by itself.</summary>
    /// <returns>Null when the notice stays, or the player has asked again.</returns>
    private static async Task<long?> ReadStatusOrTellAsync()
    {
        // The one task is awaited again below, so a slow read is not sent twice. ReadStatusAsync
        // turns its failures into 0, so awaiting it here doesn't throw.
        var read = ReadStatusAsync();
        if (await read.EndsWithin(PatienceSeconds))
            return await read;

        var notice = MaintanceView.Open(endTime: 0);
        // The read is awaited before the notice is looked at. If it gives 0, the notice stays; if
        // the notice is gone, TryAgain has begun another check, and this answer is dropped.
        if (await read is var status and not 0 && notice.Exists())
        {
            UIController.CloseUIImmediately(notice.Object);
            return status;
        }

        return null;
    }

    /// <returns>200, or when the maintenance will end, in Unix milliseconds; 0 when nobody knows.</returns>
    private static async Task<long> ReadStatusAsync()
    {
        try
        {
            // Inside the try, so a failure to start monitoring also reads as 0.
            BattlePassFeatureGate.StartMonitoring(ServerSettingDatabaseReference);
            // Only a long counts. A missing node or a value of another type gives 0, just as a
            // failed read does.
            return (await ServerSettingDatabaseReference.Child("ServerStatus").ReadAsync()).Value as long? ?? 0;
        }
        catch (Exception failure)
        {
            Log.Warning($"{EntryBlock.Uptime} Failed to read the server status: {failure.Message}");
            return 0;
        }
    }

    private static async Task<bool> IsUpdateAvailableAsync()
    {
        try
        {
            var node = await ReadAsync(VersionNode);
            // A missing node, a value that isn't text and a text that isn't three numbers all end
            // here, and the player is let in.
            if (GameVersion.Parse(node.Value as string) is not { } newest)
            {
                Log.Error(node.Exists
                    ? $"{EntryBlock.Uptime} Invalid version format in Firebase: '{node.Value as string}'"
                    : $"{EntryBlock.Uptime} No data found in Firebase at {VersionNode}");
                return false;
            }

            if (GameVersion.Parse(App.Version) is not { } own)
            {
                Log.Error($"{EntryBlock.Uptime} Invalid current app version format: '{App.Version}'");
                return false;
            }

            Log.Info($"{EntryBlock.Uptime} SERVER VERSION ({VersionNode}): {newest} | CURRENT VERSION: {App.Version}");
            // Versions compare number by number, so 1.10.0 is newer than 1.9.0. An equal or older
            // one on the server asks for no update.
            if (newest <= own)
                return false;
            Log.Info($"{EntryBlock.Uptime} UPDATE AVAILABLE");
            return true;
        }
        catch (Exception failure)
        {
            Log.Write(DatabaseFailures.GetLogLevel(failure), $"{EntryBlock.Uptime} Failed to check version: {failure.Message}");
            return false;
        }
    }

    private static Task<DatabaseSnapshot> ReadAsync(string node) =>
        ServerSettingDatabaseReference.Child(node).ReadAsync().Within(ReadSeconds, $"read {node}");
}
