using System.Text.Json;
using Velmoor.Engine.Json;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services.Database;

namespace Velmoor.Game.Mail;

/// <summary>Fills the mailbox and pays what is in it. When the database does not answer, what is already known is shown.</summary>
public static class GiftSystemManager
{
    public const string GlobalGiftCampaignNode = "GlobalGiftCampaigns";
    public const string PlayerMailNode = "MailSaves";

    private const float ReadTimeoutSeconds = 5f;
    private const double CampaignCacheSeconds = 30d;

    [ThreadStatic] private static List<GlobalGiftCampaignData>? _cachedCampaigns;
    [ThreadStatic] private static DateTime _cachedAtUtc;

    /// <summary>The last read of the mails failed, so newer ones may be missing from the inbox.</summary>
    [field: ThreadStatic]
    public static bool IsInboxStale { get; private set; }

    /// <summary>Newest first.</summary>
    public static async Task<List<GiftInboxEntryData>> LoadInboxEntriesAsync(bool forceRefreshCampaigns, bool forceRefreshInbox)
    {
        var now = MailTimeUtility.GetCurrentUnixTimeSeconds();
        var mails = forceRefreshInbox ? await LoadLatestActiveMailsAsync(now) : MailSaveData.GetActiveMails();
        var campaigns = await LoadGlobalGiftCampaignsAsync(forceRefreshCampaigns);

        var claimed = GiftClaimSaveData.GetClaimedCampaignKeys();
        var gifts = campaigns.Where(campaign =>
            !string.IsNullOrWhiteSpace(campaign.KEY) && !claimed.Contains(campaign.KEY.Trim()) && campaign.CanClaim(now));
        var entries = mails.Select(GiftInboxEntryData.FromMail).Concat(gifts.Select(GiftInboxEntryData.FromCampaign));
        return [.. entries.OrderByDescending(entry => entry.CreatedAtUnix).ThenBy(entry => entry.Key, StringComparer.OrdinalIgnoreCase)];
    }

    public static async Task<int> GetUnreadGiftCountAsync(bool forceRefreshCampaigns, bool forceRefreshInbox) =>
        (await LoadInboxEntriesAsync(forceRefreshCampaigns, forceRefreshInbox)).Count;

    /// <summary>These are copies of their own; a receipt makes a claim hold for every copy.</summary>
    public static async Task<List<MailSaveData>> LoadLatestActiveMailsAsync(long nowUnix)
    {
        if (SaveHandler.UserGuid.Length == 0) // an account that lives in memory
            return MailSaveData.GetActiveMails();

        try
        {
            var folder = await ReadAsync($"users/{SaveHandler.UserGuid}/{PlayerMailNode}", "Load latest mailbox");
            IsInboxStale = false;
            return [.. Parse<MailSaveData>(folder, (mail, key) => mail.KEY = key).Where(mail => !mail.IsEffectivelyClaimed() && !mail.IsExpired(nowUnix))];
        }
        catch (Exception failure) when (failure is TimeoutException or DatabaseException)
        {
            Log.Warning("[GiftSystemManager] Failed to refresh mailbox from Firebase. Falling back to cached mail. " + failure.Message);
            IsInboxStale = true;
            return MailSaveData.GetActiveMails();
        }
    }

    public static async Task<List<GlobalGiftCampaignData>> LoadGlobalGiftCampaignsAsync(bool forceRefresh)
    {
        if (!forceRefresh && _cachedCampaigns is not null && (Time.UtcNow - _cachedAtUtc).TotalSeconds <= CampaignCacheSeconds)
            return [.. _cachedCampaigns];

        try
        {
            var folder = await ReadAsync(GlobalGiftCampaignNode, "Load global gift campaigns");
            _cachedCampaigns = Parse<GlobalGiftCampaignData>(folder, (campaign, key) => campaign.KEY = key);
            _cachedAtUtc = Time.UtcNow;
        }
        catch (Exception failure) when (failure is TimeoutException or DatabaseException)
        {
            Log.Warning("[GiftSystemManager] Failed to load global gift campaigns. " + failure.Message);
        }

        return [.. _cachedCampaigns ?? []];
    }

    public static void InvalidateCampaignCache() => _cachedCampaigns = null;

    /// <summary>The reward and its receipt are set in one frame, so that both are stored or neither.</summary>
    public static bool TryClaim(GiftInboxEntryData entry)
    {
        var now = MailTimeUtility.GetCurrentUnixTimeSeconds();
        return entry.MailData is { } mail ? TryClaimMail(mail, now) : TryClaimCampaign(entry.CampaignData!, now);
    }

    public static bool TryClaimMail(MailSaveData mailData, long nowUnix)
    {
        if (!mailData.CanClaim(nowUnix))
            return false;

        mailData.Trace("TryClaimMail start.");
        if (!TryGrant(mailData.RewardItems, mailData.RewardViewID, $"Mail '{mailData.KEY}'"))
            return false;

        mailData.SetClaimed();
        mailData.Trace("TryClaimMail completed.");
        return true;
    }

    public static bool TryClaimCampaign(GlobalGiftCampaignData campaignData, long nowUnix)
    {
        if (!campaignData.CanClaim(nowUnix) || GiftClaimSaveData.HasClaimed(campaignData.KEY))
            return false;

        if (campaignData.ResolveRewardData() is { } row)
            GetItemHandler.GetItemsFromDataSource(row);
        else if (!TryGrant(campaignData.ResolveRewardItems(), campaignData.RewardViewID, $"Campaign '{campaignData.KEY}'"))
            return false;

        GiftClaimSaveData.MarkClaimed(campaignData.KEY);
        return true;
    }

    private static bool TryGrant(string rewardItems, int viewID, string source)
    {
        var items = MailRewards.Parse(rewardItems);
        if (items.Count == 0)
            Log.Warning($"[GiftSystemManager] {source} has no claimable reward items.");
        GetItemHandler.GetItemsFromCode(items, viewID);
        return items.Count > 0;
    }

    private static Task<DatabaseSnapshot> ReadAsync(string path, string operationName) =>
        HostedServices.Database.Root().Child(path).ReadAsync().Within(ReadTimeoutSeconds, operationName);

    /// <summary>One that is malformed does not take the others with it.</summary>
    private static List<T> Parse<T>(DatabaseSnapshot folder, Action<T, string> setKey) where T : class
    {
        var entries = new List<T>();
        foreach (var child in folder.Children)
        {
            try
            {
                var entry = JsonFormat.Records.Read<T>(child.RawJson)!;
                setKey(entry, child.Key);
                entries.Add(entry);
            }
            catch (JsonException failure)
            {
                Log.Warning($"[GiftSystemManager] Skipping malformed mailbox entry '{child.Key}': {failure.Message}");
            }
        }

        return entries;
    }
}
