namespace Velmoor.Engine.Ui;

/// <summary>Places its children side by side, from the left.</summary>
public sealed class RowLayout() : LineLayout(isRow: true);

/// <summary>Places its children one below the other, from the top.</summary>
public sealed class ColumnLayout() : LineLayout(isRow: false)
{
    /// <summary>Where it is at least so wide, its children stand side by side instead.</summary>
    public float RowFrom { get => WidthOfRow; set => WidthOfRow = value; }
}

/// <summary>
/// What rows and columns share. Unless told otherwise they stretch their children across, and give them the length they
/// like. What room is left makes the flexible ones equally long, as far as they don't like more; what is missing is taken
/// from all down to their least.
/// </summary>
public abstract class LineLayout : LayoutGroup
{
    private readonly bool _expandsAsRow;
    private bool _isRow;
    private Spread _widths; // what the children's heights were measured with
    private float _roomAcross;
    private (Spread Spread, float Lead, float Across) _placedWith;

    private protected LineLayout(bool isRow)
    {
        _isRow = _expandsAsRow = isRow;
        WidthOfRow = isRow ? float.NegativeInfinity : float.PositiveInfinity;
        ExpandsWidth = !isRow;
        ExpandsHeight = isRow;
    }

    public float Spacing { get; set => Change(ref field, value); }

    /// <summary>Shares all room that is left among the children.</summary>
    public bool ExpandsWidth { get; set => Change(ref field, value); }

    /// <inheritdoc cref="ExpandsWidth"/>
    public bool ExpandsHeight { get; set => Change(ref field, value); }

    private protected float WidthOfRow { get; set => Change(ref field, value); }

    private bool ExpandsAlong => _expandsAsRow ? ExpandsWidth : ExpandsHeight;
    private bool ExpandsAcross => _expandsAsRow ? ExpandsHeight : ExpandsWidth;

    public override Extent Width
    {
        get
        {
            Turn(_expandsAsRow); // a column asks for no more than it needs as one
            Collect();
            return (Slots.Length == 0 ? default : Slots[^1].AllWidths) + Extent.Fixed(Padding.Across);
        }
    }

    public override Extent HeightFor(float width)
    {
        MeasureHeights(width - Padding.Across);
        return (Slots.Length == 0 ? default : Slots[^1].AllHeights) + Extent.Fixed(Padding.Down);
    }

    internal override void Arrange(Vector2 size)
    {
        var room = size - new Vector2(Padding.Across, Padding.Down);
        MeasureHeights(room.X);
        var slots = Slots;
        if (slots.Length == 0)
            return;

        var align = new Vector2(Alignment.Share().X, 1f - Alignment.Share().Y);
        var spread = _isRow ? _widths : ShareOut(slots, room.Y);
        var left = _isRow ? room.X - slots[^1].AllWidths.Preferred : room.Y - slots[^1].AllHeights.Preferred;
        var lead = slots[^1].AllShares > 0f ? 0f : MathF.Max(0f, left) * (_isRow ? align.X : align.Y);
        var with = (spread, lead, _isRow ? room.Y : room.X);
        if (with != _placedWith)
            Placed = 0;
        _placedWith = with;

        for (var i = Placed; i < slots.Length; i++)
        {
            ref var slot = ref slots[i];
            var start = i == 0 ? lead : slots[i - 1].End + Spacing;
            var height = _isRow ? Across(slot.Height, room.Y, ExpandsAcross) : spread.LengthOf(slot.Height, ShareOf(slot.Height));
            var field = new Vector2(slot.GivenWidth, height);
            slot.End = start + (_isRow ? field.X : field.Y);

            var corner = _isRow ? new Vector2(start, (room.Y - field.Y) * align.Y) : new Vector2((room.X - field.X) * align.X, start);
            slot.Box.PutAt(new Vector2(Padding.Left, Padding.Top) + corner, field);
        }

        Placed = slots.Length;
    }

    private protected override void MeasureWidth(ref Slot slot, in Slot before)
    {
        slot.Width = slot.Box.DesiredWidth;
        slot.AllWidths = Join(before.Box is null, before.AllWidths, slot.Width, _isRow);
        if (_isRow)
            slot.AllShares = before.AllShares + ShareOf(slot.Width);
    }

    private void Turn(bool toRow)
    {
        if (_isRow == toRow)
            return;
        _isRow = toRow;
        ForgetFrom(0);
    }

    private void MeasureHeights(float width)
    {
        Turn(width >= WidthOfRow);
        Collect();
        var slots = Slots;
        var widths = _isRow && slots.Length > 0 ? ShareOut(slots, width) : default;
        if (widths != _widths || (!_isRow && _roomAcross != width))
            Measured = Placed = 0;
        (_widths, _roomAcross) = (widths, width);

        for (var i = Measured; i < slots.Length; i++)
        {
            ref var slot = ref slots[i];
            slot.GivenWidth = _isRow ? widths.LengthOf(slot.Width, ShareOf(slot.Width)) : Across(slot.Width, width, ExpandsAcross);
            slot.Height = slot.Box.DesiredHeight(slot.GivenWidth);
            slot.AllHeights = Join(i == 0, i == 0 ? default : slots[i - 1].AllHeights, slot.Height, !_isRow);
            if (!_isRow)
                slot.AllShares = (i == 0 ? 0f : slots[i - 1].AllShares) + ShareOf(slot.Height);
        }

        Measured = slots.Length;
    }

    private Extent Join(bool isFirst, Extent before, Extent next, bool isAlong) =>
        isFirst ? next : isAlong ? before + Extent.Fixed(Spacing) + next : Extent.Max(before, next);

    /// <summary>A child's share of the room that is left along the group.</summary>
    private float ShareOf(Extent desired) =>
        desired.Flexible < 0f ? 0f : ExpandsAlong ? MathF.Max(1f, desired.Flexible) : desired.Flexible;

    private static float Across(Extent desired, float room, bool expands) =>
        desired.Flexible > 0f || (expands && desired.Flexible >= 0f) ? room : MathF.Max(desired.Min, MathF.Min(desired.Preferred, room));

    /// <summary>Finds how much a share of the flexible children is. One that likes more than its own leaves less to the others.</summary>
    private Spread ShareOut(ReadOnlySpan<Slot> slots, float room)
    {
        const float unnoticed = 0.01f;
        var all = _isRow ? slots[^1].AllWidths : slots[^1].AllHeights;
        var left = room - all.Preferred;
        if (left < -unnoticed && all.Preferred > all.Min)
            return new Spread(0f, MathF.Min(1f, -left / (all.Preferred - all.Min)));
        if (left <= unnoticed || slots[^1].AllShares <= 0f)
            return default;

        for (var share = float.MaxValue; ;)
        {
            var (length, shares) = (left, 0f);
            foreach (ref readonly var slot in slots)
            {
                var desired = _isRow ? slot.Width : slot.Height;
                if (ShareOf(desired) is > 0f and var own && desired.Preferred <= own * share)
                    (length, shares) = (length + desired.Preferred, shares + own);
            }

            if (!(length / shares < share))
                return new Spread(share, 0f);
            share = length / shares;
        }
    }

    /// <summary>How long a share is, and which part of what it can spare each child gives.</summary>
    private readonly record struct Spread(float Share, float Shrink)
    {
        public float LengthOf(Extent desired, float shares) => MathF.Max(desired.Preferred, shares * Share) - (desired.Preferred - desired.Min) * Shrink;
    }
}
