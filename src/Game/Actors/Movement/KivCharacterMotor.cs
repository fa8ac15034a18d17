using QV.CharacterActors;
using QV.GameActors;

namespace Velmoor.Game.Actors.Movement;

/// <summary>How heroes and foes walk, turn and dash.</summary>
/// <remarks>A rotation speed is the share of the turn that is made in a second; exactly 1 turns at once.</remarks>
public sealed class KivCharacterMotor(ICharacterActorHost host) : CharacterActorMotor(host)
{
    public const float AtOnce = 1f;

    private const float LongestDetour = 15f;

    protected override bool UpdatesMovementState => false;

    /// <summary>Metres a second.</summary>
    public static float ResolveSpeed(CombatUnit? stats) => stats is null
        ? 0f
        : stats.GetStatByTag("MovementSpeed").GetFinalValueFloat() / 100f
            * MathF.Max(0f, 1f + stats.GetStatByTag("MovementSpeedBoost").GetFinalValueFloat() / 100f);

    public override void MoveInDirection(Vector3 direction, float movementMultiplier, bool lookForward)
    {
        if (!IsAgentReadyForMovement() || Host.CombatUnit is null)
            return;

        var step = HandleMovementSpeed(direction, movementMultiplier).Step;
        if (lookForward)
            LookDirection(direction, AtOnce);
        SetWalkBlend(0f, MathF.Min(direction.Length(), 1f));
        Host.Agent!.Move(step);
    }

    public override void Strafe(Vector3 direction, float movementMultiplier)
    {
        if (!IsAgentReadyForMovement() || Host.CombatUnit is null)
            return;

        var way = direction.Normalized();
        var blend = new Vector2(way.X, way.Z).Normalized();
        if (Host.Target is { } target)
        {
            var toTarget = target.Position - Host.Transform.Position;
            LookDirection(toTarget, AtOnce);
            blend = GetStrafeBlend(way, toTarget);
        }

        SetWalkBlend(blend.X, blend.Y);
        Host.Agent!.Move(HandleMovementSpeed(direction, movementMultiplier).Step);
    }

    public override void MoveAgentWithDestionation(Vector3 destination, float movementMultiplier, float rotationSpeed, float animationDampTime)
    {
        if (!IsAgentReadyForMovement())
            return;

        var (agent, animator) = (Host.Agent!, Host.Animator!);
        var paceBefore = animator.GetFloat(AheadParameter); // the base sets it undamped
        agent.IsStopped = Host.IsStunned; // a stagger has stopped it
        base.MoveAgentWithDestionation(destination, movementMultiplier, rotationSpeed, animationDampTime);
        Host.View!.SetMovementAnimSpeedMultiplier(GetAnimationMovementSpeed()); // a flight may have left the legs another

        var pace = agent.Speed > 0f ? Math.Clamp(agent.Velocity.Length() / agent.Speed, 0f, 1f) : 0f;
        animator.SetFloat(AheadParameter, animationDampTime > 0f ? paceBefore : pace);
        if (animationDampTime > 0f)
            animator.SetFloat(AheadParameter, pace, animationDampTime, Time.Delta);
    }

    public override void StopMovement() => StopMovement(clearAttackState: true);

    public void StopMovement(bool clearAttackState)
    {
        var wasAttacking = Host.IsAttackLocked;
        base.StopMovement();
        if (!clearAttackState)
            Host.IsAttackLocked = wasAttacking;
    }

    public override void LookDirection(Vector3 direction, float rotationSpeed)
    {
        if (!Host.IsRotationLocked)
            LookMovementDirection(direction, rotationSpeed);
    }

    /// <summary>Turns even while the rotation is locked.</summary>
    public void LookMovementDirection(Vector3 direction, float rotationSpeed)
    {
        var flat = direction.Flat();
        if (flat.LengthSquared() < 1e-10f)
            return;

        var share = rotationSpeed == AtOnce ? 1f : Math.Clamp(Time.Delta * rotationSpeed, 0f, 1f);
        Facing.Rotation = Quaternion.Lerp(Facing.Rotation, Angle.Look(flat), share);
    }

    protected override float ResolveMovementSpeed() => ResolveSpeed(Host.CombatUnit);

    protected override bool TryPrepareDash(DashRequest dash, Action? completed, out Vector3 finalDestination, out float finalDuration)
    {
        var (_, destination, duration, _) = dash;
        (finalDestination, finalDuration) = (destination, duration);
        if (!IsAgentReadyForMovement())
            return false;

        var distance = Vector3.Distance(Host.Transform.Position, destination);
        if (float.IsNaN(distance))
            Log.Error("DESTINATION IS NAN");
        if (duration > 0f && distance > MinDashDistance)
        {
            var (target, seconds) = PlanDash(dash, distance);
            if (!dash.AccountForEmptySpace || !CrossesGap(target))
            {
                finalDestination = NavmeshUltility.GetClosestNavMeshPoint(Host.Agent, target);
                finalDuration = MathF.Max(seconds, MinDashSeconds);
                SuspendAgentForDash();
                return true;
            }
        }

        Arrive(completed);
        return false;
    }

    /// <summary>A dash to nearby ground keeps its speed; any other keeps its time and ends at the first wall.</summary>
    private (Vector3 Target, float Seconds) PlanDash(DashRequest dash, float distance)
    {
        var (direction, destination, duration, _) = dash;
        var onGround = NavmeshUltility.GetClosestNavMeshPoint(Host.Agent, destination);
        if (Vector3.Distance(onGround, destination) < 1f && NavmeshUltility.GetNavmeshPathLength(Host.Agent!, destination) <= LongestDetour)
            return (onGround, Vector3.Distance(Host.Transform.Position, onGround) / (distance / duration));

        var (isBlocked, wall) = NavmeshUltility.IsBlockedByWall(Host.Transform, direction, distance);
        return (isBlocked ? NavmeshUltility.GetClosestNavMeshPoint(Host.Agent, wall) : destination, duration);
    }

    /// <summary>A way that is shorter than the straight line has ended early.</summary>
    private bool CrossesGap(Vector3 target) =>
        NavmeshUltility.TryMeasureWayToward(Host.Agent!, target, out var way) && Vector3.Distance(Host.Transform.Position, target) > way + 0.5f;
}
