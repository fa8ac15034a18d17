using System.Text.Json.Nodes;
using Velmoor.Engine.Json;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Save;

namespace Velmoor.Game.Mail;

public enum MailType
{
    Gift,
    Compensation,
    Celebration,
    Leaderboard,
}

/// <summary>A letter in the player's mailbox. Nothing deletes it: once it is claimed or too old, it is no longer listed.</summary>
[SavedIn("MailSaves", IsFromOthers = true)]
public sealed class MailSaveData : ISaveDataInstance
{
    public const string ClaimDiagnosticsLogPrefix = "[MailClaimDiagnostics]";

    private const string LeaderboardTerms = "MailBox/Leaderboard/";

    /// <summary>A term, with or without its "MailBox/", or plain text. "{0}" stands for <see cref="RewardRank"/>.</summary>
    public string Title = "";

    /// <inheritdoc cref="Title"/>
    public string Desc = "";

    /// <summary>0 for a mail that is about no rank.</summary>
    public int RewardRank;

    public MailType Type;
    public string RewardItems = "";
    public int RewardViewID;
    public long CreatedAtUnix;

    /// <summary>0 never expires.</summary>
    public long ExpireAtUnix;

    /// <summary>A claim does not store it: ask <see cref="IsEffectivelyClaimed"/>.</summary>
    public bool Claimed;

    [field: ThreadStatic]
    public static event Action? OnMailboxChanged;

    public string KEY { get; set; } = "";

    /// <summary>Those that are neither claimed nor expired, newest first.</summary>
    public static List<MailSaveData> GetActiveMails()
    {
        var now = MailTimeUtility.GetCurrentUnixTimeSeconds();
        var active = SaveHandler.GetAll<MailSaveData>().Where(mail => mail.IsActive(now));
        return [.. active.OrderByDescending(mail => mail.CreatedAtUnix)];
    }

    public static int GetUnreadMailCount() => GetActiveMails().Count;

    public static void NotifyMailboxChanged() => OnMailboxChanged?.Invoke();

    public bool HasClaimReceipt() => GiftClaimSaveData.HasMailClaimed(KEY);

    public bool IsEffectivelyClaimed() => Claimed || HasClaimReceipt();

    public bool IsExpired(long nowUnix) => MailTimeUtility.IsExpired(ExpireAtUnix, nowUnix);

    /// <summary>The mailbox lists it, even when it holds no reward.</summary>
    public bool IsActive(long nowUnix) =>
        !IsEffectivelyClaimed() && !IsExpired(nowUnix) && (!PrizeLetters.IsOne(this) || PrizeLetters.IsDue(this, nowUnix));

    public bool CanClaim(long nowUnix) => IsActive(nowUnix) && !string.IsNullOrWhiteSpace(RewardItems);

    public bool IsLeaderboardMail() =>
        Type == MailType.Leaderboard
        || KEY.StartsWith("leaderboard_", StringComparison.OrdinalIgnoreCase)
        || Title.StartsWith(LeaderboardTerms, StringComparison.OrdinalIgnoreCase)
        || Desc.StartsWith(LeaderboardTerms, StringComparison.OrdinalIgnoreCase);

    public int GetRemainingDays(long nowUnix) => MailTimeUtility.GetRemainingDays(ExpireAtUnix, nowUnix);

    public string GetDeadlineText(long nowUnix) =>
        MailDeadlineFormatter.FormatDeadlineText(ExpireAtUnix, GetRemainingDays(nowUnix), IsExpired(nowUnix));

    public string GetRewardSummary() => MailRewardFormatter.FormatRewardSummary(RewardItems);

    public string GetDiagnosticSummary() =>
        $"Key='{KEY}', Type={Type}, Claimed={Claimed}, ClaimReceipt={HasClaimReceipt()}, EffectiveClaimed={IsEffectivelyClaimed()}, "
        + $"CreatedAtUnix={CreatedAtUnix}, ExpireAtUnix={ExpireAtUnix}";

    /// <summary>The mail as its sender writes it into a mailbox. Unlike other records it names its key, which the rules ask for.</summary>
    public JsonObject ToNode()
    {
        var node = JsonFormat.Records.ToNode(this)!.AsObject();
        node.Insert(0, nameof(KEY), KEY);
        return node;
    }

    /// <summary>Stores a receipt and leaves the mail alone, so that a copy read fresh from the database counts as claimed too.</summary>
    public void SetClaimed()
    {
        Claimed = true;
        Trace($"SetClaimed local state updated. {GetDiagnosticSummary()}");
        if (string.IsNullOrWhiteSpace(KEY))
        {
            SaveHandler.Set(this); // which reports the missing key
            Trace($"SetClaimed queued MailSaveData fallback write. {GetDiagnosticSummary()}");
        }
        else
        {
            GiftClaimSaveData.MarkMailClaimed(KEY);
            Trace($"SetClaimed queued mail claim receipt write. {GetDiagnosticSummary()}");
        }

        NotifyMailboxChanged();
    }

    /// <summary>Follows the claim of a prize through the log. Other mails leave no lines.</summary>
    internal void Trace(string line, LogLevel level = LogLevel.Info)
    {
        if (IsLeaderboardMail())
            Log.Write(level, $"{ClaimDiagnosticsLogPrefix} {line}");
    }
}
