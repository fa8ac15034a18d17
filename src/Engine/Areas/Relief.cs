namespace Velmoor.Engine.Areas;

/// <summary>
/// The height at which people walk, for all that is drawn flat on the ground. It is asked thousands of times a frame, so it works out
/// each metre once, and between two metres it may be some centimetres off.
/// </summary>
internal sealed class Relief
{
    private readonly Terrain _terrain;
    private readonly Vector2 _corner;
    private readonly Vector2 _reach;
    private readonly int _columns;
    private readonly float[] _heights; // NaN until somebody asks. Two games may work out the same one at the same time

    public Relief(Terrain terrain)
    {
        _terrain = terrain;
        (_corner, var end) = terrain.Bounds;
        _reach = end - _corner;
        _columns = (int)_reach.X + 2;
        _heights = new float[_columns * ((int)_reach.Y + 2)];
        Array.Fill(_heights, float.NaN);
    }

    public float HeightAt(Vector2 place)
    {
        var at = Vector2.Clamp(place - _corner, Vector2.Zero, _reach);
        var (column, row) = ((int)at.X, (int)at.Y);
        var south = float.Lerp(Height(column, row), Height(column + 1, row), at.X - column);
        var north = float.Lerp(Height(column, row + 1), Height(column + 1, row + 1), at.X - column);
        return float.Lerp(south, north, at.Y - row);
    }

    private float Height(int column, int row)
    {
        ref var height = ref _heights[row * _columns + column];
        if (float.IsNaN(height))
            height = _terrain.WalkHeight(_corner + new Vector2(column, row));
        return height;
    }
}
