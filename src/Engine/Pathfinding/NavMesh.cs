using Clipper2Lib;

namespace Velmoor.Engine.Pathfinding;

/// <summary>Walkable ground as triangles that know their neighbours. It is flat: a point is x and z of the world.</summary>
internal sealed class NavMesh
{
    public const int None = -1;
    public const float UnitsPerMetre = 1000f;

    private const float Hair = 1e-4f; // metres: rounding puts whoever stands at a wall on either side of it

    private readonly Vector2[] _corners; // three for each triangle, counter-clockwise
    private readonly int[] _twins; // the side that begins at the corner of the same number, as the neighbour sees it
    private readonly int[] _areas;
    private readonly Dictionary<int, Region> _regions = [];
    private readonly TriangleGrid _grid;

    public int TriangleCount => _areas.Length;

    /// <summary>The height of the ground above a place.</summary>
    public Func<Vector2, float> HeightAt { get; set; } = static _ => 0f;

    /// <param name="corners">Three for each triangle, in millimetres.</param>
    /// <param name="areas">For each triangle the bit of its area.</param>
    public NavMesh(IReadOnlyList<Point64> corners, int[] areas)
    {
        _areas = areas;
        _corners = [.. corners.Select(corner => new Vector2(corner.X / UnitsPerMetre, corner.Y / UnitsPerMetre))];
        _twins = FindTwins(corners);
        _grid = new TriangleGrid(_corners);
    }

    public Vector2 Corner(int side) => _corners[side];
    public int Twin(int side) => _twins[side];
    public int Neighbour(int side) => _twins[side] == None ? None : _twins[side] / 3;
    public int Area(int triangle) => _areas[triangle];
    public Vector3 OnGround(Vector2 place) => new(place.X, HeightAt(place), place.Y);
    public NavPoint PointAt(Vector2 place, int triangle) => new(OnGround(place), Area(triangle)) { Triangle = triangle };

    /// <summary>A side as the triangle left of it sees it.</summary>
    public (Vector2 From, Vector2 To) Side(int side) => (_corners[side], _corners[TriangleNet.Next(side)]);

    /// <summary>Where someone may walk to whom these areas are open.</summary>
    public Region RegionOf(int areas)
    {
        if (!_regions.TryGetValue(areas, out var region))
            _regions[areas] = region = new Region(this, areas);
        return region;
    }

    public int Find(Vector2 point, Region region)
    {
        foreach (var triangle in _grid.At(point))
        {
            if (region.IsOpen(triangle) && Contains(triangle, point))
                return triangle;
        }

        return None;
    }

    /// <summary>The nearest walkable point and its triangle, on one island when that is given.</summary>
    public int Nearest(Vector2 point, Region region, out Vector2 nearest, int island = Region.AnyIsland, float within = float.PositiveInfinity)
    {
        nearest = point;
        var triangle = Find(point, region);
        if (triangle != None && region.IsOn(triangle, island))
            return triangle;

        triangle = None;
        var best = within * within;
        for (var ring = 0; _grid.IsInReach(ring, best); ring++)
        {
            foreach (var candidate in _grid.Ring(point, ring))
            {
                if (!region.IsOn(candidate, island))
                    continue;

                for (var side = candidate * 3; side < candidate * 3 + 3; side++)
                {
                    if (region.IsOpen(Neighbour(side)))
                        continue; // only the rim can be nearest to a point outside

                    var (from, to) = Side(side);
                    var onSide = ClosestOnSide(from, to, point);
                    var distance = Vector2.DistanceSquared(onSide, point);
                    if (distance > best || (distance == best && triangle != None))
                        continue;
                    best = distance;
                    triangle = candidate;
                    nearest = onSide;
                }
            }
        }

        return triangle;
    }

    /// <summary>Walks straight ahead. True when the way leaves the region, with the point where it does.</summary>
    public bool IsBlocked(NavPoint start, Vector2 to, Region region, out Vector2 border)
    {
        border = to;
        var (triangle, from) = (start.Triangle, start.Place);
        var way = to - from;
        var arrived = 1f - 0.001f / way.Length(); // a goal at a wall may lie a hair beyond it
        var ahead = Find(from + way.Normalized() * 0.002f, region); // many triangles meet in a corner: begin with the one that the way enters
        if (ahead != None)
            triangle = ahead;

        for (var steps = 0; steps <= TriangleCount; steps++)
        {
            var (exit, along) = FindExit(triangle, from, to);
            if (exit == None || along >= arrived)
                return false;

            triangle = Neighbour(exit);
            if (region.IsOpen(triangle))
                continue;
            border = from + way * MathF.Max(along, 0f);
            return true;
        }

        return false;
    }

    public static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    public static Vector2 ClosestOnSide(Vector2 from, Vector2 to, Vector2 point)
    {
        var side = to - from;
        return from + side * Math.Clamp(Vector2.Dot(point - from, side) / side.LengthSquared(), 0f, 1f);
    }

    /// <summary>Of the sides beyond which the goal lies, the one that is met first.</summary>
    private (int Side, float Along) FindExit(int triangle, Vector2 from, Vector2 to)
    {
        var exit = None;
        var nearest = float.PositiveInfinity;
        for (var side = triangle * 3; side < triangle * 3 + 3; side++)
        {
            var (start, end) = Side(side);
            var facing = Cross(to - from, end - start);
            if (facing <= 0f || !IsBeyond(start, end, to))
                continue;

            var along = Cross(start - from, end - start) / facing;
            if (along < nearest)
                (exit, nearest) = (side, along);
        }

        return (exit, nearest);
    }

    private bool Contains(int triangle, Vector2 point)
    {
        for (var side = triangle * 3; side < triangle * 3 + 3; side++)
        {
            var (from, to) = Side(side);
            if (IsBeyond(from, to, point))
                return false;
        }

        return true; // a point on a side belongs to both
    }

    /// <summary>Whether a point lies to the right of a side, where the triangle doesn't.</summary>
    public static bool IsBeyond(Vector2 from, Vector2 to, Vector2 point) => Cross(point - from, to - from) > Hair * Vector2.Distance(from, to);

    private static int[] FindTwins(IReadOnlyList<Point64> corners)
    {
        var twins = new int[corners.Count];
        var open = new Dictionary<(Point64, Point64), int>();
        for (var side = 0; side < corners.Count; side++)
        {
            twins[side] = None;
            var (from, to) = (corners[side], corners[TriangleNet.Next(side)]);
            if (open.Remove((to, from), out var twin))
                (twins[side], twins[twin]) = (twin, side);
            else
                open.Add((from, to), side);
        }

        return twins;
    }
}
