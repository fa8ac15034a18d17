namespace Velmoor.Engine.Pathfinding;

/// <summary>All walkable ground in play, and the barriers on it.</summary>
internal sealed class NavWorld
{
    private readonly List<NavSurface> _surfaces = [];
    private int _changes;

    public List<NavObstacle> Obstacles { get; } = [];

    /// <summary>A number that no ground has had before.</summary>
    public int NextVersion() => ++_changes;

    public void Add(NavSurface surface) => _surfaces.Add(surface);
    public void Remove(NavSurface surface) => _surfaces.Remove(surface);

    public void Add(NavObstacle obstacle)
    {
        Obstacles.Add(obstacle);
        RebuildAll();
    }

    public void Remove(NavObstacle obstacle)
    {
        Obstacles.Remove(obstacle);
        RebuildAll();
    }

    /// <summary>The surface that comes closest to a point, and the point on it.</summary>
    public NavSurface? FindNearest(Vector3 point, float within, int areas, int agentType, out NavPoint nearest)
    {
        nearest = default;
        NavSurface? closest = null;
        foreach (var surface in _surfaces)
        {
            var isForIt = agentType == Navigation.AnyAgentType || agentType == surface.AgentType;
            if (!isForIt || !surface.ActiveAndEnabled || !surface.TryFindNearest(point, within, areas, out var found))
                continue;
            within = surface.DistanceTo(found, point);
            nearest = found;
            closest = surface;
        }

        return closest;
    }

    private void RebuildAll()
    {
        foreach (var surface in _surfaces)
            surface.Rebuild();
    }
}
