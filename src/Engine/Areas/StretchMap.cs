namespace Velmoor.Engine.Areas;

/// <summary>Finds the stretches near a place without looking at all of them.</summary>
internal sealed class StretchMap<T> where T : Stretch
{
    /// <summary>Stretches farther away than this don't matter to a place.</summary>
    public const float Reach = 6f;

    private const float CellSize = 8f;

    private readonly T[][] _cells;
    private readonly Vector2 _corner;
    private readonly int _columns;
    private readonly int _rows;

    public StretchMap(T[] stretches)
    {
        All = stretches;
        if (stretches.Length == 0)
        {
            _cells = [];
            return;
        }

        var bounds = stretches.Select(stretch => stretch.Bounds).ToArray();
        _corner = bounds.Select(box => box.Min).Aggregate(Vector2.Min) - new Vector2(Reach);
        var size = bounds.Select(box => box.Max).Aggregate(Vector2.Max) + new Vector2(Reach) - _corner;
        (_columns, _rows) = ((int)(size.X / CellSize) + 1, (int)(size.Y / CellSize) + 1);
        _cells = new T[_columns * _rows][];
        for (var cell = 0; cell < _cells.Length; cell++)
        {
            var middle = _corner + new Vector2(cell % _columns + 0.5f, cell / _columns + 0.5f) * CellSize;
            _cells[cell] = [.. stretches.Where(stretch => stretch.DistanceTo(middle, out _) < Reach + CellSize * 0.71f)];
        }
    }

    public T[] All { get; }

    public ReadOnlySpan<T> Near(Vector2 point)
    {
        var place = (point - _corner) / CellSize;
        var (column, row) = ((int)MathF.Floor(place.X), (int)MathF.Floor(place.Y));
        return column < 0 || row < 0 || column >= _columns || row >= _rows ? [] : _cells[row * _columns + column];
    }
}
