namespace Velmoor.Game.Levels.Views;

/// <summary>A coarse picture of where light falls in the window: from 0 for none to 1, at the corners of a grid.</summary>
public sealed class LightMask
{
    /// <summary>Along each side of the window.</summary>
    public const int Cells = 24;

    private const int Corners = Cells + 1;

    private float[] _shown = new float[Corners * Corners];
    private float[] _painted = new float[Corners * Corners];

    /// <summary>Counts the pictures that differed from the one before.</summary>
    public int Version { get; private set; }

    /// <summary>From the lower left corner.</summary>
    public float this[int column, int row] => _shown[row * Corners + column];

    /// <summary>1 within the radius, and 0 beyond its soft edge.</summary>
    public static float Falloff(float distance, float radius, float softness) =>
        1f - Curves.SmoothStep((distance - radius) / MathF.Max(softness, 0.001f));

    /// <summary>Paints a round light into the next picture. All lengths are in pixels.</summary>
    public void AddLight(Vector2 window, Vector2 center, float radius, float softness)
    {
        var cell = window / Cells;
        for (var i = 0; i < _painted.Length; i++)
        {
            var light = Falloff(Vector2.Distance(new Vector2(i % Corners, i / Corners) * cell, center), radius, softness);
            _painted[i] += (1f - _painted[i]) * light;
        }
    }

    /// <summary>Shows what was painted, and begins the next picture in the dark.</summary>
    public void Present()
    {
        if (!_painted.AsSpan().SequenceEqual(_shown))
        {
            (_shown, _painted) = (_painted, _shown);
            Version++;
        }

        Array.Clear(_painted);
    }
}
