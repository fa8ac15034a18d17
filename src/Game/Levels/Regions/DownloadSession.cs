using Velmoor.Game.Startup;

namespace Velmoor.Game.Levels.Regions;

/// <summary>One running download. All who want the pack share it, and it goes on when they stop waiting.</summary>
internal sealed class DownloadSession
{
    [ThreadStatic] private static Dictionary<string, DownloadSession>? _activeDownloads;

    public RegionContentProgress Progress { get; private set; }

    public bool IsDone => Progress.Status != RegionContentStatus.Downloading;

    public static DownloadSession GetOrStartDownload(string label, long totalBytes)
    {
        _activeDownloads ??= [];
        if (_activeDownloads.TryGetValue(label, out var session))
            return session;

        _activeDownloads[label] = session = new DownloadSession();
        session.MonitorDownloadAsync(label, totalBytes).Forget();
        return session;
    }

    private async Task MonitorDownloadAsync(string label, long expectedBytes)
    {
        var download = HostedServices.Content.Download(label);
        while (!download.IsDone)
        {
            var totalBytes = download.TotalBytes > 0 ? download.TotalBytes : expectedBytes;
            Progress = new(RegionContentStatus.Downloading, download.DownloadedBytes, totalBytes);
            await Task.Yield();
        }

        if (download.Succeeded)
        {
            Progress = new(RegionContentStatus.Installed, expectedBytes, expectedBytes);
        }
        else
        {
            var message = string.IsNullOrEmpty(download.Error) ? $"Download of Cargolink label '{label}' failed." : download.Error;
            var status = RegionContentService.ClassifyFailure(message, !HostedServices.Host.HasNetwork);
            Progress = Progress with { Status = status, Message = message };
        }

        download.Release();
        _activeDownloads!.Remove(label);
    }
}
