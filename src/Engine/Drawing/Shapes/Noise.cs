using System.Runtime.CompilerServices;

namespace Velmoor.Engine.Drawing.Shapes;

/// <summary>Repeatable unevenness between 0 and 1, for paint on the ground, crumpled rocks and flickering lights.</summary>
public static class Noise
{
    // Ground is painted as soon as an area opens: there is no time for the compiler to warm up.
    private const MethodImplOptions FastAtOnce = MethodImplOptions.AggressiveOptimization;

    [MethodImpl(FastAtOnce)]
    public static float Hash(int x, int y, int salt)
    {
        unchecked
        {
            var hash = (uint)(x * 374761393 + y * 668265263 + salt * 1442695041);
            hash = (hash ^ (hash >> 13)) * 1274126177u;
            hash ^= hash >> 16;
            hash *= 2246822519u;
            hash ^= hash >> 13;
            return (hash & 0xFFFFFF) / 16777215f;
        }
    }

    /// <summary>Soft patches, some three metres across, with finer ones on top.</summary>
    [MethodImpl(FastAtOnce)]
    public static float Patches(float x, float y)
    {
        var sum = 0f;
        var weight = 1f;
        var scale = 0.35f;
        for (var octave = 0; octave < 4; octave++)
        {
            sum += weight * Smooth(x * scale, y * scale, octave);
            weight *= 0.5f;
            scale *= 2.1f;
        }

        return sum / 1.875f;
    }

    [MethodImpl(FastAtOnce)]
    private static float Smooth(float x, float y, int salt)
    {
        var column = (int)MathF.Floor(x);
        var row = (int)MathF.Floor(y);
        var u = x - column;
        var v = y - row;
        u = u * u * (3f - 2f * u);
        v = v * v * (3f - 2f * v);
        var near = Hash(column, row, salt) * (1f - u) + Hash(column + 1, row, salt) * u;
        var far = Hash(column, row + 1, salt) * (1f - u) + Hash(column + 1, row + 1, salt) * u;
        return near * (1f - v) + far * v;
    }
}
