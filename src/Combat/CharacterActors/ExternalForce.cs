namespace QV.CharacterActors;

/// <summary>Pulls a character toward a point for a while.</summary>
public class ExternalForce
{
    public Vector3 PullPoint { get; set; }

    /// <summary>In seconds. 0 lasts until somebody takes it off.</summary>
    public float Duration { get; set; }

    /// <summary>The game time at which it began.</summary>
    public float StartTime { get; set; }

    /// <summary>Also the strongest it gets, from a metre away on.</summary>
    public float Power { get; set; }
}
