namespace Velmoor.Game.Attacks.Flights;

/// <summary>Homes in on its target, overshoots for a while, and comes round again. Without a target it stands.</summary>
public sealed class BulletChaser : Bullet
{
    private const float Reach = 0.2f;

    private float? _reachTargetTime;

    public float RotationSpeed { get; set; }

    /// <summary>Seconds for which it flies straight after it has reached the target.</summary>
    public float LostHomingTime { get; set; } = 2f;

    protected override void InitializeFlight(Vector3 position, Vector3 direction) => _reachTargetTime = null;

    protected override void ProcessBullet()
    {
        if (Target?.Object.Exists() != true)
            return;

        MoveForward(StepDeltaTime * InitSpeed);
        if (_reachTargetTime is { } reachedAt)
        {
            if (Time.Now - reachedAt > LostHomingTime)
                _reachTargetTime = null;
            return;
        }

        var toTarget = TargetPlace - Place;
        if (toTarget != Vector3.Zero)
            Transform.Rotation = Quaternion.Slerp(Transform.Rotation, Angle.Look(toTarget), MathF.Min(StepDeltaTime * RotationSpeed, 1f));
        if (toTarget.Length() < Reach)
            _reachTargetTime = Time.Now;
    }
}
