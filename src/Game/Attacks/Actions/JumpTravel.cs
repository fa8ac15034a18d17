using Velmoor.Engine.Areas;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>Carries a jumper over the ground toward its landing point. Its agent is off meanwhile, and is put back on safe ground.</summary>
internal sealed class JumpTravel
{
    private const float LeastGrip = 0.5f; // metres within which a point counts as on the ground

    private GameActor? _owner;
    private NavAgent? _heldAgent;
    private Vector3 _lastSafeGroundPosition;
    private Vector3 _takeOffPosition;
    private float _standOff;
    private float _chaseElapsed;

    public Transform MovingActor { get; private set; } = null!; // set before every jump
    public Vector3 LandingPosition { get; private set; }

    /// <param name="standOff">Metres before the target at which it lands.</param>
    /// <param name="seconds">From now to the landing.</param>
    /// <param name="reach">Metres that it jumps at the most after somebody who runs away.</param>
    public void Begin(GameActor? owner, Transform movingActor, float standOff, float seconds, float reach)
    {
        (_owner, MovingActor, _chaseElapsed, _standOff) = (owner, movingActor, 0f, standOff);
        _takeOffPosition = _lastSafeGroundPosition = movingActor.Position;
        if (owner is CharacterActor { Agent.IsOnMesh: true } character)
        {
            character.StopAgent();
            _heldAgent = character.Agent;
            KeepAgentOff();
        }

        LandingPosition = FindLanding(seconds, reach) ?? movingActor.Position;
    }

    /// <summary>An alert or the end of a dash would switch it on in mid-air.</summary>
    public void KeepAgentOff() => _heldAgent?.Enabled = false;

    /// <param name="chaseTime">For how long the landing point follows the target; null never, 0 all the time.</param>
    public void Fly(float speed, float? chaseTime)
    {
        var chaseStep = chaseTime > 0f ? Math.Clamp(chaseTime.Value - _chaseElapsed, 0f, Time.Delta) : Time.Delta;
        if (chaseTime is not null && FindLanding() is { } target)
            LandingPosition = Project(StepToward(LandingPosition, target, chaseStep * speed)) ?? LandingPosition;
        _chaseElapsed += Time.Delta;
        MoveActor(StepToward(MovingActor.Position, LandingPosition, Time.Delta * speed));
    }

    public void MoveActor(Vector3 position)
    {
        MovingActor.Position = position;
        _lastSafeGroundPosition = Project(position) ?? _lastSafeGroundPosition;
    }

    public void RestoreAgentPosition()
    {
        if (_heldAgent is not { } agent)
            return;

        MovingActor.Position = Project(MovingActor.Position) ?? _lastSafeGroundPosition;
        _heldAgent = null;
        agent.Enabled = _owner is not ({ IsDead: true } or Enemy { IsPerformanceDormant: true });
        if (agent.Warp(MovingActor.Position))
            agent.IsStopped = true;
    }

    private Vector3? FindLanding(float seconds = 0f, float reach = 0f)
    {
        if (_owner.OrNull()?.Target.OrNull() is not { IsDead: false } target)
            return null;

        var farthest = MathF.Max(Vector3.Distance(_takeOffPosition, target.Transform.Position), reach);
        var place = StepToward(_takeOffPosition, _owner!.Foresee(target.Transform, seconds), farthest);
        return Project(Slopes.Follow(place, (_takeOffPosition - place).Flat().Normalized() * _standOff)) ?? Project(place);
    }

    private static Vector3 StepToward(Vector3 from, Vector3 to, float metres) =>
        from + (to - from).Normalized() * Math.Clamp(metres, 0f, Vector3.Distance(from, to));

    /// <summary>Who took off from the walkable ground must land on it.</summary>
    private Vector3? Project(Vector3 point) =>
        !float.IsFinite(point.LengthSquared()) ? null
        : _heldAgent is not { } agent ? point
        : Navigation.Sample(point, MathF.Max(agent.Radius, LeastGrip), out var ground, agent.Areas, agent.AgentType) ? ground.Position
        : null;
}
