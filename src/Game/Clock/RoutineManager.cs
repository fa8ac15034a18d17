using Velmoor.Game.Clock.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Clock;

/// <summary>
/// Tells that a new day, week or month has begun, also when that happened while nobody played: then once, with the first
/// tick of the clock.
/// </summary>
public static class RoutineManager
{
    private const string DailyJoinTimeKey = "DailyJoinTime";
    private const string WeeklyJoinTimeKey = "WeeklyJoinTime";
    private const string MonthlyJoinTimeKey = "MonthlyJoinTime";

    [field: ThreadStatic]
    public static event Action? OnDayPassed;

    [field: ThreadStatic]
    public static event Action? OnWeekPassed;

    [field: ThreadStatic]
    public static event Action? OnMonthPassed;

    /// <summary>Begins to watch the calendar, once account and clock are there.</summary>
    public static void Initialize()
    {
        Log.Info("RoutineManager Initialize");
        foreach (var key in (ReadOnlySpan<string>)[DailyJoinTimeKey, WeeklyJoinTimeKey, MonthlyJoinTimeKey])
            GetJoinTimeSave(key); // nothing has passed for somebody new
        GameTimerManager.OnTicked -= Tick;
        GameTimerManager.OnTicked += Tick;
    }

    /// <summary>For developers: a new day begins at once, and again at midnight.</summary>
    public static void DebugSimulateDayPassed()
    {
        if (!SaveHandler.HasHandler<GameTimerSaveData>())
        {
            Log.Warning("RoutineManager debug simulate day passed failed because the daily save could not be loaded.");
            return;
        }

        var joined = GetJoinTimeSave(DailyJoinTimeKey);
        joined.SetTime(joined.SavedTime - TimeSpan.MillisecondsPerDay);
        Tick();
    }

    private static void Tick()
    {
        if (AccountSessionManager.AreWritesSuspended) // another device plays: what came with the day would be stored nowhere
            return;

        Check(DailyJoinTimeKey, GameTimerManager.DayHasPassed, OnDayPassed);
        Check(WeeklyJoinTimeKey, GameTimerManager.WeekHasPassed, OnWeekPassed);
        Check(MonthlyJoinTimeKey, GameTimerManager.MonthHasPassed, OnMonthPassed);
    }

    private static void Check(string key, Func<long, bool> hasPassed, Action? listeners)
    {
        var joined = GetJoinTimeSave(key);
        if (!hasPassed(joined.SavedTime))
            return;

        listeners.InvokeEach();
        joined.SetTime(GameTimerManager.LocalTimeTick); // in the same frame, so all of it is stored or nothing
    }

    /// <summary>When a routine last came round.</summary>
    private static GameTimerSaveData GetJoinTimeSave(string key)
    {
        if (SaveHandler.GetWithKey<GameTimerSaveData>(key) is { } joined)
            return joined;

        Log.Info($"Creating new join time save for key: {key}");
        return GameTimerManager.CreateNewGameTimerKey(key);
    }
}
