using Velmoor.Engine.Storage;
using Velmoor.Game.Save;
using Velmoor.Game.Save.Timers;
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

    /// <summary>Names the account that this device plays from now on.</summary>
    public static void StoreUserGuid(string userGuid)
    {
        Preferences.SetText(SaveHandler.UserGuidKey, userGuid);
        Preferences.Save();
    }

    /// <summary>Loads this device's account, or begins a new one.</summary>
    public static async Task LoadFirebaseSaveData()
    {
        if (Preferences.GetText(SaveHandler.UserGuidKey).Length == 0)
            StoreUserGuid(Guid.NewGuid().ToString());

        await SaveHandler.InitializeAsync(Preferences.GetText(SaveHandler.UserGuidKey));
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

        try
        {
            await SessionGuard.RebindActiveAccountSessionAsync();
            if (HostedServices.Accounts.Current?.Id == SaveHandler.UserGuid)
                await SaveHandler.ReloadAllDataAsync(); // another device may have played this login up to now
        }
        catch (Exception refusal)
        {
            BlockEntry(DatabaseFailures.GetSessionDiagnosticCode(refusal), refusal);
            return;
        }

        await GameTimerManager.InitializeAsync();
        RoutineManager.Initialize();
        LocalTimerNotificationService.SyncTrackedTimers();
        OnAllSaveLoadedCompleted?.Invoke();
    }

    internal static void BlockEntry(string supportCode, Exception? failure)
    {
        var block = SupportBlock.Write(supportCode, failure);
        Log.Error($"[AccountIntegrityDebug] action='blocked_no_write' {block.ReplaceLineEndings(" ")}\n{failure}");
        OnEntryBlocked?.Invoke($"{Translate.T("Account/EntryBlocked")}\n\n<size=80%>{block}</size>");
    }
}
