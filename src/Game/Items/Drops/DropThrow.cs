using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Items.Drops;

/// <summary>How a drop is thrown: to the left or right of the hero, where it is seen and can be walked to.</summary>
public sealed record DropThrow
{
    private const int ScatterLandingAttempts = 12;
    private const float LandingSearchRadius = 1f;
    private const float OriginSearchRadius = 3f;
    private const float Clearance = 0.7f; // two things in one place look like a creature

    [ThreadStatic] private static NavPath? _path;

    public float Duration { get; init; } = 0.45f;
    public float JumpPower { get; init; } = 4.5f;

    /// <summary>The least and the most that it flies sideways.</summary>
    public Vector2 ScatterRadius { get; init; } = new(1.25f, 2.5f);
    public float PositionJitter { get; init; } = 0.6f;
    public float MinLateralDistanceFromPlayer { get; init; } = 2.75f;

    public Vector3 FindLanding(Vector3 origin, float oneRadius, float otherRadius)
    {
        var least = MathF.Max(0f, MathF.Min(oneRadius, otherRadius));
        var most = MathF.Max(least, MathF.Max(oneRadius, otherRadius));
        var agent = DropItem.Leader?.Find<NavAgent>();
        Vector3? crowded = null;
        for (var i = 0; i < ScatterLandingAttempts; i++)
        {
            if (FindReachable(DrawCandidate(origin, least, most), LandingSearchRadius, agent) is not { } spot)
                continue;
            if (!DropItem.IsAnyWaitingNear(spot, Clearance))
                return spot;
            crowded ??= spot;
        }

        return crowded ?? FindReachable(origin, OriginSearchRadius, agent) ?? (agent is { IsOnMesh: true } ? agent.Transform.Position : origin);
    }

    private Vector3 DrawCandidate(Vector3 origin, float least, float most)
    {
        var right = (Camera.Main?.Transform.Right ?? Vector3.Zero).Flat().Normalized();
        if (right == Vector3.Zero)
            return origin + Vector3.Transform(Vector3.UnitZ, Angle.AroundUp(Dice.Range(0f, 360f))) * Dice.Range(least, most);

        var side = Dice.Value < 0.5f ? -1f : 1f;
        var distance = Dice.Range(least, most);
        if (DropItem.Leader is { } leader)
        {
            var beside = Vector3.Dot(origin - leader.Transform.Position, right);
            if (MathF.Abs(beside) > 0.1f)
                side = MathF.Sign(beside); // away from the hero
            var wanted = MinLateralDistanceFromPlayer + Dice.Range(0f, MathF.Max(PositionJitter, most - least));
            distance += MathF.Max(0f, wanted - MathF.Abs(beside + side * distance));
        }

        return origin + right * (side * distance) + Vector3.Cross(Vector3.UnitY, right) * Dice.Range(-PositionJitter, PositionJitter);
    }

    private static Vector3? FindReachable(Vector3 point, float radius, NavAgent? agent)
    {
        if (!Navigation.Sample(point, radius, out var hit, agent?.Areas ?? NavAreas.All, agent?.AgentType ?? Navigation.AnyAgentType))
            return null;

        _path ??= new NavPath();
        var isReachable = agent is not { IsOnMesh: true } || (agent.CalculatePath(hit.Position, _path) && _path.Status == NavPathStatus.Complete);
        return isReachable ? hit.Position : null;
    }
}
