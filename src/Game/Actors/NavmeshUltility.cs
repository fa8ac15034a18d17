using QV.CharacterActors;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Actors;

/// <summary>Finds places on walkable ground for spawns, drops, warps and dashes, and measures the ways between them.</summary>
public static class NavmeshUltility
{
    public const string LayerMaskGround = "Navmesh";
    public const string LayerMaskWall = "Wall";
    public const string LayerMaskDeadspace = "Deadspace";

    private const float Near = 10f; // how far away ground still counts as being at a place
    private const float ChestHeight = 1.5f;
    private const int RingTries = 10;

    private static readonly int Walls = Layers.Mask(LayerMaskWall);

    [field: ThreadStatic]
    private static NavPath Scratch => field ??= new NavPath();

    public static float GetPathLength(NavPath? path) => path is { Corners.Count: > 1 } ? path.Length : 0f;

    /// <summary>How far the agent has to walk; infinite when it can't get there.</summary>
    public static float GetNavmeshPathLength(NavAgent agent, Vector3 destination) =>
        IsPointReachable(agent, destination) ? GetPathLength(Scratch) : float.PositiveInfinity;

    /// <summary>How far the agent can walk toward a place, also when the way ends short of it. False off the ground.</summary>
    public static bool TryMeasureWayToward(NavAgent agent, Vector3 destination, out float length)
    {
        var hasWay = agent.CalculatePath(destination, Scratch);
        length = GetPathLength(Scratch);
        return hasWay;
    }

    public static bool IsPointReachable(NavAgent agent, Vector3 point) =>
        agent.CalculatePath(point, Scratch) && Scratch.Status == NavPathStatus.Complete;

    /// <summary>The walkable point below or beside a place. Without any within ten metres it is the place itself.</summary>
    public static Vector3 GetClosestNavMeshPoint(NavAgent? agent, Vector3 target) => CharacterNavigation.GetClosestNavMeshPoint(target, agent);

    /// <param name="agent">Keeps the point on ground where this one may walk. Without one any point of the ring will do.</param>
    public static Vector3 GenerateRandomPointAroundDonut(NavAgent? agent, Vector3 center, float innerRadius, float outerRadius)
    {
        if (!agent.Exists())
            return center + RandomDirection() * Dice.Range(innerRadius, outerRadius);

        for (var i = 0; i < RingTries; i++)
        {
            var point = center + RandomDirection() * Dice.Range(innerRadius, outerRadius);
            if (!Navigation.Sample(point, outerRadius, out var found, agent.Areas))
                continue;

            var distance = (found.Position - center).Flat().Length();
            if (distance >= innerRadius && distance <= outerRadius)
                return found.Position;
        }

        Log.Warning($"No valid NavMesh point found in the ring after {RingTries} attempts. Returning the point at the inner radius.");
        var inner = center + RandomDirection() * innerRadius;
        return Navigation.Sample(inner, outerRadius, out var nearest, agent.Areas) ? nearest.Position : inner;
    }

    public static (bool IsBlocked, Vector3 HitPoint) IsBlockedByWall(Transform character, Vector3 direction, float distance) =>
        CharacterNavigation.FindWall(character, direction, distance) is { } wall ? (true, wall) : (false, Vector3.Zero);

    /// <summary>The ground under a place, or the place itself over nothing.</summary>
    public static Vector3 TopRayCastPoint(Vector3 origin) => CharacterNavigation.TopRayCastPoint(origin);

    /// <summary>A point near a place on which this agent may stand.</summary>
    public static Vector3 GetAgentQueryPoint(NavAgent agent, Vector3 point) => CharacterNavigation.GetAgentQueryPoint(point, agent);

    public static bool IsValidNavmeshPoint(Vector3 point, NavAgent agent) =>
        Physics.RayCast(point, -Vector3.UnitY, out var below, layers: Layers.All)
        && Navigation.Sample(below.Point, Near, out _, agent.Areas, agent.AgentType);

    /// <summary>Where a push would put the agent down.</summary>
    public static Vector3 KnockBack(NavAgent agent, Vector3 direction, float distance) =>
        GetClosestNavMeshPoint(agent, agent.Transform.Position + direction.Normalized() * distance);

    /// <summary>The ground on top of a cliff, on the way from its foot to a character.</summary>
    public static (Vector3 Point, bool IsFound) FindCliffEdge(Vector3 characterPoint, Vector3 cliffBottom)
    {
        var direction = (characterPoint - cliffBottom).Flat().Normalized();
        return Physics.SphereCast(cliffBottom + Vector3.UnitY, 0.5f, direction, out var hit, 8f, Walls)
            ? (TopRayCastPoint(hit.Point + direction * 1.5f), true)
            : (Vector3.Zero, false);
    }

    /// <summary>Where a wall ahead would stop the agent.</summary>
    public static (Vector3 Point, bool IsHit) IsWallHit(float distance, NavAgent agent)
    {
        var (position, forward) = (agent.Transform.Position, agent.Transform.Forward);
        return Physics.SphereCast(position + Vector3.UnitY * ChestHeight, 0.1f, forward, out var hit, distance, Walls)
            ? (position + forward * (hit.Distance - 0.05f), true)
            : (position, false);
    }

    /// <summary>Any direction on the ground.</summary>
    public static Vector3 RandomDirection()
    {
        var (sin, cos) = MathF.SinCos(Dice.Range(0f, MathF.Tau));
        return new Vector3(cos, 0f, sin);
    }

    [AtStart]
    private static void SetFrameworkLayers()
    {
        CharacterNavigation.WallMask = Walls;
        CharacterNavigation.GroundMask = Layers.Mask(LayerMaskGround);
        CharacterNavigation.DeadspaceMask = Layers.Mask(LayerMaskDeadspace);
    }
}
