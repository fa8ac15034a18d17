using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Timers;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup;

/// <summary>
/// Sends the player away once another device has taken the account over. From the start screen they can take it back.
/// </summary>
public static class SessionGuard
{
    private const int Readings = 3; // a single one is never proof
    private const float SecondsBetween = 0.75f;
    private const float PatienceSeconds = 20f;

    [ThreadStatic] private static bool _isConfirming;

    /// <summary>Another device plays. Nothing that changes here is stored.</summary>
    [field: ThreadStatic]
    public static bool IsAwaitingRemoteKickResume { get; private set; }

    /// <summary>Begins once the account is this device's.</summary>
    public static void Watch() => AccountSessionManager.StartMonitoring(OnRemoteLoginDetected);

    /// <summary>Takes the account back, with all that the other device has done.</summary>
    /// <returns>False when that can't be done now; the player may try again.</returns>
    public static async Task<bool> ResumeAfterRemoteKickAsync()
    {
        UIController.ShowGeneralBlackScreen(true);
        try
        {
            // What was on its way when the other device came must not arrive once the account is ours again.
            await SaveHandler.FlushPendingWritesAsync().Within(PatienceSeconds, "finish earlier saves");
            await AccountSessionManager.ClaimSessionAsync(SaveHandler.UserGuid, resumeWrites: false);
            Watch();
            await SaveHandler.ReloadAllDataAsync();
        }
        catch (Exception failure)
        {
            AccountSessionManager.StopMonitoring();
            AccountSessionManager.SuspendWrites();
            GameManager.BlockEntry(DatabaseFailures.GetSessionDiagnosticCode(failure), failure);
            return false;
        }
        finally
        {
            UIController.ShowGeneralBlackScreen(false);
        }

        AccountSessionManager.ResumeWrites();
        IsAwaitingRemoteKickResume = false;
        LocalTimerNotificationService.SyncTrackedTimers();
        CurrencySaveData.NotifyAmountChanged();
        GameTimerSaveData.NotifyGameTimerSaveDataChanged();
        return true;
    }

    private static void OnRemoteLoginDetected()
    {
        if (!_isConfirming && !IsAwaitingRemoteKickResume)
            ConfirmAsync().Forget();
    }

    private static async Task ConfirmAsync()
    {
        _isConfirming = true;
        var suspected = AccountSessionManager.CurrentSessionId;
        var isLost = await IsSessionLostAsync();
        _isConfirming = false;
        if (isLost && AccountSessionManager.CurrentSessionId == suspected)
            SendAway();
    }

    private static async Task<bool> IsSessionLostAsync()
    {
        for (var reading = 1; ; reading++)
        {
            if (await AccountSessionManager.ValidateCurrentSessionStateAsync() != AccountSessionValidationState.Invalid)
                return false;
            if (reading == Readings)
                return true;
            await Time.RealDelay(SecondsBetween);
        }
    }

    private static void SendAway()
    {
        Log.Warning("[GameManager] Current account session was replaced by another device. Returning to splash screen.");
        IsAwaitingRemoteKickResume = true;
        AccountSessionManager.SuspendWrites();
        AccountSessionManager.ClearLocalSession();
        SplashScreen.Open();
    }
}
