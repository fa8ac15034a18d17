namespace Velmoor.Services.Ads;

/// <summary>Rewarded ads without an ad network: short clips of the game's own world, which the game itself shows.</summary>
public sealed class OwnClips(TimeProvider time) : IRewardedAds
{
    private bool _isInitialized;
    private bool _isShowing;
    private int _shows;

    public event Action? OnInitialized;
    public event Action? OnAvailable;
    public event Action? OnUnavailable;
    public event Action? OnOpened;
    public event Action? OnClosed;
    public event Action<string>? OnShowFailed;
    public event Action<string>? OnRewarded;
    public event Action<string>? OnClicked;

    /// <summary>Shows a clip for a placement, and says whether it was watched to its end. Nothing is available without one.</summary>
    public Func<string, Task<bool>>? Presenter { get; set; }

    public ClipFaults Faults { get; } = new();
    public string NetworkName => "own-clips";
    public string AppKey { get; set; } = "own-clips"; // callers refuse to start without one
    public bool PausesGame { get; set; }
    public bool IsAvailable =>
        _isInitialized && !_isShowing && !Faults.IsUnavailable && (Presenter is not null || Faults.Ending is not null);

    // From here on async void: what a listener throws reaches the game's own thread, and its log.

    public async void Initialize(string appKey)
    {
        ArgumentException.ThrowIfNullOrWhiteSpace(appKey);
        await Task.Delay(Faults.InitializationTakes, time);
        _isInitialized = true;
        OnInitialized?.Invoke();
        TellAvailability();
    }

    public async void Show(string placement)
    {
        if (!IsAvailable)
        {
            OnShowFailed?.Invoke("No clip is available.");
            return;
        }

        _isShowing = true;
        var show = ++_shows;
        await Task.Delay(Faults.StartTakes, time);
        OnOpened?.Invoke();
        var (ending, fault) = await PlayAsync(placement);
        _isShowing = false;

        var isRewarded = ending == ClipEnding.Rewarded;
        if (isRewarded && Faults.RewardIsLate <= TimeSpan.Zero)
            OnRewarded?.Invoke(placement);
        if (ending == ClipEnding.Failed)
            OnShowFailed?.Invoke(fault);
        else
            OnClosed?.Invoke();
        TellAvailability();

        if (isRewarded && Faults.RewardIsLate > TimeSpan.Zero)
        {
            await Task.Delay(Faults.RewardIsLate, time);
            if (show == _shows) // else it would be taken for the reward of the next clip
                OnRewarded?.Invoke(placement);
        }
    }

    /// <summary>The player touched the clip that runs.</summary>
    public void Click(string placement) => OnClicked?.Invoke(placement);

    public void TestIntegration()
    {
        // Nothing to set up, so nothing can be wrong.
    }

    public void SetAppPaused(bool paused)
    {
        // The clips are part of the game and stand still with it.
    }

    private async Task<(ClipEnding Ending, string Fault)> PlayAsync(string placement)
    {
        if (Faults.Ending is { } ending)
            return (ending, "The clip was made to fail.");

        try
        {
            return (await Presenter!(placement) ? ClipEnding.Rewarded : ClipEnding.ClosedEarly, "");
        }
        catch (Exception fault)
        {
            return (ClipEnding.Failed, fault.Message);
        }
    }

    private void TellAvailability() => (IsAvailable ? OnAvailable : OnUnavailable)?.Invoke();
}
