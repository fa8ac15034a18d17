/*
 * Condenses frame times into an average, a 99th percentile, a share of stutters and a bucket, and
 * builds the event names for them. The functions keep no state: Mission1PerformanceTracker hands
 * its frames to TryBuildSample, and MainMissionTelemetry stores the sample and later asks for the
 * names.
 */
namespace Velmoor.Game.Missions.Telemetry;

/// <summary>
/// The names are saved as text and become part of event names, so renaming one would make stored
/// buckets unreadable.
/// </summary>
public enum Mission1PerformanceBucket
{
    Healthy = 0,
    Degraded = 1,
    Severe = 2,
}

/// <summary>How smoothly a new player's first fight in the open ran.</summary>
public readonly record struct Mission1PerformanceSample(
    string VariantId, int TargetFps, float AverageFps, float P99FrameMilliseconds, float StutterPercentage, Mission1PerformanceBucket Bucket);

/// <summary>Judges a list of frame times, and names the events that report it.</summary>
public static class Mission1PerformanceTelemetry
{
    public const string FirstWolfReachedEventName = "FirstWolfReached";
    public const float DefaultStutterThresholdSeconds = 0.1f;

    /// <summary>
    /// Shares of the target rate: at 60 fps, Healthy needs an average of 51 and anything under 36
    /// is Severe.
    /// </summary>
    private const float HealthyFpsRatio = 0.85f;
    private const float SevereFpsRatio = 0.6f;
    private const float SevereStutterPercentage = 5f;
    private const float DegradedP99FrameMilliseconds = 100f;

    public static bool IsSupportedContext(string? variantId, int targetFps) =>
        variantId is "control_8" or "treatment_6" && targetFps is 30 or 60;

    public static bool TryBuildSample(
        IEnumerable<float> frameDurations, string variantId, int targetFps, float stutterThresholdSeconds, out Mission1PerformanceSample sample)
    {
        sample = default;
        // Zero, negative and non-finite times are dropped before they can spoil the sums. The
        // percentile below relies on the ascending order.
        var frames = frameDurations.Where(static seconds => seconds > 0f && float.IsFinite(seconds)).Order().ToList();
        if (frames.Count == 0 || stutterThresholdSeconds <= 0f || !IsSupportedContext(variantId, targetFps))
            return false;

        // Takes the nearest rank: 200 frames give index 197, while 10 frames give index 9, the
        // slowest one.
        var p99 = frames[Math.Clamp((int)MathF.Ceiling(0.99f * frames.Count) - 1, 0, frames.Count - 1)] * 1000f;
        // Frames over total time, so slow frames weigh more: 0.1 s and 0.3 s give 5 fps.
        var averageFps = frames.Count / frames.Sum();
        var stutters = frames.Count(seconds => seconds >= stutterThresholdSeconds) * 100f / frames.Count;
        sample = new Mission1PerformanceSample(variantId, targetFps, averageFps, p99, stutters, Classify(targetFps, averageFps, p99, stutters));
        return true;
    }

    public static Mission1PerformanceBucket Classify(int targetFps, float averageFps, float p99FrameMilliseconds, float stutterPercentage)
    {
        // Severe is judged first and wins over Degraded. A target below 1 ends the test before
        // anything is divided by it.
        if (targetFps < 1 || averageFps / targetFps < SevereFpsRatio || stutterPercentage > SevereStutterPercentage)
            return Mission1PerformanceBucket.Severe;
        return averageFps / targetFps < HealthyFpsRatio || p99FrameMilliseconds > DegradedP99FrameMilliseconds
            ? Mission1PerformanceBucket.Degraded
            : Mission1PerformanceBucket.Healthy;
    }

    public static string GetBucketEventName(string variantId, int targetFps, Mission1PerformanceBucket bucket) =>
        $"Mission1:Perf:{variantId}:T{targetFps}:{bucket}";

    public static string GetP99EventName(string variantId, int targetFps) => $"Mission1:PerfP99:{variantId}:T{targetFps}";

    public static string GetStutterEventName(string variantId, int targetFps) => $"Mission1:PerfStutterPct:{variantId}:T{targetFps}";
}
