using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Lets a badge hop now and then. All go by the same clock, so they hop together.</summary>
public sealed class NotificationBob : Component
{
    private const float SharedCycleDuration = 2.4f;

    private float _lift;

    public float BobDistance { get; set; } = 5f;

    /// <summary>Of the way up; the way down takes as long.</summary>
    public float BobDuration { get; set; } = 0.6f;

    protected override void OnFrameUpdate()
    {
        var ways = Time.RealNow % SharedCycleDuration / Math.Clamp(BobDuration, 0.01f, SharedCycleDuration / 2f);
        LiftTo(ways < 2f && !Backdrop.Dims(this) ? BobDistance * Ease.InOutSine.At(1f - MathF.Abs(ways - 1f)) : 0f);
    }

    protected override void OnDeactivated() => LiftTo(0f);

    private void LiftTo(float lift)
    {
        if (lift == _lift)
            return;
        Box.Of(Object).AnchoredPosition += Vector2.UnitY * (lift - _lift);
        _lift = lift;
    }
}
