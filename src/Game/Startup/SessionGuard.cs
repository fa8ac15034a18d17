using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Entry;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup;

/// <summary>
/// Sends the player away once another device has taken the account over, and takes the game down: what was open or begun then
/// does not outlive the takeover. From the start screen they can take the account back, and the game starts anew with it.
/// </summary>
public static class SessionGuard
{
    private const int ForegroundSessionValidationRetryCount = 3; // a single reading is never proof
    private const int ForegroundSessionValidationRetryDelayMs = 750;
    private const float KickFlushSeconds = 5f;
    private const string RemoteLoginKickTerm = "HintMessage/RemoteLoginKicked";
    private const string ListenerReason = "listener";

    [ThreadStatic] private static bool _isConfirming;
    [ThreadStatic] private static bool _isSyncingForeground;

    /// <summary>Another device plays. Nothing that changes here is stored.</summary>
    [field: ThreadStatic]
    public static bool IsAwaitingRemoteKickResume { get; private set; }

    /// <summary>Begins once the account is this device's.</summary>
    public static void Watch() => AccountSessionManager.StartMonitoring(OnRemoteLoginDetected);

    /// <summary>Takes the account back, with all that the other device has done.</summary>
    /// <returns>False when that can't be done now; the player may try again.</returns>
    public static async Task<bool> ResumeAfterRemoteKickAsync()
    {
        if (!IsAwaitingRemoteKickResume || !await AccountReturn.TryReclaimAsync())
            return false;

        AccountSessionManager.ResumeWrites(); // first: the entry writes
        IsAwaitingRemoteKickResume = false;
        SetPaused(GameManager.Instance!, false);
        if (await AccountEntry.TryEnterAsync(GameManager.Instance!, wasSignedIn: true, AccountReturn.NotifyReloaded))
            return true;

        if (!IsAwaitingRemoteKickResume) // no third device has come, but something is wrong with the account
        {
            StopPlaying();
            SplashScreen.Open().OfferAnotherTry();
        }

        return false;
    }

    /// <summary>Watches the session that the loading has claimed.</summary>
    /// <returns>False when another device has it already.</returns>
    internal static Task<bool> EnsureActiveAccountSessionAsync()
    {
        Watch();
        return KeepsSessionAsync("initial");
    }

    /// <summary>The player looks at the game again, and may have played elsewhere meanwhile.</summary>
    internal static void TrySyncForegroundState()
    {
        if (GameManager.HasCompletedSaveLoad && !IsAwaitingRemoteKickResume && !_isSyncingForeground)
            SyncForegroundStateAsync().Forget();
    }

    private static async Task SyncForegroundStateAsync()
    {
        _isSyncingForeground = true;
        try
        {
            if (!await KeepsSessionAsync("foreground"))
                return;

            SessionExperiments.Record(isEntry: false);
            MainMissionSaveData.GetSave()?.ReconcileMissionTelemetry();
        }
        finally
        {
            _isSyncingForeground = false;
        }
    }

    private static async Task<bool> KeepsSessionAsync(string reason)
    {
        var suspected = AccountSessionManager.CurrentSessionId;
        var state = await ValidateActiveSessionWithRetryAsync(reason);
        var isGone = state != AccountSessionValidationState.Valid && await DeletedAccount.IsKnownToBeGoneAsync();
        if (AccountSessionManager.CurrentSessionId == suspected && (isGone || state == AccountSessionValidationState.Invalid))
            await HandleRemoteLoginKickAsync(isGone);
        else if (reason == ListenerReason)
            Log.Warning($"[GameManager] Ignored an unconfirmed session listener invalidation ({state}).");

        if (state == AccountSessionValidationState.Unknown && !IsAwaitingRemoteKickResume)
            Watch(); // a new listener hears the stored session again, as soon as the line is back
        return !IsAwaitingRemoteKickResume;
    }

    private static void OnRemoteLoginDetected()
    {
        if (!_isConfirming && !IsAwaitingRemoteKickResume)
            ConfirmAsync().Forget();
    }

    private static async Task ConfirmAsync()
    {
        _isConfirming = true;
        try
        {
            await KeepsSessionAsync(ListenerReason);
        }
        finally
        {
            _isConfirming = false;
        }
    }

    /// <returns>Invalid only when every reading says so.</returns>
    private static async Task<AccountSessionValidationState> ValidateActiveSessionWithRetryAsync(string reason)
    {
        const int readings = ForegroundSessionValidationRetryCount;
        var result = AccountSessionValidationState.Invalid;
        for (var reading = 1; ; reading++)
        {
            var state = await AccountSessionManager.ValidateCurrentSessionStateAsync();
            if (state == AccountSessionValidationState.Valid)
                return state;
            if (state == AccountSessionValidationState.Unknown)
                result = state;
            if (reading == readings)
                break;

            Log.Warning($"[GameManager] Session validation returned {state} during {reason} check. Confirming ({reading}/{readings - 1})...");
            await Time.RealDelay(ForegroundSessionValidationRetryDelayMs / 1000f);
        }

        Log.Warning($"[GameManager] Session validation resolved to {result} during {reason} check after {readings} attempts.");
        return result;
    }

    private static async Task HandleRemoteLoginKickAsync(bool isAccountGone)
    {
        if (IsAwaitingRemoteKickResume)
            return;

        StopPlaying();
        Log.Warning("[GameManager] Current account session was replaced by another device. Returning to splash screen.");

        UIController.ShowGeneralBlackScreen(true);
        if (await FindFlushFaultAsync() is { } fault)
            Log.Warning($"[GameManager] Pending save flush during remote login kick finished with error: {fault}");
        AccountSessionManager.ClearLocalSession();
        if (isAccountGone)
        {
            DeletedAccount.Tell();
        }
        else
        {
            SplashScreen.Open().ConfigureForRemoteKickResume(Translate.T(RemoteLoginKickTerm));
            HintViewManager.PlayRawMessage(Translate.T(RemoteLoginKickTerm));
        }

        UIController.ShowGeneralBlackScreen(false);
    }

    private static void StopPlaying()
    {
        IsAwaitingRemoteKickResume = true;
        AccountSessionManager.StopMonitoring();
        AccountSessionManager.SuspendWrites();
        GameStart.TakeDown(GameManager.Instance!);
        SetPaused(GameManager.Instance!, true);
    }

    private static async Task<string?> FindFlushFaultAsync()
    {
        try
        {
            var result = await SaveHandler.FlushPendingWritesAsync().Within(KickFlushSeconds, "finish earlier saves");
            return result.CompletedSuccessfully ? null : result.ToString();
        }
        catch (TimeoutException late)
        {
            return late.Message;
        }
    }

    private static void SetPaused(GameManager game, bool isPaused)
    {
        game.gamePaused = isPaused;
        if (isPaused)
            UIPauseManager.AcquirePause(game);
        else
            UIPauseManager.ReleasePause(game);
    }
}
