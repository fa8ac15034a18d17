using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Timers;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Shows;

/// <summary>A button that pays after a show, as often as its timer allows. The timer's key is the placement, too.</summary>
public sealed class RewardVideoHandlerWithSaveTimer : GameTimerControllerBase, IShopClaimableReward
{
    private bool _isRequestInProgress;

    public required KitButton PurchaseButton { get; init; }
    public EventList OnVideoCompleted { get; } = new() { OutlivesListeners = true };
    public EventList OnVideoFailed { get; } = new();
    public SceneObject? NotificationDot { get; set; }

    /// <summary>Off for a present, which is only counted.</summary>
    public bool NeedsShow { get; set; } = true;
    public bool ShowTimerOnlyWhenNoRemainingCount { get; set; }

    /// <summary>Gives way to <see cref="AlternatePurchaseOption"/> while no use is left.</summary>
    public SceneObject? DefaultPurchaseOption { get; set; }
    public SceneObject? AlternatePurchaseOption { get; set; }

    public bool HasClaimableReward => IsReady && new RefillingUses(KEY).HasAnyNow;

    private bool IsReady => TimerData is not null && SaveHandler.IsInitialized && GameTimerManager.LocalTimeTick > 0;
    private bool HasUsesLeft => TimerSave is not { CountRemain: < 1 };

    protected override void OnActivated()
    {
        base.OnActivated();
        CheckTimer(); // its page may have been hidden for a while
    }

    public void PlayRewardedVideo()
    {
        if (_isRequestInProgress || !IsReady)
            return;
        if (!HasUsesLeft)
        {
            HintViewManager.PlayMessage(NeedsShow ? "AdsNotAvailable" : "DailyRewardClaimed");
            return;
        }

        if (NeedsShow && RewardVideoManager.Instance is null)
        {
            Log.Warning($"[RewardVideoHandlerWithSaveTimer] RewardVideoManager is not ready for {KEY}");
            return;
        }

        _isRequestInProgress = true;
        RefreshUIs();
        if (NeedsShow)
            RewardVideoManager.Show(KEY, RewardVideoCompleted, RewardVideoFailed);
        else
            RewardVideoCompleted();
    }

    protected override void RefreshUIs()
    {
        base.RefreshUIs();
        if (ShowTimerOnlyWhenNoRemainingCount)
        {
            TimerText?.Object.Active = !HasUsesLeft;
            CounterText?.Object.Active = HasUsesLeft;
        }

        PurchaseButton.Interactable = IsReady && HasUsesLeft && !_isRequestInProgress;
        NotificationDot?.Active = IsReady && HasUsesLeft;
        if (AlternatePurchaseOption is null)
            return;
        DefaultPurchaseOption?.Active = HasUsesLeft;
        AlternatePurchaseOption.Active = !HasUsesLeft;
    }

    private void RewardVideoCompleted()
    {
        _isRequestInProgress = false;
        new RefillingUses(KEY).Consume();
        if (this.Exists())
            CheckTimer();
        OnVideoCompleted.Invoke();
    }

    private void RewardVideoFailed()
    {
        _isRequestInProgress = false;
        if (!this.Exists())
            return;
        RefreshUIs();
        OnVideoFailed.Invoke();
    }
}
