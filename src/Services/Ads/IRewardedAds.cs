namespace Velmoor.Services.Ads;

/// <summary>
/// Clips that players watch for a reward. A good run tells <see cref="OnOpened"/>, <see cref="OnRewarded"/> and
/// <see cref="OnClosed"/>; the reward may also come shortly after the close. All events come on the thread that asked.
/// </summary>
public interface IRewardedAds
{
    event Action? OnInitialized;
    event Action? OnAvailable;
    event Action? OnUnavailable;
    event Action? OnOpened;
    event Action? OnClosed;

    /// <summary>With the reason.</summary>
    event Action<string>? OnShowFailed;

    /// <summary>With the placement.</summary>
    event Action<string>? OnRewarded;

    /// <summary>With the placement.</summary>
    event Action<string>? OnClicked;

    /// <summary>How analytics calls the network that the clips come from.</summary>
    string NetworkName { get; }

    /// <summary>The key from the service's own settings, for callers without another; blank when there is none.</summary>
    string AppKey { get; }

    bool IsAvailable { get; }

    /// <summary>Whether the game stands still while a clip runs.</summary>
    bool PausesGame { get; set; }

    /// <summary>Starts up and tells <see cref="OnInitialized"/> when it is done. Throws when it can't even start.</summary>
    void Initialize(string appKey);

    /// <summary>Checks the service's own set-up; what is wrong goes to the log.</summary>
    void TestIntegration();

    void Show(string placement);

    void SetAppPaused(bool paused);
}
