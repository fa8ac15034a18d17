using System.Runtime.InteropServices;

namespace Velmoor.Engine.Pathfinding;

/// <summary>The corners that stick into the ground, and what can be seen from where. The shortest way turns at no other place.</summary>
internal sealed class GroundCorners
{
    private const float Grazing = 1e-4f; // square metres: rounding must not hide what lies along a wall

    private readonly NavMesh _mesh;
    private readonly int[] _beyond; // for each side of a triangle, the same side as the neighbour sees it; None at a wall
    private readonly List<Corner> _corners = [];
    private readonly List<int> _around = []; // the triangles in which somebody stands who looks around
    private readonly int[] _cornerAt; // for each corner of each triangle, the one of the ground that lies there
    private readonly Vector3[] _onGround; // heights are slow to ask for
    private readonly List<Sight>?[] _seenFrom; // looked for when it is first needed

    public GroundCorners(NavMesh mesh, Region region)
    {
        _mesh = mesh;
        _beyond = [.. Enumerable.Range(0, mesh.TriangleCount * 3).Select(side => region.IsOpen(mesh.Neighbour(side)) ? mesh.Twin(side) : NavMesh.None)];
        _cornerAt = new int[_beyond.Length];
        Array.Fill(_cornerAt, NavMesh.None);
        for (var side = 0; side < _beyond.Length; side++)
        {
            if (_beyond[side] == NavMesh.None && region.IsOpen(side / 3))
                AddCorner(side);
        }

        _seenFrom = new List<Sight>?[_corners.Count];
        _onGround = [.. _corners.Select(corner => mesh.OnGround(corner.Place))];
    }

    public int Count => _corners.Count;

    public Vector2 Place(int corner) => _corners[corner].Place;
    public Vector3 OnGround(int corner) => _onGround[corner];

    /// <summary>The corners to which one can walk straight from another, and turn at both.</summary>
    public ReadOnlySpan<Sight> SeenFrom(int corner) => CollectionsMarshal.AsSpan(_seenFrom[corner] ??= LookFrom(corner));

    /// <summary>Collects the corners to which one can walk straight from a point, and turn there.</summary>
    public void LookAround(NavPoint point, List<Sight> seen)
    {
        var place = point.Place;
        seen.Clear();
        var view = new View(this, place, seen);
        _around.Clear();
        _around.Add(point.Triangle);
        for (var i = 0; i < _around.Count; i++)
        {
            for (var side = _around[i] * 3; side < _around[i] * 3 + 3; side++)
            {
                var (from, to) = _mesh.Side(side);
                view.Add(side); // also the corner beside which he stands
                if (NavMesh.IsBeyond(to, from, place))
                    view.Open(side);
                else if (_beyond[side] != NavMesh.None && !_around.Contains(_beyond[side] / 3))
                    _around.Add(_beyond[side] / 3); // the place is on this side, and so in both triangles
            }
        }
    }

    private List<Sight> LookFrom(int corner)
    {
        var seen = new List<Sight>();
        var view = new View(this, Place(corner), seen);
        for (var side = _corners[corner].Wall; side != NavMesh.None; side = NextAround(side))
            view.Open(TriangleNet.Next(side));
        seen.RemoveAll(sight => sight.Corner == corner || !CanTurn(corner, Place(sight.Corner)));
        return seen;
    }

    /// <summary>Takes the corner from which a wall begins, if the ground there is more than half a circle.</summary>
    private void AddCorner(int wall)
    {
        var last = wall;
        for (var side = wall; side != NavMesh.None; side = NextAround(side))
            last = side;

        var (place, after) = _mesh.Side(wall);
        var before = _mesh.Side(TriangleNet.Previous(last)).From;
        if (NavMesh.Cross(place - before, after - place) >= 0f)
            return;

        for (var side = wall; side != NavMesh.None; side = NextAround(side))
            _cornerAt[side] = _corners.Count;

        _corners.Add(new Corner(place, AtMostOneMetre(before - place), AtMostOneMetre(after - place), wall));
    }

    /// <summary>Rounding must not count for more along a long wall.</summary>
    private static Vector2 AtMostOneMetre(Vector2 wall) => wall / MathF.Max(wall.Length(), 1f);

    /// <summary>Of the sides that begin at one corner, the next counter-clockwise; None after the last.</summary>
    private int NextAround(int side) => _beyond[TriangleNet.Previous(side)];

    /// <summary>Whether a string from a place could lie around the corner: both walls are on the same side of it.</summary>
    private bool CanTurn(int corner, Vector2 from)
    {
        var (place, before, after, _) = _corners[corner];
        float one = NavMesh.Cross(place - from, before), other = NavMesh.Cross(place - from, after);
        return (one >= -Grazing && other >= -Grazing) || (one <= Grazing && other <= Grazing);
    }

    public readonly record struct Sight(int Corner, float Distance);

    /// <param name="Before">The wall that ends here, seen from here; at most one metre of it.</param>
    /// <param name="After">The same of the wall that begins here.</param>
    /// <param name="Wall">The side of a triangle that is this wall.</param>
    private readonly record struct Corner(Vector2 Place, Vector2 Before, Vector2 After, int Wall);

    /// <summary>Follows the light from an eye through the sides of triangles.</summary>
    private readonly struct View(GroundCorners corners, Vector2 eye, List<Sight> seen)
    {
        private readonly NavMesh _mesh = corners._mesh;

        /// <summary>Looks through one side, between its two ends.</summary>
        public void Open(int side)
        {
            var (right, left) = _mesh.Side(side);
            Add(side);
            Add(TriangleNet.Next(side));
            Follow(side, left, right);
        }

        private void Follow(int side, Vector2 left, Vector2 right)
        {
            // Behind each side lies a triangle. Its far corner is to the left of what the eye can see, to the right of it, or amid it.
            while (corners._beyond[side] is var entry && entry != NavMesh.None)
            {
                var (toRight, toLeft) = (TriangleNet.Next(entry), TriangleNet.Previous(entry));
                var corner = _mesh.Corner(toLeft);
                var beyondLeft = NavMesh.Cross(left - eye, corner - eye);
                var beyondRight = NavMesh.Cross(corner - eye, right - eye);
                if (beyondLeft <= Grazing && beyondRight <= Grazing)
                    Add(toLeft);

                if (beyondLeft >= 0f)
                {
                    side = toRight;
                }
                else if (beyondRight >= 0f)
                {
                    side = toLeft;
                }
                else
                {
                    Follow(toRight, corner, right);
                    (side, right) = (toLeft, corner);
                }
            }
        }

        public void Add(int triangleCorner)
        {
            var corner = corners._cornerAt[triangleCorner];
            if (corner != NavMesh.None && corners.CanTurn(corner, eye))
                seen.Add(new Sight(corner, Vector2.Distance(eye, corners.Place(corner))));
        }
    }
}
