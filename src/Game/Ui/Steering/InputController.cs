using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Steering;

/// <summary>Turns presses on the play area and the stick under the thumb into gestures of what the player steers.</summary>
public sealed class InputController : Component
{
    private const float LeastDeflection = 0.2f;
    private const float TapSeconds = 0.2f;
    private const float SwipeSeconds = 0.5f;
    private const float HoldSeconds = 0.33f;
    private const float RestAfterSwipe = 0.3f;
    private const float RestOfKeys = 0.3f; // a change of direction is no letting go

    private bool _isPressed;
    private int _pointer;
    private Vector2 _downPoint;
    private Vector2 _upPoint;
    private float _downTime;
    private float _swipeTime = float.NegativeInfinity;
    private bool _isTold; // of this press
    private bool _isHolding;
    private bool _isDragging;
    private Vector3 _direction;
    private bool _isArmed; // the press began with no screen open
    private float? _letGoAt;

    /// <summary>The player has let go of the stick on purpose, with no screen open. A forced release does not count.</summary>
    [field: ThreadStatic]
    public static event Action? OnLetGo;

    public required ScreenStick Stick { get; set; }

    /// <summary>How far a finger moves for a swipe, in pixels.</summary>
    public float SwipeDistance { get; set; } = 120f;

    private static IControllable? Ready => InputManager.Instance is { IsControlReady: true } manager ? manager.Controllable : null;

    /// <summary>Ends the press as if the finger had been lifted.</summary>
    public void ForceMouseUp()
    {
        Stick.Release();
        _letGoAt = null;
        if (!_isPressed)
            return;

        var ready = Ready;
        var (isDragging, direction) = (_isDragging, _direction);
        (_isPressed, _isTold, _isHolding, _isDragging, _direction) = (false, false, false, false, Vector3.Zero);
        if (ready is null)
            return;

        if (isDragging)
            ready.DragEnd(direction);
        var way = _upPoint - _downPoint;
        if (way.Length() > SwipeDistance && Time.Now < _downTime + SwipeSeconds)
        {
            _swipeTime = Time.Now;
            ready.Swipe(new Vector3(way, 0f));
        }
        else if (Time.Now < _downTime + TapSeconds)
        {
            ready.Tap();
        }

        ready.MouseUp();
    }

    protected override void OnPointerDown(PointerEvent pointer)
    {
        if (_isPressed)
            return;
        (_isPressed, _pointer, _downTime) = (true, pointer.PointerId, Time.Now);
        _downPoint = _upPoint = pointer.Position;
        (_isArmed, _letGoAt) = (!UIController.HasOpenUI(), null);
        TellOfPress();
    }

    protected override void OnDragMove(PointerEvent pointer)
    {
        if (pointer.PointerId == _pointer)
            _upPoint = pointer.Position;
    }

    protected override void OnPointerUp(PointerEvent pointer)
    {
        if (!_isPressed || pointer.PointerId != _pointer)
            return;
        _upPoint = pointer.Position;
        ForceMouseUp();
        if (_isArmed && !UIController.HasOpenUI() && !IsOverButton(pointer))
            _letGoAt = Time.UnscaledNow + (pointer.PointerId == ScreenStick.KeysId ? RestOfKeys : 0f);
    }

    protected override void OnAppPause(bool paused)
    {
        if (paused)
            ForceMouseUp();
    }

    protected override void OnAppFocus(bool focused)
    {
        if (!focused)
            ForceMouseUp();
    }

    protected override void OnDeactivated() => ForceMouseUp();

    protected override void OnFrameUpdate()
    {
        if (Time.UnscaledNow >= _letGoAt)
        {
            _letGoAt = null;
            if (Ready is not null && !UIController.HasOpenUI())
                OnLetGo?.Invoke();
        }

        if (Ready is not { } ready)
            return;
        if (_isPressed)
        {
            TellOfPress();
            Steer(ready);
        }
        else if (Time.Now > _swipeTime + RestAfterSwipe)
        {
            ready.MouseFree();
        }
    }

    /// <summary>Keys have no place on the screen.</summary>
    private bool IsOverButton(PointerEvent pointer) =>
        pointer.PointerId != ScreenStick.KeysId && Hits.TopAt(pointer.Position) is { } top && top.FindInParents<InputController>() != this;

    private static Vector3 OnGround(Vector3 way) => new Vector3(way.X, 0f, way.Z).Normalized();

    /// <summary>Who becomes ready during a press hears of it then.</summary>
    private void TellOfPress()
    {
        if (_isTold || Ready is not { } ready)
            return;
        _isTold = true;
        ready.MouseDown(_downTime);
    }

    private void Steer(IControllable ready)
    {
        if (Time.Now >= _downTime + HoldSeconds && !_isHolding && !_isDragging)
        {
            _isHolding = true;
            ready.HoldStart();
        }

        if (_isHolding)
            ready.Holding();

        if (Camera.Main?.Transform is { } view)
            _direction = OnGround(view.Forward) * Stick.Vertical + OnGround(view.Right) * Stick.Horizontal;
        if (_direction.Length() < LeastDeflection)
        {
            ready.MouseStill();
            return;
        }

        _isHolding = false;
        if (!_isDragging && _direction.Length() > LeastDeflection)
        {
            _isDragging = true;
            ready.DragStart(_direction);
        }

        ready.Dragging(_direction);
    }
}
