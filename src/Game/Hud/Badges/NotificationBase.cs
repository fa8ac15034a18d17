namespace Velmoor.Game.Hud.Badges;

/// <summary>Shows a dot while something waits behind a button. Badges answer events and do no work in between.</summary>
public abstract class NotificationBase : Component
{
    public SceneObject? NotificationDot { get; set; }

    public virtual void RefreshView() => NotificationDot?.Active = ConditionPass();

    protected virtual bool ConditionPass() => false;
}

/// <summary>Has a mark for what is new and one for what can be upgraded, beside the plain dot. Without them the dot stands for all.</summary>
public abstract class SplitMenuNotificationBase : NotificationBase
{
    public SceneObject? NewNotification { get; set; }
    public SceneObject? UpgradeNotification { get; set; }

    protected virtual bool LegacyNotificationHasPriorityOverUpgrade => false;
    protected virtual bool LegacyNotificationCanCoexistWithNew => false;

    public override void RefreshView()
    {
        var (isNew, canUpgrade, wantsDot) = (ShouldShowNewNotification(), ShouldShowUpgradeNotification(), ShouldShowLegacyNotification());
        if (NewNotification is null || UpgradeNotification is null)
        {
            NotificationDot?.Active = isNew || canUpgrade || wantsDot;
            return;
        }

        canUpgrade &= !(wantsDot && LegacyNotificationHasPriorityOverUpgrade);
        NotificationDot?.Active = wantsDot && !canUpgrade && (!isNew || LegacyNotificationCanCoexistWithNew);
        (NewNotification.Active, UpgradeNotification.Active) = (isNew, canUpgrade);
    }

    protected virtual bool ShouldShowNewNotification() => false;
    protected virtual bool ShouldShowUpgradeNotification() => false;

    /// <summary>What the plain dot stands for.</summary>
    protected virtual bool ShouldShowLegacyNotification() => false;
}

/// <summary>A dot that its button hides while that is locked.</summary>
public abstract class RedDotNotificationBase : Component
{
    private bool _suppressRedDot;

    public required SceneObject RedDot { get; set; }

    protected override void OnActivated() => SetView();

    public virtual void SetView() => RedDot.Active = !_suppressRedDot && ShowRedDot();

    public void SetRedDotSuppressed(bool suppressed)
    {
        _suppressRedDot = suppressed;
        if (suppressed || ActiveAndEnabled)
            SetView();
    }

    protected abstract bool ShowRedDot();
}
