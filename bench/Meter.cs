using System.Diagnostics;
using System.Runtime;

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

    /// <summary>So many calls of an action come before its first 200 rounds that count.</summary>
    public const int WarmUpRounds = 100;

    private const int CallsBetweenCompilings = 32;

    /// <summary>Prints the median time of one call and the bytes it allocates on this thread, once its code is fully optimised.</summary>
    public static double Print(string what, Action action, int rounds = 200)
    {
        for (var i = 0; i < Math.Max(WarmUpRounds, rounds / 4); i++)
        {
            action();
            if (i % CallsBetweenCompilings == 0)
                AwaitCompiler();
        }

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

    /// <summary>
    /// The runtime compiles a method anew after 30 calls, and for good after 30 more. It does so on another thread, and only once
    /// nothing new has come up for a tenth of a second.
    /// </summary>
    private static void AwaitCompiler()
    {
        long compiled;
        do
        {
            compiled = JitInfo.GetCompiledMethodCount();
            Thread.Sleep(200);
        }
        while (JitInfo.GetCompiledMethodCount() > compiled);
    }
}
