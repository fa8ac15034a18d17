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
    private const float TimeoutSeconds = 20f;
    private const string DeviceIdKey = "KIV_ACCOUNT_DEVICE_ID";

    [ThreadStatic] private static DatabaseReference? _session;
    [ThreadStatic] private static IDisposable? _watch;
    [ThreadStatic] private static Action? _onSessionInvalidated;

    /// <summary>Null unless this game has claimed the account. It signs what the game writes.</summary>
    [field: ThreadStatic]
    public static string? CurrentSessionId { get; private set; }

    /// <summary>While another device plays, nothing that changes here is stored.</summary>
    [field: ThreadStatic]
    public static bool AreWritesSuspended { get; private set; }

    public static bool HasClaimedSession => CurrentSessionId is not null;

    public static void SuspendWrites() => AreWritesSuspended = true;

    public static void ResumeWrites() => AreWritesSuspended = false;

    /// <summary>Takes the account over from whatever device played it.</summary>
    /// <param name="resumeWrites">False where the records must be read again first.</param>
    public static async Task ClaimSessionAsync(string userGuid, bool resumeWrites = true)
    {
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
        await place.SetValueAsync(new { Current = claim }).Within(TimeoutSeconds, "claim account session");

        _session = place;
        CurrentSessionId = claim.SessionId;
        AreWritesSuspended = !resumeWrites;
        Log.Info($"[AccountSessionManager] Claimed session '{claim.SessionId}' for user '{userGuid}'.");
    }

    /// <summary>Reads whose session is stored now. One answer is never proof: lines break, and nodes get lost.</summary>
    public static async Task<AccountSessionValidationState> ValidateCurrentSessionStateAsync()
    {
        if (_session is null)
            return AccountSessionValidationState.Valid;

        try
        {
            var stored = await _session.Child("Current/SessionId").ReadAsync().Within(TimeoutSeconds, "validate account session state");
            return Compare(stored, CurrentSessionId);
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
        _watch = _session.Child("Current/SessionId").Listen(
            stored =>
            {
                if (Compare(stored, session) == AccountSessionValidationState.Invalid)
                    MainThreadQueue.Post(Report);
            },
            fault =>
            {
                Log.Warning($"[AccountSessionManager] Session listener database error: {fault.Message}");
                MainThreadQueue.Post(Report);
            });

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
        if (Preferences.GetText(DeviceIdKey) is { Length: > 0 } known)
            return known;

        var id = Guid.NewGuid().ToString("N");
        Preferences.SetText(DeviceIdKey, id);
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

    private static DatabaseReference Find(string userGuid) => HostedServices.Database.Root().Child($"users/{userGuid}/Session");

    private static AccountSessionValidationState Compare(DatabaseSnapshot stored, string? expected)
    {
        if (stored.Value is not string { Length: > 0 } id || expected is null)
        {
            Log.Warning("[AccountSessionManager] Session validation state is unknown because the current session snapshot is missing or incomplete.");
            return AccountSessionValidationState.Unknown;
        }

        return id == expected ? AccountSessionValidationState.Valid : AccountSessionValidationState.Invalid;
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
