using Velmoor.Services.Accounts;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>Turns what went wrong with the database into the short codes that players read out to support.</summary>
public static class DatabaseFailures
{
    /// <summary>Whether time ran out, however deep that lies in the failure.</summary>
    public static bool IsTimeoutFailure(Exception? failure) => Chain(failure).Any(static cause => cause is TimeoutException);

    /// <summary>Such as "DB-PERMISSION".</summary>
    public static string GetDatabaseFailureSupportCode(Exception? failure) => GetCode("DB", failure);

    /// <summary>Such as "SESSION-NETWORK-TIMEOUT".</summary>
    public static string GetSessionDiagnosticCode(Exception? failure) => GetCode("SESSION", failure);

    /// <summary>NETWORK, AUTH-TOKEN, PERMISSION or READ.</summary>
    public static string GetDatabaseFailureCategory(Exception? failure)
    {
        if (IsTimeoutFailure(failure))
            return "NETWORK";
        if (GetFirebaseErrorCode(failure) is { } error)
            return Describe(error).Category;
        if (failure.Mentions("network", "timeout", "disconnect", "unavailable"))
            return "NETWORK";
        return failure.Mentions("permission", "denied") ? "PERMISSION" : "READ";
    }

    /// <summary>A line that is lost is nobody's error, and a login that is refused isn't ours.</summary>
    public static LogLevel GetLogLevel(Exception failure) =>
        GetDatabaseFailureCategory(failure) == "NETWORK" || failure is AccountException { Error: not AccountError.Failure }
            ? LogLevel.Warning
            : LogLevel.Error;

    public static DatabaseException? FindFirebaseException(Exception? failure) => Chain(failure).OfType<DatabaseException>().FirstOrDefault();

    /// <summary>Null where the database gave no answer.</summary>
    public static DatabaseError? GetFirebaseErrorCode(Exception? failure) => FindFirebaseException(failure)?.Error;

    /// <summary>Such as "PermissionDenied (-3)"; "n/a" without a code.</summary>
    public static string FormatDatabaseErrorCode(DatabaseError? errorCode) =>
        errorCode is { } error ? $"{Describe(error).Name} ({(int)error})" : "n/a";

    /// <summary>Whether the failure's own message holds one of the words, in any case.</summary>
    internal static bool Mentions(this Exception? failure, params string[] words) =>
        failure is not null && words.Any(word => failure.Message.Contains(word, StringComparison.OrdinalIgnoreCase));

    private static string GetCode(string what, Exception? failure) =>
        failure is DeviceException device ? device.SupportCode
        : IsTimeoutFailure(failure) ? $"{what}-NETWORK-TIMEOUT" : $"{what}-{GetDatabaseFailureCategory(failure)}";

    private static (string Category, string Name) Describe(DatabaseError error) => error switch
    {
        DatabaseError.NetworkError or DatabaseError.Unavailable or DatabaseError.Disconnected => ("NETWORK", error.ToString()),
        DatabaseError.InvalidToken or DatabaseError.ExpiredToken => ("AUTH-TOKEN", error.ToString()),
        DatabaseError.PermissionDenied => ("PERMISSION", error.ToString()),
        _ => ("READ", "Unmapped"),
    };

    private static IEnumerable<Exception> Chain(Exception? failure) => failure switch
    {
        null => [],
        AggregateException several => several.InnerExceptions.SelectMany(Chain).Prepend(several),
        _ => Chain(failure.InnerException).Prepend(failure),
    };
}
