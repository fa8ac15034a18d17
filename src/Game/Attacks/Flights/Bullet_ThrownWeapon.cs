/*
 * Flies as its base class does, spins its visual on the way, and ends once the distance covered
 * reaches its limit.
 */
namespace Velmoor.Game.Attacks.Flights;

/// <summary>Tumbles end over end for a set distance.</summary>
public sealed class Bullet_ThrownWeapon : BulletProjectile
{
    public float TravelDistance { get; set; } = 16f;
    public Transform? SpinningVisual { get; set; }
    public float SpinDegreesPerSecond { get; set; } = 900f;

    protected override void InitializeFlight(Vector3 position, Vector3 direction)
    {
        base.InitializeFlight(position, direction);
        // Otherwise a reused projectile would start at the angle its last flight left.
        SpinningVisual?.LocalRotation = Quaternion.Identity;
    }

    protected override void ProcessBullet()
    {
        base.ProcessBullet();
        // At 900 degrees a second, a step of 0.02 seconds adds 18 degrees.
        SpinningVisual?.LocalRotation *= Angle.Around(Vector3.UnitX, StepDeltaTime * SpinDegreesPerSecond);
        if (DistanceTraveled >= TravelDistance)
            EndBullet();
    }
}
