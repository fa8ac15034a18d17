using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Mail;

/// <summary>A gift that every player may claim once. Whoever runs the game writes it into the database.</summary>
public sealed class GlobalGiftCampaignData
{
    public string Title = "";
    public string Desc = "";
    public MailType Type;

    /// <summary>A row of rewards. It comes before <see cref="RewardItems"/>.</summary>
    public string RewardKey = "";

    public string RewardItems = "";
    public int RewardViewID;
    public long CreatedAtUnix;
    public long StartAtUnix;
    public long ExpireAtUnix;
    public bool Enabled = true;

    public string KEY { get; set; } = "";

    /// <returns>Null also for a row that gives nothing.</returns>
    public GetItemsData? ResolveRewardData() =>
        GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(RewardKey.Trim()) is { } row && !string.IsNullOrWhiteSpace(row.GetItems)
            ? row
            : null;

    public string ResolveRewardItems() => ResolveRewardData()?.GetItems ?? RewardItems.Trim();

    public bool HasStarted(long nowUnix) => nowUnix >= StartAtUnix;

    public bool IsExpired(long nowUnix) => MailTimeUtility.IsExpired(ExpireAtUnix, nowUnix);

    public bool CanClaim(long nowUnix) => Enabled && HasStarted(nowUnix) && !IsExpired(nowUnix) && ResolveRewardItems().Length > 0;

    public int GetRemainingDays(long nowUnix) => MailTimeUtility.GetRemainingDays(ExpireAtUnix, nowUnix);

    public string GetDeadlineText(long nowUnix) =>
        MailDeadlineFormatter.FormatDeadlineText(ExpireAtUnix, GetRemainingDays(nowUnix), IsExpired(nowUnix));
}
