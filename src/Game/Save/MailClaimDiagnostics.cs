/*
 * Logs only mail claim receipts and leaderboard mails, and passes over other records in silence.
 * LogQueued runs when a record is handed over for saving, LogOutcome once the update that carried
 * its path has succeeded or failed. Both print the path, which ties the two lines together.
 */
using Velmoor.Game.Mail;

namespace Velmoor.Game.Save;

/// <summary>Logs the way of claimed mails to the database, for support to look up when a player misses a reward.</summary>
internal static class MailClaimDiagnostics
{
    private const string Tag = "[MailClaimDiagnostics]";

    public static void LogQueued(ISaveDataInstance record)
    {
        if (record is GiftClaimSaveData receipt && receipt.IsMailClaimReceipt())
        {
            Log.Info($"{Tag} Mail claim receipt write queued. Path='{record.GetSavePath()}', "
                + $"MailKey='{receipt.MailKey}', ClaimedAtUnix={receipt.ClaimedAtUnix}");
        }
        else if (record is MailSaveData mail && mail.IsLeaderboardMail())
        {
            Log.Info($"{Tag} Firebase write queued. Path='{record.GetSavePath()}', Claimed={mail.Claimed}, Key='{mail.KEY}'");
        }
    }

    /// <param name="outcome">Such as "completed".</param>
    public static void LogOutcome(IEnumerable<string> paths, string outcome)
    {
        foreach (var path in paths)
        {
            // Only paths arrive here, so the prefix decides instead of the class. The path of a
            // single field below such a record matches too.
            if (path.StartsWith("GiftClaimSaves/mail_claim_", StringComparison.OrdinalIgnoreCase))
                Log.Info($"{Tag} Mail claim receipt write {outcome}. Path='{path}'");
            else if (path.StartsWith("MailSaves/leaderboard_", StringComparison.OrdinalIgnoreCase))
                Log.Info($"{Tag} Firebase write {outcome}. Path='{path}'");
        }
    }
}
