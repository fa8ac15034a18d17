using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Timers;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup;

/// <summary>Opens the player's account, and sets going what lives by it.</summary>
public static class GameManager
{
    [field: ThreadStatic]
    public static event Action? OnAllSaveLoadedCompleted;

    /// <summary>Hears why nobody can play this account now, for the player and for support.</summary>
    [field: ThreadStatic]
    public static event Action<string>? OnEntryBlocked;

    /// <summary>Loads this device's account, or begins a new one.</summary>
    public static async Task LoadFirebaseSaveData()
    {
        await SaveHandler.InitializeAsync();
        if (SaveHandler.GetInitialLoadFailures() is [var failure, ..])
        {
            BlockEntry(DatabaseFailures.GetDatabaseFailureSupportCode(failure.Exception), failure.Exception);
            return;
        }

        if (PlayerSaveData.GetPlayerSaveData() is null)
        {
            if (SaveHandler.HasLoadedAnySaveData()) // what is left of an account must not be overwritten
            {
                BlockEntry("SAVE-INCOMPLETE-PLAYER", failure: null);
                return;
            }

            SaveHandler.Set(new PlayerSaveData());
        }

        SessionGuard.Watch();
        await GameTimerManager.InitializeAsync();
        RoutineManager.Initialize();
        LocalTimerNotificationService.SyncTrackedTimers();
        OnAllSaveLoadedCompleted?.Invoke();
    }

    internal static void BlockEntry(string supportCode, Exception? failure)
    {
        var block = SupportBlock.Write(supportCode, failure);
        Log.Error($"[AccountIntegrityDebug] action='blocked_no_write' {block.ReplaceLineEndings(" ")}\n{failure}");
        var reason = HostedServices.Accounts.NeedsPassword ? "Account/SignedOut" : "Account/EntryBlocked";
        OnEntryBlocked?.Invoke($"{Translate.T(reason)}\n\n<size=80%>{block}</size>");
    }
}
