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

    /// <summary>It was over before this frame's time began.</summary>
    internal bool HasEnded => Duration > 0f && Time.Now - Time.Delta >= StartTime + Duration;

    /// <summary>It may begin and end between two frames.</summary>
    internal float SecondsInFrame => Duration > 0f
        ? MathF.Max(0f, MathF.Min(Time.Now, StartTime + Duration) - MathF.Max(Time.Now - Time.Delta, StartTime))
        : Time.Delta;
}
