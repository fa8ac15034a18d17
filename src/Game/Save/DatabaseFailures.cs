using System.Globalization;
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
        if (FindFirebaseException(failure) is { } answer)
            return Describe(answer.Error).Category;

        var text = failure?.Message ?? "";
        return Mentions("network", "timeout", "disconnect", "unavailable") ? "NETWORK"
            : Mentions("permission", "denied") ? "PERMISSION"
            : "READ";

        bool Mentions(params ReadOnlySpan<string> words)
        {
            foreach (var word in words)
            {
                if (text.Contains(word, StringComparison.OrdinalIgnoreCase))
                    return true;
            }

            return false;
        }
    }

    public static DatabaseException? FindFirebaseException(Exception? failure) => Chain(failure).OfType<DatabaseException>().FirstOrDefault();

    /// <summary>The database's own code, such as "PermissionDenied (-3)"; "n/a" where it gave none.</summary>
    public static string FormatDatabaseErrorCode(Exception? failure) => FindFirebaseException(failure) is { } answer
        ? string.Create(CultureInfo.InvariantCulture, $"{Describe(answer.Error).Name} ({answer.Code})")
        : "n/a";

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
