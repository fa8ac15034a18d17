using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Areas;

/// <summary>Makes the drawn surface of a pond or a river. The ground rises through it at the bank.</summary>
internal static class WaterPainter
{
    /// <summary>How far it reaches under the bank.</summary>
    public const float Overhang = 1.2f;

    private const float Step = 0.8f;

    /// <param name="water">Whose surface it is.</param>
    /// <param name="all">All of the area: where two meet there is no bank.</param>
    /// <param name="terrain">Where dry ways lead into the water they have a bank, too.</param>
    /// <param name="middle">Of the surface.</param>
    /// <param name="look">How the water of the land looks.</param>
    public static MeshData Build(Water water, Water[] all, Terrain terrain, Vector2 middle, WaterLook look)
    {
        var joined = Array.FindAll(all, other => other.Level == water.Level);
        var (min, max) = water.Bounds;
        min -= new Vector2(Overhang);
        var (columns, rows) = ((int)((max.X + Overhang - min.X) / Step) + 2, (int)((max.Y + Overhang - min.Y) / Step) + 2);
        var positions = new Vector3[columns * rows];
        var colours = new Color[positions.Length];
        var isWet = new bool[positions.Length];
        for (var i = 0; i < positions.Length; i++)
        {
            var place = min + new Vector2(i / rows, i % rows) * Step;
            var toBank = MathF.Max(joined.Min(other => other.DistanceTo(place, out _)), -terrain.Beyond(place, withDecks: false));
            positions[i] = new Vector3(place.X - middle.X, 0f, place.Y - middle.Y);
            colours[i] = Surface.Painted(Color.Lerp(look.Shallow, look.Deep, (-toBank - 0.4f) / 3f), Grain.None, 1f + toBank / 1.6f);
            isWet[i] = water.DistanceTo(place, out _) < Overhang;
        }

        var triangles = new List<int>();
        for (var column = 0; column < columns - 1; column++)
        {
            for (var row = 0; row < rows - 1; row++)
            {
                var corner = column * rows + row;
                if (isWet[corner] || isWet[corner + 1] || isWet[corner + rows] || isWet[corner + rows + 1])
                    triangles.AddRange([corner, corner + 1, corner + rows, corner + 1, corner + rows + 1, corner + rows]);
            }
        }

        return new MeshData { Positions = positions, Normals = [.. positions.Select(_ => Vector3.UnitY)], Colours = colours, Triangles = [.. triangles] };
    }
}
