using QV.GameActors;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Pathfinding;

namespace QV.CharacterActors;

/// <summary>How a character walks, turns, stops and is pulled about.</summary>
public abstract class CharacterActorLocomotion
{
    /// <summary>In degrees a second: fast enough to finish any turn in one frame.</summary>
    public const float InstantRotationSpeed = 99999f;

    protected static readonly int SidewaysParameter = AnimatorParameter.HashOf("x");
    protected static readonly int AheadParameter = AnimatorParameter.HashOf("y");

    private readonly List<ExternalForce> _externalForces = [];
    private bool _isStoppedByStun;

    protected CharacterActorLocomotion(ICharacterActorHost host)
    {
        ArgumentNullException.ThrowIfNull(host);
        Host = host;
    }

    protected ICharacterActorHost Host { get; }

    /// <summary>Whether the move methods update the host's moving and standing flags.</summary>
    protected virtual bool UpdatesMovementState => true;

    protected bool IsPulled => _externalForces.Count > 0;

    /// <summary>What turns when the character looks somewhere.</summary>
    protected Transform Facing => Host.FacingRoot.OrNull() ?? Host.Agent.OrNull()?.Transform ?? Host.Transform;

    /// <summary>Metres a second by the stat "MovementSpeed", where 100 is one.</summary>
    public static float GetMovementSpeed(CombatUnit? combatUnit) =>
        combatUnit is null ? 0f : MathF.Max(combatUnit.GetStatByTag("MovementSpeed").GetFinalValueInt() / 100f, 0f);

    /// <summary>A direction of movement as the animator wants it from a character that faces elsewhere: x to its right, y ahead.</summary>
    public static Vector2 GetStrafeBlend(Vector3 movement, Vector3 facing)
    {
        var forward = facing.Flat().Normalized();
        var right = Vector3.Cross(Vector3.UnitY, forward);
        return new Vector2(Vector3.Dot(movement, right), Vector3.Dot(movement, forward)).Normalized();
    }

    /// <summary>How fast the legs move: 1 at the speed for which the steps were made.</summary>
    public virtual float GetAnimationMovementSpeed() => ResolveMovementSpeed() / MathF.Max(Host.BaseMovementSpeed, 0.01f) * 100f;

    /// <summary>Walks as the player's input says, unless the character is rooted.</summary>
    public virtual void MoveAgent(Vector3 dragVector, float movementMultiplier, bool lookForward)
    {
        if (IsAgentReadyForMovement() && Host.CombatUnit is not null && !Host.IsRooted)
            MoveInDirection(dragVector, movementMultiplier, lookForward);
    }

    /// <summary>Takes this frame's step.</summary>
    public virtual void MoveInDirection(Vector3 direction, float movementMultiplier, bool lookForward)
    {
        if (!IsAgentReadyForMovement() || Host.CombatUnit is null)
            return;
        BeginMoving();
        var (step, _) = HandleMovementSpeed(direction, movementMultiplier);
        if (lookForward)
            LookDirection(direction, InstantRotationSpeed);
        SetWalkBlend(0f, 1f);
        Host.Agent!.Move(step);
    }

    /// <summary>Takes a step of a character that stands on no walkable ground.</summary>
    public virtual void MoveWithoutNavMesh(Vector3 direction, float deltaTime, float movementMultiplier)
    {
        const float deadZone = 0.01f;
        var flat = direction.Flat();
        if (Host.IsPaused || Host.IsDead || Host.IsStunned || Host.IsRooted || Host.CombatUnit is null || flat.Length() <= deadZone)
            return;
        BeginMoving();
        Host.Transform.Position += flat.Normalized() * ResolveMovementSpeed() * MathF.Max(movementMultiplier, 0f) * MathF.Max(deltaTime, 0f);
        LookDirection(flat, InstantRotationSpeed);
        SetWalkBlend(0f, 1f);
        Host.View.OrNull()?.SetMovementAnimSpeedMultiplier(GetAnimationMovementSpeed());
    }

    /// <summary>Takes a step in any direction with the eyes on the target.</summary>
    public virtual void Strafe(Vector3 direction, float movementMultiplier)
    {
        if (!IsAgentReadyForMovement() || Host.CombatUnit is null)
            return;
        BeginMoving();
        if (Host.Target.OrNull() is { } target)
        {
            var toTarget = (target.Position - Host.Transform.Position).Flat();
            LookDirection(toTarget, InstantRotationSpeed);
            var blend = GetStrafeBlend(direction, Facing.Forward);
            SetWalkBlend(blend.X, blend.Y);
        }
        else
        {
            LookDirection(direction, InstantRotationSpeed);
            SetWalkBlend(0f, 1f);
        }

        Host.Agent!.Move(HandleMovementSpeed(direction, movementMultiplier).Step);
    }

    /// <summary>This frame's step at full speed, and how fast the legs move, which the view is told.</summary>
    public virtual (Vector3 Step, float AnimationSpeed) HandleMovementSpeed(Vector3 direction, float movementMultiplier)
    {
        var animationSpeed = GetAnimationMovementSpeed();
        Host.View.OrNull()?.SetMovementAnimSpeedMultiplier(animationSpeed);
        return (direction.Normalized() * ResolveMovementSpeed() * Time.Delta * movementMultiplier, animationSpeed);
    }

    public void MoveAgentWithDestionation(Vector3 destination, float movementMultiplier) =>
        MoveAgentWithDestionation(destination, movementMultiplier, InstantRotationSpeed, animationDampTime: 0f);

