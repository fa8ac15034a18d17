/*
 * Sorts one press at a time into hold, drag, swipe and tap calls on the current controllable. A
 * derived class begins the press, keeps the last point up to date and forces the release; the
 * frame update in between reads the stick. Nothing is reported while no controllable is ready.
 */
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Steering;

/// <summary>Turns a press and the stick under it into gestures of what the player steers.</summary>
public abstract class InputController : Component
{
    private const float LeastDeflection = 0.2f;
    private const float TapSeconds = 0.2f;
    private const float SwipeSeconds = 0.5f;
    private const float HoldSeconds = 0.33f;
    private const float RestAfterSwipe = 0.3f;

    private Vector2 _downPoint;
    private float _downTime;
    /// <summary>
    /// Negative infinity lets free frames be reported before there has been any swipe.
    /// </summary>
    private float _swipeTime = float.NegativeInfinity;
    private bool _isDownDispatched;
    private bool _isHolding;
    private bool _isDragging;
    private Vector3 _direction;

    public required ScreenStick Stick { get; set; }

    /// <summary>How far a finger moves for a swipe, in pixels.</summary>
    public float SwipeDistance { get; set; } = 120f;

    protected static IControllable? Ready => InputManager.Instance is { IsControlReady: true } manager ? manager.Controllable : null;

    /// <summary>The player holds the stick.</summary>
    public bool IsPressed { get; private set; }

    /// <summary>Where the finger was last, in pixels.</summary>
    protected Vector2 LastPoint { get; set; }

    protected override void OnFrameUpdate()
    {
        if (Ready is not { } ready)
            return;
        if (IsPressed)
        {
            DispatchMouseDownIfReady();
            Steer(ready);
        }
        else if (Time.Now > _swipeTime + RestAfterSwipe)
        {
            ready.MouseFree();
        }
    }

    protected override void OnDeactivated() => ForceMouseUp();

    /// <summary>Ends the press as if the finger had been lifted.</summary>
    public virtual void ForceMouseUp()
    {
        Stick.Release();
        if (!IsPressed)
            return;

        // State is copied and cleared before the callbacks run, so a callback that forces another
        // release finds no press and returns early.
        var (isDragging, direction) = (_isDragging, _direction);
        IsPressed = _isDownDispatched = _isHolding = _isDragging = false;
        _direction = Vector3.Zero;
        if (Ready is not { } ready)
            return;

        if (isDragging)
            ready.DragEnd(direction);
        // A drag may also end as a swipe or tap, and the swipe is tested first. With the default
        // distance, 150 pixels in 0.4 seconds is a swipe, 30 pixels in 0.1 seconds a tap, and 150
        // pixels in 0.6 seconds neither.
        var way = LastPoint - _downPoint;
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

    protected void BeginPress(Vector2 point)
    {
        (IsPressed, _downTime) = (true, Time.Now);
        _downPoint = LastPoint = point;
        DispatchMouseDownIfReady();
    }

    private static Vector3 OnGround(Vector3 way) => way.Flat().Normalized();

    /// <summary>Who becomes ready during a press hears of it then.</summary>
    private void DispatchMouseDownIfReady()
    {
        if (_isDownDispatched || Ready is not { } ready)
            return;
        _isDownDispatched = true;
        // Passes the time the press began, which may lie well before this call if readiness came
        // late.
        ready.MouseDown(_downTime);
    }

    private void Steer(IControllable ready)
    {
        // A drag that has begun rules out a hold for the rest of the press.
        if (Time.Now >= _downTime + HoldSeconds && !_isHolding && !_isDragging)
        {
            _isHolding = true;
            ready.HoldStart();
        }

        if (_isHolding)
            ready.Holding();

        // Without a main camera the last direction stays in force.
        if (Camera.Main?.Transform is { } view)
            _direction = OnGround(view.Forward) * Stick.Vertical + OnGround(view.Right) * Stick.Horizontal;
        // Resting the stick does not end a drag; that happens only on release, so moving on brings
        // no second drag start.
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
