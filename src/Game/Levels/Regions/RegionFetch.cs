/*
 * Repeats attempts to fetch one region until one succeeds, the fetch is canceled, or a failure
 * leaves no view in which to ask the player. RunAsync drives the loop, TryOnceAsync measures what
 * is missing and waits for a DownloadSession, and Report passes progress to the sink and the view.
 * The view's buttons set flags in _decision, which the waiting loops poll. A canceled token throws
 * between attempts and while the player is choosing, but gives a Canceled result during a
 * download, so callers must expect both.
 */
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Regions;

/// <summary>Tries to bring one region to this device, for as long as the player wants to.</summary>
internal sealed class RegionFetch(
    RegionContentDefinition definition, IProgress<RegionContentProgress>? sink, bool showDownloadView, CancellationToken token)
{
    private readonly DownloadViewDecision _decision = new();
    private RegionContentDownloadView? _view;

    private static RegionContentResult Canceled =>
        RegionContentResult.Failure(RegionContentStatus.Canceled, "Region content download canceled.");

    public async Task<RegionContentResult> RunAsync()
    {
        await HostedServices.Content.InitializeAsync();
        try
        {
            while (true)
            {
                token.ThrowIfCancellationRequested();
                var result = await TryOnceAsync();
                // Without a view nobody could press retry, so a background fetch ends here after
                // its first failure instead of waiting forever.
                if (result.Succeeded || result.Status == RegionContentStatus.Canceled || !_view.Exists())
                    return result;
                if (!await WaitForRetryOrCancelAsync())
                    return Canceled;
            }
        }
        finally
        {
            UIController.TryCloseUIImmediately(_view?.Object, UICleanupPolicy.Light); // its buttons would reach nobody
        }
    }

    private async Task<RegionContentResult> TryOnceAsync()
    {
        // Clears the click that led to this attempt; a retry flag still set would make the next
        // failure repeat at once, without asking.
        _decision.Reset();
        long size;
        try
        {
            size = await HostedServices.Content.ReadDownloadSizeAsync(definition.DeliveryLabel);
        }
        catch (IOException failure)
        {
            var status = RegionContentService.ClassifyFailure(failure.Message, !HostedServices.Host.HasNetwork);
            Report(new RegionContentProgress(status, Message: failure.Message));
            return RegionContentResult.Failure(status, failure.Message);
        }

        // Nothing is left to download. Installed does not open the view, so a region already here
        // passes without a flicker.
        if (size <= 0)
        {
            Report(new RegionContentProgress(RegionContentStatus.Installed));
            return RegionContentResult.Success();
        }

        if (HostedServices.Host.HasNetwork)
            return await AwaitDownloadSessionAsync(DownloadSession.GetOrStartDownload(definition.DeliveryLabel, size));

        Report(new RegionContentProgress(RegionContentStatus.Offline, 0, size));
        return RegionContentResult.Failure(RegionContentStatus.Offline, "No network connection.");
    }

    private async Task<RegionContentResult> AwaitDownloadSessionAsync(DownloadSession session)
    {
        while (!session.IsDone)
        {
            // Canceling ends the waiting here; nothing in this loop tells the session to stop.
            if (token.IsCancellationRequested || _decision.CancelRequested)
                return Canceled;
            Report(session.Progress);
            await Task.Yield();
        }

        // Read again after the loop, which leaves without reporting the final state.
        var end = session.Progress;
        Report(end);
        return end.Status == RegionContentStatus.Installed
            ? RegionContentResult.Success()
            : RegionContentResult.Failure(end.Status, end.Message);
    }

    /// <returns>True to try again. Cancel wins over a retry of the same frame.</returns>
    private async Task<bool> WaitForRetryOrCancelAsync()
    {
        while (!_decision.RetryRequested && !_decision.CancelRequested)
        {
            token.ThrowIfCancellationRequested();
            await Task.Yield();
        }

        return !_decision.CancelRequested;
    }

    /// <summary>The view opens with the first report, unless the region is installed already.</summary>
    private void Report(RegionContentProgress progress)
    {
        sink?.Report(progress);
        // The view is opened once and then kept for later attempts, even if it has been closed
        // meanwhile.
        if (showDownloadView && _view is null && progress.Status != RegionContentStatus.Installed)
        {
            _view = RegionContentDownloadView.Open();
            BindView();
        }

        _view.OrNull()?.SetProgress(progress);
    }

    private void BindView() =>
        _view?.Bind(definition.RegionKey, onCancel: () => _decision.CancelRequested = true, onRetry: () => _decision.RetryRequested = true);
}
