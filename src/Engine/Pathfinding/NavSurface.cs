using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Pathfinding;

/// <summary>The walkable ground of an area, made from outlines. Agents near it find it as soon as it is in play.</summary>
/// <remarks>All outlines are corners as x and z of the world. After changing one of them in play, call <see cref="Rebuild"/>.</remarks>
public sealed class NavSurface : Component
{
    private const float SameSpot = 1f; // a goal inside a chest or barrel is reached by standing beside it

    private NavMesh? _mesh;
    private bool _isBuilt;

    public List<Vector2[]> Ground { get; set; } = [];
    public List<Vector2[]> Obstacles { get; set; } = [];
    public List<NavZone> Zones { get; set; } = [];

    /// <summary>The height of the ground above a place, given as x and z of the world.</summary>
    public Func<Vector2, float> HeightAt { get; set; } = static _ => 0f;

    /// <summary>How far agents keep from walls.</summary>
    public float AgentRadius { get; set; } = 0.4f;

    /// <summary>Which agents it is for.</summary>
    public int AgentType { get; set; }

    /// <summary>Another one whenever the ground has changed, and no two surfaces share one.</summary>
    internal int Version { get; private set; }

    internal NavMesh? Mesh
    {
        get
        {
            if (!_isBuilt)
                Build();
            return _mesh;
        }
    }

    protected override void OnActivated()
    {
        Rebuild();
        Navigation.World.Add(this);
    }

    protected override void OnDeactivated() => Navigation.World.Remove(this);

    /// <summary>Takes changed outlines and obstacles into account.</summary>
    public void Rebuild()
    {
        _isBuilt = false;
        Version = Navigation.World.NextVersion();
    }

    internal bool TryFindNearest(Vector3 point, float within, int areas, out NavPoint nearest)
    {
        nearest = default;
        if (Mesh is not { } mesh)
            return false;

        var triangle = mesh.Nearest(point.XZ(), mesh.RegionOf(areas), out var found, within: within);
        if (triangle == NavMesh.None)
            return false;

        nearest = mesh.PointAt(found, triangle);
        return DistanceTo(nearest, point) <= within;
    }

    /// <summary>From a point, whose height counts from the ground below it.</summary>
    internal float DistanceTo(NavPoint spot, Vector3 point)
    {
        var way = spot.Position - point;
        var ground = way is { X: 0f, Z: 0f } ? spot.Position.Y : HeightAt(point.XZ());
        return (way with { Y = point.Y - ground }).Length();
    }

    /// <summary>Whether the straight way leaves the ground, and where.</summary>
    internal bool IsBlocked(NavPoint from, Vector3 to, int areas, out Vector3 border)
    {
        var isBlocked = _mesh!.IsBlocked(from, to.XZ(), _mesh.RegionOf(areas), out var end);
        border = _mesh.OnGround(end);
        return isBlocked;
    }

    internal void FindPath(NavPoint from, Vector3 to, int areas, NavPath path)
    {
        // Where no way leads to the goal, go as close as the start's island comes.
        var region = _mesh!.RegionOf(areas);
        var triangle = _mesh.Nearest(to.XZ(), region, out var end, region.IslandOf(from.Triangle));
        var missing = Vector2.Distance(end, to.XZ());
        var isThere = missing == 0f || (missing <= SameSpot && _mesh.Find(to.XZ(), region) == NavMesh.None);
        region.Paths.Find(from, _mesh.PointAt(end, triangle), path.Begin(isThere ? NavPathStatus.Complete : NavPathStatus.Partial));
    }

    /// <summary>Moves along the ground. Whatever would lead off it slides along its border.</summary>
    internal Vector3 Slide(Vector3 from, Vector3 offset, int areas)
    {
        const float stride = 0.3f; // short enough never to end up behind a wall
        if (Mesh is not { } mesh)
            return from;

        var region = mesh.RegionOf(areas);
        var triangle = mesh.Nearest(from.XZ(), region, out var place);
        if (triangle == NavMesh.None)
            return from;

        var island = region.IslandOf(triangle);
        var strides = Math.Max((int)MathF.Ceiling(offset.XZ().Length() / stride), 1);
        for (var i = 0; i < strides; i++)
            mesh.Nearest(place + offset.XZ() / strides, region, out place, island);
        return mesh.OnGround(place);
    }

    private void Build()
    {
        var builder = new NavMeshBuilder(AgentRadius);
        foreach (var outline in Ground)
            builder.AddGround(outline);
        foreach (var outline in Obstacles)
            builder.AddObstacle(outline);
        foreach (var obstacle in Navigation.World.Obstacles)
            builder.AddObstacle(obstacle.Outline);
        foreach (var zone in Zones)
            builder.AddZone(zone.Outline, zone.Area);

        _mesh = Ground.Count == 0 ? null : builder.Build();
        _mesh?.HeightAt = HeightAt;
        _isBuilt = true;
    }
}
