using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>Runs after the target until it is near, or until a time or a distance is used up.</summary>
internal sealed class ChaseTask : WalkTask
{
    private const float ChargeReach = 0.5f; // metres beyond the border at which a charge that ends there still hits

    private float _traveled;
    private Vector3 _previousPosition;

    private bool MovesFreely => Runner.InDefaultState && Owner.Agent is { IsOnMesh: true, IsStopped: false, HasPath: true };

    public void Run(float maxTime, float maxDistance, float arrivalRange, bool succeedOnLimit, bool keepMovingOnLimit)
    {
        if (IsStarting)
            BeginWalk(keepMovingOnLimit);
        if (Runner.LivingTarget?.Transform.Position is not { } target)
        {
            Finish(success: false);
            return;
        }

        _traveled += (Position - _previousPosition).Flat().Length();
        _previousPosition = Position;
        var isLimitHit = TimedOut(maxTime) || (maxDistance > 0f && _traveled >= maxDistance);
        if (isLimitHit && succeedOnLimit)
        {
            Runner.ContinuingChaseMovement = keepMovingOnLimit && MovesFreely;
            Finish(success: true, stopMovement: !Runner.ContinuingChaseMovement);
            return;
        }

        if (!Runner.InDefaultState)
        {
            Owner.StopAgent();
            return;
        }

        MoveTo(target);
        var hasArrived = HasCome(target, arrivalRange) && !(Runner.OnlyCharges && IsRoundCorner(target));
        if (hasArrived || isLimitHit)
            Finish(success: hasArrived);
    }

    private void BeginWalk(bool keepMovingOnLimit)
    {
        (_traveled, _previousPosition) = (0f, Position);
        var takesOver = keepMovingOnLimit && Runner.ContinuingChaseMovement && MovesFreely;
        Runner.ContinuingChaseMovement = false;
        if (takesOver)
            return;

        ResetAgent();
        if (!Runner.InDefaultState) // else the legs would stumble at each new chase
            Owner.animator.Play(CharacterActor.ANIMSTATENAME_DEFAULT);
    }

    /// <summary>From there a charge would end at the same edge again and again.</summary>
    private bool IsRoundCorner(Vector3 target) =>
        Owner.Agent.RemainingDistance > ChargeReach
        && Navigation.RayCast(Position, target, out var border, Owner.Agent.Areas, Owner.Agent.AgentType)
        && Vector3.Distance(border, target) > ChargeReach;
}
