namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>Turns the foe, or a part of it, to the target for a while.</summary>
internal sealed class FaceTask : TaskState
{
    private const float FullSidestepDegrees = 15f;

    private Transform? _rotating;

    /// <param name="angle">It is done once the target is less than this to the right, so at once for a target on the left.</param>
    public void Run(float seconds, float speed, float angle, string transformPath)
    {
        if (IsStarting)
            _rotating = transformPath.Length == 0 ? Owner.Transform : Owner.Object.FindChild(transformPath)?.Transform;
        if (Runner.TakingDamage || _rotating is null)
        {
            Finish(success: false);
            return;
        }

        if (!Owner.Target.Exists())
            return;

        var canTurn = CharacterActor.GetMovementSpeed(Owner.CombatUnit) > 0f;
        var degreesLeft = canTurn ? Turn(_rotating, (Owner.Target.Transform.Position - Position).Flat(), speed) : float.PositiveInfinity;
        if ((angle > 0f && degreesLeft < angle) || TimedOut(seconds))
            Finish(success: true);
    }

    /// <returns>The degrees by which the target is to the right.</returns>
    private float Turn(Transform rotating, Vector3 offset, float speed)
    {
        var forward = rotating.Forward;
        TurnToward(rotating, offset, speed);
        if (rotating != Owner.Transform)
            forward = rotating.Forward;

        var degrees = Angle.SignedBetween(forward, offset);
        Owner.animator.SetFloat(CharacterActor.anim_x, Math.Clamp(degrees / FullSidestepDegrees, -1f, 1f));
        return degrees;
    }
}
