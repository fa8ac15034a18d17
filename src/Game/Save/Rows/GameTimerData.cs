using Velmoor.Game.Data;

namespace Velmoor.Game.Save.Rows;

/// <summary>Something that comes back with time: how long it takes and how often it can pile up.</summary>
[Table("GameTimerData")]
public sealed class GameTimerData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";

    // Together one cycle
    public long Seconds { get; init; }
    public long Minutes { get; init; }
    public long Hours { get; init; }
    public long Days { get; init; }

    /// <summary>0 keeps no count.</summary>
    public int MaxCount { get; init; }

    /// <summary>A full cycle brings all back at once, not just one.</summary>
    public bool RefillCountToMax { get; init; }

    public string CustomCondition { get; init; } = "";

    /// <summary>Ends the cycle with the day, week or month instead of after its time.</summary>
    [OneOf(typeof(RoutineType))]
    public string RefreshRoutine { get; init; } = "";

    public bool IsRoutineBased() => GetRefreshRoutineType() != RoutineType.None;

    /// <summary>Throws for a name that is none.</summary>
    public RoutineType GetRefreshRoutineType() => RefreshRoutine.Length == 0 ? RoutineType.None : Enum.Parse<RoutineType>(RefreshRoutine.Trim());

    public bool HasCustomCondition() => CustomCondition.Trim().ToLowerInvariant() is not ("" or "none" or "false");
}
