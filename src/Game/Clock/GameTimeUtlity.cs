namespace Velmoor.Game.Clock;

/// <summary>Turns the Unix milliseconds of the game clock into dates, and times into what players read.</summary>
public static class GameTimeUtlity
{
    public static DateTime ToDateTime(long timeStamp) => DateTime.UnixEpoch.AddMilliseconds(timeStamp);

    public static long ToTimeStamp(DateTime dateTime) => (dateTime - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    public static long ToUnixSeconds(DateTime utc) => ToTimeStamp(utc) / 1000;

    /// <summary>Midnight of the last such weekday, which may be today.</summary>
    public static DateTime StartOfWeek(DateTime time, DayOfWeek startOfWeek) => time.Date.AddDays(-((time.DayOfWeek - startOfWeek + 7) % 7));

    /// <summary>In the device's time zone: "2024-03-03 14:05:09".</summary>
    public static string MillisecondToDateString(long timeStamp) =>
        ToDateTime(timeStamp).ToLocalTime().ToString("yyyy-MM-dd HH:mm:ss");

    public static string MillisecondToTimeSpanString(long milliseconds) => SecondToTimeSpanString(milliseconds / 1000);

    /// <summary>The two largest units, such as "2d 5h ", "1h 1m " or "4m 12s".</summary>
    public static string SecondToTimeSpanString(long seconds)
    {
        var time = TimeSpan.FromSeconds(seconds);
        return time switch
        {
            { Days: > 0 } => Join(time.Days, "d ", time.Hours, "h ", isExact: seconds % 86400 == 0),
            { Hours: > 0 } => Join(time.Hours, "h ", time.Minutes, "m ", isExact: seconds % 3600 == 0),
            { Minutes: > 0 } => Join(time.Minutes, "m ", time.Seconds, "s", isExact: time.Seconds == 0),
            _ => $"{seconds}s",
        };
    }

    private static string Join(int large, string largeUnit, int small, string smallUnit, bool isExact) =>
        isExact ? $"{large}{largeUnit}" : $"{large}{largeUnit}{small}{smallUnit}";
}
