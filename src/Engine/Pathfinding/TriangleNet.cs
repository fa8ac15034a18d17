using Clipper2Lib;

namespace Velmoor.Engine.Pathfinding;

/// <summary>
/// Triangles that share their sides. Each triangle owns three edges in a row (3t, 3t+1, 3t+2) that run counter-clockwise;
/// an edge's twin is the same side seen from the neighbour.
/// </summary>
internal sealed class TriangleNet
{
    public const int None = -1;

    private readonly Point64[] _points;
    private readonly int[] _anyEdgeFrom;
    private readonly Edge[] _edges;

    public int EdgeCount { get; private set; }

    /// <summary>Begins as one triangle with the corners 0, 1 and 2. Each further point adds two triangles.</summary>
    public TriangleNet(Point64[] points)
    {
        _points = points;
        _anyEdgeFrom = new int[points.Length];
        _edges = new Edge[6 * points.Length];
        AddTriangle(0, 1, 2);
        _edges[0].Twin = _edges[1].Twin = _edges[2].Twin = None;
    }

    public static int Next(int edge) => edge % 3 == 2 ? edge - 2 : edge + 1;
    public static int Previous(int edge) => edge % 3 == 0 ? edge + 2 : edge - 1;

    public Point64 Place(int point) => _points[point];
    public int From(int edge) => _edges[edge].From;
    public int To(int edge) => _edges[Next(edge)].From;
    public int Opposite(int edge) => _edges[Previous(edge)].From;
    public int Twin(int edge) => _edges[edge].Twin;
    public int AnyEdgeFrom(int point) => _anyEdgeFrom[point];
    public bool IsWall(int edge) => _edges[edge].IsWall;

    /// <summary>How much the winding number falls for whoever steps over the edge, out of its triangle.</summary>
    public int Winding(int edge) => _edges[edge].Winding;

    /// <summary>Positive when the third point lies to the left of the way from the first to the second. Exact.</summary>
    public long Side(int from, int to, int point)
    {
        Point64 a = _points[from], b = _points[to], p = _points[point];
        return (b.X - a.X) * (p.Y - a.Y) - (b.Y - a.Y) * (p.X - a.X);
    }

    /// <summary>Cuts a triangle into three around a new point. The old sides then are the edges returned.</summary>
    public (int First, int Second, int Third) Split(int triangle, int point)
    {
        int a = From(triangle), b = From(triangle + 1), c = From(triangle + 2);
        int beyondBc = Twin(triangle + 1), beyondCa = Twin(triangle + 2);
        _edges[triangle + 2].From = point;
        var second = AddTriangle(b, c, point);
        var third = AddTriangle(c, a, point);
        Join(second, beyondBc);
        Join(third, beyondCa);
        Join(triangle + 1, second + 2);
        Join(second + 1, third + 2);
        Join(third + 1, triangle + 2);
        _anyEdgeFrom[a] = triangle;
        return (triangle, second, third);
    }

    /// <summary>Turns the side between two triangles, so that it joins their other two corners.</summary>
    public void Flip(int edge)
    {
        var twin = Twin(edge);
        int next = Next(edge), previous = Previous(edge), twinNext = Next(twin), twinPrevious = Previous(twin);
        Edge ab = _edges[edge], ba = _edges[twin], bc = _edges[next], ca = _edges[previous], ad = _edges[twinNext], db = _edges[twinPrevious];
        int a = ab.From, b = ba.From, c = ca.From, d = db.From;

        _edges[edge] = new Edge { From = d, Twin = twin };
        _edges[twin] = new Edge { From = c, Twin = edge };
        Put(next, ca);
        Put(previous, ad);
        Put(twinNext, db);
        Put(twinPrevious, bc);
        _anyEdgeFrom[a] = previous;
        _anyEdgeFrom[b] = twinPrevious;
        _anyEdgeFrom[c] = twin;
        _anyEdgeFrom[d] = edge;
    }

    public int FindEdge(int from, int to)
    {
        if (from < 3) // the outermost corners have no full ring of triangles to walk around
        {
            var back = FindEdge(to, from);
            return back == None ? None : Twin(back);
        }

        var first = _anyEdgeFrom[from];
        var edge = first;
        do
        {
            if (To(edge) == to)
                return edge;
            edge = Twin(Previous(edge));
        }
        while (edge != first);

        return None;
    }

    /// <summary>Makes an edge part of a ring that has its inside on the left.</summary>
    public void MakeWall(int edge)
    {
        ref var one = ref _edges[edge];
        ref var other = ref _edges[one.Twin];
        one.IsWall = other.IsWall = true;
        one.Winding++;
        other.Winding--;
    }

    private int AddTriangle(int a, int b, int c)
    {
        var first = EdgeCount;
        EdgeCount += 3;
        _edges[first].From = a;
        _edges[first + 1].From = b;
        _edges[first + 2].From = c;
        _anyEdgeFrom[a] = first;
        _anyEdgeFrom[b] = first + 1;
        _anyEdgeFrom[c] = first + 2;
        return first;
    }

    private void Join(int edge, int twin)
    {
        _edges[edge].Twin = twin;
        if (twin != None)
            _edges[twin].Twin = edge;
    }

    private void Put(int at, Edge edge)
    {
        _edges[at] = edge;
        if (edge.Twin != None)
            _edges[edge.Twin].Twin = at;
    }

    private struct Edge
    {
        public int From;
        public int Twin;
        public int Winding;
        public bool IsWall;
    }
}
