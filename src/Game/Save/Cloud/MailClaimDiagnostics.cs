/*
 * Writes log lines only for paths of two kinds, mail claim receipts and leaderboard mails, and
 * stays silent on the rest. FirebaseSaveManager calls it at the stages of a write: queued,
 * rejected during shutdown, failed or completed. It expects paths relative to the account, and
 * each line shows what SavePaths.InAccount makes of them, so the lines of one write can be matched
 * by their Path.
 */
using System.Text.Json.Nodes;

namespace Velmoor.Game.Save.Cloud;

/// <summary>Logs the way of claimed mails to the database, for support to look up when a player misses a reward.</summary>
internal static class MailClaimDiagnostics
{
    private const string ReceiptWrite = "[MailClaimDiagnostics] Mail claim receipt write";
    private const string MailWrite = "[MailClaimDiagnostics] Firebase write";

    /// <summary>
    /// SaveData calls this before the write can be refused, so a queued line is no sign that the
    /// write was accepted. A removal gets no queued line.
    /// </summary>
    public static void LogQueued(string path, JsonNode? record, string userGuid)
    {
        if (IsMailClaimReceiptPath(path))
            Log.Info($"{ReceiptWrite} queued. {Where(path, userGuid)}, MailKey='{record?["MailKey"]}', ClaimedAtUnix={record?["ClaimedAtUnix"]}");
        else if (IsLeaderboardMailboxPath(path))
            Log.Info($"{MailWrite} queued. {Where(path, userGuid)}, Claimed={record?["Claimed"]}, Key='{path.Split('/')[^1]}'");
    }

    public static void LogRejected(string path, string userGuid)
    {
        if (NameWrite(path) is { } write)
            Log.Error($"{write} rejected because shutdown is in progress. {Where(path, userGuid)}");
    }

    public static void LogFailed(IEnumerable<string> paths, string userGuid, Exception failure)
    {
        foreach (var path in paths)
        {
            if (NameWrite(path) is { } write)
                Log.Error($"{write} failed. {Where(path, userGuid)}, Exception={failure}");
        }
    }

    public static void LogCompleted(IEnumerable<string> paths, string userGuid)
    {
        foreach (var path in paths)
        {
            if (NameWrite(path) is { } write)
                Log.Info($"{write} completed. {Where(path, userGuid)}");
        }
    }

    /// <returns>Null for a record that has nothing to do with a claim.</returns>
    private static string? NameWrite(string path) =>
        IsMailClaimReceiptPath(path) ? ReceiptWrite : IsLeaderboardMailboxPath(path) ? MailWrite : null;

    /// <summary>
    /// Only the start of the path counts, in upper or lower case, so a write to a single field
    /// below a receipt matches as well.
    /// </summary>
    private static bool IsMailClaimReceiptPath(string path) => path.StartsWith("GiftClaimSaves/mail_claim_", StringComparison.OrdinalIgnoreCase);

    private static bool IsLeaderboardMailboxPath(string path) => path.StartsWith("MailSaves/leaderboard_", StringComparison.OrdinalIgnoreCase);

    private static string Where(string path, string userGuid) => $"Path='{SavePaths.InAccount(userGuid, path)}'";
}
