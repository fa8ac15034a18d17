using Velmoor.Engine.Areas;

namespace Velmoor.Game.Attacks.Flights;

/// <summary>Flies in an arc to its target, or to a point ahead, and ends where it lands.</summary>
public sealed class BulletParabola : Bullet, ILandingFlight
{
    private Vector3 _initPosition;
    private Vector3 _targetPosition;
    private float _height;
    private float _totalDistance;
    private float _actualTravelTime;
    private bool _reachedDestination;
    private float? _remainingPierceDistance;

    /// <summary>The least and the most; the arc rises by half of it.</summary>
    public Vector2 ParabolaHeight { get; set; } = new(0f, 30f);

    /// <summary>Seconds, whatever the distance. 0 goes by its speed.</summary>
    public float TravelTime { get; set; }

    /// <summary>The least and the most that it flies without a target.</summary>
    public Vector2 Distance { get; set; }

    public Transform? Shadow { get; set; }

    /// <summary>What looks along the arc. Left out, it is the visual root.</summary>
    public Transform? Pivot { get; set; }

    /// <summary>Off, it lands where its target stood at the launch.</summary>
    public bool FollowsTarget { get; set; } = true;

    public Vector3 Destination => Slopes.Raise(_targetPosition);
    public float Progress => Math.Clamp((Time.Now - InitTime) / _actualTravelTime, 0f, 1f);

    private Transform Orientation => Pivot ?? VisualRoot ?? Transform;
    private Vector3 Heading => (_targetPosition - _initPosition).Flat().Normalized();

    protected override void InitializeFlight(Vector3 position, Vector3 direction)
    {
        _initPosition = position;
        _height = Dice.Range(ParabolaHeight.X, ParabolaHeight.Y);
        _reachedDestination = false;
        _remainingPierceDistance = null;
        PlaceShadow();
        if (Target is null)
        {
            var distance = Dice.Range(Distance.X, Distance.Y);
            AimAt(position + Transform.Forward * distance, distance);
            return;
        }

        var spot = FollowsTarget ? TargetPlace : Slopes.Level(Owner.OrNull()?.Foresee(Target, TravelTime) ?? Target.Position);
        if (UseLaunchDirectionForTrajectory)
        {
            var lead = Angle.SignedBetween(TargetPlace - position, spot - position); // the launcher aimed at where the target is
            var heading = Vector3.Transform(direction.Flat().Normalized(), Angle.AroundUp(lead));
            spot = (position + (heading == Vector3.Zero ? Vector3.UnitZ : heading) * (spot - position).Flat().Length()) with { Y = spot.Y };
        }

        AimAt(spot, Vector3.Distance(position, spot));
    }

    protected override void ProcessBullet()
    {
        if (_reachedDestination)
        {
            EndBullet();
            return;
        }

        if (_remainingPierceDistance is { } remaining)
            FlyOnFlat(remaining);
        else
            FollowArc();
        PlaceShadow();
    }

    /// <summary>After a pierce it flies on, level, for what is left of its range.</summary>
    protected override void OnPiercedTarget()
    {
        if (Owner.IsHeroSkill() || _remainingPierceDistance is not null)
            return;

        var limit = Distance.Y > 0f ? MathF.Min(Distance.Y, GetTravelDistanceLimit()) : GetTravelDistanceLimit();
        var remaining = limit - Vector3.Distance(_initPosition, Place);
        if (float.IsInfinity(limit) || remaining <= 0f || Heading == Vector3.Zero)
            return;

        _remainingPierceDistance = remaining;
        _reachedDestination = false;
        Orientation.Forward = Heading;
    }

    private void AimAt(Vector3 spot, float distance)
    {
        _targetPosition = spot;
        _totalDistance = distance;
        var seconds = TravelTime > 0f ? TravelTime : distance / MathF.Max(InitSpeed, float.Epsilon);
        _actualTravelTime = MathF.Max(seconds, Time.StepDelta);
    }

    private void FlyOnFlat(float remaining)
    {
        var step = MathF.Min(remaining, _totalDistance / _actualTravelTime * StepDeltaTime);
        Place += Heading * step;
        _remainingPierceDistance = remaining - step;
        _reachedDestination = step >= remaining;
    }

    private void FollowArc()
    {
        if (FollowsTarget && Target?.Object.Exists() == true && !UseLaunchDirectionForTrajectory)
            _targetPosition = TargetPlace;

        var share = Progress;
        Place = ArcPoint(share);
        _reachedDestination = share >= 1f;
        if (!_reachedDestination)
            Orientation.Forward = ArcPoint(MathF.Min(share + 0.01f, 1f)) - Place;
    }

    private void PlaceShadow() => Shadow?.Position = Slopes.OnGround(Transform.Position);

    private Vector3 ArcPoint(float share) =>
        Vector3.Lerp(_initPosition, _targetPosition, share) + Vector3.UnitY * (2f * _height * share * (1f - share));
}
