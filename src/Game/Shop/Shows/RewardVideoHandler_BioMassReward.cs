using Velmoor.Engine.Ui;
using Velmoor.Game.Levels;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Shows;

/// <summary>An offer of a show that goes away when its bar has run empty, or has been answered. In a fight, where nobody can look, the bar rests.</summary>
public sealed class RewardVideoHandler_BioMassReward : RewardVideoHandler
{
    private const float LingerSeconds = 5f; // the reward still flies from here

    private float _seconds;
    private bool _isPressed;

    public required Image FillBar { get; init; }

    /// <summary>What is seen of the offer.</summary>
    public required SceneObject Root { get; init; }
    public float FillDuration { get; set; } = 15f;

    protected override void OnActivated() => _seconds = 0f;

    protected override void OnFrameUpdate()
    {
        if (_isPressed || QuietMoment.IsHunted())
            return;

        _seconds += Time.Delta;
        FillBar.Fill = FillBar.Fill with { Amount = 1f - MathF.Min(_seconds / FillDuration, 1f) };
        if (_seconds >= FillDuration)
            Object.Destroy();
    }

    public override void PlayRewardedVideo()
    {
        if (_isPressed)
            return;

        _isPressed = true;
        UIPauseManager.AcquirePause(this); // first: the answer may come at once
        base.PlayRewardedVideo();
    }

    protected override void RewardVideoCompleted()
    {
        base.RewardVideoCompleted();
        Leave();
    }

    protected override void RewardVideoFailed()
    {
        base.RewardVideoFailed();
        Leave();
    }

    private void Leave()
    {
        UIPauseManager.ReleasePause(this);
        if (!this.Exists())
            return;
        Root.Active = false;
        Object.DestroyAfter(LingerSeconds);
    }
}
