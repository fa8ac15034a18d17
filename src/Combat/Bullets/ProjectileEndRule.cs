namespace QV.Bullets;

/// <summary>When an end rule is looked at.</summary>
public enum ProjectileEndPhase
{
    Step = 0,
    Impact = 1,
}

public enum ProjectileEndRuleKind
{
    /// <summary>Seconds of game time since the launch.</summary>
    FlightAge = 0,

    /// <summary>Metres in a straight line. A threshold of 0 ends at once.</summary>
    DistanceFromSpawn = 1,

    HeightAtOrBelow = 2,
    HitCount = 3,
}

/// <summary>Ends a flight when a value reaches its threshold.</summary>
/// <param name="completed">Called just before the flight ends.</param>
public sealed class ProjectileEndRule(
    ProjectileEndRuleKind kind, float threshold, ProjectileEndPhase phase = ProjectileEndPhase.Step, Action? completed = null)
{
    public ProjectileEndRuleKind Kind => kind;
    public ProjectileEndPhase Phase => phase;
    public Action? Completed => completed;

    /// <summary>May change between flights.</summary>
    public float Threshold { get; set; } = threshold;

    internal bool Holds(float flightAge, float distanceFromSpawn, float height, int hitCount) => kind switch
    {
        ProjectileEndRuleKind.FlightAge => flightAge >= Threshold,
        ProjectileEndRuleKind.DistanceFromSpawn => distanceFromSpawn >= Threshold,
        ProjectileEndRuleKind.HeightAtOrBelow => height <= Threshold,
        ProjectileEndRuleKind.HitCount => hitCount >= Threshold,
        _ => false,
    };
}
