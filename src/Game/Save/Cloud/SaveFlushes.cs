using Velmoor.Game.Startup;

namespace Velmoor.Game.Save.Cloud;

/// <summary>Sends what still waits when the player puts the game away or quits, and logs what did not arrive.</summary>
internal sealed class SaveFlushes(FirebaseSaveManager manager) : IDisposable
{
    public const string FlushReasonPause = "application pause";
    public const string FlushReasonFocusLoss = "application focus loss";

    private const string FlushReasonQuit = "application quitting";
    private const int ShutdownFlushTimeoutMs = 5000;
    private const int TimeoutWhileAwayMs = 1000; // enough for a database that is back; the window stands still meanwhile

    public void RequestBestEffortFlush(string reason) => FlushAndLogAsync(reason).Forget();

    /// <summary>The end of the game: what has changed last gets a few seconds to arrive. Otherwise the next start sends it.</summary>
    public void Dispose()
    {
        var flush = BeginShutdownFlush();
        manager.KeepUnsent(); // first: who has closed the window may switch the machine off
        WaitForShutdownFlush(flush, SaveWatch.IsStalled && manager.IsUnsentWhole ? TimeoutWhileAwayMs : ShutdownFlushTimeoutMs);
        manager.KeepUnsent();
    }

    /// <summary>Logs on the game's thread: a line from another would arrive when nobody listens any more.</summary>
    private static void WaitForShutdownFlush(Task<SaveFlushResult> flush, int timeoutMs)
    {
        if (!HostedServices.Host.Wait(flush, TimeSpan.FromMilliseconds(timeoutMs)))
        {
            Log.Error($"Firebase shutdown save timed out after {timeoutMs}ms. "
                + $"Pending writes have NOT been confirmed by the server. Durability: {FirebaseSaveManager.DurabilityLevel}.");
        }
        else if (flush.IsFaulted)
        {
            Log.Error($"Firebase shutdown flush failed: {flush.Exception}");
        }
        else
        {
            LogFailure(FlushReasonQuit, flush.Result);
        }
    }

    private static void LogFailure(string reason, SaveFlushResult result)
    {
        if (!result.CompletedSuccessfully)
            Log.Error($"Firebase save flush failed for {reason}. {result}");
    }

    private Task<SaveFlushResult> BeginShutdownFlush()
    {
        manager.BeginShutdown();
        return manager.FlushPendingWritesAsync();
    }

    private async Task FlushAndLogAsync(string reason) => LogFailure(reason, await manager.FlushPendingWritesAsync());
}
