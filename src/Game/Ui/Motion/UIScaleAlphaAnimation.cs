/*
 * Drives position, rotation, scale and alpha from one progress value between 0 and 1. Activation
 * or a direct call starts a tween that hands this value to the pose method, which writes straight
 * to the target. The derived type changes only default values.
 */
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Motion;

/// <summary>Leads a thing from one pose to another each time it is activated, or whenever <see cref="PlayAnimation"/> is called.</summary>
public class UIScaleAlphaAnimation : Component
{
    private Tween? _motion;

    /// <summary>Its own when null.</summary>
    public Transform? TargetTransform { get; set; }

    public CanvasGroup? TargetCanvasGroup { get; set; }
    public Vector3 StartPosition { get; set; }
    public Vector3 EndPosition { get; set; }

    /// <summary>In degrees.</summary>
    public Vector3 StartRotation { get; set; }

    public Vector3 EndRotation { get; set; }
    public Vector3 StartScale { get; set; } = new(1.15f);
    public Vector3 EndScale { get; set; } = Vector3.One;
    public float StartAlpha { get; set; } = 0.5f;
    public float EndAlpha { get; set; } = 1f;
    public float Duration { get; set; } = 0.2f;
    public Ease ScaleEase { get; set; } = Ease.Linear;
    public bool PlayOnEnable { get; set; } = true;
    public bool UseUnscaledTime { get; set; } = true;

    public void PlayAnimation()
    {
        // Two running tweens would write to the same target, so the earlier one goes first.
        _motion?.Kill();
        // Progress stays linear because the scale applies its own ease to it; position, rotation
        // and alpha take it as it is.
        _motion = new Tween(Duration, Pose).With(Ease.Linear).On(this).EndsWithPlay();
        if (UseUnscaledTime)
            _motion.Unscaled();
        // Shows the start pose now, without waiting for the tween's first step.
        Pose(0f);
    }

    protected override void OnActivated()
    {
        if (PlayOnEnable)
            PlayAnimation();
    }

    private void Pose(float part)
    {
        var target = TargetTransform ?? Transform;
        // The positions are absolute, not offsets: left at their defaults, they put the target at
        // local zero.
        target.LocalPosition = Vector3.Lerp(StartPosition, EndPosition, part);
        target.LocalRotation = Quaternion.Slerp(Angle.Rotation(StartRotation), Angle.Rotation(EndRotation), part);
        target.LocalScale = Vector3.Lerp(StartScale, EndScale, ScaleEase.At(part));
        TargetCanvasGroup?.Alpha = float.Lerp(StartAlpha, EndAlpha, part);
    }
}

/// <summary>The calmer form, for whole views.</summary>
public sealed class UIViewEnableAnimation : UIScaleAlphaAnimation
{
    public UIViewEnableAnimation()
    {
        // Equal to the default end alpha, so only the scale is seen to change.
        StartAlpha = 1f;
        Duration = 0.25f;
    }
}
