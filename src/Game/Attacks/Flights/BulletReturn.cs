/*
 * Flies a projectile out along its heading, holds it still for a while, then steers it home and
 * ends it there. Each step runs just one of these phases, chosen by the distance covered, the time
 * rested and a flag that stays set until the next launch resets it.
 */
namespace Velmoor.Game.Attacks.Flights;

/// <summary>A boomerang: out, a rest, and home again.</summary>
public sealed class BulletReturn : Bullet
{
    private const float Reach = 0.1f;

    private Vector3 _initialPosition;
    private float _distanceTraveled;
    private float _restingTime;
    private bool _isReturning;

    public float ForwardDistance { get; set; } = 10f;

    /// <summary>Off, it goes back to where it began.</summary>
    public bool ReturnToOwner { get; set; }

    public float StayAtDestinationTime { get; set; }

    protected override void InitializeFlight(Vector3 position, Vector3 direction) =>
        (_initialPosition, _distanceTraveled, _restingTime, _isReturning) = (position, 0f, 0f, false);

    protected override void ProcessBullet()
    {
        var step = StepDeltaTime * InitSpeed;
        var home = ReturnToOwner ? OwnerPlace : _initialPosition; // read all the way, in case the owner vanishes
        if (_isReturning)
        {
            FlyHome(home, step);
        }
        else if (_distanceTraveled < ForwardDistance)
        {
            MoveForward(step);
            _distanceTraveled += step;
        }
        else
        {
            _restingTime += StepDeltaTime;
            // The flag is read on the next step, so even a rest time of 0 costs one step at the
            // far point.
            _isReturning = _restingTime >= StayAtDestinationTime;
        }
    }

    private void FlyHome(Vector3 home, float step)
    {
        var way = home - Place;
        // Cut to the distance left, so that it cannot fly past home: with 0.05 to go and a step of
        // 0.2, it moves 0.05.
        Place += way.Normalized() * MathF.Min(step, way.Length());
        if (Vector3.Distance(Place, home) < Reach)
            EndBullet();
    }
}
