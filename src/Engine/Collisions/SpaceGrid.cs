namespace Velmoor.Engine.Collisions;

/// <summary>
/// Finds what lies near a place without looking at everything. Each thing stands in the one cell of its centre, on a level whose cells fit its size.
/// Cells repeat every so many metres, so the world has no edge; what only shares a cell from afar falls out by its distance.
/// </summary>
internal sealed class SpaceGrid
{
    public const int None = 0; // slots are kept one higher, so that fresh arrays need no filling

    private readonly Level[] _levels = [new(2f), new(8f), new(32f), new(128f)];
    private Entry[] _entries = new Entry[64];
    private int[] _found = new int[64];
    private int _free;
    private int _used;

    public int Add(Vector3 center, float reach)
    {
        var slot = _free;
        if (slot != None)
        {
            _free = _entries[slot].Next;
        }
        else
        {
            slot = ++_used;
            if (slot == _entries.Length)
                Array.Resize(ref _entries, slot * 2);
        }

        Link(slot, center, reach);
        return slot;
    }

    public void Move(int slot, Vector3 center, float reach)
    {
        ref var entry = ref _entries[slot];
        var level = LevelFor(reach);
        if (level == entry.Level && level.CellAt(center.X, center.Z) == entry.Cell)
        {
            entry.Place(center, reach);
            level.Widest = Math.Max(level.Widest, reach);
            return;
        }

        Unlink(slot);
        Link(slot, center, reach);
    }

    public void Remove(int slot)
    {
        Unlink(slot);
        _entries[slot] = new Entry { Next = _free };
        _free = slot;
    }

    /// <summary>The slots of all that may touch an upright box; good until the next question.</summary>
    public ReadOnlySpan<int> Near(Vector3 center, Vector3 halfBounds)
    {
        var count = 0;
        foreach (var level in _levels)
        {
            if (level.Count == 0)
                continue;

            var (firstX, columns) = level.Range(center.X, halfBounds.X);
            var (firstZ, rows) = level.Range(center.Z, halfBounds.Z);
            for (var z = 0; z < rows; z++)
            {
                for (var x = 0; x < columns; x++)
                {
                    for (var slot = level.First(firstX + x, firstZ + z); slot != None; slot = _entries[slot].Next)
                    {
                        if (!_entries[slot].IsNear(center, halfBounds))
                            continue;
                        if (count == _found.Length)
                            Array.Resize(ref _found, count * 2);
                        _found[count++] = slot;
                    }
                }
            }
        }

        return _found.AsSpan(0, count);
    }

    private Level LevelFor(float reach)
    {
        var level = 0;
        while (level < _levels.Length - 1 && reach * 2f > _levels[level].CellSize)
            level++;
        return _levels[level];
    }

    private void Link(int slot, Vector3 center, float reach)
    {
        var level = LevelFor(reach);
        var cell = level.CellAt(center.X, center.Z);
        ref var first = ref level.FirstOf(cell);
        _entries[slot] = new Entry { Level = level, Cell = cell, Next = first };
        _entries[slot].Place(center, reach);
        if (first != None)
            _entries[first].Previous = slot;
        first = slot;
        level.Count++;
        level.Widest = Math.Max(level.Widest, reach);
    }

    private void Unlink(int slot)
    {
        var entry = _entries[slot];
        if (entry.Previous != None)
            _entries[entry.Previous].Next = entry.Next;
        else
            entry.Level.FirstOf(entry.Cell) = entry.Next;
        if (entry.Next != None)
            _entries[entry.Next].Previous = entry.Previous;
        entry.Level.Count--;
    }

    private struct Entry
    {
        private Vector3 _center;
        private float _reach;

        public int Next;
        public int Previous;
        public int Cell;
        public Level Level;

        public void Place(Vector3 center, float reach)
        {
            _center = center;
            _reach = reach;
        }

        public readonly bool IsNear(Vector3 center, Vector3 halfBounds) =>
            Vector3.LessThanOrEqualAll(Vector3.Abs(_center - center), halfBounds + new Vector3(_reach));
    }

    /// <summary>One size of cells.</summary>
    private sealed class Level(float cellSize)
    {
        private const int Side = 128; // a power of two, so that a mask wraps the cells

        private int[] _first = [];

        public float CellSize => cellSize;
        public int Count;
        public float Widest; // the largest reach seen: a search looks that much farther

        public int CellAt(float x, float z) => CellOf(Along(x), Along(z));

        public int First(int x, int z) => _first[CellOf(x, z)];

        public ref int FirstOf(int cell)
        {
            if (_first.Length == 0)
                _first = new int[Side * Side];
            return ref _first[cell];
        }

        /// <summary>The first cell and the number of cells that a stretch covers; each cell once, however long the stretch is.</summary>
        public (int First, int Count) Range(float center, float half)
        {
            var reach = half + Widest;
            if (!(reach < Side * cellSize * 0.5f))
                return (0, Side);

            var first = Along(center - reach);
            return (first, Math.Min(Along(center + reach) - first + 1, Side));
        }

        private static int CellOf(int x, int z) => (z & (Side - 1)) * Side + (x & (Side - 1));

        private int Along(float place) => (int)MathF.Floor(place / cellSize);
    }
}
