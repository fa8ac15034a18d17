using Velmoor.Game.Clock.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Clock;

/// <summary>
/// Tells that a new day, week or month has begun, also when that happened while nobody played: then once, with the first
/// tick of the clock.
/// </summary>
public static class RoutineManager
{
    private const string Day = "DailyJoinTime", Week = "WeeklyJoinTime", Month = "MonthlyJoinTime";

    [field: ThreadStatic]
    public static event Action? OnDayPassed;

    [field: ThreadStatic]
    public static event Action? OnWeekPassed;

    [field: ThreadStatic]
    public static event Action? OnMonthPassed;

    /// <summary>Begins to watch the calendar, once account and clock are there.</summary>
    public static void Initialize()
    {
        foreach (var key in (ReadOnlySpan<string>)[Day, Week, Month])
            GetJoinTimeSave(key); // nothing has passed for somebody new
        GameTimerManager.OnTicked -= Check;
        GameTimerManager.OnTicked += Check;
    }

    /// <summary>For developers: a new day begins at once, and again at midnight.</summary>
    public static void DebugSimulateDayPassed()
    {
        var joined = GetJoinTimeSave(Day);
        joined.SetTime(joined.SavedTime - TimeSpan.MillisecondsPerDay);
        Check();
    }

    private static void Check()
    {
        Check(Day, GameTimerManager.DayHasPassed, OnDayPassed);
        Check(Week, GameTimerManager.WeekHasPassed, OnWeekPassed);
        Check(Month, GameTimerManager.MonthHasPassed, OnMonthPassed);
    }

    private static void Check(string key, Func<long, bool> hasPassed, Action? listeners)
    {
        var joined = GetJoinTimeSave(key);
        if (!hasPassed(joined.SavedTime))
            return;

        GameTimerManager.Tell(listeners);
        joined.SetTime(GameTimerManager.LocalTimeTick); // in the same frame, so all of it is stored or nothing
    }

    /// <summary>When a routine last came round.</summary>
    private static GameTimerSaveData GetJoinTimeSave(string key) =>
        SaveHandler.GetWithKey<GameTimerSaveData>(key) ?? GameTimerManager.CreateNewGameTimerKey(key);
}
