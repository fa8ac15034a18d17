namespace Velmoor.Engine.Pathfinding;

/// <summary>Square cells that list the triangles above them, so that a place is found without asking every triangle.</summary>
internal sealed class TriangleGrid
{
    private const float CellSize = 2f;

    private readonly Vector2 _origin;
    private readonly int _columns;
    private readonly int _rows;
    private readonly int[] _starts; // where the list of each cell begins in _triangles
    private readonly int[] _triangles;

    /// <param name="corners">Three for each triangle.</param>
    public TriangleGrid(Vector2[] corners)
    {
        _origin = corners.Aggregate(Vector2.Min);
        var size = (corners.Aggregate(Vector2.Max) - _origin) / CellSize;
        _columns = (int)size.X + 1;
        _rows = (int)size.Y + 1;

        var cells = new List<int>?[_columns * _rows];
        for (var i = 0; i < corners.Length; i += 3)
        {
            var low = (Vector2.Min(corners[i], Vector2.Min(corners[i + 1], corners[i + 2])) - _origin) / CellSize;
            var high = (Vector2.Max(corners[i], Vector2.Max(corners[i + 1], corners[i + 2])) - _origin) / CellSize;
            for (var row = (int)low.Y; row <= (int)high.Y; row++)
            {
                for (var column = (int)low.X; column <= (int)high.X; column++)
                    (cells[row * _columns + column] ??= []).Add(i / 3);
            }
        }

        _starts = new int[cells.Length + 1];
        for (var cell = 0; cell < cells.Length; cell++)
            _starts[cell + 1] = _starts[cell] + (cells[cell]?.Count ?? 0);
        _triangles = [.. cells.SelectMany(cell => cell ?? [])];
    }

    public ReadOnlySpan<int> At(Vector2 point)
    {
        var (column, row) = CellOf(point);
        return At(column, row);
    }

    /// <summary>Whether cells that many steps away can hold anything nearer than a squared distance.</summary>
    public bool IsInReach(int ring, float distanceSquared)
    {
        var nearest = (ring - 1) * CellSize;
        return ring < Math.Max(_columns, _rows) && (ring < 2 || nearest * nearest <= distanceSquared);
    }

    /// <summary>The triangles of all cells that lie some steps away from a point's cell.</summary>
    public RingWalk Ring(Vector2 point, int ring)
    {
        var (column, row) = CellOf(point);
        return new RingWalk(this, Math.Clamp(column, 0, _columns - 1), Math.Clamp(row, 0, _rows - 1), ring);
    }

    private (int Column, int Row) CellOf(Vector2 point)
    {
        var cell = (point - _origin) / CellSize;
        return ((int)MathF.Floor(cell.X), (int)MathF.Floor(cell.Y));
    }

    private ReadOnlySpan<int> At(int column, int row)
    {
        if ((uint)column >= _columns || (uint)row >= _rows)
            return [];
        var cell = row * _columns + column;
        return _triangles.AsSpan(_starts[cell].._starts[cell + 1]);
    }

    /// <summary>Goes around a ring of cells, triangle by triangle.</summary>
    public ref struct RingWalk(TriangleGrid grid, int column, int row, int ring)
    {
        private ReadOnlySpan<int> _cell;
        private int _next;
        private int _x = -ring - 1;
        private int _y = -ring;

        public readonly int Current => _cell[_next - 1];
        public readonly RingWalk GetEnumerator() => this;

        public bool MoveNext()
        {
            while (_next == _cell.Length)
            {
                if (!NextCell())
                    return false;
                _cell = grid.At(column + _x, row + _y);
                _next = 0;
            }

            _next++;
            return true;
        }

        private bool NextCell()
        {
            var isInside = Math.Abs(_y) != ring;
            _x += isInside && _x == -ring ? 2 * ring : 1; // between top and bottom row only the two ends count
            if (_x > ring)
            {
                _x = -ring;
                _y++;
            }

            return _y <= ring;
        }
    }
}
