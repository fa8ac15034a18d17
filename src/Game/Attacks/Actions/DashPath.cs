using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>Lays a straight, level dash toward a target, and cuts it short at walls and at the edge of the ground.</summary>
internal static class DashPath
{
    private const float Shortest = 0.05f;
    private const float WallGap = 0.1f;
    private const float EdgeGap = 0.05f;
    private const float HeroGap = 0.4f; // from a hero who stands at the very border
    private const float RunUp = 2f;

    /// <summary>Who has no room ahead, because he stands at the edge already, draws back for it.</summary>
    /// <returns>Null when there is no room behind him either.</returns>
    public static (Vector3 Start, Vector3 End)? TryBuildDash(StylizedAnimationState_DashAttack dash, CharacterActor runner, GameActor target)
    {
        var (start, agent) = (dash.Transform.Position, runner.Agent);
        var secondsToTarget = dash.AttackIndicatorFillDuration + dash.SecondsFor((target.Transform.Position - start).Flat().Length());
        var offset = (runner.Foresee(target.Transform, secondsToTarget) - start).Flat();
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
        if (FindEnd(dash, agent, start, direction, travel) is { } end)
            return (start, end);

        Navigation.RayCast(start, start - direction * RunUp, out var behind, agent.Areas, agent.AgentType);
        return FindEnd(dash, agent, behind, direction, travel) is { } endFromThere ? (behind, endFromThere) : null;
    }

    private static Vector3? FindEnd(StylizedAnimationState_DashAttack dash, NavAgent agent, Vector3 start, Vector3 direction, float travel)
    {
        if (Clip(dash.Transform, agent, start, direction, travel) is not { } clipped)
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
    private static Vector3? Clip(Transform runner, NavAgent agent, Vector3 start, Vector3 direction, float travel)
    {
        var (isBlocked, wall) = NavmeshUltility.IsBlockedByWall(runner, direction, travel);
        var destination = isBlocked ? wall - direction * (agent.Radius + WallGap) : start + direction * travel;
        if (!agent.IsOnMesh || !Navigation.RayCast(start, destination, out var edge, agent.Areas, agent.AgentType))
            return destination;
        return (edge - start).Flat().LengthSquared() > float.Epsilon ? edge - direction * GapToBorder(agent) : null;
    }

    /// <summary>So near that it hits a hero who stands at the border, but no part of it hangs over the edge.</summary>
    private static float GapToBorder(NavAgent agent) => MathF.Max(HeroGap, agent.Radius - agent.BorderGap) + EdgeGap;
}
