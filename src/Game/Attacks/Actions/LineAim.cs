using Velmoor.Engine.Areas;
using Velmoor.Game.Attacks.Flights;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>Where a straight shot will begin and point, and the line that shows it.</summary>
internal sealed class LineAim(StylizedAnimationState_BulletLauncher state)
{
    private const float AboveGround = 0.05f;
    private const float ShortestDirectionSquared = 0.0001f;

    private Vector3 _position;
    private Quaternion _rotation;

    public void Show()
    {
        SampleLaunchPose();
        if (state.LineAttackIndicator is not { } line)
            return;

        line.SetLength(state.Launcher.BulletTemplate?.Sample.Find<Bullet_ThrownWeapon>()?.TravelDistance ?? state.LinePreviewLength);
        line.Object.Active = true;
        Update();
    }

    /// <summary>Late in each frame, so that the line stays put while its owner turns.</summary>
    public void Update()
    {
        if (!state.LockLaunchDirection)
            SampleLaunchPose();
        state.LineAttackIndicator?.Transform.Place(_position with { Y = state.Owner!.Transform.Position.Y + AboveGround }, _rotation);
        state.LineAttackIndicator?.SetFill(state.AnticipationProgress);
    }

    public void Hide() => state.LineAttackIndicator?.Object.Active = false;

    /// <returns>Where the shot begins.</returns>
    public Vector3 AimLauncher()
    {
        state.Launcher.Transform.Place(_position, _rotation);
        state.Launcher.SetOverrideSpawnPosition(_position);
        Hide();
        return _position;
    }

    /// <summary>Where the shot will meet the target.</summary>
    private Vector3? FindMeetingPoint()
    {
        if (state.Owner!.Target.OrNull()?.Transform is not { } target)
            return null;

        var distance = Slopes.Distance(state.Owner.Transform.Position, target.Position);
        var speed = state.Launcher.BulletTemplate?.Sample.Find<Bullet>()?.InitSpeed;
        return state.Foresee(target, flightSeconds: speed > 0f ? distance / speed.Value : 0f);
    }

    private void SampleLaunchPose()
    {
        var (owner, target) = (state.Owner!.Transform, FindMeetingPoint());
        var direction = (target - owner.Position)?.Flat() ?? Vector3.Zero;
        if (direction.LengthSquared() < ShortestDirectionSquared)
            direction = owner.Forward.Flat();

        _rotation = Angle.Look(direction.LengthSquared() < ShortestDirectionSquared ? Vector3.UnitZ : direction);
        _position = (state.FirePoint ?? state.Launcher.Transform).Position;
        if (target is { } aimedAt && Vector3.Dot((aimedAt - _position).Flat(), direction) <= 0f) // else it would begin behind a close target
            _position = owner.Position with { Y = _position.Y };
    }
}
