namespace Velmoor.Services.Ads;

/// <summary>What a test can make of the clips. By default the presenter shows them, and the player decides.</summary>
public sealed class ClipFaults
{
    /// <summary>How every clip ends, without being shown; null leaves it to the presenter.</summary>
    public ClipEnding? Ending { get; set; }

    public bool IsUnavailable { get; set; }

    public TimeSpan InitializationTakes { get; set; } = TimeSpan.FromSeconds(0.1);

    /// <summary>From the request to the first picture.</summary>
    public TimeSpan StartTakes { get; set; } = TimeSpan.FromSeconds(0.1);

    /// <summary>How long after the clip has closed its reward arrives; zero is before it closes.</summary>
    public TimeSpan RewardIsLate { get; set; }
}

public enum ClipEnding
{
    Rewarded,
    ClosedEarly,
    Failed,
}
