using Clipper2Lib;

namespace Velmoor.Engine.Pathfinding;

/// <summary>
/// Cuts the inside of closed rings into well-shaped triangles. Works on whole numbers below 2^28, where every test of
/// sides is exact. Rings may touch, but not cross.
/// </summary>
internal sealed class Triangulation
{
    private readonly TriangleNet _net;
    private readonly Stack<int> _suspects = new();
    private int _lastTriangle;

    private Triangulation(TriangleNet net) => _net = net;

    /// <summary>The corners of the triangles, three in a row, counter-clockwise; null when rings cross.</summary>
    public static List<Point64>? Of(Paths64 rings)
    {
        var numbers = new Dictionary<Point64, int>();
        var points = OuterTriangle(rings);
        foreach (var point in rings.SelectMany(ring => ring))
        {
            if (numbers.TryAdd(point, points.Count))
                points.Add(point);
        }

        var net = new TriangleNet([.. points]);
        var triangulation = new Triangulation(net);
        for (var point = 3; point < points.Count; point++)
            triangulation.Insert(point);

        var walls = new WallBuilder(net);
        foreach (var ring in rings)
        {
            for (var i = 0; i < ring.Count; i++)
            {
                if (!walls.TryBuild(numbers[ring[i]], numbers[ring[(i + 1) % ring.Count]]))
                    return null;
            }
        }

        triangulation.ImproveAll();
        return triangulation.Inside();
    }

    /// <summary>Three points far around everything.</summary>
    private static List<Point64> OuterTriangle(Paths64 rings)
    {
        var bounds = Clipper.GetBounds(rings);
        var size = Math.Max(bounds.Width, bounds.Height) + 16;
        return
        [
            new Point64(bounds.left - 3 * size, bounds.top - 3 * size),
            new Point64(bounds.right + 5 * size, bounds.top - 3 * size),
            new Point64(bounds.left - 3 * size, bounds.bottom + 5 * size),
        ];
    }

    private void Insert(int point)
    {
        var (first, second, third) = _net.Split(Locate(point), point);
        Span<int> sides = [first, second, third];
        foreach (var side in sides)
        {
            if (_net.Side(_net.From(side), _net.To(side), point) != 0)
            {
                _suspects.Push(side);
                continue;
            }

            // The point lies on this side: the flat triangle between them goes.
            var twin = _net.Twin(side);
            _net.Flip(side);
            _suspects.Push(TriangleNet.Previous(side));
            _suspects.Push(TriangleNet.Next(twin));
        }

        while (_suspects.TryPop(out var side))
        {
            var twin = _net.Twin(side);
            if (twin == TriangleNet.None || _net.Opposite(side) != point || !IsInCircle(side, _net.Opposite(twin)))
                continue;

            _net.Flip(side);
            _suspects.Push(TriangleNet.Previous(side));
            _suspects.Push(TriangleNet.Next(twin));
        }

        _lastTriangle = first;
    }

    /// <summary>Walks toward the point from where the last one went in.</summary>
    private int Locate(int point)
    {
        var triangle = _lastTriangle;
        for (var step = 0; ; step++)
        {
            var way = TriangleNet.None;
            for (var i = 0; i < 3 && way == TriangleNet.None; i++)
            {
                var edge = triangle + (step + i) % 3; // another side first each time: the walk can't run in circles
                if (_net.Side(_net.From(edge), _net.To(edge), point) < 0)
                    way = _net.Twin(edge);
            }

            if (way == TriangleNet.None)
                return triangle;
            triangle = way / 3 * 3;
        }
    }

    /// <summary>Turns sides until no triangle has a foreign corner in its circle. That avoids slivers.</summary>
    private void ImproveAll()
    {
        for (var edge = 0; edge < _net.EdgeCount; edge++)
            _suspects.Push(edge);

        while (_suspects.TryPop(out var edge))
        {
            var twin = _net.Twin(edge);
            if (twin == TriangleNet.None || _net.IsWall(edge))
                continue;

            int a = _net.From(edge), b = _net.To(edge), c = _net.Opposite(edge), d = _net.Opposite(twin);
            if (!IsInCircle(edge, d) || _net.Side(d, b, c) <= 0 || _net.Side(c, a, d) <= 0)
                continue;

            _net.Flip(edge);
            _suspects.Push(TriangleNet.Next(edge));
            _suspects.Push(TriangleNet.Previous(edge));
            _suspects.Push(TriangleNet.Next(twin));
            _suspects.Push(TriangleNet.Previous(twin));
        }
    }

    /// <summary>Whether a point lies in the circle around the edge's triangle. In doubt it does not, so that flipping always ends.</summary>
    private bool IsInCircle(int edge, int point)
    {
        var center = _net.Place(point);
        var (ax, ay, a) = From(_net.Place(_net.From(edge)));
        var (bx, by, b) = From(_net.Place(_net.To(edge)));
        var (cx, cy, c) = From(_net.Place(_net.Opposite(edge)));
        var first = ax * (by * c - cy * b);
        var second = ay * (bx * c - cx * b);
        var third = a * (bx * cy - cx * by);
        var doubt = 1e-12 * (Math.Abs(first) + Math.Abs(second) + a * (Math.Abs(bx * cy) + Math.Abs(cx * by)));
        return first - second + third > doubt;

        (double X, double Y, double Squared) From(Point64 place)
        {
            double x = place.X - center.X, y = place.Y - center.Y;
            return (x, y, x * x + y * y);
        }
    }

    /// <summary>Floods the net from outside and keeps the triangles around which the rings wind.</summary>
    private List<Point64> Inside()
    {
        var winding = new int?[_net.EdgeCount / 3];
        var outside = _net.AnyEdgeFrom(0) / 3;
        winding[outside] = 0;
        _suspects.Push(outside);
        while (_suspects.TryPop(out var triangle))
        {
            for (var edge = triangle * 3; edge < triangle * 3 + 3; edge++)
            {
                var twin = _net.Twin(edge);
                if (twin == TriangleNet.None || winding[twin / 3] is not null)
                    continue;
                winding[twin / 3] = winding[triangle] - _net.Winding(edge);
                _suspects.Push(twin / 3);
            }
        }

        var corners = new List<Point64>();
        for (var edge = 0; edge < _net.EdgeCount; edge++)
        {
            if (winding[edge / 3] != 0)
                corners.Add(_net.Place(_net.From(edge)));
        }

        return corners;
    }
}
