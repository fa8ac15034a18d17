using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Ui;

/// <summary>
/// Lets a finger or the wheel move a content that is larger than its viewport; one that fits in rests at its top. It runs
/// on when thrown and yields a little beyond its ends.
/// </summary>
public class ScrollView : UiComponent
{
    internal const float UnitsPerNotch = 160f; // of the wheel

    private const float SpeedLeftAfterASecond = 0.135f;
    private const float CatchUpRate = 14f;      // back from beyond an end, and to where the wheel leads: the share a second
    private const float Still = 0.1f;
    private const float Unnoticed = 1f; // so much may stick out of what fits in
    private const float ThrownSpeed = 200f;

    private Vector2 _dragPoint;
    private Vector2 _contentAtDrag;
    private Vector2 _lastPosition;
    private Vector2 _wheelWay; // not gone yet
    private bool _isDragging;
    private bool _isResting;
    private Vector2 _raisedPosition = new(float.NaN);
    private int _seenLook;

    /// <summary>Hears the <see cref="Position"/> whenever it has changed.</summary>
    public EventList<Vector2> OnScrolled { get; } = new();

    public Box? Content { get; set; }

    /// <summary>What one looks through; its own box when null.</summary>
    public Box? Viewport { get; set; }

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>In units a second.</summary>
    public Vector2 Velocity { get; set; }

    /// <summary>0 is the left or lower end, 1 the right or upper one. What fits in stands at 0, 1.</summary>
    public Vector2 Position
    {
        get
        {
            var (content, window) = GetRects();
            return new Vector2(
                Share(window.X - content.X, content.Width - window.Width, 0f),
                Share(window.Y - content.Y, content.Height - window.Height, 1f));
        }
        set
        {
            if (Content is null)
                return;
            var (content, window) = GetRects();
            var hidden = Vector2.Max(Vector2.Zero, content.Size - window.Size);
            StopMovement();
            Content.AnchoredPosition += window.Corner - content.Corner - hidden * value;
            StayInside(); // what fits in goes to its top
            RaiseScrolled();
        }
    }

    /// <summary>1 is the top.</summary>
    public float VerticalPosition { get => Position.Y; set => Position = Position with { Y = value }; }

    internal Box Window => Viewport ?? Box;

    /// <summary>It was thrown, and a finger that comes down on it means to stop it.</summary>
    internal bool IsRunning => !_isDragging && Velocity.Length() > ThrownSpeed;

    /// <summary>1 in a direction in which the content is longer than the viewport, else 0.</summary>
    private Vector2 ScrollableAxes
    {
        get
        {
            var (content, window) = GetRects();
            var hidden = content.Size - window.Size;
            return new Vector2(Horizontal && hidden.X > Unnoticed ? 1f : 0f, Vertical && hidden.Y > Unnoticed ? 1f : 0f);
        }
    }

    public void StopMovement() => Velocity = _wheelWay = Vector2.Zero;

    /// <summary>Moves it just so far that a thing below the content is seen, with some room around it.</summary>
    public void Reveal(Box thing, float room = 40f)
    {
        var (_, window) = GetRects();
        var seen = thing.RectIn(Window).Grow(room);
        var way = Vector2.Max(Vector2.Zero, window.Corner - seen.Corner)
            - Vector2.Max(Vector2.Zero, new Vector2(seen.Right - window.Right, seen.Bottom - window.Bottom));
        StopMovement();
        MoveBy(way);
        StayInside();
        RaiseScrolled();
    }

    /// <summary>After the content has become smaller.</summary>
    internal void StayInside() => MoveBy(BackInside());

    /// <summary>Whether there is more to see along the main direction of a movement.</summary>
    internal bool CanMove(Vector2 way) => MathF.Abs(way.X) > MathF.Abs(way.Y) ? ScrollableAxes.X > 0f : ScrollableAxes.Y > 0f;

    protected override void OnDragBegin(PointerEvent pointer)
    {
        if (pointer.Button != 0 || Content is null)
            return;
        _isDragging = true;
        _isResting = false;
        _dragPoint = Window.FromWindow(pointer.Position);
        _contentAtDrag = _lastPosition = Content.AnchoredPosition;
        StopMovement();
    }

