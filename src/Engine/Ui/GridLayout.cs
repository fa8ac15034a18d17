namespace Velmoor.Engine.Ui;

/// <summary>Places its children in cells of one size, row by row.</summary>
public sealed class GridLayout : LayoutGroup
{
    private GridPlan _placedWith;

    /// <summary>A width of 0 shares the grid's among its columns; a height of 0 is that of the highest child.</summary>
    public Vector2 CellSize { get; set => Change(ref field, value); } = new(100f);

    public Vector2 Spacing { get; set => Change(ref field, value); }

    /// <summary>Where cells share the grid's width and <see cref="Columns"/> is 0, there are as many as leave each so much.</summary>
    public float LeastWidth { get; set => Change(ref field, value); }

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
            return WidthOf(Slots.Length);
        }
    }

    public override Extent HeightFor(float width)
    {
        Collect();
        return HeightOf(Slots.Length, width);
    }

    internal override void Arrange(Vector2 size)
    {
        Collect();
        var slots = Slots;
        var plan = PlanFor(slots.Length, size);
        if (plan != _placedWith)
            Placed = 0;
        _placedWith = plan;
        for (var i = Placed; i < slots.Length; i++)
            slots[i].Box.PutAt(plan.CornerOf(i), plan.Cell);
        Placed = slots.Length;
    }

    internal Extent WidthOf(int count)
    {
        var columns = Columns > 0 ? Columns : Rows > 0 ? Ceiling(count, Rows) : 0;
        return columns > 0
            ? Extent.Fixed(LengthOf(columns, CellSize.X, Spacing.X) + Padding.Across)
            : new Extent(CellSize.X + Padding.Across, LengthOf((int)MathF.Ceiling(MathF.Sqrt(count)), CellSize.X, Spacing.X) + Padding.Across);
    }

    internal Extent HeightOf(int count, float width)
    {
        var columns = ColumnsIn(count, width);
        return Extent.Fixed(LengthOf(Ceiling(count, columns), CellIn(width, columns).Y, Spacing.Y) + Padding.Down);
    }

    /// <summary>How so many cells stand in a box of this size.</summary>
    internal GridPlan PlanFor(int count, Vector2 size)
    {
        var columns = ColumnsIn(count, size.X);
        var cell = CellIn(size.X, columns);
        var used = new Vector2(
            LengthOf(Math.Min(columns, count), cell.X, Spacing.X),
            LengthOf(Ceiling(count, columns), cell.Y, Spacing.Y));
        var room = size - new Vector2(Padding.Across, Padding.Down);
        var align = Alignment.Share();
        var start = new Vector2(Padding.Left, Padding.Top) + (room - used) * new Vector2(align.X, 1f - align.Y);
        var step = cell + Spacing;
        var corner = StartCorner.Share();
        if (corner.X > 0.5f)
            (start.X, step.X) = (start.X + used.X - cell.X, -step.X);
        if (corner.Y < 0.5f)
            (start.Y, step.Y) = (start.Y + used.Y - cell.Y, -step.Y);
        return new GridPlan(columns, start, step, cell);
    }

    /// <summary>How many of so many cells stand side by side.</summary>
    public int ColumnsIn(int count, float width)
    {
        if (Columns > 0)
            return Columns;
        if (Rows > 0)
            return Math.Max(1, Ceiling(count, Rows));
        var cell = CellSize.X > 0f ? CellSize.X : LeastWidth;
        return cell <= 0f ? 1 : Math.Max(1, (int)((width - Padding.Across + Spacing.X + 0.01f) / (cell + Spacing.X)));
    }

    private Vector2 CellIn(float width, int columns)
    {
        var cell = CellSize;
        if (cell.X <= 0f)
            cell.X = MathF.Max(0f, (width - Padding.Across + Spacing.X) / columns - Spacing.X);
        if (cell.Y > 0f)
            return cell;
        foreach (ref readonly var slot in Slots)
            cell.Y = MathF.Max(cell.Y, slot.Box.DesiredHeight(cell.X).Preferred);
        return cell;
    }

    private static int Ceiling(int count, int by) => (count + by - 1) / by;

    private static float LengthOf(int count, float each, float spacing) => MathF.Max(0f, count * (each + spacing) - spacing);
}

/// <summary>Where the cells of a grid stand: corners from its upper left one, y down.</summary>
internal readonly record struct GridPlan(int Columns, Vector2 Start, Vector2 Step, Vector2 Cell)
{
    public Vector2 CornerOf(int index) => Start + Step * new Vector2(index % Columns, index / Columns);
}
