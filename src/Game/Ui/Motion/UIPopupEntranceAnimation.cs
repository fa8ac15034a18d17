using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Motion;

/// <summary>Lets a part of a screen come in: it shrinks to its size and slides to its place each time it is activated.</summary>
public sealed class UIPopupEntranceAnimation : Component
{
    public Vector3 StartScale { get; set; } = new(2f);
    public float ScaleDuration { get; set; } = 0.2f;
    public float ScaleDelay { get; set; }
    public Vector2 StartPositionOffset { get; set; } = new(0f, -200f);
    public float MoveDuration { get; set; } = 0.5f;
    public float MoveDelay { get; set; }
    public bool UseUnscaledTime { get; set; } = true;

    protected override void OnActivated()
    {
        var box = Box.Of(Object);
        var (restingScale, restingPosition) = (Transform.LocalScale, box.AnchoredPosition);
        Play(ScaleDuration, ScaleDelay, part => Transform.LocalScale = Vector3.Lerp(StartScale, restingScale, part));
        Play(MoveDuration, MoveDelay, part => box.AnchoredPosition = restingPosition + StartPositionOffset * (1f - part));
    }

    /// <summary>Back to where it rests, for the next time to start from there.</summary>
    protected override void OnDeactivated() => Tween.CompleteAll(this);

    private void Play(float seconds, float delay, Action<float> show)
    {
        if (seconds <= 0f)
            return;
        show(0f);
        var tween = new Tween(seconds, show).After(MathF.Max(0f, delay)).On(this);
        if (UseUnscaledTime)
            tween.Unscaled();
    }
}
