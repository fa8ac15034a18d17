using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Clock;

/// <summary>
/// The game's own clock: read from a server, which players can't turn, and carried on by the frames. A day, week or month
/// begins at the same moment for everybody, in UTC, and a week with its Monday.
/// </summary>
public sealed class GameTimerManager : Component
{
    private const string SeasonEnd = "SeasonEndView"; // time stands still while a season is being settled
    private static readonly TimeSpan LongestFrame = TimeSpan.FromSeconds(5);

    [ThreadStatic] private static GameTimerManager? _instance;

    private double _milliseconds;
    private double _millisecondsSinceTick;
    private DateTime _deviceTime;
    private bool _isPaused;

    /// <summary>Comes once a second.</summary>
    [field: ThreadStatic]
    public static event Action? OnTicked;

    /// <summary>The game was put aside, or the device asleep, and the clock is right again.</summary>
    [field: ThreadStatic]
    public static event Action? OnApplicationResumed;

    /// <summary>In Unix milliseconds; 0 until the clock is set.</summary>
    public static long LocalTimeTick => (long)(_instance?._milliseconds ?? 0d);

    public static DateTime UtcNow => GameTimeUtlity.ToDateTime(LocalTimeTick);

    /// <summary>What the server said when the clock was last set, in Unix milliseconds.</summary>
    [field: ThreadStatic]
    public static long GameStartTimeStamp { get; private set; }

    /// <summary>The next midnight, in Unix milliseconds.</summary>
    public static long NextDayStartTime => GameTimeUtlity.ToTimeStamp(UtcNow.Date.AddDays(1));

    /// <summary>Sets the clock. Whatever needs the time waits for this.</summary>
    public static Task InitializeAsync()
    {
        _instance ??= new SceneObject("GameClock") { SurvivesSceneLoads = true }.Add(new GameTimerManager());
        return _instance.SetAsync();
    }

    /// <summary>Whole seconds; negative for a time to come.</summary>
    public static long GetPassedTime(long startTime) => (LocalTimeTick - startTime) / 1000;

    public static bool DayHasPassed(long startTime) => UtcNow.Date > GameTimeUtlity.ToDateTime(startTime).Date;

    public static bool WeekHasPassed(long startTime) => GetStartOfWeekMonday(UtcNow) > GetStartOfWeekMonday(GameTimeUtlity.ToDateTime(startTime));

    public static bool MonthHasPassed(long startTime) => GetStartOfMonth(UtcNow) > GetStartOfMonth(GameTimeUtlity.ToDateTime(startTime));

    public static long SecondsToNextDay() => (NextDayStartTime - LocalTimeTick) / 1000;

    public static long SecondsToNextWeek() => SecondsTo(GetStartOfWeekMonday(UtcNow).AddDays(7));

    public static long SecondsToNextMonth() => SecondsTo(GetStartOfMonth(UtcNow).AddMonths(1));

    public static int GetCurrentMonth() => UtcNow.Month;

    public static DateTime GetStartOfWeekMonday(DateTime utc) => GameTimeUtlity.StartOfWeek(utc, DayOfWeek.Monday);

    /// <summary>Such as "March 3rd, 14:05:09".</summary>
    public static string GetTimeInDateTimeFormat(long timeStamp)
    {
        if (timeStamp < 0)
            throw new ArgumentOutOfRangeException(nameof(timeStamp), "Timestamp must be non-negative.");

        var time = GameTimeUtlity.ToDateTime(timeStamp);
        var ending = (time.Day / 10 == 1 ? 0 : time.Day % 10) switch { 1 => "st", 2 => "nd", 3 => "rd", _ => "th" };
        return $"{time:MMMM} {time.Day}{ending}, {time:HH:mm:ss}";
    }

    /// <summary>Begins the cycle of a timer now. A new one has given away its first use.</summary>
    public static GameTimerSaveData CreateNewGameTimerKey(string key, GameTimerData? row = null)
    {
        if (LocalTimeTick == 0)
            throw new InvalidOperationException("Game timer clock must be initialized before creating a timer.");

        var timer = SaveHandler.GetWithKey<GameTimerSaveData>(key)
            ?? new GameTimerSaveData { KEY = key, CountRemain = Math.Max(0, (row?.MaxCount ?? 0) - 1) };
        timer.SetTime(LocalTimeTick);
        return timer;
    }

    /// <summary>Whether the cycle of a timer is over. False for one without a row.</summary>
    public static bool GameTimerNoRemainingTime(GameTimerSaveData timer) =>
        GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(timer.KEY)?.HasPassed(timer.SavedTime) == true;

    protected override void OnFrameUpdate()
    {
        var passed = Time.UtcNow - _deviceTime;
        _deviceTime = Time.UtcNow;
        if (_milliseconds == 0d || _isPaused || (UIController.IsInitialized && UIController.IsShowing(SeasonEnd)))
            return;

        if (passed < TimeSpan.Zero || passed > LongestFrame) // the device was asleep, or somebody has turned its clock
        {
            ResumeAsync().Forget();
            return;
        }

        _milliseconds += passed.TotalMilliseconds;
        _millisecondsSinceTick += passed.TotalMilliseconds;
        if (_millisecondsSinceTick < 1000d)
            return;
        _millisecondsSinceTick -= 1000d;
        OnTicked.InvokeEach();
    }

    protected override void OnAppPause(bool paused)
    {
        if (paused)
            _isPaused = true;
        else
            ResumeAsync().Forget();
    }

    private static DateTime GetStartOfMonth(DateTime utc) => new(utc.Year, utc.Month, 1, 0, 0, 0, DateTimeKind.Utc);

    private static long SecondsTo(DateTime utc) => (GameTimeUtlity.ToTimeStamp(utc) - LocalTimeTick) / 1000;

    private async Task ResumeAsync()
    {
        _isPaused = true;
        await SetAsync();
        _isPaused = false;
        OnApplicationResumed.InvokeEach();
    }

    private async Task SetAsync()
    {
        GameStartTimeStamp = await HostedServices.ServerTime.GetServerTimestamp();
        _milliseconds = GameStartTimeStamp;
        _millisecondsSinceTick = 0d;
        _deviceTime = Time.UtcNow;
        FutureMoments.Settle(LocalTimeTick);
    }
}
