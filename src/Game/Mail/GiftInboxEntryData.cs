namespace Velmoor.Game.Mail;

public enum GiftInboxSourceType
{
    PlayerInbox,
    GlobalCampaign,
}

/// <summary>A line of the mailbox: a mail, or a gift to all players.</summary>
public sealed record GiftInboxEntryData(string Key, string Title, string Desc, MailType Type, long CreatedAtUnix, string RewardItems)
{
    public MailSaveData? MailData { get; private init; }
    public GlobalGiftCampaignData? CampaignData { get; private init; }
    public GiftInboxSourceType SourceType => MailData is null ? GiftInboxSourceType.GlobalCampaign : GiftInboxSourceType.PlayerInbox;

    public static GiftInboxEntryData FromMail(MailSaveData mail) =>
        new(mail.KEY, mail.Title, mail.Desc, mail.Type, mail.CreatedAtUnix, mail.RewardItems) { MailData = mail };

    public static GiftInboxEntryData FromCampaign(GlobalGiftCampaignData campaign) =>
        new(campaign.KEY, campaign.Title, campaign.Desc, campaign.Type, campaign.CreatedAtUnix, campaign.ResolveRewardItems())
        {
            CampaignData = campaign,
        };

    public bool CanClaim(long nowUnix) => MailData?.CanClaim(nowUnix) ?? (!GiftClaimSaveData.HasClaimed(Key) && CampaignData!.CanClaim(nowUnix));

    public string GetDeadlineText(long nowUnix) => MailData?.GetDeadlineText(nowUnix) ?? CampaignData!.GetDeadlineText(nowUnix);

    public string GetRewardSummary() => MailRewardFormatter.FormatRewardSummary(RewardItems);
}
