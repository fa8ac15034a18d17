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

    private const int CampaignReadTimeoutMs = 5000;
    private const int MailReadTimeoutMs = 5000;
    private const float CampaignCacheSeconds = 30f;

    [ThreadStatic] private static List<GlobalGiftCampaignData>? _cachedCampaigns;
    [ThreadStatic] private static float _cachedAt;

    /// <summary>The last read of the mails failed, so newer ones may be missing from the inbox.</summary>
    [field: ThreadStatic]
    public static bool IsInboxStale { get; private set; }

    /// <summary>Newest first.</summary>
    public static async Task<List<GiftInboxEntryData>> LoadInboxEntriesAsync(bool forceRefreshCampaigns, bool forceRefreshInbox)
    {
        var now = MailTimeUtility.GetCurrentUnixTimeSeconds();
        var reading = LoadGlobalGiftCampaignsAsync(forceRefreshCampaigns); // at the same time: each may take all its seconds
        var mails = forceRefreshInbox ? await LoadLatestActiveMailsAsync(now) : MailSaveData.GetActiveMails();
        var campaigns = await reading;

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
        {
            Log.Warning("[GiftSystemManager] LoadLatestActiveMailsAsync fallback to cached mail. DatabaseUrlMissing=False, UserGuidMissing=True");
            return MailSaveData.GetActiveMails();
        }

        try
        {
            var read = ReadAsync($"users/{SaveHandler.UserGuid}/{PlayerMailNode}");
            var folder = await AwaitWithTimeout(read, MailReadTimeoutMs, "Load latest mailbox");
            IsInboxStale = false;
            var mails = Parse<MailSaveData>(folder, (mail, key) => mail.KEY = key);
            foreach (var mail in mails)
                mail.Trace($"Firebase mailbox refresh entry. {mail.GetDiagnosticSummary()}, IncludedInActiveInbox={mail.IsActive(nowUnix)}");
            return mails.FindAll(mail => mail.IsActive(nowUnix));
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
        if (!forceRefresh && _cachedCampaigns is not null && Time.RealNow - _cachedAt <= CampaignCacheSeconds)
            return [.. _cachedCampaigns];

        try
        {
            var folder = await AwaitWithTimeout(ReadAsync(GlobalGiftCampaignNode), CampaignReadTimeoutMs, "Load global gift campaigns");
            _cachedCampaigns = Parse<GlobalGiftCampaignData>(folder, (campaign, key) => campaign.KEY = key);
            _cachedAt = Time.RealNow;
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

        mailData.Trace($"TryClaimMail start. {mailData.GetDiagnosticSummary()}, NowUnix={nowUnix}");
        if (MailRewards.Parse(mailData.RewardItems) is not { Count: > 0 } items)
        {
            Log.Warning($"[GiftSystemManager] Mail '{mailData.KEY}' has no claimable reward items.");
            return false;
        }

        mailData.Trace($"Reward items parsed. Key='{mailData.KEY}', RewardCount={items.Count}, RewardViewID={mailData.RewardViewID}");
        try
        {
            GetItemHandler.GetItemsFromCode(items, mailData.RewardViewID);
            mailData.Trace($"Reward grant completed. Key='{mailData.KEY}', ClaimedBeforeSet={mailData.Claimed}");
            mailData.SetClaimed();
        }
        catch (Exception failure)
        {
            mailData.Trace($"TryClaimMail exception. {mailData.GetDiagnosticSummary()}, Exception={failure}", LogLevel.Error);
            throw;
        }

        mailData.Trace($"TryClaimMail completed. {mailData.GetDiagnosticSummary()}");
        return true;
    }

    public static bool TryClaimCampaign(GlobalGiftCampaignData campaignData, long nowUnix)
    {
        if (!campaignData.CanClaim(nowUnix) || GiftClaimSaveData.HasClaimed(campaignData.KEY))
            return false;

        if (campaignData.ResolveRewardData() is { } row)
        {
            GetItemHandler.GetItemsFromDataSource(row);
        }
        else if (MailRewards.Parse(campaignData.ResolveRewardItems()) is { Count: > 0 } items)
        {
            GetItemHandler.GetItemsFromCode(items, campaignData.RewardViewID);
        }
        else
        {
            Log.Warning($"[GiftSystemManager] Campaign '{campaignData.KEY}' has no claimable reward items.");
            return false;
        }

        GiftClaimSaveData.MarkClaimed(campaignData.KEY);
        return true;
    }

    private static Task<DatabaseSnapshot> ReadAsync(string path) => HostedServices.Database.Root().Child(path).ReadAsync();

    private static Task<DatabaseSnapshot> AwaitWithTimeout(Task<DatabaseSnapshot> read, int timeoutMs, string operationName) =>
        read.Within(timeoutMs / 1000f, operationName, $"{operationName} timed out after {timeoutMs} ms.");

    /// <summary>One that is malformed does not take the others with it.</summary>
    private static List<T> Parse<T>(DatabaseSnapshot folder, Action<T, string> setKey) where T : class
    {
        var entries = new List<T>();
        foreach (var child in folder.Children)
        {
            var json = child.RawJson;
            if (!json.StartsWith('{'))
            {
                Log.Warning($"[GiftSystemManager] Skipping malformed mailbox entry '{child.Key}'. Expected JSON object but got: {json}");
                continue;
            }

            try
            {
                var entry = JsonFormat.Records.Read<T>(json)!;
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
