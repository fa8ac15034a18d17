namespace Velmoor.Game.Levels.Regions;

public enum RegionContentStatus
{
    Installed = 0,
    Downloading = 1,
    WaitingForConfirmation = 2,
    Offline = 3,
    LowStorage = 4,
    Failed = 5,
    Canceled = 6,
}

/// <summary>How far a region is on its way to this device.</summary>
public readonly record struct RegionContentProgress(
    RegionContentStatus Status, long DownloadedBytes = 0, long TotalBytes = 0, string Message = "")
{
    public long DownloadedBytes { get; } = Math.Max(0, DownloadedBytes);
    public long TotalBytes { get; } = Math.Max(0, TotalBytes);

    /// <summary>From 0 to 1.</summary>
    public float Percent => TotalBytes > 0
        ? MathF.Min(1f, (float)DownloadedBytes / TotalBytes)
        : Status == RegionContentStatus.Installed ? 1f : 0f;
}

/// <summary>Whether a region is on this device, or why not.</summary>
public readonly record struct RegionContentResult(bool Succeeded, RegionContentStatus Status, string Message)
{
    public static RegionContentResult Success() => new(true, RegionContentStatus.Installed, "");

    public static RegionContentResult Failure(RegionContentStatus status, string message) => new(false, status, message);
}
