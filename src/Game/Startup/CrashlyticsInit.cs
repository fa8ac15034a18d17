using Velmoor.Services;

namespace Velmoor.Game.Startup;

/// <summary>Brings the crash reporter up, and hands it what went wrong during the start. The game never waits for it.</summary>
public sealed class CrashlyticsInit : Component
{
    private Task<bool>? _attempt;

    public bool IsInitialized { get; private set; }

    /// <summary>Callers share one attempt; after a failed one the next call tries again.</summary>
    /// <returns>Whether the reporter is up.</returns>
    public Task<bool> DoInitAsync()
    {
        if (_attempt is null || (_attempt.IsCompleted && !IsInitialized))
            _attempt = TryStartAsync();
        return _attempt;
    }

    /// <summary>Reports something that the game survived.</summary>
    public void RecordException(Exception exception) => RecordAsync(exception).Forget();

    private async Task<bool> TryStartAsync()
    {
        try
        {
            if (await HostedServices.Host.StartAsync() is var status and not ServiceStatus.Available)
            {
                Log.Error($"Could not resolve all Firebase dependencies for Crashlytics: {status}");
                return false;
            }

            HostedServices.Crashes.ReportsUncaught = true;
            IsInitialized = true;
        }
        catch (Exception failure)
        {
            Log.Error($"Crashlytics initialization failed: {failure}");
        }

        return IsInitialized;
    }

    private async Task RecordAsync(Exception exception)
    {
        try
        {
            if (await DoInitAsync())
                HostedServices.Crashes.Record(exception);
            else
                Log.Warning("Could not record non-fatal startup exception because Crashlytics initialization is unavailable.");
        }
        catch (Exception failure)
        {
            Log.Warning($"Could not record non-fatal startup exception in Crashlytics: {failure.GetType().Name}");
        }
    }
}
