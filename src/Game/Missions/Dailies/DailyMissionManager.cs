using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Dailies;

/// <summary>The red dot on the button of the daily missions.</summary>
public sealed class DailyMissionManager : Component
{
    private bool _notificationSuppressed;

    public required SceneObject NotificationDot { get; set; }

    protected override void OnActivated()
    {
        DailyMissionView.OnViewClosed += RefreshNotificationDot;
        DailyMissionSystem.OnDailyMissionStateChanged += RefreshNotificationDot;
        RefreshNotificationDot();
    }

    protected override void OnDeactivated()
    {
        DailyMissionView.OnViewClosed -= RefreshNotificationDot;
        DailyMissionSystem.OnDailyMissionStateChanged -= RefreshNotificationDot;
    }

    /// <summary>Makes a button open the daily missions, and gives it the dot.</summary>
    public static DailyMissionManager AddTo(SceneObject button)
    {
        button.Add(new PopUpUIHandler { PopupPath = nameof(DailyMissionView), Index = UILayers.Screens, PreventDuplicatePopup = true });
        return button.Add(new DailyMissionManager { NotificationDot = MenuBadges.AddDot(button) });
    }

    /// <summary>A locked button shows no dot.</summary>
    public void SetNotificationDotSuppressed(bool suppressed)
    {
        _notificationSuppressed = suppressed;
        RefreshNotificationDot();
    }

    private void RefreshNotificationDot() => NotificationDot.Active = !_notificationSuppressed && DailyMissionSystem.HasSomethingToClaim;
}
