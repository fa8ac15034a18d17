namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>Stands for a while, maybe turning after the target.</summary>
internal sealed class WaitTask : TaskState
{
    private const float UsualTurnSpeed = 360f;

    private float _duration;

    private float TurnSpeed => Owner.Agent.AngularSpeed > 0f ? Owner.Agent.AngularSpeed : UsualTurnSpeed;

    public void Run(float minimum, float maximum, bool keepLooking)
    {
        if (IsStarting)
            _duration = minimum == maximum ? minimum : Dice.Range(minimum, maximum);
        if (keepLooking && Runner.LivingTarget is { } target)
            TurnToward(Owner.Transform, target.Transform.Position - Position, TurnSpeed);
        if (HasLasted(_duration))
            Finish(success: true);
    }
}
