using System.Diagnostics;

namespace Velmoor.Bench;

/// <summary>Marks a static method that measures something: <c>[Measurement("scenes")] static void Run()</c>.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class MeasurementAttribute(string name) : Attribute
{
    public string Name { get; } = name;

    /// <summary>It opens a window.</summary>
    public bool NeedsScreen { get; init; }
}

public static class Meter
{
    public const int FramesPerMinute = 3600;

    /// <summary>Prints the median time of one call and the bytes it allocates on this thread, once it has warmed up.</summary>
    public static double Print(string what, Action action, int rounds = 200)
    {
        for (var i = 0; i < Math.Max(30, rounds / 4); i++)
            action();

        var times = new double[rounds];
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < rounds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            action();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMicroseconds;
        }

        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / rounds;
        Array.Sort(times);
        var median = times[rounds / 2];
        Console.WriteLine($"  {what,-60} {median,10:0.0} us {bytes,10} bytes");
        return median;
    }
}
