using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>
/// The rectangle of an object on the screen, in units of its <see cref="Canvas"/>, x to the right and y up. Anchors are
/// shares of the parent's rectangle; where they differ, the box stretches with it. Unless told otherwise it fills its parent.
/// </summary>
/// <remarks>
/// Reading a size or a place, also from <see cref="Component.Transform"/>, first settles the layout it depends on, so it is
/// right straight after a change. World places are pixels from the lower left corner of the window, as a finger's are, so
/// <c>label.Transform.Position = camera.WorldToScreen(hero)</c> puts a label over a hero. Inside a <see cref="LayoutGroup"/>
/// the group decides: it writes anchors, place and size.
/// </remarks>
public sealed class Box : Component
{
    private const float MostOfHeight = 0.9f;

    private Vector2 _anchorMin;
    private Vector2 _anchorMax = Vector2.One;
    private Vector2 _pivot = new(0.5f);
    private Vector2 _anchoredPosition;
    private Vector2 _sizeDelta;

    private Vector2 _size;
    private Vector2 _anchorPoint; // where an anchored position of zero lies, from the parent's pivot
    private Vector2 _shapedPivot;
    private int _shape; // counts the sizes and pivots it has had, so that its children notice
    private Box? _placedIn;
    private int _placedInShape;
    private int _settledAt = -1;
    private bool _isStale = true;
    private int _measuredAt = -1;
    private Extent? _desiredWidth;
    private (float Width, Extent Height)? _desiredHeight;

    public Vector2 AnchorMin { get => _anchorMin; set => Change(ref _anchorMin, value); }
    public Vector2 AnchorMax { get => _anchorMax; set => Change(ref _anchorMax, value); }

    /// <summary>The point that is placed, scaled and turned around, as a share of the box.</summary>
    public Vector2 Pivot { get => _pivot; set => Change(ref _pivot, value); }

    /// <summary>The size beyond that of the anchored part of the parent: the size itself when the anchors are one point.</summary>
    public Vector2 SizeDelta
    {
        get
        {
            Settle();
            return _sizeDelta;
        }
        set
        {
            if (_sizeDelta == value)
                return;
            Change(ref _sizeDelta, value);
            MarkLayoutDirty(); // a group around it puts its own size back
        }
    }

    /// <summary>From the anchors to the pivot.</summary>
    public Vector2 AnchoredPosition
    {
        get
        {
            Settle();
            return _anchoredPosition;
        }
        set
        {
            if (!_isStale || IsGrouped)
                Settle(); // or the group would put it back
            _anchoredPosition = value;
            if (_isStale)
                Changes.MarkLayout();
            else
                Transform.PutOnScreen(_anchorPoint + value);
        }
    }

    /// <summary>As wide as its content likes, whatever the anchors say. Inside a group the group decides.</summary>
    public bool FitsWidth { get; set => SetForLayout(ref field, value); }

    /// <inheritdoc cref="FitsWidth"/>
    public bool FitsHeight { get; set => SetForLayout(ref field, value); }

    /// <summary>A box that stretches with its parent grows no wider than this, and stays in the middle.</summary>
    public float? MaxWidth { get; set => Change(ref field, value); }

    /// <summary>In place of <see cref="MaxWidth"/>, where its content would else be too high for the parent. If it still is, what scrolls in it gets shorter.</summary>
    public float? MaxWidthWhenHigh { get; set => Change(ref field, value); }

    /// <summary>What the group around it is told in place of the content's own size; null leaves it to the content.</summary>
    public float? MinWidth { get; set => SetForLayout(ref field, value); }

    /// <inheritdoc cref="MinWidth"/>
    public float? MinHeight { get; set => SetForLayout(ref field, value); }

    /// <inheritdoc cref="MinWidth"/>
    public float? PreferredWidth { get; set => SetForLayout(ref field, value); }

    /// <inheritdoc cref="MinWidth"/>
    public float? PreferredHeight { get; set => SetForLayout(ref field, value); }

    /// <summary>Its share of the room that is left in the group around it.</summary>
    public float? FlexibleWidth { get; set => SetForLayout(ref field, value); }

    /// <inheritdoc cref="FlexibleWidth"/>
    public float? FlexibleHeight { get; set => SetForLayout(ref field, value); }

