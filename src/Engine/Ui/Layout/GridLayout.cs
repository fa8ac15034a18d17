/*
 * Lays out children in equal cells, with the column count set, derived from Rows, or fitted to the
 * width. Width, HeightFor and Arrange each call Collect first, since the counts come from Slots.
 * Arrange then works out a start and a signed step, and places only the slots from Placed on.
 */
namespace Velmoor.Engine.Ui;

/// <summary>Places its children in cells of one size, row by row.</summary>
public sealed class GridLayout : LayoutGroup
{
    private (int Columns, Vector2 Start, Vector2 Step) _placedWith;

    public Vector2 CellSize { get; set => Change(ref field, value); } = new(100f);
    public Vector2 Spacing { get; set => Change(ref field, value); }

    /// <summary>How many stand side by side; 0 as many as fit.</summary>
    public int Columns { get; set => Change(ref field, value); }

    /// <summary>How many stand one below the other, where <see cref="Columns"/> is 0; 0 lets them go on.</summary>
    public int Rows { get; set => Change(ref field, value); }

    /// <summary>The corner where the first child stands.</summary>
    public Spot StartCorner { get; set => Change(ref field, value); }

    public override Extent Width
    {
        get
        {
            Collect();
            var fixedColumns = Columns > 0 ? Columns : Rows > 0 ? Ceiling(Slots.Length, Rows) : 0;
            // With no fixed count it likes to be about square: 10 children ask for 4 columns,
            // which at cell 100 and spacing 10 is 430, but one cell's width is enough.
            return fixedColumns > 0
                ? Extent.Fixed(LengthOf(fixedColumns, CellSize.X, Spacing.X) + Padding.Across)
                : new Extent(CellSize.X + Padding.Across, LengthOf((int)MathF.Ceiling(MathF.Sqrt(Slots.Length)), CellSize.X, Spacing.X) + Padding.Across);
        }
    }

    public override Extent HeightFor(float width)
    {
        Collect();
        return Extent.Fixed(LengthOf(Ceiling(Slots.Length, ColumnsIn(width)), CellSize.Y, Spacing.Y) + Padding.Down);
    }

    internal override void Arrange(Vector2 size)
    {
        Collect();
        var slots = Slots;
        var columns = ColumnsIn(size.X);
        var used = new Vector2(
            LengthOf(Math.Min(columns, slots.Length), CellSize.X, Spacing.X),
            LengthOf(Ceiling(slots.Length, columns), CellSize.Y, Spacing.Y));
        var room = size - new Vector2(Padding.Across, Padding.Down);
        var align = Alignment.Share();
        // The vertical share is turned round because y runs down here.
        var start = new Vector2(Padding.Left, Padding.Top) + (room - used) * new Vector2(align.X, 1f - align.Y);
        var step = CellSize + Spacing;
        var corner = StartCorner.Share();
        // From the right the first cell takes the last column and the step turns negative: 3 cells
        // of 100 with spacing 10 stand at 220, 110 and 0.
        if (corner.X > 0.5f)
            (start.X, step.X) = (start.X + used.X - CellSize.X, -step.X);
        if (corner.Y < 0.5f)
            (start.Y, step.Y) = (start.Y + used.Y - CellSize.Y, -step.Y);
        // An appended child leaves the others in place unless it shifts the start, as centring
        // can. CellSize needn't be compared, since Change already resets Placed.
        if ((columns, start, step) != _placedWith)
            Placed = 0;
        _placedWith = (columns, start, step);

        for (var i = Placed; i < slots.Length; i++)
            slots[i].Box.PutAt(start + step * new Vector2(i % columns, i / columns), CellSize);
        Placed = slots.Length;
    }

    private int ColumnsIn(float width)
    {
        if (Columns > 0)
            return Columns;
        if (Rows > 0)
            return Math.Max(1, Ceiling(Slots.Length, Rows));
        // The last cell has no gap after it, so one spacing is added: 320 holds 3 cells of 100
        // with spacing 10. The 0.01 keeps rounding from losing an exact fit, and at least 1 keeps
        // the divisions by columns valid.
        return Math.Max(1, (int)((width - Padding.Across + Spacing.X + 0.01f) / (CellSize.X + Spacing.X)));
    }

    private static int Ceiling(int count, int by) => (count + by - 1) / by;

    /// <summary>
    /// No cells would give minus one spacing, hence the floor at 0.
    /// </summary>
    private static float LengthOf(int count, float each, float spacing) => MathF.Max(0f, count * (each + spacing) - spacing);
}
