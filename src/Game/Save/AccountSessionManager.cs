using Velmoor.Engine.Storage;
using Velmoor.Game.Startup;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>
/// One game at a time plays an account: the last that claimed it. From then on the database takes no records from any
/// other, and the one that played before hears of it.
/// </summary>
public static class AccountSessionManager
{
    private const string SessionIdPath = "Current/SessionId";
    private const string DeviceIdPlayerPrefKey = "KIV_ACCOUNT_DEVICE_ID";

    [ThreadStatic] private static DatabaseReference? _session;
    [ThreadStatic] private static IDisposable? _watch;
    [ThreadStatic] private static Action? _onSessionInvalidated;
    [ThreadStatic] private static bool _mayPlayOn;

    /// <summary>Null unless this game has claimed the account. It signs what the game writes.</summary>
    [field: ThreadStatic]
    public static string? CurrentSessionId { get; private set; }

    /// <summary>While another device plays, nothing that changes here is stored.</summary>
    [field: ThreadStatic]
    public static bool AreWritesSuspended { get; private set; }

    /// <summary>The account has gone on without what this game could not store.</summary>
    public static bool IsUnsavedPlayVoid => AreWritesSuspended && !_mayPlayOn;

    public static bool HasClaimedSession => CurrentSessionId is not null;

    /// <param name="mayPlayOn">Whether the game may go on from here, with all that still waits, as after a deletion that failed.</param>
    public static void SuspendWrites(bool mayPlayOn = false) => (AreWritesSuspended, _mayPlayOn) = (true, mayPlayOn);

    public static void ResumeWrites() => (AreWritesSuspended, _mayPlayOn) = (false, false);

    /// <summary>Takes the account over from whatever device played it.</summary>
    /// <param name="resumeWrites">False where the records must be read again first.</param>
    /// <returns>The new session's id; null without an account to claim.</returns>
    public static async Task<string?> ClaimSessionAsync(string userGuid, bool resumeWrites = true)
    {
        if (string.IsNullOrWhiteSpace(userGuid))
        {
            Log.Warning("[AccountSessionManager] Skip claiming session because userGuid or databaseUrl is missing.");
            return null;
        }

        var now = new DateTimeOffset(Time.UtcNow).ToUnixTimeSeconds();
        var claim = new AccountSessionState
        {
            SessionId = Guid.NewGuid().ToString("N"),
            DeviceId = GetOrCreateDeviceId(),
            Platform = App.Platform,
            ClaimedAtUnix = now,
            LastValidatedAtUnix = now,
        };
        var place = Find(userGuid);
        using var enough = new CancellationTokenSource(); // a claim that came late would send away whoever plays by then
        try
        {
            await ServiceTimeout.Session.AwaitWriteAsync(place.SetValueAsync(new { Current = claim }, enough.Token), "claim account session");
        }
        catch
        {
            enough.Cancel();
            throw;
        }

        Preferences.ReadAgain(); // whoever has played until now may have been another window here
        _session = place;
        CurrentSessionId = claim.SessionId;
        AreWritesSuspended = !resumeWrites;
        Log.Info($"[AccountSessionManager] Claimed session '{claim.SessionId}' for user '{userGuid}'.");
        return claim.SessionId;
    }

    /// <summary>Reads whose session is stored now. One answer is never proof: lines break, and nodes get lost.</summary>
    public static async Task<AccountSessionValidationState> ValidateCurrentSessionStateAsync()
    {
        if (_session is null)
            return AccountSessionValidationState.Valid;

        try
        {
            var state = await ReadStateAsync(_session, "validate account session state");
            if (state == AccountSessionValidationState.Unknown)
            {
                Log.Warning("[AccountSessionManager] Session validation state is unknown "
                    + "because the current session snapshot is missing or incomplete.");
            }

            return state;
        }
        catch (DatabaseException refusal) when (refusal.Error == DatabaseError.PermissionDenied)
        {
            return AccountSessionValidationState.Invalid; // signed out: the account is closed to this device
        }
        catch (Exception failure) when (failure is TimeoutException or DatabaseException)
        {
            Log.Warning($"[AccountSessionManager] Session validation state is unknown because Firebase read failed: {failure.Message}");
            return AccountSessionValidationState.Unknown;
        }
    }

