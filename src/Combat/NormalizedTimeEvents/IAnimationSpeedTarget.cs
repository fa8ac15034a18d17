namespace QV.NormalizedTimeEvents;

/// <summary>Something whose animations can be slowed and stopped as a whole.</summary>
public interface IAnimationSpeedTarget
{
    /// <summary>How fast it acts by itself, whatever slows it just now.</summary>
    float AnimSpeedMultiplier { get; }

    /// <summary>What was set last.</summary>
    float AbsoluteAnimationSpeed { get; }

    /// <summary>1 is normal, 0 stands still.</summary>
    void SetAbsoluteAnimationSpeed(float speed);
}
