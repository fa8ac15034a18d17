using System.Runtime.InteropServices;

namespace Velmoor.Engine.Pathfinding;

/// <summary>Finds the shortest way, from corner to corner. Keeps its memory, so that it allocates nothing.</summary>
internal sealed class PathFinder
{
    private readonly NavMesh _mesh;
    private readonly Region _region;
    private readonly GroundCorners _corners;
    private readonly Visit[] _visits;
    private readonly PriorityQueue<int, float> _open = new();
    private readonly List<GroundCorners.Sight> _seen = [];
    private int _search;
    private int _last; // before the goal on the shortest way so far
    private float _shortest;

    public PathFinder(NavMesh mesh, Region region)
    {
        (_mesh, _region) = (mesh, region);
        _corners = new GroundCorners(mesh, region);
        _visits = new Visit[_corners.Count];
    }

    /// <summary>Writes the corners of the way, both ends included. They must lie on one island.</summary>
    public void Find(NavPoint start, NavPoint goal, List<Vector3> way)
    {
        way.Add(goal.Position);
        if (_mesh.IsBlocked(start, goal.Place, _region, out _))
        {
            for (var corner = Search(start, goal); corner != NavMesh.None; corner = _visits[corner].CameFrom)
            {
                if (_corners.Place(corner) != start.Place && _corners.Place(corner) != goal.Place) // who stands on a corner need not walk to it
                    way.Add(_corners.OnGround(corner));
            }
        }

        way.Add(start.Position);
        way.Reverse();
    }

    /// <summary>The last corner before the goal.</summary>
    private int Search(NavPoint start, NavPoint goal)
    {
        _search++;
        _open.Clear();
        (_last, _shortest) = (NavMesh.None, float.PositiveInfinity);
        _corners.LookAround(goal, _seen);
        foreach (var (corner, distance) in _seen)
            _visits[corner] = new Visit { Search = _search, Walked = float.PositiveInfinity, ToGoal = distance };

        _corners.LookAround(start, _seen);
        Reach(CollectionsMarshal.AsSpan(_seen), NavMesh.None, 0f, goal.Place);
        while (_open.TryDequeue(out var corner, out var estimate) && estimate < _shortest)
        {
            ref var here = ref _visits[corner];
            if (here.IsDone)
                continue;

            here.IsDone = true;
            Reach(_corners.SeenFrom(corner), corner, here.Walked, goal.Place);
        }

        return _last;
    }

    private void Reach(ReadOnlySpan<GroundCorners.Sight> seen, int from, float walked, Vector2 goal)
    {
        foreach (var (corner, distance) in seen)
        {
            ref var next = ref _visits[corner];
            if (next.Search != _search)
                next = new Visit { Search = _search, Walked = float.PositiveInfinity, ToGoal = float.PositiveInfinity };
            if (walked + distance >= next.Walked)
                continue;

            (next.Walked, next.CameFrom) = (walked + distance, from);
            if (next.Walked + next.ToGoal < _shortest)
                (_last, _shortest) = (corner, next.Walked + next.ToGoal);

            var estimate = next.Walked + Vector2.Distance(_corners.Place(corner), goal);
            if (estimate < _shortest)
                _open.Enqueue(corner, estimate);
        }
    }

    private struct Visit
    {
        public float Walked;
        public float ToGoal; // infinite when the goal can't be seen from here
        public int CameFrom;
        public int Search; // that of an earlier search means: not visited
        public bool IsDone;
    }
}
