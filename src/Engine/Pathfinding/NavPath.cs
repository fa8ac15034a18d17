using System.Runtime.InteropServices;

namespace Velmoor.Engine.Pathfinding;

public enum NavPathStatus
{
    /// <summary>There is none: the start is off the ground.</summary>
    Invalid,

    /// <summary>It ends where the ground comes closest to the goal.</summary>
    Partial,

    Complete,
}

/// <summary>A way over the ground. Keep one and fill it again and again: that allocates nothing.</summary>
public sealed class NavPath
{
    private readonly List<Vector3> _corners = [];

    public NavPathStatus Status { get; private set; }

    /// <summary>Start, turns and end.</summary>
    public IReadOnlyList<Vector3> Corners => _corners;

    public float Length => LengthFrom(0);

    /// <summary>
    /// Where somebody near its start heads now: the next turn that is not yet reached. One within a step counts only while the ground
    /// doesn't lead straight to the turn after it.
    /// </summary>
    public Vector3 FindNextFrom(Vector3 place)
    {
        const float step = 0.35f;
        const float sameSpot = 0.02f;
        for (var i = 0; i < _corners.Count; i++)
        {
            var distance = (_corners[i] - place).Flat().Length();
            if (distance > step || (distance > sameSpot && i + 1 < _corners.Count && Navigation.RayCast(place, _corners[i + 1], out _)))
                return _corners[i];
        }

        return place;
    }

    /// <summary>The place that many metres after its start, or its end.</summary>
    public Vector3 PlaceAfter(float metres)
    {
        for (var i = 1; i < _corners.Count; i++)
        {
            var leg = Vector3.Distance(_corners[i - 1], _corners[i]);
            if (leg > metres)
                return Vector3.Lerp(_corners[i - 1], _corners[i], metres / leg);
            metres -= leg;
        }

        return _corners[^1];
    }

    internal float LengthFrom(int corner)
    {
        var length = 0f;
        var corners = CollectionsMarshal.AsSpan(_corners);
        for (var i = corner + 1; i < corners.Length; i++)
            length += Vector3.Distance(corners[i - 1], corners[i]);
        return length;
    }

    internal void Clear()
    {
        Status = NavPathStatus.Invalid;
        _corners.Clear();
    }

    /// <summary>Begins a new one, whose corners are yet to be added.</summary>
    internal List<Vector3> Begin(NavPathStatus status)
    {
        Clear();
        Status = status;
        return _corners;
    }
}
