using Velmoor.Engine;
using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Game.Levels;

/// <summary>A piece of grass with a sandy path beside it, for things to stand on.</summary>
internal static class Meadow
{
    private const float Step = 0.25f;

    private static readonly Color Grass = Color.Hex(0x5F9142);
    private static readonly Color Bright = Color.Hex(0x8DB34A);
    private static readonly Color Deep = Color.Hex(0x4A7A40);
    private static readonly Color Sand = Color.Hex(0xC9A66B);
    private static readonly Color DarkSand = Color.Hex(0xB48E59);

    public static MeshData Build(float halfWidth, float length)
    {
        var columns = (int)(halfWidth * 2f / Step) + 1;
        var rows = (int)(length / Step) + 1;
        var places = new Vector3[columns * rows];
        var normals = new Vector3[places.Length];
        var colours = new Color[places.Length];
        for (var i = 0; i < places.Length; i++)
        {
            var (x, z) = (i / rows * Step - halfWidth, i % rows * Step - 12f);
            places[i] = new Vector3(x, Height(x, z), z);
            normals[i] = new Vector3(Height(x - 0.1f, z) - Height(x + 0.1f, z), 0.4f, Height(x, z - 0.1f) - Height(x, z + 0.1f)).Normalized();
            colours[i] = Paint(x, z);
        }

        var triangles = new List<int>();
        for (var column = 0; column < columns - 1; column++)
        {
            for (var row = 0; row < rows - 1; row++)
            {
                var at = column * rows + row;
                triangles.AddRange([at, at + 1, at + rows, at + 1, at + rows + 1, at + rows]);
            }
        }

        return new MeshData { Positions = places, Normals = normals, Colours = colours, Triangles = [.. triangles] };
    }

    private static float Height(float x, float z) => (Noise.Patches(x * 2f + 9f, z * 2f) - 0.5f) * 0.1f - 0.02f;

    private static Color Paint(float x, float z)
    {
        var patch = Noise.Patches(x * 1.5f, z * 1.5f);
        var grass = Color.Lerp(Color.Lerp(Grass, Bright, (patch - 0.4f) * 4f), Deep, (0.42f - patch) * 6f);
        var path = MathF.Abs(x - MathF.Sin(z * 0.28f + 0.9f) * 1.9f - 8.5f) + (Noise.Patches(x * 1.6f + 40f, z * 1.6f) - 0.5f) * 1.5f;
        return Color.Lerp(Color.Lerp(Sand, DarkSand, Noise.Patches(x * 6f, z * 6f)), grass, (path - 1.15f) / 0.45f);
    }
}
