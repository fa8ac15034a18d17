using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Clock.Rows;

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

    /// <summary>In seconds: a whole cycle, or with a routine the time until it comes round.</summary>
    public long GetTimeNeed() => GetRefreshRoutineType() switch
    {
        RoutineType.Daily => GameTimerManager.SecondsToNextDay(),
        RoutineType.Weekly => GameTimerManager.SecondsToNextWeek(),
        RoutineType.Monthly => GameTimerManager.SecondsToNextMonth(),
        _ => Seconds + 60 * Minutes + 3600 * Hours + 86400 * Days,
    };

    /// <summary>Whether a cycle that began then is over. False until the clock is set.</summary>
    public bool HasPassed(long startTime) => GetRefreshRoutineType() switch
    {
        RoutineType.Daily => GameTimerManager.DayHasPassed(startTime),
        RoutineType.Weekly => GameTimerManager.WeekHasPassed(startTime),
        RoutineType.Monthly => GameTimerManager.MonthHasPassed(startTime),
        _ => GameTimerManager.LocalTimeTick > 0 && GameTimerManager.GetPassedTime(startTime) >= GetTimeNeed(),
    };

    /// <summary>In seconds, and never more than a cycle.</summary>
    public long GetRemainingTime(long startTime) =>
        GameTimerManager.LocalTimeTick == 0 ? 0
        : IsRoutineBased() ? GetTimeNeed()
        : Math.Clamp(GetTimeNeed() - GameTimerManager.GetPassedTime(startTime), 0, GetTimeNeed());

    public bool HasCustomCondition() =>
        CustomCondition.AsSpan().Trim() is { IsEmpty: false } name
        && !name.Equals("None", StringComparison.OrdinalIgnoreCase)
        && !name.Equals("False", StringComparison.OrdinalIgnoreCase);
}
