using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Flights;

/// <summary>Flies straight ahead, or curves after its target.</summary>
public class BulletProjectile : Bullet
{
    private const float ParriedSpeedFactor = 1.5f;

    private Lease<GameActor>? _trackedTargetActor;
    private bool _flightTargetLost;

    public bool ChaseTarget { get; set; }

    /// <summary>The share of the angle to its target that it turns in a second.</summary>
    public float ChaseRate { get; set; }

    /// <summary>Turns hard enough never to circle its target, and flies on straight once it has passed or lost it.</summary>
    public bool PreventTargetOrbit { get; set; }

    public float ChaseTargetYOffset { get; set; }
    public float DistanceTraveled { get; protected set; }

    public override void OnParried(GameActor? parrier)
    {
        var flight = FlightVersion;
        base.OnParried(parrier);
        if (FlightVersion != flight + 1 || !CanHit || Target is null || !parrier.Exists())
            return;

        var back = (Target.Position - parrier.Transform.Position).Flat().Normalized();
        if (back != Vector3.Zero)
            Transform.Forward = back;
        Speed *= ParriedSpeedFactor;
    }

    protected override void InitializeFlight(Vector3 position, Vector3 direction)
    {
        _flightTargetLost = false;
        DistanceTraveled = 0f;
        _trackedTargetActor = PreventTargetOrbit ? Target?.Object.Find<GameActor>()?.Lease() : null;
    }

    protected override void ProcessBullet()
    {
        var step = StepDeltaTime * Speed;
        var hasTarget = Target?.Object.Exists() == true;
        if (!ChaseTarget || (!hasTarget && UseLaunchDirectionForTrajectory) || (PreventTargetOrbit && IsTargetLost()))
            MoveForward(step);
        else if (hasTarget)
            step = Chase(step);
        DistanceTraveled += step;
    }

    protected override void OnPiercedTarget() => _flightTargetLost = true;

    private bool IsTargetLost() => _flightTargetLost |=
        Target is not { Object.ActiveInHierarchy: true }
        || (_trackedTargetActor is { } tracked && (!tracked.TryGet(out var actor) || actor.IsDead));

    /// <summary>Turns and moves; gives the metres flown.</summary>
    private float Chase(float step)
    {
        var toTarget = TargetPlace + Vector3.UnitY * ChaseTargetYOffset - Place;
        var distance = toTarget.Length();
        var rate = ChaseRate;
        if (PreventTargetOrbit)
            rate = MathF.Max(rate, 2f * MathF.Abs(Speed) / MathF.Max(distance, MathF.Max(MathF.Abs(step), 0.0001f)));
        if (distance > 0.00001f)
        {
            var turn = Angle.Between(Transform.Forward, toTarget) * MathF.Min(rate * StepDeltaTime, 1f);
            var axis = Vector3.Cross(Transform.Forward, toTarget).Normalized();
            Transform.Forward = Vector3.Transform(Transform.Forward, Angle.Around(axis == Vector3.Zero ? Transform.Up : axis, turn));
        }

        if (PreventTargetOrbit && step >= distance)
        {
            _flightTargetLost = true;
            step = distance;
        }

        MoveForward(step);
        return step;
    }
}
