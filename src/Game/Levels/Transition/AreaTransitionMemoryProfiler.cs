using Velmoor.Game.Analytics;

namespace Velmoor.Game.Levels.Transition;

/// <summary>The most memory seen so far, in bytes.</summary>
public sealed class AreaTransitionMemoryPeakAccumulator
{
    public long PeakAllocatedBytes { get; private set; }
    public long PeakReservedBytes { get; private set; }

    /// <summary>Of the managed heap.</summary>
    public long PeakMonoBytes { get; private set; }

    public int SampleCount { get; private set; }

    public void Reset()
    {
        PeakAllocatedBytes = 0;
        PeakReservedBytes = 0;
        PeakMonoBytes = 0;
        SampleCount = 0;
    }

    public void Observe(long allocatedBytes, long reservedBytes, long monoBytes)
    {
        PeakAllocatedBytes = Math.Max(PeakAllocatedBytes, allocatedBytes);
        PeakReservedBytes = Math.Max(PeakReservedBytes, reservedBytes);
        PeakMonoBytes = Math.Max(PeakMonoBytes, monoBytes);
        SampleCount++;
    }
}

/// <summary>Reports the memory peaks of one area change that every player makes: from the tutorial into the first area.</summary>
public sealed class AreaTransitionMemoryProfiler : Component
{
    private const string EventPrefix = "AreaTransitionMemory";
    private const float BytesPerMegabyte = 1048576f;

    private readonly AreaTransitionMemoryPeakAccumulator _peaks = new();
    private bool _tracking;
    private string _route = "";

    public static AreaTransitionMemoryProfiler EnsureOn(Component owner) =>
        owner.Object.GetOrAdd<AreaTransitionMemoryProfiler>();

    public static bool ShouldProfileTransition(string? fromAreaKey, string? toAreaKey) =>
        fromAreaKey == LevelManager.TutorialAreaKey && toAreaKey == LevelManager.FirstPlayableAreaKey;

    public static string GetAndroidRamBucket(int systemMemoryMegabytes) => systemMemoryMegabytes switch
    {
        < 1 => "Unknown",
        < 3072 => "Under3GB",
        <= 4096 => "3To4GB",
        <= 6144 => "4To6GB",
        _ => "Over6GB",
    };

    public static float ToMegabytes(long bytes) => Math.Max(0, bytes) / BytesPerMegabyte;

    protected override void OnFrameUpdate()
    {
        if (_tracking)
            Sample();
    }

    public void BeginTransition(string? fromAreaKey, string? toAreaKey)
    {
        _peaks.Reset();
        _tracking = ShouldProfileTransition(fromAreaKey, toAreaKey);
        if (!_tracking)
            return;

        _route = $"{fromAreaKey}->{toAreaKey}";
        Sample();
        var systemMegabytes = (int)ToMegabytes(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes);
        if (OperatingSystem.IsAndroid())
            GameAnalyticEventHandler.SendDesignEvent($"{EventPrefix}:DeviceRam:{GetAndroidRamBucket(systemMegabytes)}", systemMegabytes);
        Log.Info($"[{EventPrefix}] Begin {_route}; systemRamMb={systemMegabytes}.");
    }

    public void MarkPhase(AreaTransitionPhase phase)
    {
        if (!_tracking)
            return;

        var (allocated, reserved, mono) = Sample();
        Log.Info($"[{EventPrefix}] phase={phase}; "
            + $"allocatedMb={allocated:F1}; reservedMb={reserved:F1}; monoMb={mono:F1}.");
    }

    public void CompleteTransition(bool succeeded)
    {
        if (!_tracking)
            return;

        _tracking = false;
        var (allocated, reserved, mono) = Sample();
        var outcome = succeeded ? "Completed" : "Cancelled";
        var name = $"{EventPrefix}:TutorialMapToArea0:{outcome}";
        GameAnalyticEventHandler.SendDesignEvent(name + ":PeakAllocatedMB", allocated);
        GameAnalyticEventHandler.SendDesignEvent(name + ":PeakReservedMB", reserved);
        GameAnalyticEventHandler.SendDesignEvent(name + ":PeakMonoMB", mono);
        Log.Info($"[{EventPrefix}] {outcome} {_route}; samples={_peaks.SampleCount}; "
            + $"peakAllocatedMb={allocated:F1}; peakReservedMb={reserved:F1}; peakMonoMb={mono:F1}.");
    }

    /// <returns>The peaks so far, in megabytes.</returns>
    private (float Allocated, float Reserved, float Mono) Sample()
    {
        var inUse = Environment.WorkingSet;
        _peaks.Observe(inUse, Math.Max(inUse, GC.GetGCMemoryInfo().TotalCommittedBytes), GC.GetTotalMemory(forceFullCollection: false));
        return (ToMegabytes(_peaks.PeakAllocatedBytes), ToMegabytes(_peaks.PeakReservedBytes), ToMegabytes(_peaks.PeakMonoBytes));
    }
}