    /// <summary>The same as yes or no. A read that fails gives this device the benefit of the doubt; a lost node does not.</summary>
    public static async Task<bool> ValidateCurrentSessionAsync()
    {
        try
        {
            return _session is null || await ReadStateAsync(_session, "validate account session") == AccountSessionValidationState.Valid;
        }
        catch (Exception failure) when (failure is TimeoutException or DatabaseException)
        {
            Log.Warning($"[AccountSessionManager] Session validation skipped because Firebase read failed: {failure.Message}");
            return true;
        }
    }

    /// <summary>Tells when another device seems to have claimed the account, until it is stopped or the session is claimed again.</summary>
    public static void StartMonitoring(Action onSessionInvalidated)
    {
        StopMonitoring();
        if (_session is null)
        {
            Log.Warning("[AccountSessionManager] Skip session monitoring because no claimed session is available.");
            return;
        }

        _onSessionInvalidated = onSessionInvalidated;
        var session = CurrentSessionId;
        _watch = _session.Child(SessionIdPath).Listen(Check, GiveUp);

        void Check(DatabaseSnapshot stored)
        {
            var state = GetSessionSnapshotState(stored, session);
            if (state == AccountSessionValidationState.Invalid)
                MainThreadQueue.Post(Report);
            else if (state == AccountSessionValidationState.Unknown)
                Log.Warning("[AccountSessionManager] Session listener received a missing or incomplete snapshot. Waiting for a confirmed value.");
        }

        void GiveUp(DatabaseException fault)
        {
            Log.Warning($"[AccountSessionManager] Session listener database error: {fault.Message}");
            MainThreadQueue.Post(Report); // a listener ends only when the account is closed to this device
        }

        void Report()
        {
            if (session == CurrentSessionId)
                Suspect();
        }
    }

    public static void StopMonitoring()
    {
        _onSessionInvalidated = null;
        _watch?.Dispose();
        _watch = null;
    }

    public static void ClearLocalSession()
    {
        StopMonitoring();
        _session = null;
        CurrentSessionId = null;
    }

    /// <summary>Names this device for good.</summary>
    public static string GetOrCreateDeviceId()
    {
        if (Preferences.GetText(DeviceIdPlayerPrefKey) is { Length: > 0 } known)
            return known;

        var id = Guid.NewGuid().ToString("N");
        Preferences.SetText(DeviceIdPlayerPrefKey, id);
        Preferences.Save();
        return id;
    }

    /// <summary>The database has refused this game's records, which is how the loss of a session shows first.</summary>
    internal static void Suspect() => _onSessionInvalidated?.Invoke();

    /// <summary>The account has moved, and its session with it.</summary>
    internal static void MoveTo(string userGuid)
    {
        _session = Find(userGuid);
        if (_onSessionInvalidated is { } watcher)
            StartMonitoring(watcher);
    }

    private static DatabaseReference Find(string userGuid) => HostedServices.Database.Root().Child(SavePaths.InAccount(userGuid, "Session"));

    private static async Task<AccountSessionValidationState> ReadStateAsync(DatabaseReference session, string operationName)
    {
        var stored = await ServiceTimeout.Session.AwaitWithTimeoutAsync(session.Child(SessionIdPath).ReadAsync(), operationName);
        return GetSessionSnapshotState(stored, CurrentSessionId);
    }

    private static AccountSessionValidationState GetSessionSnapshotState(DatabaseSnapshot storedId, string? expectedSessionId)
    {
        if (storedId.Value is not string { Length: > 0 } id || expectedSessionId is null)
            return AccountSessionValidationState.Unknown;
        return id == expectedSessionId ? AccountSessionValidationState.Valid : AccountSessionValidationState.Invalid;
    }

    /// <summary>What the account's node Session/Current holds.</summary>
    private sealed class AccountSessionState
    {
        public string SessionId = "";
        public string DeviceId = "";
        public string Platform = "";
        public long ClaimedAtUnix;
        public long LastValidatedAtUnix;
    }
}

public enum AccountSessionValidationState
{
    Valid,

    /// <summary>Another device holds the account.</summary>
    Invalid,

    /// <summary>Nothing is stored, or nothing could be read.</summary>
    Unknown,
}
