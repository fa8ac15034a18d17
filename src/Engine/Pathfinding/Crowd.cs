using Velmoor.Engine.Collisions;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Pathfinding;

/// <summary>Walks all agents once a frame and finds them ways around each other.</summary>
internal sealed class Crowd : EngineSystem
{
    private const float LookAheadSeconds = 1f;
    private const float SightRange = 2.5f; // metres
    private const float CostOfStanding = 1.9f; // more than the widest turn, less than walking into somebody
    private const float CostOfChangingSides = 0.75f; // or it would dither between left and right
    private const float MinSpacing = 0.8f; // of the distance at which two touch
    private const float SidestepSpeed = 6f; // metres a second, or whoever walks fast ends up inside others
    private const float SlipAngle = 50f; // degrees
    private const float GoldenAngle = 137.5f;

    /// <summary>The turns that an agent considers, in degrees. It looks to the right first, so two who meet pass each other.</summary>
    private static readonly float[] Turns = [0f, 20f, -20f, 45f, -45f, 75f, -75f, 110f, -110f];

    [ThreadStatic] private static Crowd? _current;

    private readonly SpaceGrid _grid = new();
    private readonly List<NavAgent> _agents = [];
    private readonly List<NavAgent> _walking = [];
    private readonly List<NavAgent> _near = [];
    private NavAgent?[] _bySlot = new NavAgent?[64];

    public static Crowd Current => _current ??= GameHost.Current.Join(new Crowd());

    public override FramePhase Phase => FramePhase.Movement;

    public void Add(NavAgent agent)
    {
        _agents.Add(agent);
        agent.Slot = _grid.Add(agent.Transform.Position, agent.Radius);
        if (agent.Slot >= _bySlot.Length)
            Array.Resize(ref _bySlot, agent.Slot * 2);
        _bySlot[agent.Slot] = agent;
    }

    public void Remove(NavAgent agent)
    {
        _agents.Remove(agent);
        _grid.Remove(agent.Slot);
        _bySlot[agent.Slot] = null;
    }

    /// <summary>The velocity closest to the wanted one that runs into nobody soon.</summary>
    public Vector3 Avoid(NavAgent agent, Vector3 wanted)
    {
        if (!agent.AvoidsOthers)
            return wanted;

        FindThoseInTheWay(agent);
        if (_near.Count == 0)
        {
            agent.LastTurn = 0f;
            return wanted;
        }

        // Who stands may stay there, so it can be better to wait. If all who walk waited for each other, they would be stuck.
        var costOfWaiting = _near.Exists(static other => other.Velocity == Vector3.Zero) ? CostOfStanding : float.PositiveInfinity;
        var (best, bestTurn, leastCost) = (Vector3.Zero, agent.LastTurn, costOfWaiting);
        foreach (var turn in Turns)
        {
            var velocity = Vector3.Transform(wanted, Angle.AroundUp(turn));
            var cost = MathF.Abs(turn) / 90f + (turn * agent.LastTurn < 0f ? CostOfChangingSides : 0f);
            for (var i = 0; i < _near.Count && cost < leastCost; i++)
                cost += Danger(agent, velocity, _near[i]);
            if (cost < leastCost)
                (best, bestTurn, leastCost) = (velocity, turn, cost);
        }

        agent.LastTurn = bestTurn;
        return best;
    }

    protected internal override void Step()
    {
        foreach (var agent in _agents)
            _grid.Move(agent.Slot, agent.Transform.Position, agent.Radius);

        _walking.Clear();
        _walking.AddRange(_agents); // a moved transform may run somebody's hook
        foreach (var agent in _walking)
        {
            if (agent.ActiveAndEnabled)
                agent.Walk(Time.Delta);
            if ((agent.MakesRoom || agent.IsWalking) && agent.ActiveAndEnabled)
                MakeRoom(agent);
        }
    }

    private void MakeRoom(NavAgent agent)
    {
        var (position, away) = (agent.Transform.Position, Vector3.Zero);
        NavAgent? solid = null; // draws back where a wall stops the agent
        foreach (var slot in _grid.Near(position, new Vector3(agent.Radius)))
        {
            var other = _bySlot[slot]!;
            if (other == agent || !other.AvoidsOthers || (other.AvoidancePriority != agent.AvoidancePriority && !other.IsSolid))
                continue;

            var apart = (position - other.Transform.Position).Flat();
            var depth = (agent.Radius + other.Radius) * MinSpacing - apart.Length();
            if (depth <= 0f)
                continue;
            var way = apart.LengthSquared() > 1e-4f
                ? apart.Normalized()
                : Vector3.Transform(Vector3.UnitZ, Angle.AroundUp(agent.Slot * GoldenAngle)); // of several on one spot, each has its own
            if (agent.IsWalking && other.IsWalking)
                way = Vector3.Transform(way, Angle.AroundUp(SlipAngle)); // two who push against each other slip past
            away += depth * way;
            if (other.IsSolid && other.AvoidancePriority > agent.AvoidancePriority)
                solid = other;
        }

        if (away.LengthSquared() <= 1e-4f)
            return;

        var step = away.Normalized() * MathF.Min(away.Length() / 2f, SidestepSpeed * Time.Delta);
        agent.Move(step);
        solid?.Move((agent.Transform.Position - position).Flat() - step); // what a wall took of the step
    }

    private void FindThoseInTheWay(NavAgent agent)
    {
        _near.Clear();
        var position = agent.Transform.Position;
        foreach (var slot in _grid.Near(position, new Vector3(SightRange)))
        {
            var other = _bySlot[slot]!;
            if (other == agent || !other.AvoidsOthers || other.AvoidancePriority > agent.AvoidancePriority)
                continue;

            // Whom it walks to is not in its way.
            var touching = agent.Radius + other.Radius;
            if (Vector3.DistanceSquared(other.Transform.Position, agent.Destination) > touching * touching && !GoesBefore(agent, other))
                _near.Add(other);
        }
    }

    /// <summary>Of two who are held up, the one nearer to its goal goes first. So no jam lasts.</summary>
    private static bool GoesBefore(NavAgent agent, NavAgent other) =>
        other.IsHeldUp && (agent.RemainingDistance, agent.Slot).CompareTo((other.RemainingDistance, other.Slot)) < 0;

    /// <summary>0 when the two don't meet within the time that an agent looks ahead, 2 when they touch and close in.</summary>
    private static float Danger(NavAgent agent, Vector3 velocity, NavAgent other)
    {
        var apart = (other.Transform.Position - agent.Transform.Position).Flat();
        var closing = velocity - other.Velocity.Flat();
        var touching = agent.Radius + other.Radius;
        var approach = Vector3.Dot(apart, closing);
        if (approach <= 0f)
            return 0f;

        // When does the distance shrink to that of touching?
        var speedSquared = closing.LengthSquared();
        var gap = apart.LengthSquared() - touching * touching;
        if (gap <= 0f)
            return 2f;
        var root = approach * approach - speedSquared * gap;
        if (root < 0f)
            return 0f;
        var seconds = (approach - MathF.Sqrt(root)) / speedSquared;
        return seconds >= LookAheadSeconds ? 0f : 2f * (1f - seconds / LookAheadSeconds);
    }
}