    /// <summary>The group around it leaves it alone.</summary>
    public bool IgnoresLayout
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            _isStale = true;
            GroupAround?.Forget(this);
            Above?.MarkLayoutDirty();
        }
    }

    /// <summary>Reaches to the edges of the window, beyond the column that the interface keeps to in a wide one.</summary>
    public bool CoversWindow { get; set => Change(ref field, value); }

    public Vector2 Size
    {
        get
        {
            Settle();
            return _size;
        }
    }

    public float Width => Size.X;
    public float Height => Size.Y;

    /// <summary>Its edges, counted from its pivot: X and Y are the lower left corner.</summary>
    public Rect Rect => new(-_pivot.X * Width, -_pivot.Y * Height, Width, Height);

    /// <summary>The box it lies in: that of the nearest object above that has one.</summary>
    public Box? Above
    {
        get
        {
            for (var at = IsOnObject ? Object.Parent : null; at is not null; at = at.Parent)
            {
                if (at.Transform.Box is { } box)
                    return box;
            }

            return null;
        }
    }

    internal Canvas? Canvas { get; set; }
    internal CanvasGroup? Fader { get; set; }
    internal Mask? Mask { get; set; }
    internal LayoutGroup? Group { get; set; }

    /// <summary>Its place among its parent's children when the group around it last looked.</summary>
    internal int SlotChild { get; set; } = -1;

    internal Extent DesiredWidth
    {
        get
        {
            ForgetOutOfPlay();
            return _desiredWidth ??= MeasureWidth();
        }
    }

    private LayoutGroup? GroupAround => IsOnObject && Object.Parent?.Transform.Box?.Group is { IsGone: false, Enabled: true } group ? group : null;
    private bool IsGrouped => !IgnoresLayout && GroupAround is not null;

    /// <summary>The box of an object, which gets one if it has none.</summary>
    public static Box Of(SceneObject thing) => thing.Transform.Box ?? thing.Add(new Box());

    /// <summary>Sets the size, whatever the anchors are.</summary>
    public void Resize(float? width = null, float? height = null)
    {
        var size = Size;
        SizeDelta += new Vector2(width ?? size.X, height ?? size.Y) - size;
    }

    /// <summary>Lower left, upper left, upper right, lower right, in pixels of the window.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        var rect = Rect;
        corners[0] = Transform.PointToWorld(new Vector3(rect.X, rect.Y, 0f));
        corners[1] = Transform.PointToWorld(new Vector3(rect.X, rect.Bottom, 0f));
        corners[2] = Transform.PointToWorld(new Vector3(rect.Right, rect.Bottom, 0f));
        corners[3] = Transform.PointToWorld(new Vector3(rect.Right, rect.Y, 0f));
    }

    /// <summary>Whether a point of the window lies on it.</summary>
    public bool Contains(Vector2 pixel) => CoversWindow || Rect.Contains(FromWindow(pixel));

    /// <summary>From a point of the window to this box's own units, counted from its pivot.</summary>
    public Vector2 FromWindow(Vector2 pixel)
    {
        var local = Transform.PointToLocal(new Vector3(pixel, 0f));
        return new Vector2(local.X, local.Y);
    }

    /// <summary>Where it lies in another box, in that one's units from its pivot: X and Y are the lower left corner.</summary>
    public Rect RectIn(Box other)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        GetWorldCorners(corners);
        var low = other.FromWindow(new Vector2(corners[0].X, corners[0].Y));
        var high = other.FromWindow(new Vector2(corners[2].X, corners[2].Y));
        return Rect.Between(low.X, low.Y, high.X, high.Y);
    }

    internal override void PutOn(SceneObject owner)
    {
        base.PutOn(owner);
        if (owner.Transform.Box is not null)
            throw new InvalidOperationException($"{owner} has a box already; change that one");
        owner.Transform.Box = this;
    }

    internal Extent DesiredHeight(float width)
    {
        ForgetOutOfPlay();
        if (_desiredHeight is not { } known || known.Width != width)
            _desiredHeight = known = (width, MeasureHeight(width));
        return known.Height;
    }

    /// <summary>What this box would like has changed, and so have all who count on it.</summary>
    internal void MarkLayoutDirty()
    {
        Changes.MarkLayout();
        if (!IsOnObject)
            return;
        for (var box = this; box is not null; box = box.Above)
        {
            box._desiredWidth = null;
            box._desiredHeight = null;
            box._isStale |= box.FitsWidth || box.FitsHeight;
            if (!box.IsGrouped)
                return;
            box.GroupAround!.Forget(box);
        }
    }

    /// <summary>Brings size and place up to date, with all that they depend on.</summary>
    internal void Settle()
    {
        if (_settledAt == Changes.Layout)
            return;

        var above = Above;
        above?.Settle();
        if (IsGrouped)
            GroupAround!.Arrange(above!._size);
        _settledAt = Changes.Layout;
        if (_isStale || _placedIn != above || _placedInShape != (above?._shape ?? 0) || CoversWindow || above is null)
            Compute(above);
    }

    /// <summary>The group around it places it: the upper left corner, counted from that of the parent with y down.</summary>
    internal void PutAt(Vector2 corner, Vector2 size)
    {
        var anchor = new Vector2(0f, 1f);
        var position = new Vector2(corner.X + size.X * _pivot.X, -corner.Y - size.Y * (1f - _pivot.Y));
        _isStale |= _anchorMin != anchor || _anchorMax != anchor || _sizeDelta != size || _anchoredPosition != position;
        (_anchorMin, _anchorMax, _sizeDelta, _anchoredPosition) = (anchor, anchor, size, position);
    }

    /// <summary>Something moves the object itself, as an animation does.</summary>
    internal void MoveTo(Vector2 localPosition)
    {
        Settle();
        _anchoredPosition = localPosition - _anchorPoint;
    }

    protected override void OnActivated() => JoinOrLeave();

    protected override void OnDeactivated() => JoinOrLeave();

    protected override void OnChildrenChanged() => Changes.MarkLook();

    private void JoinOrLeave()
    {
        Changes.MarkLayout();
        if (!Object.IsGone && IsGrouped)
        {
            GroupAround!.Forget(this);
            Above!.MarkLayoutDirty();
        }
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        _isStale = true;
        Changes.MarkLayout();
    }

    private void SetForLayout<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        _isStale = true;
        MarkLayoutDirty();
    }

    /// <summary>Out of play, as while it is being written, it hears of no change around it.</summary>
    private void ForgetOutOfPlay()
    {
        if (_measuredAt != Changes.Layout && !Object.ActiveInHierarchy)
            (_desiredWidth, _desiredHeight) = (null, null);
        _measuredAt = Changes.Layout;
    }

    private Extent MeasureWidth()
    {
        var desired = default(Extent);
        foreach (var component in Object.ComponentSpan)
        {
            if (component is IContent content && component.Enabled)
                desired = Extent.Max(desired, content.Width);
        }

        return Override(desired, MinWidth, PreferredWidth, FlexibleWidth);
    }

    private Extent MeasureHeight(float width)
    {
        var desired = default(Extent);
        foreach (var component in Object.ComponentSpan)
        {
            if (component is IContent content && component.Enabled)
                desired = Extent.Max(desired, content.HeightFor(width));
        }

        return Override(desired, MinHeight, PreferredHeight, FlexibleHeight);
    }

    private static Extent Override(Extent desired, float? min, float? preferred, float? flexible)
    {
        var least = min ?? desired.Min;
        return new Extent(least, MathF.Max(least, preferred ?? desired.Preferred), flexible ?? desired.Flexible);
    }

    private void Compute(Box? above)
    {
        var (size, position) = above is null && Canvas is not null ? Canvas.Cover() : CoversWindow ? CoverWindow() : Stretch(above);
        if (size != _size || _pivot != _shapedPivot)
        {
            (_size, _shapedPivot) = (size, _pivot);
            _shape++;
        }

        (_isStale, _placedIn, _placedInShape) = (false, above, above?._shape ?? 0);
        Transform.PutOnScreen(position);
    }

    private (Vector2 Size, Vector2 Position) Stretch(Box? above)
    {
        var around = above?._size ?? Vector2.Zero;
        var low = around * (_anchorMin - (above?._pivot ?? Vector2.Zero));
        var length = around * (_anchorMax - _anchorMin);
        var size = length + _sizeDelta;
        if (FitsWidth && !IsGrouped)
            size.X = DesiredWidth.Preferred;
        var room = size.X;
        size.X = MathF.Min(room, MaxWidth ?? room);
        if (FitsHeight && !IsGrouped)
        {
            size.Y = DesiredHeight(size.X).Preferred;
            if (MaxWidthWhenHigh is { } most && size.Y > around.Y * MostOfHeight)
            {
                size.X = MathF.Min(room, most);
                var desired = DesiredHeight(size.X);
                size.Y = MathF.Max(desired.Min, MathF.Min(desired.Preferred, around.Y * MostOfHeight));
            }
        }

        _anchorPoint = low + length * _pivot;
        return (size, _anchorPoint + _anchoredPosition);
    }

    private (Vector2 Size, Vector2 Position) CoverWindow()
    {
        var around = Vector2.Zero;
        var top = Above;
        for (; top?.Above is { } next; top = next)
            around += new Vector2(top.Transform.LocalPosition.X, top.Transform.LocalPosition.Y);
        var size = top?.Canvas?.WindowSize ?? Vector2.Zero;
        return (size, (_pivot - new Vector2(0.5f)) * size - around);
    }
}
