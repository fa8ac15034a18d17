using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.Entry;

/// <summary>
/// The one way in which the start refuses a player: a line in the log, and a message with a support block on the splash
/// screen. The caller writes nothing afterwards. The texts stay English, for support to recognise them.
/// </summary>
internal static class EntryBlock
{
    public const string Tag = "[AccountIntegrityDebug]";
    public const string StartupException = "STARTUP-EXCEPTION";
    public const string StartFailed = "Login succeeded, but game startup failed before your account could be opened.";

    /// <summary>For a start screen that offers to begin anew, or to log in.</summary>
    public const string NoLongerThere = "Account/NoLongerThere";

    private const string SessionUnverified = "Unable to verify the account session. Please capture the support details below.";
    private const int MostNamedFailures = 3;

    /// <summary>The seconds since the start, for the log.</summary>
    public static string Uptime => $"[{Time.RealNow:F3}]";

    /// <summary>Which database it is, for the log.</summary>
    public static string Route =>
        $"dbRoute={(SaveHandler.IsUsingTestDatabase ? "TEST" : "LIVE")}, dbUrl='{SaveHandler.GetCurrentDatabaseUrl() ?? HostedServices.Host.Settings.DatabaseUrl}'";

    public static void Block(string userMessage, string supportCode, string reason, Exception? failure = null)
    {
        if (failure is not null && HostedServices.Host.IsDatabaseFull)
            (userMessage, supportCode) = (Translate.T("HintMessage/DatabaseFull"), "DB-FULL");
        var block = SupportBlock.Write(supportCode, failure, source: "Database", reason);
        Log.Error($"{Tag} action='blocked_no_write' {block.ReplaceLineEndings(" ")}\n{failure}");
        GameManager.NotifyEntryBlocked($"{userMessage}\n\n{block}");
    }

    public static void BlockForDatabaseFailure(string reason, Exception failure)
    {
        var code = DatabaseFailures.GetDatabaseFailureSupportCode(failure);
        Block(failure is DeviceException ? failure.Message : GetDatabaseFailureUserMessage(code), code, reason, failure);
    }

    /// <summary>For our own mistakes, which would leave the player before a frozen screen.</summary>
    public static void BlockForException(string userMessage, string stage, Exception failure)
    {
        Log.Exception(failure);
        GameManager.Instance?.RecordStartupException(failure);
        Block(userMessage, StartupException, $"Stage: {stage}", failure);
    }

    public static bool TryBlockForInitialSaveLoadFailures()
    {
        var failures = SaveHandler.GetInitialLoadFailures();
        if (failures.Count == 0)
            return false;

        if (failures is [{ HandlerType: SaveLoadFailureInfo.SessionClaim, Exception: var refusal }])
        {
            var message = HostedServices.Accounts.IsAccountGone ? Translate.T(NoLongerThere) : SessionUnverified;
            Block(message, DatabaseFailures.GetSessionDiagnosticCode(refusal), "Route: active session setup", refusal);
            return true;
        }

        var names = string.Join(", ", failures.Take(MostNamedFailures).Select(failure => failure.HandlerType));
        var others = failures.Count > MostNamedFailures ? $" +{failures.Count - MostNamedFailures}" : "";
        BlockForDatabaseFailure($"Failed reads: {names}{others}", failures[0].Exception);
        return true;
    }

    private static string GetDatabaseFailureUserMessage(string supportCode) => supportCode switch
    {
        "DB-NETWORK-TIMEOUT" => "The account server did not respond in time. Please try another connection or try again later.",
        "DB-NETWORK" => "Unable to read account data from the server. Please check your connection and try again.",
        "DB-PERMISSION" => "The server refused access to this account data. Please capture the support details below.",
        "DB-AUTH-TOKEN" => "Your account session could not be verified while loading account data. Please log in again.",
        _ => "Account data could not be loaded. Please capture the support details below.",
    };
}
