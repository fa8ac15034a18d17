/*
 * Switches a dot on while the unread gift count is above zero. It asks GiftSystemManager again on
 * activation and at each OnMailboxChanged, and holds that subscription only while active.
 */
namespace Velmoor.Game.Mail.Views;

/// <summary>Shows a dot while mail waits, for a place outside the menus, which count for themselves.</summary>
public sealed class MailManager : Component
{
    public required SceneObject NotificationDot { get; init; }

    protected override void OnActivated()
    {
        MailSaveData.OnMailboxChanged += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated() => MailSaveData.OnMailboxChanged -= RefreshView;

    public void RefreshView() => RefreshViewAsync().Forget();

    private async Task RefreshViewAsync()
    {
        var count = await GiftSystemManager.GetUnreadGiftCountAsync(forceRefreshCampaigns: false, forceRefreshInbox: true);
        // The component may have been destroyed while the count was loading, and its dot must then
        // be left alone.
        if (!this.Exists())
            return;

        NotificationDot.Active = count > 0;
        Log.Info($"[MailManager] RefreshView result. UnreadMailCount={count}, NotificationDotActiveSelf={NotificationDot.Active}, "
            + $"NotificationDotActiveInHierarchy={NotificationDot.ActiveInHierarchy}");
    }
}