    protected override void OnDragMove(PointerEvent pointer)
    {
        if (!_isDragging || Content is null)
            return;
        Content.AnchoredPosition = _contentAtDrag;
        MoveBy((Window.FromWindow(pointer.Position) - _dragPoint) * ScrollableAxes);
        var back = BackInside();
        MoveBy(back - new Vector2(RubberBand(back.X, Window.Width), RubberBand(back.Y, Window.Height)));
    }

    protected override void OnDragEnd(PointerEvent pointer) => _isDragging = false;

    protected override void OnScrollWheel(PointerEvent pointer)
    {
        Velocity = Vector2.Zero;
        var turned = Vertical ? pointer.Scroll : new Vector2(pointer.Scroll.X - pointer.Scroll.Y, 0f);
        _wheelWay -= turned * UnitsPerNotch;
    }

    protected override void OnLateFrameUpdate()
    {
        if (Content is null || (_seenLook == Changes.Look && _isResting && Velocity == Vector2.Zero && _wheelWay == Vector2.Zero))
            return;

        var seconds = Time.UnscaledDelta;
        if (_isDragging)
        {
            var speed = (Content.AnchoredPosition - _lastPosition) / MathF.Max(seconds, 1e-4f);
            Velocity = Vector2.Lerp(Velocity, speed, MathF.Min(1f, seconds * 12f));
            _lastPosition = Content.AnchoredPosition;
        }
        else
        {
            Glide(seconds);
        }

        RaiseScrolled();
    }

    protected override void OnDeactivated()
    {
        _isDragging = false;
        StopMovement();
        base.OnDeactivated();
    }

    private void Glide(float seconds)
    {
        if (Controls.Mouse.WasPressed() && Window.Contains(Controls.Mouse.Position))
            StopMovement(); // a finger holds what runs

        var part = 1f - MathF.Exp(-CatchUpRate * seconds);
        var step = _wheelWay.Length() < 1f ? _wheelWay : _wheelWay * part;
        _wheelWay -= step;
        Velocity *= MathF.Pow(SpeedLeftAfterASecond, seconds);
        if (Velocity.Length() < 10f)
            Velocity = Vector2.Zero;
        MoveBy(step + Velocity * seconds);

        var back = BackInside();
        _isResting = back == Vector2.Zero;
        if (_isResting)
            return;
        StopMovement();
        MoveBy(step != Vector2.Zero || back.Length() < 1f ? back : back * part);
    }

    private void MoveBy(Vector2 way)
    {
        way = new Vector2(Horizontal ? way.X : 0f, Vertical ? way.Y : 0f);
        if (way != Vector2.Zero)
            Content!.AnchoredPosition += way;
    }

    /// <summary>What is missing for the content to fill the viewport again, or to stand at its upper left corner.</summary>
    private Vector2 BackInside()
    {
        var (content, window) = GetRects();
        var (left, right) = (window.X - content.X, window.Right - content.Right);
        var (down, up) = (window.Y - content.Y, window.Bottom - content.Bottom); // y up: Bottom is the upper edge
        var x = content.Width <= window.Width ? left : MathF.Min(left, 0f) + MathF.Max(right, 0f);
        var y = content.Height <= window.Height ? up : MathF.Min(down, 0f) + MathF.Max(up, 0f);
        return new Vector2(Horizontal && MathF.Abs(x) > Still ? x : 0f, Vertical && MathF.Abs(y) > Still ? y : 0f);
    }

    private void RaiseScrolled()
    {
        var position = Position;
        _seenLook = Changes.Look;
        if (position == _raisedPosition)
            return;
        _raisedPosition = position;
        OnScrolled.Invoke(position);
    }

    private (Rect Content, Rect Window) GetRects() => (Content?.RectIn(Window) ?? default, Window.Rect);

    private static float Share(float gone, float hidden, float resting) => hidden <= Still ? resting : Math.Clamp(gone / hidden, 0f, 1f);

    /// <summary>The further out, the less it follows the finger.</summary>
    private static float RubberBand(float beyond, float length) =>
        MathF.Sign(beyond) * (1f - 1f / (MathF.Abs(beyond) * 0.55f / MathF.Max(length, 1f) + 1f)) * length;
}
