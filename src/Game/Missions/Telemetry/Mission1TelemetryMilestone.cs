namespace Velmoor.Game.Missions.Telemetry;

/// <summary>How far a new player has come in mission 1. The values are stored.</summary>
[Flags]
public enum Mission1TelemetryMilestone
{
    None = 0,
    Started = 1,
    Kill1 = 2,
    Kill4 = 4,
    Kill6 = 8,
    ObjectiveReached = 16,
    Completed = 32,
    Mission2Started = 64,
}
