using System.Text.Json;
using Velmoor.Engine.Storage;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Timers;
using Velmoor.Game.Save;

namespace Velmoor.Game.Clock;

/// <summary>
/// The one rule for stored times that lie in the future: they become now. So what was used stays used, and waits no longer
/// than its own time. Mostly the clock was ahead, and has been put right.
/// </summary>
/// <remarks>
/// It may also be behind now, and jump ahead again. Then the old times return where nothing has changed them. But a player who
/// was away looks just the same, and must not wait again. So a jump counts as one only when it skips days, or when the clock
/// goes to and fro.
/// </remarks>
internal static class FutureMoments
{
    private const string Preference = "FutureMoments";
    private const long Minute = 60_000; // by so much any two clocks differ
    private const long Day = 86_400_000;

    private static readonly long End = GameTimeUtlity.ToTimeStamp(DateTime.MaxValue);

    /// <summary>For whenever the clock is set, as it is each time the account was read.</summary>
    public static void Settle(long now)
    {
        var memory = JsonSerializer.Deserialize<Memory>(Preferences.GetText(Preference, "{}"))!;
        var moments = StoredMoment.FindAll().Where(static moment => moment.Time < End).ToList(); // what no clock can show stands for ever
        var latest = moments.Select(static moment => moment.Time).DefaultIfEmpty().Max();
        var isAhead = latest > now + Minute;
        if (!isAhead && memory.Replaced.Count == 0)
            return;

        if (isAhead)
            (memory.GoesToAndFro, memory.Latest) = (now < memory.Latest, Math.Max(latest, memory.Latest));
        var lastPlayed = moments.Select(static moment => moment.Time).Where(time => time <= now).DefaultIfEmpty().Max();
        foreach (var moment in moments)
        {
            if (moment.Time > now + Minute)
                memory.Replace(moment, now);
            else if (memory.FindOld(moment) is { } old && old <= now && (memory.GoesToAndFro || old - lastPlayed > 2 * Day))
                moment.Time = old;
            else
                continue;
            SaveHandler.Set(moment.Record);
        }

        foreach (var (place, _) in memory.Replaced.Where(replaced => replaced.Value.Old <= now).ToList())
            memory.Replaced.Remove(place);
        Preferences.SetText(Preference, JsonSerializer.Serialize(memory));
        Preferences.Save();
        LocalTimerNotificationService.SyncTrackedTimers();
        GameTimerSaveData.NotifyGameTimerSaveDataChanged();
    }

    private sealed class Memory
    {
        /// <summary>By the field's place. The new time tells whether anything has changed the field since.</summary>
        public Dictionary<string, Replacement> Replaced { get; init; } = [];

        /// <summary>The latest of all that were ever replaced.</summary>
        public long Latest { get; set; }

        public bool GoesToAndFro { get; set; }

        public void Replace(StoredMoment moment, long now)
        {
            var old = FindOld(moment) ?? moment.Time;
            moment.Time = now;
            Replaced[moment.Place] = new Replacement(old, moment.Time);
        }

        /// <returns>Null for a time that stands in nobody's place.</returns>
        public long? FindOld(StoredMoment moment) =>
            Replaced.GetValueOrDefault(moment.Place) is { } replaced && replaced.New == moment.Time ? replaced.Old : null;
    }

    private sealed record Replacement(long Old, long New);
}
