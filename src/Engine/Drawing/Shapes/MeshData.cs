namespace Velmoor.Engine.Drawing.Shapes;

/// <summary>
/// A surface of triangles, in plain numbers. Corners run clockwise when seen from outside
/// (x right, y up, z forward). Without colours the surface is white.
/// </summary>
public sealed class MeshData
{
    public required Vector3[] Positions { get; init; }
    public required Vector3[] Normals { get; init; }
    public required int[] Triangles { get; init; }

    /// <summary>Makes the same with fewer triangles, for machines without a graphics card.</summary>
    public Func<MeshData>? Coarse { get; init; }
    public Color[]? Colours { get; init; }

    /// <summary>Distance of the farthest corner from the origin.</summary>
    public float Radius => Positions.Length == 0 ? 0f : MathF.Sqrt(Positions.Max(position => position.LengthSquared()));

    /// <summary>The same surface with one corner for each place: enough for a shadow, which needs no normals.</summary>
    public MeshData Welded()
    {
        var places = Positions.Distinct().ToArray();
        var triangles = Array.ConvertAll(Triangles, corner => Array.IndexOf(places, Positions[corner]));
        return new MeshData { Positions = places, Normals = places, Triangles = triangles };
    }

    /// <summary>Both in one mesh; the other's triangles come last.</summary>
    public MeshData With(MeshData other) => new()
    {
        Positions = [.. Positions, .. other.Positions],
        Normals = [.. Normals, .. other.Normals],
        Triangles = [.. Triangles, .. other.Triangles.Select(corner => corner + Positions.Length)],
    };
}
