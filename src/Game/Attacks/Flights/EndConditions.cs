using QV.Bullets;

namespace Velmoor.Game.Attacks.Flights;

public enum EndCondition
{
    None = 0,

    /// <summary>Seconds since the launch.</summary>
    LifeTime = 1,

    OnImpactCount = 2,

    /// <summary>Ends nothing.</summary>
    BeatCount = 3,

    /// <summary>Metres from where it began, as the crow flies.</summary>
    DistanceTraveled = 4,

    /// <summary>The same, by <see cref="Bullet.AttackRange"/>.</summary>
    AttackRange = 5,

    /// <summary>Ends nothing.</summary>
    UltimateDistance = 6,

    HitGround = 7,
}

/// <summary>One way for a flight to end. Each projectile has its own.</summary>
public sealed class EndConditions(EndCondition endCondition, float value = 0f)
{
    private ProjectileEndRule? _rule;

    public EndCondition EndCondition => endCondition;
    public float Value { get; set; } = value;

    /// <summary>Just before this condition ends the flight.</summary>
    public EventList EndEvents { get; } = new();

    internal ProjectileEndRule? GetRule(Bullet bullet) => endCondition switch
    {
        EndCondition.LifeTime => Rule(ProjectileEndRuleKind.FlightAge, Value),
        EndCondition.OnImpactCount => Rule(ProjectileEndRuleKind.HitCount, Value, ProjectileEndPhase.Impact),
        EndCondition.DistanceTraveled => Rule(ProjectileEndRuleKind.DistanceFromSpawn, Value),
        EndCondition.AttackRange => Rule(ProjectileEndRuleKind.DistanceFromSpawn, bullet.AttackRange),
        EndCondition.HitGround => Rule(ProjectileEndRuleKind.HeightAtOrBelow, bullet.CastYposition),
        _ => null,
    };

    private ProjectileEndRule Rule(ProjectileEndRuleKind kind, float threshold, ProjectileEndPhase phase = ProjectileEndPhase.Step)
    {
        _rule ??= new ProjectileEndRule(kind, threshold, phase, EndEvents.Invoke);
        _rule.Threshold = threshold;
        return _rule;
    }
}
