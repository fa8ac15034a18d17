using Velmoor.Engine.Collisions;
using Velmoor.Engine.Pathfinding;

namespace QV.CharacterActors;

/// <summary>Knows how far a character can dash and where it can be put down.</summary>
public static class CharacterNavigation
{
    private const float SurfaceRaycastHeight = 10f;
    private const float SurfaceRaycastDistance = 20f;
    private const float DefaultNavMeshSampleRadius = 10f;
    private const float DashSampleRadius = 0.5f;
    private const float DashBoundaryInset = 0.05f;

    [ThreadStatic] private static int? _groundMask;

    /// <summary>Layers that stop a dash. None as long as nobody sets it.</summary>
    [field: ThreadStatic]
    public static int WallMask { get; set; }

    /// <summary>Layers that one can stand on.</summary>
    public static int GroundMask
    {
        get => _groundMask ?? Layers.All;
        set => _groundMask = value;
    }

    /// <summary>Layers that lie under places where nobody can stand.</summary>
    [field: ThreadStatic]
    public static int DeadspaceMask { get; set; }

    /// <summary>Whether a wall is in the way, and a point one metre before it.</summary>
    public static (bool IsBlocked, Vector3 StopPoint) IsBlockedByWall(Transform character, Vector3 direction, float distance) =>
        FindWall(character, direction, distance) is { } wall ? (true, wall - direction.Normalized()) : (false, Vector3.Zero);

    /// <summary>Where the character would meet a wall, at chest height.</summary>
    public static Vector3? FindWall(Transform character, Vector3 direction, float distance)
    {
        const float radius = 0.2f;
        var start = character.Position - 0.5f * direction.Normalized() + 1.5f * Vector3.UnitY;
        return Physics.SphereCast(start, radius, direction, out var hit, distance, WallMask) ? hit.Point : null;
    }

    /// <summary>The farthest point on the straight way to a place that can be reached without leaving the ground.</summary>
    public static bool TryGetStraightDashDestination(Vector3 start, Vector3 requestedEnd, NavAgent? agent, out Vector3 safeEnd)
    {
        safeEnd = start;
        if (agent is not { IsOnMesh: true } || !IsFinite(start) || !IsFinite(requestedEnd) || !SampleForDash(start, agent, out var from))
            return false;

        var isEndOnGround = SampleForDash(requestedEnd, agent, out var end);
        if (Navigation.RayCast(from, isEndOnGround ? end : requestedEnd, out var border, agent.Areas, agent.AgentType))
        {
            var back = (from - border).Flat();
            end = border + back.Normalized() * MathF.Min(0.5f * back.Length(), DashBoundaryInset);
        }
        else if (!isEndOnGround)
        {
            return false;
        }

        if (!SampleForDash(end, agent, out var safe) || Navigation.RayCast(from, safe, out _, agent.Areas, agent.AgentType))
            return false;
        safeEnd = safe;
        return true;
    }

    /// <summary>Where a character that has left the ground can be put back.</summary>
    public static bool TryGetDashRecoveryPosition(Vector3 position, NavAgent? agent, out Vector3 safePosition)
    {
        safePosition = position;
        return agent.Exists() && IsFinite(position) && SampleForDash(position, agent, out safePosition);
    }

    /// <summary>The walkable point nearest to what lies below a place, else to the place itself.</summary>
    public static bool TryGetClosestNavMeshPoint(Vector3 targetPosition, NavAgent? agent, float sampleRadius, out Vector3 navMeshPosition)
    {
        navMeshPosition = targetPosition;
        if (!agent.Exists())
            return false;
        var above = targetPosition + SurfaceRaycastHeight * Vector3.UnitY;
        var isAboveGround = Physics.RayCast(above, -Vector3.UnitY, out var hit, SurfaceRaycastDistance);
        return (isAboveGround && Sample(hit.Point, sampleRadius, agent, out navMeshPosition))
            || Sample(targetPosition, sampleRadius, agent, out navMeshPosition);
    }

    /// <summary>The same within ten metres. Where there is none, it is the place itself.</summary>
    public static Vector3 GetClosestNavMeshPoint(Vector3 targetPosition, NavAgent? agent)
    {
        if (!agent.Exists())
            Log.Error("NavMeshAgent is null. Cannot find closest NavMesh point.");
        else if (TryGetClosestNavMeshPoint(targetPosition, agent, DefaultNavMeshSampleRadius, out var found))
            return found;
        else
            WarnOfNoMesh(targetPosition, agent);
        return targetPosition;
    }

    /// <summary>What lies under a place, or the place itself over nothing.</summary>
    public static Vector3 TopRayCastPoint(Vector3 origin)
    {
        var above = origin + 100f * Vector3.UnitY;
        if (Physics.RayCast(above, -Vector3.UnitY, out var ground, layers: GroundMask))
            return ground.Point;
        if (!Physics.RayCast(above, -Vector3.UnitY, out var deadspace, layers: DeadspaceMask))
            return origin;
        Log.Info("HIT DEAD SPACE");
        return deadspace.Point;
    }

    /// <summary>A point near a place on which this agent may stand.</summary>
    public static Vector3 GetAgentQueryPoint(Vector3 point, NavAgent agent)
    {
        if (!Navigation.Sample(point, DefaultNavMeshSampleRadius, out var nearest))
            return TopRayCastPoint(agent.Transform.Position);
        if ((nearest.Area & agent.Areas) != 0)
            return nearest.Position;
        const float widerRadius = 30f;
        return Navigation.Sample(point, widerRadius, out var allowed, agent.Areas) ? allowed.Position : agent.Transform.Position;
    }

    private static void WarnOfNoMesh(Vector3 position, NavAgent agent) => Log.Warning(
        $"No valid NavMesh point found near {position} for agent type {agent.AgentType}. Returning targetPosition as fallback.", agent);

    private static bool SampleForDash(Vector3 point, NavAgent agent, out Vector3 nearest) =>
        Sample(point, Math.Clamp(agent.Radius, DashBoundaryInset, DashSampleRadius), agent, out nearest);

    /// <summary>Leaves the point as it is when there is no ground within reach.</summary>
    private static bool Sample(Vector3 point, float within, NavAgent agent, out Vector3 nearest)
    {
        var isFound = Navigation.Sample(point, MathF.Max(within, 0f), out var found, agent.Areas, agent.AgentType);
        nearest = isFound ? found.Position : point;
        return isFound;
    }

    private static bool IsFinite(Vector3 point) => float.IsFinite(point.X) && float.IsFinite(point.Y) && float.IsFinite(point.Z);
}
