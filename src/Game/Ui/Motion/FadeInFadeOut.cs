/*
 * Raises a canvas group's alpha, holds it, lowers it again in one unscaled sequence started once,
 * and destroys the object when that ends.
 */
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Motion;

/// <summary>Appears, stays a while, fades, and is gone.</summary>
public sealed class FadeInFadeOut : Component
{
    public required CanvasGroup CanvasGroup { get; set; }
    public float FadeInTime { get; set; } = 1f;
    public float HoldTime { get; set; } = 2f;
    public float FadeOutTime { get; set; } = 0.5f;

    protected override void OnStarted()
    {
        // Hides the group at once, before the sequence writes its first alpha.
        CanvasGroup.Alpha = 0f;
        new Sequence()
            .Append(Tween.Value(0f, 1f, FadeInTime, alpha => CanvasGroup.Alpha = alpha))
            .Wait(HoldTime)
            .Append(Tween.Value(1f, 0f, FadeOutTime, alpha => CanvasGroup.Alpha = alpha))
            .On(this)
            .Unscaled()
            .OnEnd(Object.Destroy);
    }
}
