/*
 * Scrolls a list and animates the height of the box above it. A drag or the wheel calls
 * BeginTransition, and OnLateFrameUpdate steps it until _elapsed is null again. IsCollapsed names
 * the goal from the first moment, not the state reached. While the header moves, the base class
 * gets the drag only in part or not at all, and _drag keeps the latest pointer so that scrolling
 * can resume from there.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Shop.Views;

/// <summary>A page's list. The picture above it rolls up when the player goes down the list, and comes back at its top.</summary>
public sealed class ShopHeaderScrollRect : ScrollView
{
    private const float Top = 0.9999f;

    private float _expandedHeight;
    private float _startHeight;
    private float? _elapsed; // null outside a transition
    /// <summary>
    /// Right after rolling up the list is still at its top; without this the header would come
    /// straight back.
    /// </summary>
    private bool _hasScrolled;
    private PointerEvent? _drag;

    /// <summary>Stands in the same column, which gives the list what room it leaves.</summary>
    public required Box Decoration { get; init; }
    public float CollapsedHeight { get; set; } = 400f;
    public float TransitionDuration { get; set; } = 0.2f;

    public bool IsCollapsed { get; private set; }

    private bool IsAtTop => VerticalPosition >= Top;
    /// <summary>
    /// A duration of zero or less gives 1, so the first step finishes. Otherwise 0.05 of 0.2
    /// seconds gives 0.25.
    /// </summary>
    private float Progress => _elapsed is { } seconds && TransitionDuration > 0f ? MathF.Min(seconds / TransitionDuration, 1f) : 1f;

    private float HeaderHeight
    {
        get => Decoration.PreferredHeight ?? 0f;
        set => Decoration.MinHeight = Decoration.PreferredHeight = value;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // Read once, so Decoration needs its full height before this runs.
        _expandedHeight = HeaderHeight;
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        (IsCollapsed, _hasScrolled, _elapsed, _drag) = (false, false, null, null);
        HeaderHeight = _expandedHeight;
        Content!.AnchoredPosition = Vector2.Zero;
    }

    protected override void OnLateFrameUpdate()
    {
        if (_elapsed is not null)
            StepTransition();
        base.OnLateFrameUpdate();
        if (_elapsed is not null || !IsCollapsed)
            return;

        if (!IsAtTop)
            _hasScrolled = true;
        else if (_hasScrolled)
            BeginTransition(collapse: false);
    }

    protected override void OnDragBegin(PointerEvent pointer)
    {
        if (pointer.Button != 0)
            return;
        _drag = pointer;
        base.OnDragBegin(pointer);
    }

    protected override void OnDragMove(PointerEvent pointer)
    {
        if (_drag is null)
            return;

        _drag = pointer;
        // Y is up: a finger moving up rolls the header up, and one moving down at the list's top
        // brings it back.
        if (_elapsed is null && (IsCollapsed ? pointer.Movement.Y < 0f && IsAtTop : pointer.Movement.Y > 0f))
        {
            BeginTransition(!IsCollapsed);
        }
        else if (_elapsed is null)
        {
            base.OnDragMove(pointer);
        }
        else if (IsCollapsed) // the list takes the finger over from the header, little by little
        {
            var weight = Curves.SmoothStep(Progress);
            // Starts the drag anew a little behind the finger. At weight 0.5 a movement of 10
            // starts 5 back, so the list gets 5 of it.
            base.OnDragBegin(pointer with { Position = pointer.Position - weight * pointer.Movement });
            base.OnDragMove(pointer);
        }
    }

    protected override void OnDragEnd(PointerEvent pointer)
    {
        _drag = null;
        base.OnDragEnd(pointer);
    }

    protected override void OnScrollWheel(PointerEvent pointer)
    {
        // The wheel's sign is opposite to the finger's.
        if (_elapsed is null && (IsCollapsed ? pointer.Scroll.Y > 0f && IsAtTop : pointer.Scroll.Y < 0f))
            BeginTransition(!IsCollapsed);
        // Dropped while the header comes back, as StepTransition holds the list at its top.
        if (IsCollapsed || _elapsed is null)
            base.OnScrollWheel(pointer);
    }

    /// <summary>Brings something to the upper edge, as far as the list reaches.</summary>
    public void ScrollTo(Box target, float topMargin)
    {
        // Content of 2000 in a view of 800 has a range of 1200; a target 300 below the top gives 1
        // - 0.25 = 0.75. A list that fits stays at 1.
        var range = Content!.Height - Viewport!.Height;
        var above = Content.Rect.Bottom - target.RectIn(Content).Bottom - MathF.Max(0f, topMargin); // y is up, so Bottom is the upper edge
        VerticalPosition = range > 0f ? 1f - Math.Clamp(above / range, 0f, 1f) : 1f;
    }

    private void BeginTransition(bool collapse)
    {
        (IsCollapsed, _hasScrolled, _elapsed, _startHeight) = (collapse, false, 0f, HeaderHeight);
        StopMovement();
        // Ends the drag for the base class only; _drag stays for StepTransition.
        if (_drag is not null)
            base.OnDragEnd(_drag);
    }

    private void StepTransition()
    {
        _elapsed += Time.UnscaledDelta;
        HeaderHeight = float.Lerp(_startHeight, IsCollapsed ? CollapsedHeight : _expandedHeight, Ease.OutQuad.At(Progress));
        if (!IsCollapsed)
            VerticalPosition = 1f;
        if (Progress < 1f)
            return;

        _elapsed = null;
        // Begins at the finger's present place, so the list doesn't jump by the way spent on the
        // header.
        if (_drag is not null)
            base.OnDragBegin(_drag);
    }
}
