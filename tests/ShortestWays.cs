using System.Numerics;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Tests;

/// <summary>
/// How long the shortest ways over a ground are, found the plain and slow way: every corner that sticks into the ground
/// is tried with every other that it sees.
/// </summary>
internal sealed class ShortestWays
{
    private const float OffTheWall = 0.0002f; // metres: all stand a hair off the walls, so that no way along a wall crosses it

    private readonly List<(Vector2 From, Vector2 To)> _walls = [];
    private readonly List<Vector2> _corners = [];
    private readonly List<(int Corner, float Distance)>[] _seen;

    public ShortestWays(NavMesh mesh)
    {
        for (var side = 0; side < mesh.TriangleCount * 3; side++)
        {
            if (mesh.Neighbour(side) == NavMesh.None)
                _walls.Add(mesh.Side(side));
        }

        var next = _walls.ToLookup(wall => wall.From, wall => wall.To); // two walls where the ground touches itself
        foreach (var (from, corner) in _walls)
        {
            foreach (var to in next[corner])
            {
                var (before, after) = (Vector2.Normalize(corner - from), Vector2.Normalize(to - corner));
                if (NavMesh.Cross(before, after) < 0f) // the ground lies to the left of its walls
                    _corners.Add(corner + Vector2.Normalize(before - after) * OffTheWall);
            }
        }

        _seen = [.. _corners.AsParallel().AsOrdered().Select(FindSeen)];
    }

    public float Measure(Vector2 start, Vector2 goal)
    {
        (start, goal) = (StepOffWalls(start), StepOffWalls(goal));
        if (Sees(start, goal))
            return Vector2.Distance(start, goal);

        var (best, open) = (float.PositiveInfinity, new PriorityQueue<int, float>());
        var toGoal = FindSeen(goal).ToDictionary(seen => seen.Corner, seen => seen.Distance);
        var walked = new float[_corners.Count];
        Array.Fill(walked, float.PositiveInfinity);
        Reach(FindSeen(start), 0f);
        while (open.TryDequeue(out var corner, out var length) && length < best)
        {
            if (length > walked[corner])
                continue;
            if (toGoal.TryGetValue(corner, out var rest))
                best = MathF.Min(best, length + rest);
            Reach(_seen[corner], length);
        }

        return best;

        void Reach(List<(int Corner, float Distance)> corners, float soFar)
        {
            foreach (var (corner, distance) in corners)
            {
                if (soFar + distance >= walked[corner])
                    continue;
                walked[corner] = soFar + distance;
                open.Enqueue(corner, walked[corner]);
            }
        }
    }

    private Vector2 StepOffWalls(Vector2 place)
    {
        foreach (var (from, to) in _walls)
        {
            if (Vector2.Distance(NavMesh.ClosestOnSide(from, to, place), place) < OffTheWall)
                place += Vector2.Normalize(new Vector2(from.Y - to.Y, to.X - from.X)) * OffTheWall;
        }

        return place;
    }

    private List<(int Corner, float Distance)> FindSeen(Vector2 place) =>
        [.. Enumerable.Range(0, _corners.Count).Where(i => Sees(place, _corners[i])).Select(i => (i, Vector2.Distance(place, _corners[i])))];

    private bool Sees(Vector2 from, Vector2 to)
    {
        foreach (var (start, end) in _walls)
        {
            if (AreApart(from, to, start, end) && AreApart(start, end, from, to))
                return false;
        }

        return true;
    }

    /// <summary>Whether two places lie on different sides of a line. One on the line counts as left of it.</summary>
    private static bool AreApart(Vector2 from, Vector2 to, Vector2 one, Vector2 other) =>
        NavMesh.Cross(to - from, one - from) < 0f != NavMesh.Cross(to - from, other - from) < 0f;
}
