using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>A button that is heard and yields a little under the finger. <see cref="Pane.AsButton"/> makes one of any panel.</summary>
public class TapButton : Button
{
    private const float PressSeconds = 0.06f;
    private const float ReleaseSeconds = 0.15f;
    private const float YieldingWay = 14f; // that its width loses, however wide it is

    private float _depth;

    /// <summary>A tap while it can't be used: the place to tell why.</summary>
    public EventList OnRefused { get; } = new();

    public string Sound { get; set; } = "interface/Tap";

    /// <summary>Off where another component decides when it clicks.</summary>
    public bool ClicksOnRelease { get; set; } = true;

    protected override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (State == TouchState.Pressed)
            PressTo(1f, PressSeconds, Ease.OutQuad);
    }

    protected override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        if (_depth != 0f)
            PressTo(0f, ReleaseSeconds, Ease.OutBack);
    }

    protected override void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button != 0)
            return;
        Audio.Play(IsInteractable ? Sound : "interface/Refused");
        if (!IsInteractable)
            OnRefused.Invoke();
        else if (ClicksOnRelease)
            base.OnPointerClick(pointer);
    }

    protected override void OnDeactivated()
    {
        Tween.KillAll(this);
        if (_depth != 0f)
            SetDepth(0f);
        base.OnDeactivated();
    }

    /// <param name="depth">0 at rest, 1 under the finger.</param>
    protected virtual void ShowDepth(float depth)
    {
        var scale = 1f - depth * MathF.Min(0.06f, YieldingWay / Box.Width);
        Transform.LocalScale = new Vector3(scale, scale, 1f);
    }

    private void PressTo(float depth, float seconds, Ease ease)
    {
        Tween.KillAll(this);
        Tween.Value(_depth, depth, seconds, SetDepth).With(ease).Unscaled().On(this);
    }

    private void SetDepth(float depth)
    {
        _depth = depth;
        ShowDepth(depth);
    }
}
