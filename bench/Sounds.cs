/*
 * Records each sound of the book once and compares the size computed from the recordings with the
 * growth of the process.
 */
using System.Diagnostics;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Sound.Playing;
using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Bench;

/// <summary>The memory of a game whose player has heard everything once.</summary>
public static class Sounds
{
    [Measurement("sounds")]
    private static void Run()
    {
        using var game = new GameHost(new GameOptions { SchedulesGarbageCollection = true });
        // Collecting first keeps garbage from the host's start out of the baseline.
        GarbageCollection.CollectAndPostpone();
        var before = Environment.WorkingSet;
        var recordings = new List<Recording>();
        var start = Stopwatch.GetTimestamp();
        foreach (var sound in SoundBook.All)
            recordings.Add(sound.Record(take: 0));
        // Equal sides count once, at 2 bytes per unit of Length, different ones at 4: a Length of
        // 1,000 makes 2,000 or 4,000 bytes.
        var bytes = recordings.Sum(static recording => (recording.Left == recording.Right ? 2L : 4L) * recording.Length);
        Console.WriteLine($"  {recordings.Count} recordings in {Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s take {bytes / 1048576f:0} MB, "
            + $"and the process has grown by {(Environment.WorkingSet - before) / 1048576f:0} MB");
    }
}
