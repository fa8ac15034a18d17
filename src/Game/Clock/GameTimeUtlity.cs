using System.Globalization;

namespace Velmoor.Game.Clock;

/// <summary>Turns the Unix milliseconds of the game clock into dates, and times into what players read.</summary>
public static class GameTimeUtlity
{
    public static DateTime ToDateTime(long timeStamp) => DateTime.UnixEpoch.AddMilliseconds(timeStamp);

    public static long ToTimeStamp(DateTime dateTime) => (dateTime - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    /// <summary>The two largest units, such as "2d 5h ", "1h 1m " or "4m 12s".</summary>
    public static string SecondToTimeSpanString(long seconds)
    {
        var time = TimeSpan.FromSeconds(seconds);
        return time switch
        {
            { Days: > 0 } => Join(time.Days, "d ", time.Hours, "h ", isExact: seconds % 86400 == 0),
            { Hours: > 0 } => Join(time.Hours, "h ", time.Minutes, "m ", isExact: seconds % 3600 == 0),
            { Minutes: > 0 } => Join(time.Minutes, "m ", time.Seconds, "s", isExact: time.Seconds == 0),
            _ => string.Create(CultureInfo.InvariantCulture, $"{seconds}s"),
        };
    }

    private static string Join(int large, string largeUnit, int small, string smallUnit, bool isExact) =>
        isExact ? $"{large}{largeUnit}" : $"{large}{largeUnit}{small}{smallUnit}";
}
