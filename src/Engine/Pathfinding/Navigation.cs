namespace Velmoor.Engine.Pathfinding;

/// <summary>Asks about walkable ground: what is near, what is in the way, how to get there.</summary>
/// <remarks>Masks of <see cref="NavAreas"/> pick the kinds of ground; an agent type picks the surfaces made for it.</remarks>
public static class Navigation
{
    public const int AnyAgentType = -1;

    [ThreadStatic] private static NavWorld? _world;

    internal static NavWorld World => _world ??= new NavWorld();

    /// <summary>The walkable point nearest to a place, if there is one within some metres.</summary>
    public static bool Sample(Vector3 point, float within, out NavPoint nearest, int areas = NavAreas.All, int agentType = AnyAgentType) =>
        World.FindNearest(point, within, areas, agentType, out nearest) is not null;

    /// <summary>Whether the straight way between two points leaves the ground. The border is where it does, else the end.</summary>
    public static bool RayCast(Vector3 from, Vector3 to, out Vector3 border, int areas = NavAreas.All, int agentType = AnyAgentType)
    {
        border = from;
        return FindGround(from, areas, agentType, out var start) is not { } surface || surface.IsBlocked(start, to, areas, out border);
    }

    /// <summary>Finds the way between two points. False when the start is off the ground; else the status tells how far it leads.</summary>
    public static bool FindPath(Vector3 from, Vector3 to, NavPath path, int areas = NavAreas.All, int agentType = AnyAgentType)
    {
        path.Clear();
        FindGround(from, areas, agentType, out var start)?.FindPath(start, to, areas, path);
        return path.Status != NavPathStatus.Invalid;
    }

    /// <summary>The ground that someone at a point stands on, and where on it. Null when it is too far away.</summary>
    internal static NavSurface? FindGround(Vector3 point, int areas, int agentType, out NavPoint standing)
    {
        const float reach = 2f; // metres: who is caught by a closing barrier must still get out
        return World.FindNearest(point, reach, areas, agentType, out standing);
    }
}
