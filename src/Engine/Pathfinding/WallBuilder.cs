namespace Velmoor.Engine.Pathfinding;

/// <summary>Puts the sides of rings into a net of triangles, by turning away what crosses them.</summary>
internal sealed class WallBuilder(TriangleNet net)
{
    private readonly Queue<(int From, int To)> _crossing = new();

    /// <summary>False when the wall would cross another.</summary>
    public bool TryBuild(int from, int to)
    {
        while (from != to)
        {
            if (!TryFindWay(from, to, out var reached))
                return false;

            ClearWay(from, reached);
            var edge = net.FindEdge(from, reached);
            if (edge == TriangleNet.None)
                return false;

            net.MakeWall(edge);
            from = reached;
        }

        return true;
    }

    /// <summary>Collects the edges in the way, up to the goal or to a point that lies exactly on the way.</summary>
    private bool TryFindWay(int from, int to, out int reached)
    {
        _crossing.Clear();
        var edge = FirstInTheWay(from, to, out reached);
        if (reached != TriangleNet.None)
            return true;

        while (edge != TriangleNet.None && !net.IsWall(edge))
        {
            _crossing.Enqueue((net.From(edge), net.To(edge)));
            var twin = net.Twin(edge);
            var corner = net.Opposite(twin);
            var side = corner == to ? 0 : net.Side(from, to, corner);
            if (side == 0)
            {
                reached = corner;
                return true;
            }

            edge = side > 0 ? TriangleNet.Next(twin) : TriangleNet.Previous(twin);
        }

        return false;
    }

    /// <summary>Looks around the start: either an edge leads along the way, or one lies across it.</summary>
    private int FirstInTheWay(int from, int to, out int reached)
    {
        reached = TriangleNet.None;
        var across = TriangleNet.None;
        var first = net.AnyEdgeFrom(from);
        var edge = first;
        do
        {
            var corner = net.To(edge);
            var side = net.Side(from, to, corner);
            if (corner == to || (side == 0 && IsAhead(from, to, corner)))
            {
                reached = corner;
                return TriangleNet.None;
            }

            if (side < 0 && net.Side(from, to, net.Opposite(edge)) > 0)
                across = TriangleNet.Next(edge);
            edge = net.Twin(TriangleNet.Previous(edge));
        }
        while (edge != first);

        return across;
    }

    private bool IsAhead(int from, int to, int point)
    {
        var (start, goal, place) = (net.Place(from), net.Place(to), net.Place(point));
        return (place.X - start.X) * (goal.X - start.X) + (place.Y - start.Y) * (goal.Y - start.Y) > 0;
    }

    private void ClearWay(int from, int to)
    {
        var triesLeft = _crossing.Count * _crossing.Count * 4 + 64;
        while (triesLeft-- > 0 && _crossing.TryDequeue(out var crossing))
        {
            var edge = net.FindEdge(crossing.From, crossing.To);
            int left = net.Opposite(edge), right = net.Opposite(net.Twin(edge));
            if (!Crosses(right, left, crossing.From, crossing.To))
            {
                _crossing.Enqueue(crossing); // the two triangles form a dent: later, when its surroundings have turned
                continue;
            }

            net.Flip(edge);
            if (left != from && left != to && right != from && right != to && Crosses(from, to, left, right))
                _crossing.Enqueue((right, left));
        }
    }

    /// <summary>Whether two points lie on different sides of a line.</summary>
    private bool Crosses(int from, int to, int one, int other)
    {
        long a = net.Side(from, to, one), b = net.Side(from, to, other);
        return (a > 0 && b < 0) || (a < 0 && b > 0);
    }
}
