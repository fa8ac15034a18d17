namespace QV.StylizedAnimation;

/// <summary>The timing of one action. Points are shares of the animation's length, durations are seconds.</summary>
public record StylizedAnimationInfo
{
    public string StateName { get; init; } = "Attack";
    public int Layer { get; init; }

    /// <summary>How long it takes to blend in, as a share of the animation.</summary>
    public float TransitionDuration { get; init; } = 0.1f;

    /// <summary>Where the animation begins.</summary>
    public float StartOffset { get; init; }

    public float AnticipationDuration { get; init; } = 0.2f;
    public float AnticipationPoint { get; init; } = 0.2f;

    /// <summary>Seconds from the beginning to the blow, for actors that aim at where their target will be by then.</summary>
    public float Warning { get; init; }

    /// <summary>Where the action takes effect, in each loop of the animation.</summary>
    public float ActionPoint { get; init; } = 0.5f;

    /// <summary>The part of each loop in which an action ticks, from x to y.</summary>
    public Vector2 ActionRange { get; init; } = new(0f, 1f);

    /// <summary>0 leaves the follow-through out.</summary>
    public float FollowThroughDuration { get; init; } = 0.3f;

    public float FollowThroughPoint { get; init; } = 0.7f;

    /// <summary>Where the action is over, at the latest at 1.</summary>
    public float EndPoint { get; init; } = 1f;

    internal float LastPoint => MathF.Min(EndPoint, 1f);

    /// <summary>How fast the animation runs during anticipation and follow-through.</summary>
    public float SlowAmount { get; init; } = 0.2f;

    /// <summary>The part of each loop in which the actor turns to its target, from x to y.</summary>
    public Vector2 RotationPeriod { get; init; } = new(0f, 0.5f);

    /// <summary>Degrees a second.</summary>
    public float TargetLookRotationSpeed { get; init; } = 999f;
}
