namespace Velmoor.Services.Embedded;

/// <summary>Tells once that something has begun to fail, and once that it works again. On a full disk what is small may still fit now and then.</summary>
internal sealed class DiskTrouble(TimeProvider time, Action<string>? report, string begins, string ends)
{
    private static readonly TimeSpan Quiet = TimeSpan.FromMinutes(1);

    private long? _lastAt;

    public void Note(Exception disk)
    {
        if (_lastAt is null)
            report?.Invoke($"{begins} {disk.Message}");
        _lastAt = time.GetTimestamp();
    }

    /// <summary>Call it each time that it works.</summary>
    public void End()
    {
        if (_lastAt is not { } lastAt || time.GetElapsedTime(lastAt) < Quiet)
            return;

        report?.Invoke(ends);
        _lastAt = null;
    }
}
