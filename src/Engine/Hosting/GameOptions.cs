namespace Velmoor.Engine.Hosting;

/// <summary>How a game is to run. As it stands: without a window, on a stepped clock, forgetting everything at its end.</summary>
public record GameOptions
{
    public int Seed { get; init; } = 1;

    /// <summary>The date a stepped clock begins with. Null takes the device's clock.</summary>
    public DateTime? StartUtc { get; init; } = new DateTime(2026, 5, 4, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>How long a frame lasts on a stepped clock.</summary>
    public float FrameSeconds { get; init; } = 1f / 60f;

    /// <summary>Where the player's data lies. Null keeps it in memory.</summary>
    public string? DataFolder { get; init; }

    /// <summary>An error in the log that was not announced fails the step it came in.</summary>
    public bool FailsOnErrors { get; init; } = true;

    /// <summary>For a game that has its process to itself: it chooses when garbage is collected. See <see cref="GarbageCollection"/>.</summary>
    public bool SchedulesGarbageCollection { get; init; }

    /// <summary>What happens when the host is ready: usually it loads a scene.</summary>
    public Action<GameHost>? Begin { get; init; }
}
