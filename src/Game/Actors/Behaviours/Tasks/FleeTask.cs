namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>Runs straight away from the target.</summary>
internal sealed class FleeTask : WalkTask
{
    private const string LegSpeed = "MovementAnimSpeed";

    public void Run(float seconds)
    {
        if (IsStarting)
            Owner.animator.SetFloat(LegSpeed, 2f);

        if (!Owner.Target.Exists())
            Finish(success: false);
        else if (TimedOut(seconds))
            Finish(success: true);
        else
            Owner.MoveInDirection((Position - Owner.Target.Transform.Position).Normalized(), 1f, lookForward: true);
    }

    public override void Stop(bool stopMovement)
    {
        base.Stop(stopMovement);
        Owner.View.RefreshAnimationSpeeds();
    }
}
