using Velmoor.Engine.Input;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>
/// Clicks its button again and again while it is held, the faster the longer. Add it beside a button, whose own click it replaces.
/// </summary>
public sealed class RepeatingButton : Component
{
    private const float ReleaseDelaySeconds = 0.2f;

    private bool _isPressed;
    private bool _isRepeating;
    private float _pressedAt;
    private float _sinceTick;
    private int _ticks;

    /// <summary>Once for each click.</summary>
    public EventList OnTick { get; } = new();
    public EventList RepeatingStartEvents { get; } = new();

    /// <summary>A moment after the release.</summary>
    public EventList PointerUpEvents { get; } = new();

    public float HoldStartDelay { get; set; } = 0.5f;
    public float TickTime { get; set; } = 0.2f;

    /// <summary>It does not repeat while this lets fingers through.</summary>
    public Graphic? RaycastImage { get; set; }

    /// <summary>The one on the same object unless another is named.</summary>
    public Button? ClickButton { get => field ??= Find<Button>(); set; }

    private int ClicksPerTick => _ticks < 10 ? 1 : _ticks < 20 ? 5 : 20;

    protected override void OnCreated() => Find<TapButton>()?.ClicksOnRelease = false;

    protected override void OnPointerDown(PointerEvent pointer)
    {
        if (!_isPressed && pointer.Button == 0)
            (_isPressed, _pressedAt, _ticks) = (true, Time.UnscaledNow, 0);
    }

    protected override void OnFrameUpdate()
    {
        if (_isPressed && !_isRepeating && Time.UnscaledNow > _pressedAt + HoldStartDelay)
        {
            _isRepeating = true;
            RepeatingStartEvents.Invoke();
        }

        if (!_isRepeating || RaycastImage is { CatchesPointer: false })
            return;

        _sinceTick += Time.UnscaledDelta;
        if (_sinceTick < TickTime)
            return;

        for (var i = 0; i < ClicksPerTick && _isRepeating; i++) // a click may cancel the press
            Tick();
        _sinceTick = 0f;
        _ticks++;
    }

    protected override void OnPointerUp(PointerEvent pointer)
    {
        if (pointer.Button != 0)
            return;

        if (!_isRepeating && !pointer.IsDragging) // who scrolls a list buys nothing
            Tick();
        CancelPress();
        Tween.Call(ReleaseDelaySeconds, PointerUpEvents.Invoke).Unscaled().On(this);
    }

    protected override void OnDeactivated() => CancelPress();

    public void CancelPress() => (_isPressed, _isRepeating, _sinceTick) = (false, false, 0f);

    private void Tick()
    {
        OnTick.Invoke();
        ClickButton?.Click();
    }
}
