/*
 * Keeps running counts of board submissions, cache hits and database reads, and writes them to the
 * log as one line per event. Callers raise the cache counters themselves, while reads are counted
 * and timed by passing them through MeasureAsync. Each logged line carries the totals so far, not
 * the figures of its event alone.
 */
using System.Diagnostics;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>Counts how well the boards' caches and the database serve the player, for the log.</summary>
internal sealed class LeaderboardServiceTelemetry
{
    private int _submitSuccessCount;
    private int _submitFailureCount;

    public Reads Top { get; } = new();
    public Reads Player { get; } = new();

    public void LogSubmission(bool isSuccess, string details)
    {
        // Counted before logging, so the line already includes this submission.
        if (isSuccess)
            _submitSuccessCount++;
        else
            _submitFailureCount++;
        LogTelemetry(isSuccess ? "submit_success" : "submit_failure", details);
    }

    public void LogTelemetry(string eventName, string details)
    {
        // With no attempts the divisor below becomes 1 and the rate reads 0.0%; 3 successes and 1
        // failure give 75.0%.
        var attempts = _submitSuccessCount + _submitFailureCount;
        Log.Info($"[LeaderboardServiceTelemetry] event={eventName}, details={details}, "
            + $"topCacheHit={Top.CacheHits}, topCacheMiss={Top.CacheMisses}, "
            + $"playerCacheHit={Player.CacheHits}, playerCacheMiss={Player.CacheMisses}, "
            + $"topReadCount={Top.Count}, topReadAvgMs={Top.AverageMs:F1}, "
            + $"playerReadCount={Player.Count}, playerReadAvgMs={Player.AverageMs:F1}, "
            + $"submitAttempt={attempts}, submitSuccess={_submitSuccessCount}, submitFailure={_submitFailureCount}, "
            + $"submitSuccessRate={_submitSuccessCount * 100f / Math.Max(1, attempts):F1}%");
    }

    /// <summary>The reads of one kind.</summary>
    internal sealed class Reads
    {
        private long _totalLatencyMs;

        public int CacheHits { get; set; }
        public int CacheMisses { get; set; }
        public int Count { get; private set; }
        public float AverageMs => (float)_totalLatencyMs / Math.Max(1, Count);

        public async Task<(T Answer, long DurationMs)> MeasureAsync<T>(Func<Task<T>> read)
        {
            var watch = Stopwatch.StartNew();
            // A read that throws leaves here, so neither the count nor the average includes it.
            var answer = await read();
            Count++;
            _totalLatencyMs += watch.ElapsedMilliseconds;
            return (answer, watch.ElapsedMilliseconds);
        }
    }
}
