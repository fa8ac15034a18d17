using Velmoor.Game.Clock;
using Velmoor.Game.Save;

namespace Velmoor.Game.Mail;

public enum GiftClaimCategory
{
    Campaign,
    Mail,
}

/// <summary>The receipt for a mail, or for a gift to all players. It is written once and stays for good.</summary>
[SavedIn("GiftClaimSaves")]
public sealed class GiftClaimSaveData : ISaveDataInstance
{
    public const string MailClaimKeyPrefix = "mail_claim_";

    public GiftClaimCategory Category;
    public string CampaignKey = "";
    public string MailKey = "";

    /// <summary>By the device's clock.</summary>
    [Moment(MomentUnit.Seconds)] public long ClaimedAtUnix;

    public string KEY { get; set; } = "";

    public static string NormalizeCampaignKey(string? key) => key?.Trim() ?? "";

    public static string NormalizeMailKey(string? key) => key?.Trim() ?? "";

    public static string BuildMailClaimSaveKey(string normalizedMailKey) =>
        string.IsNullOrWhiteSpace(normalizedMailKey) ? "" : MailClaimKeyPrefix + normalizedMailKey;

    public static bool HasClaimed(string? campaignKey) => SaveHandler.GetWithKey<GiftClaimSaveData>(NormalizeCampaignKey(campaignKey)) is not null;

    public static bool HasMailClaimed(string? mailKey) => FindMailClaim(mailKey) is not null;

    public static GiftClaimSaveData? FindMailClaim(string? mailKey) =>
        SaveHandler.GetWithKey<GiftClaimSaveData>(BuildMailClaimSaveKey(NormalizeMailKey(mailKey)));

    public static void MarkClaimed(string? campaignKey)
    {
        if (NormalizeCampaignKey(campaignKey) is { Length: > 0 } key)
            Store(new GiftClaimSaveData { KEY = key, Category = GiftClaimCategory.Campaign, CampaignKey = key });
    }

    public static void MarkMailClaimed(string? mailKey)
    {
        if (NormalizeMailKey(mailKey) is { Length: > 0 } key)
            Store(new GiftClaimSaveData { KEY = BuildMailClaimSaveKey(key), Category = GiftClaimCategory.Mail, MailKey = key });
    }

    public static HashSet<string> GetClaimedCampaignKeys() => SaveHandler.GetAll<GiftClaimSaveData>()
        .Where(receipt => !receipt.IsMailClaimReceipt())
        .Select(receipt => NormalizeCampaignKey(receipt.KEY))
        .ToHashSet(StringComparer.OrdinalIgnoreCase);

    public bool IsMailClaimReceipt() =>
        Category == GiftClaimCategory.Mail
        || KEY.StartsWith(MailClaimKeyPrefix, StringComparison.OrdinalIgnoreCase)
        || !string.IsNullOrWhiteSpace(MailKey);

    private static void Store(GiftClaimSaveData receipt)
    {
        receipt.ClaimedAtUnix = GameTimeUtlity.ToUnixSeconds(Time.UtcNow);
        SaveHandler.Set(receipt);
    }
}
