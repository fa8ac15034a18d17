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

    internal void Set(NavPathStatus status, List<Vector2> corners, Func<Vector2, float> heightAt)
    {
        Clear();
        Status = status;
        foreach (var corner in corners)
            _corners.Add(new Vector3(corner.X, heightAt(corner), corner.Y));
    }
}
