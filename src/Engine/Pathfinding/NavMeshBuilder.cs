using Clipper2Lib;

namespace Velmoor.Engine.Pathfinding;

/// <summary>
/// Cuts a mesh out of outlines: the ground shrinks and obstacles grow by the agent's radius, so that an agent is a
/// point on the mesh and can't stand in a wall.
/// </summary>
internal sealed class NavMeshBuilder(float agentRadius)
{
    private const double Millimetres = NavMesh.UnitsPerMetre;
    private const int MostTries = 8;

    private readonly Paths64 _ground = [];
    private readonly Paths64 _obstacles = [];
    private readonly List<(Paths64 Outline, int Area)> _zones = [];

    public void AddGround(IReadOnlyList<Vector2> outline) => _ground.Add(Ring(outline));
    public void AddObstacle(IReadOnlyList<Vector2> outline) => _obstacles.Add(Ring(outline));

    /// <summary>Ground of another area. Where zones overlap, the later one counts.</summary>
    public void AddZone(IReadOnlyList<Vector2> outline, int area) => _zones.Add(([Ring(outline)], area));

    /// <summary>Null when nothing is walkable.</summary>
    public NavMesh? Build()
    {
        var ground = Clipper.Union(_ground, FillRule.NonZero);
        ground = Grow(ground, -agentRadius);
        ground = Clipper.Difference(ground, Grow(_obstacles, agentRadius), FillRule.NonZero);
        ground = Clipper.SimplifyPaths(ground, 0.02 * Millimetres);
        ground.RemoveAll(IsTooSmallToStandIn);

        // Rings that touch after rounding can't be triangulated. A hair less of everything keeps them apart.
        for (var attempt = 0; attempt < MostTries; attempt++)
        {
            var rings = Grow(ground, -0.002 - 0.001 * attempt);
            if (rings.Count == 0)
                return null;

            rings.AddRange(FindZoneRings(rings));
            if (Triangulation.Of(rings) is { } corners)
                return new NavMesh(corners, FindAreas(corners));
        }

        throw new InvalidOperationException("The outlines of the ground can't be cut into triangles");
    }

    /// <summary>A gap between things that is smaller than whoever stands in it. No way leads out.</summary>
    private bool IsTooSmallToStandIn(Path64 ring)
    {
        var body = 2 * agentRadius * Millimetres;
        var size = Clipper.Area(ring); // below 0 for a hole
        return size > 0 && size < body * body;
    }

    /// <summary>The borders of the zones, cut to the ground and kept off it and each other.</summary>
    private Paths64 FindZoneRings(Paths64 ground)
    {
        var rings = new Paths64();
        var taken = new Paths64();
        foreach (var (outline, _) in Enumerable.Reverse(_zones))
        {
            var free = Clipper.Difference(Clipper.Intersect(ground, outline, FillRule.NonZero), taken, FillRule.NonZero);
            rings.AddRange(Grow(free, -0.003));
            taken.AddRange(outline);
        }

        return rings;
    }

    /// <summary>A triangle belongs to the zone around its middle. Zones count a little larger here, so that the hair around them is theirs.</summary>
    private int[] FindAreas(List<Point64> corners)
    {
        var areas = new int[corners.Count / 3];
        Array.Fill(areas, NavAreas.Walkable);
        foreach (var (outline, area) in _zones)
        {
            var zone = Grow(outline, 0.006);
            for (var triangle = 0; triangle < areas.Length; triangle++)
            {
                var (a, b, c) = (corners[triangle * 3], corners[triangle * 3 + 1], corners[triangle * 3 + 2]);
                var middle = new Point64((a.X + b.X + c.X) / 3, (a.Y + b.Y + c.Y) / 3);
                if (zone.Any(ring => Clipper.PointInPolygon(middle, ring) != PointInPolygonResult.IsOutside))
                    areas[triangle] = area;
            }
        }

        return areas;
    }

    private static Path64 Ring(IReadOnlyList<Vector2> outline)
    {
        var ring = new Path64(outline.Select(point => new Point64(point.X * Millimetres, point.Y * Millimetres)));
        return Clipper.IsPositive(ring) ? ring : Clipper.ReversePath(ring);
    }

    private static Paths64 Grow(Paths64 rings, double metres) =>
        Clipper.InflatePaths(rings, metres * Millimetres, JoinType.Miter, EndType.Polygon);
}
