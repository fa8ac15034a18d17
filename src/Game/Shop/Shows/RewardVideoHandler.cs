namespace Velmoor.Game.Shop.Shows;

/// <summary>Plays a show and tells whatever is wired to it how that ended.</summary>
public class RewardVideoHandler : Component
{
    /// <summary>The show's placement.</summary>
    public string KEY { get; set; } = "Default";

    public EventList OnVideoCompleted { get; } = new() { OutlivesListeners = true };
    public EventList OnVideoFailed { get; } = new();

    protected virtual string Placement => KEY;

    public virtual void PlayRewardedVideo() => RewardVideoManager.Show(Placement, RewardVideoCompleted, RewardVideoFailed);

    protected virtual void RewardVideoCompleted()
    {
        Log.Info("ON VIDEO COMPLETED");
        OnVideoCompleted.Invoke();
    }

    protected virtual void RewardVideoFailed() => OnVideoFailed.Invoke();
}
