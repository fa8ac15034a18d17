namespace Velmoor.Services.Content;

/// <summary>Something under way that takes its time and may fail. It is its owner's until it is released.</summary>
public abstract class ContentOperation(TimeProvider time, TimeSpan takes, string? error)
{
    private readonly long _start = time.GetTimestamp();

    public bool IsValid { get; private set; } = true;
    public bool IsDone => Progress >= 1;
    public bool Succeeded => IsDone && error is null;

    /// <summary>Why it failed, in words for the log.</summary>
    public string? Error => IsDone ? error : null;

    protected double Progress => takes <= TimeSpan.Zero ? 1 : Math.Min(1, time.GetElapsedTime(_start) / takes);

    /// <summary>Lets go of the result, and stops what still runs.</summary>
    public void Release()
    {
        if (!IsDone)
            error = "It was released before it was done.";
        IsValid = false;
    }
}

public sealed class ContentDownload(long bytes, TimeProvider time, TimeSpan takes, string? error) : ContentOperation(time, takes, error)
{
    public long TotalBytes => bytes;
    public long DownloadedBytes => (long)(bytes * Progress);
}

public sealed class ContentLoad(object? result, TimeProvider time, TimeSpan takes, string? error) : ContentOperation(time, takes, error)
{
    /// <summary>What lies at the address, once it is loaded and until it is released.</summary>
    public object? Result => Succeeded && IsValid ? result : null;
}
