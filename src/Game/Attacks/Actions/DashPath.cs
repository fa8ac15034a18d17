using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>Lays a straight, level dash toward a target, and cuts it short at walls and at the edge of the ground.</summary>
internal static class DashPath
{
    private const float Shortest = 0.05f;
    private const float WallGap = 0.1f;
    private const float EdgeGap = 0.05f;

    /// <returns>Where it ends; null when there is no room for it.</returns>
    public static Vector3? TryBuildDash(StylizedAnimationState_DashAttack dash, CharacterActor runner, GameActor target)
    {
        var (start, agent) = (dash.Transform.Position, runner.Agent);
        var offset = (target.Transform.Position - start).Flat();
        if (offset.LengthSquared() <= float.Epsilon)
        {
            dash.Trace?.Invoke("TryBuildDash failed: target direction magnitude is zero.");
            return null;
        }

        var stopDistance = agent.Radius + ((target as CharacterActor)?.Agent.Radius ?? 0f) + dash.TargetSeparationPadding;
        var travel = dash.DashDistance > 0f ? dash.DashDistance : MathF.Max(offset.Length() - stopDistance, 0f);
        if (travel <= Shortest)
        {
            dash.Trace?.Invoke($"TryBuildDash failed: travelDistance too short ({travel}). directionMagnitude={offset.Length()}, stopDistance={stopDistance}");
            return null;
        }

        var direction = offset.Normalized();
        if (Clip(dash.Transform, agent, direction, travel) is not { } clipped)
        {
            dash.Trace?.Invoke("TryBuildDash failed: NavMesh raycast safeDirection magnitude is zero.");
            return null;
        }

        var destination = NavmeshUltility.GetClosestNavMeshPoint(agent, clipped);
        var way = (destination - start).Flat();
        if (way.Length() <= Shortest || Vector3.Dot(way, direction) <= 0f) // a wall that is nearer than the gap would send it backward
        {
            dash.Trace?.Invoke($"TryBuildDash failed: adjusted destination too close after navmesh clamp. destination={destination}");
            return null;
        }

        destination = start + way;
        var pathLength = agent.IsOnMesh ? NavmeshUltility.GetNavmeshPathLength(agent, destination) : (float?)null;
        if (pathLength is float.PositiveInfinity)
        {
            dash.Trace?.Invoke($"TryBuildDash failed: navmeshPathLength is Infinity after navmesh clamp. destination={destination}");
            return null;
        }

        dash.Trace?.Invoke($"TryBuildDash success: destination={destination}, requestedTravelDistance={travel}, adjustedTravelDistance={way.Length()}"
            + (pathLength is null ? "" : $", navmeshPathLength={pathLength}"));
        return destination;
    }

    /// <returns>Null when the ground ends right where it begins.</returns>
    private static Vector3? Clip(Transform from, NavAgent agent, Vector3 direction, float travel)
    {
        var (isBlocked, wall) = NavmeshUltility.IsBlockedByWall(from, direction, travel);
        var destination = isBlocked ? wall - direction * (agent.Radius + WallGap) : from.Position + direction * travel;
        if (!agent.IsOnMesh || !Navigation.RayCast(from.Position, destination, out var edge, agent.Areas, agent.AgentType))
            return destination;
        return (edge - from.Position).Flat().LengthSquared() > float.Epsilon ? edge - direction * (agent.Radius + EdgeGap) : null;
    }
}
