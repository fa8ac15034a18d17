using System.Text.Json;
using Velmoor.Engine.Storage;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Clock;

/// <summary>
/// Deals with timers that began more than a day in the future. Either the clock was far ahead then, and daily things must not
/// wait for that date, or it is far behind now. Nobody can tell which, so they begin anew, and get their old start back if the
/// clock jumps forward to it.
/// </summary>
internal static class FutureTimers
{
    private const string Preference = "RewoundTimers";
    private const long Day = 86_400_000;

    public static void Settle(long now)
    {
        var rewound = JsonSerializer.Deserialize<Dictionary<string, Rewind>>(Preferences.GetText(Preference, "{}"))!;
        var before = rewound.Count;
        foreach (var timer in SaveHandler.GetAll<GameTimerSaveData>())
        {
            if (timer.SavedTime > now + Day)
            {
                rewound[timer.KEY] = new Rewind(Math.Max(timer.SavedTime, rewound.GetValueOrDefault(timer.KEY).From), To: now);
                timer.SetTime(now);
            }
            else if (rewound.TryGetValue(timer.KEY, out var rewind) && now + Day >= rewind.From)
            {
                rewound.Remove(timer.KEY);
                if (timer.SavedTime < Math.Min(rewind.To + 2 * Day, rewind.From)) // else it has lived on by the earlier clock, which was right
                    timer.SetTime(rewind.From);
            }
        }

        if (before + rewound.Count == 0)
            return;
        Preferences.SetText(Preference, JsonSerializer.Serialize(rewound));
        Preferences.Save();
    }

    private readonly record struct Rewind(long From, long To);
}
