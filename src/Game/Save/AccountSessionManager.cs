using Velmoor.Engine.Json;
using Velmoor.Engine.Storage;
using Velmoor.Engine.Timing;
using Velmoor.Game.Startup;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>
/// One device at a time plays an account: the last that claimed it. From then on the database takes no records from any
/// other device, and the one that played before hears of it.
/// </summary>
public static class AccountSessionManager
{
    private const float PatienceSeconds = 20f;
    private const string DeviceIdKey = "KIV_ACCOUNT_DEVICE_ID";

    [ThreadStatic] private static DatabaseReference? _session;
    [ThreadStatic] private static IDisposable? _watch;
    [ThreadStatic] private static int _watchNumber;

    /// <summary>Null unless this game has claimed the account.</summary>
    [field: ThreadStatic]
    public static string? CurrentSessionId { get; private set; }

    /// <summary>While another device plays, nothing that changes here is stored.</summary>
    [field: ThreadStatic]
    public static bool AreWritesSuspended { get; private set; }

    public static bool HasClaimedSession => CurrentSessionId is not null;

    /// <summary>Signs what is written, so that the database can tell whether this device still holds the account.</summary>
    internal static string? CurrentDeviceId => HasClaimedSession ? GetOrCreateDeviceId() : null;

    public static void SuspendWrites() => AreWritesSuspended = true;

    public static void ResumeWrites() => AreWritesSuspended = false;

    /// <summary>Takes the account over from whatever device played it.</summary>
    /// <param name="resumeWrites">False where the records must be read again first.</param>
    /// <returns>The new session's id; null without an account.</returns>
    public static async Task<string?> ClaimSessionAsync(string userGuid, bool resumeWrites = true)
    {
        if (string.IsNullOrWhiteSpace(userGuid))
        {
            Log.Warning("[AccountSessionManager] Skip claiming session because userGuid is missing.");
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
        var session = HostedServices.Database.Root().Child($"users/{userGuid}/Session/Current");
        await session.SetRawJsonAsync(JsonFormat.Records.Write(claim)).Within(PatienceSeconds, "claim account session");

        _session = session;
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
            var stored = await _session.Child("SessionId").ReadAsync().Within(PatienceSeconds, "validate account session state");
            return Compare(stored, CurrentSessionId);
        }
        catch (Exception failure) when (failure is TimeoutException or DatabaseException)
        {
            Log.Warning($"[AccountSessionManager] Session validation state is unknown because Firebase read failed: {failure.Message}");
            return AccountSessionValidationState.Unknown;
        }
    }

    /// <summary>Tells when another device claims the account, until it is stopped or the session is claimed again.</summary>
    public static void StartMonitoring(Action onSessionInvalidated)
    {
        StopMonitoring();
        if (_session is null)
        {
            Log.Warning("[AccountSessionManager] Skip session monitoring because no claimed session is available.");
            return;
        }

        var (watch, session) = (_watchNumber, CurrentSessionId);
        _watch = _session.Child("SessionId").Listen(
            stored =>
            {
                if (Compare(stored, session) == AccountSessionValidationState.Invalid)
                    MainThreadQueue.Post(Report);
            },
            fault => Log.Warning($"[AccountSessionManager] Session listener database error: {fault.Message}"));

        void Report()
        {
            if (watch == _watchNumber && session == CurrentSessionId)
                onSessionInvalidated();
        }
    }

    public static void StopMonitoring()
    {
        _watchNumber++;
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
