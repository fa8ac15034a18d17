namespace Velmoor.Engine.Ui;

/// <summary>Places its children in cells of one size, row by row.</summary>
public sealed class GridLayout : LayoutGroup
{
    private GridPlan _placedWith;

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
            slots[i].Box.PutAt(plan.CornerOf(i), CellSize);
        Placed = slots.Length;
    }

    internal Extent WidthOf(int count)
    {
        var columns = Columns > 0 ? Columns : Rows > 0 ? Ceiling(count, Rows) : 0;
        return columns > 0
            ? Extent.Fixed(LengthOf(columns, CellSize.X, Spacing.X) + Padding.Across)
            : new Extent(CellSize.X + Padding.Across, LengthOf((int)MathF.Ceiling(MathF.Sqrt(count)), CellSize.X, Spacing.X) + Padding.Across);
    }

    internal Extent HeightOf(int count, float width) =>
        Extent.Fixed(LengthOf(Ceiling(count, ColumnsIn(count, width)), CellSize.Y, Spacing.Y) + Padding.Down);

    /// <summary>How so many cells stand in a box of this size.</summary>
    internal GridPlan PlanFor(int count, Vector2 size)
    {
        var columns = ColumnsIn(count, size.X);
        var used = new Vector2(
            LengthOf(Math.Min(columns, count), CellSize.X, Spacing.X),
            LengthOf(Ceiling(count, columns), CellSize.Y, Spacing.Y));
        var room = size - new Vector2(Padding.Across, Padding.Down);
        var align = Alignment.Share();
        var start = new Vector2(Padding.Left, Padding.Top) + (room - used) * new Vector2(align.X, 1f - align.Y);
        var step = CellSize + Spacing;
        var corner = StartCorner.Share();
        if (corner.X > 0.5f)
            (start.X, step.X) = (start.X + used.X - CellSize.X, -step.X);
        if (corner.Y < 0.5f)
            (start.Y, step.Y) = (start.Y + used.Y - CellSize.Y, -step.Y);
        return new GridPlan(columns, start, step);
    }

    /// <summary>How many of so many cells stand side by side.</summary>
    public int ColumnsIn(int count, float width)
    {
        if (Columns > 0)
            return Columns;
        if (Rows > 0)
            return Math.Max(1, Ceiling(count, Rows));
        return Math.Max(1, (int)((width - Padding.Across + Spacing.X + 0.01f) / (CellSize.X + Spacing.X)));
    }

    private static int Ceiling(int count, int by) => (count + by - 1) / by;

    private static float LengthOf(int count, float each, float spacing) => MathF.Max(0f, count * (each + spacing) - spacing);
}

/// <summary>Where the cells of a grid stand: corners from its upper left one, y down.</summary>
internal readonly record struct GridPlan(int Columns, Vector2 Start, Vector2 Step)
{
    public Vector2 CornerOf(int index) => Start + Step * new Vector2(index % Columns, index / Columns);
}