    /// <summary>Walks to a place by itself. Call it each frame: it turns the character along the way.</summary>
    /// <param name="animationDampTime">Above 0, the legs change over to walking softly and the character looks where it really goes.</param>
    public virtual void MoveAgentWithDestionation(Vector3 destination, float movementMultiplier, float rotationSpeed, float animationDampTime)
    {
        if (!IsAgentReadyForMovement())
            return;
        BeginMoving();
        var agent = Host.Agent!;
        var speed = Host.CombatUnit is null ? 0f : ResolveMovementSpeed() * movementMultiplier;
        agent.Speed = speed;
        agent.Destination = destination;

        if (Host.Animator.OrNull() is { } animator)
        {
            if (animationDampTime > 0f)
                animator.SetFloat(SidewaysParameter, 0f, animationDampTime, Time.Delta);
            animator.SetFloat(AheadParameter, speed > 0f ? MathF.Max(agent.Velocity.Length() / speed, 1f) : 0f);
        }

        if (speed <= 0f)
            return;
        var toCorner = (agent.NextCorner - agent.Transform.Position).Flat();
        if (animationDampTime > 0f && agent.Velocity.Length() > 0.1f)
            LookDirection(agent.Velocity, rotationSpeed);
        else
            LookDirection(toCorner != Vector3.Zero ? toCorner : destination - agent.Transform.Position, rotationSpeed);
    }

    public virtual void StopMovement()
    {
        if (IsAgentReadyForMovement())
            Host.Agent!.ResetPath();
        SetWalkBlend(0f, 0f);
        Host.IsDashing = false;
        Host.IsMoving = false;
        Host.IsStanding = true;
        Host.IsAttackLocked = false;
        Host.NotifyStanding();
    }

    /// <summary>Holds the agent where it is. The host's flags stay as they are.</summary>
    public virtual void StopAgent()
    {
        if (!IsAgentReadyForMovement())
            return;
        SettleAgent(isStopped: true);
        SetWalkBlend(0f, 0f);
    }

    /// <summary>Turns toward a direction on the ground.</summary>
    /// <param name="rotationSpeed">Degrees a second.</param>
    public virtual void LookDirection(Vector3 direction, float rotationSpeed)
    {
        var flat = direction.Flat();
        if (Host.IsRotationLocked || flat.Length() < 1e-5f)
            return;
        Facing.Rotation = Angle.Toward(Facing.Rotation, Angle.Look(flat), MathF.Max(rotationSpeed, 0f) * Time.Delta);
    }

    public virtual void SetModelLayer(int layer)
    {
        if (Host.Root.OrNull() is { } root)
            root.Object.SetLayerOfAll(layer);
        else
            Log.Error("Root is not assigned!");
    }

    public virtual void AddExternalNavmeshForce(ExternalForce newForce) => _externalForces.Add(newForce);
    public virtual void RemoveExternamlNavmeshForce(ExternalForce externalForce) => _externalForces.Remove(externalForce);
    public virtual void ClearAllExternalForces() => _externalForces.Clear();

    /// <summary>Once a frame while the agent is on the ground: pulls the character, or holds it still while it is stunned.</summary>
    public virtual void ApplyExternalForceOnAgent()
    {
        if (Host.Agent is not { IsOnMesh: true } agent)
            return;
        if (Host.IsStunned)
        {
            _isStoppedByStun |= !agent.IsStopped;
            SettleAgent(isStopped: true);
            return;
        }

        if (_isStoppedByStun)
            agent.IsStopped = false;
        _isStoppedByStun = false;
        if (!IsPulled)
            return;

        if (_externalForces.RemoveAll(static force => force.HasEnded) > 0)
        {
            agent.Velocity = Vector3.Zero;
            agent.ResetPath();
        }

        var (speed, seconds) = (Vector3.Zero, 0f); // which this frame adds, and in which time
        foreach (var force in _externalForces)
        {
            var toPoint = (force.PullPoint - Host.Transform.Position) * force.Power;
            speed += (toPoint.Length() > force.Power ? toPoint.Normalized() * force.Power : toPoint) * force.SecondsInFrame;
            seconds = MathF.Max(seconds, force.SecondsInFrame);
        }

        if (speed.Length() < 1e-5f * seconds || seconds <= 0f)
            return;
        agent.Pull(speed / seconds, seconds);
        if (agent.RemainingDistance > agent.StoppingDistance)
            agent.IsStopped = false; // a walk that was broken off goes on
    }

    /// <summary>Metres a second.</summary>
    protected virtual float ResolveMovementSpeed() => GetMovementSpeed(Host.CombatUnit);

    protected virtual bool IsAgentReadyForMovement() => Host.Agent is { IsOnMesh: true };

    /// <summary>Clears the agent's path and velocity.</summary>
    protected void SettleAgent(bool isStopped)
    {
        if (Host.Agent is not { IsOnMesh: true } agent)
            return;
        agent.ResetPath();
        agent.Velocity = Vector3.Zero;
        agent.IsStopped = isStopped;
    }

    /// <summary>Sets the animator's walking direction; each value runs from -1 to 1.</summary>
    protected void SetWalkBlend(float sideways, float ahead)
    {
        if (!Host.Animator.Exists())
            return;
        Host.Animator.SetFloat(SidewaysParameter, sideways);
        Host.Animator.SetFloat(AheadParameter, ahead);
    }

    private void BeginMoving()
    {
        if (!UpdatesMovementState || Host.IsMoving)
            return;
        Host.IsMoving = true;
        Host.IsStanding = false;
        Host.NotifyMoving();
    }
}
