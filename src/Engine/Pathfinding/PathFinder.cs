namespace Velmoor.Engine.Pathfinding;

/// <summary>Finds the way from triangle to triangle and pulls it straight. Keeps its memory, so that it allocates nothing.</summary>
internal sealed class PathFinder(NavMesh mesh)
{
    private readonly Visit[] _visits = new Visit[mesh.TriangleCount];
    private readonly PriorityQueue<int, float> _open = new();
    private readonly Funnel _funnel = new();
    private int _search;

    /// <summary>Writes the corners of the way, both ends included. The two triangles must lie on one island.</summary>
    public void Find(Vector2 start, int startTriangle, Vector2 goal, int goalTriangle, Region region, List<Vector2> corners)
    {
        corners.Clear();
        if (!mesh.IsBlocked(startTriangle, start, goal, region, out _))
        {
            corners.Add(start);
            corners.Add(goal);
            return;
        }

        Search(goal, goalTriangle, start, startTriangle, region); // from the goal, so that the visits lead from the start to it
        _funnel.Begin(start);
        for (var triangle = startTriangle; triangle != goalTriangle; triangle = _visits[triangle].CameFrom)
        {
            var side = triangle * 3;
            while (mesh.Neighbour(side) != _visits[triangle].CameFrom)
                side++;
            var (right, left) = mesh.Side(side);
            _funnel.Add(left, right);
        }

        _funnel.Pull(goal, corners);
    }

    private void Search(Vector2 start, int startTriangle, Vector2 goal, int goalTriangle, Region region)
    {
        _search++;
        _open.Clear();
        _visits[startTriangle] = new Visit { Search = _search, Entry = start, CameFrom = NavMesh.None };
        _open.Enqueue(startTriangle, 0f);
        while (_open.TryDequeue(out var triangle, out _) && triangle != goalTriangle)
        {
            ref var here = ref _visits[triangle];
            if (here.IsDone)
                continue;

            here.IsDone = true;
            for (var side = triangle * 3; side < triangle * 3 + 3; side++)
            {
                var neighbour = mesh.Neighbour(side);
                if (!region.IsOpen(neighbour))
                    continue;

                ref var next = ref _visits[neighbour];
                var isKnown = next.Search == _search;
                if (isKnown && next.IsDone)
                    continue;

                // Through the gate where it lies closest to the straight way on.
                var (from, to) = mesh.Side(side);
                var entry = NavMesh.ClosestOnSide(from, to, (here.Entry + goal) * 0.5f);
                var walked = here.Walked + Vector2.Distance(here.Entry, entry);
                if (isKnown && walked >= next.Walked)
                    continue;

                next = new Visit { Search = _search, Entry = entry, Walked = walked, CameFrom = triangle };
                _open.Enqueue(neighbour, walked + Vector2.Distance(entry, goal));
            }
        }
    }

    private struct Visit
    {
        public Vector2 Entry;
        public float Walked;
        public int CameFrom;
        public int Search; // that of an earlier search means: not visited
        public bool IsDone;
    }
}
