namespace Velmoor.Services.Reports;

/// <summary>Tells the makers how the game is played.</summary>
public interface IAnalytics
{
    bool IsInitialized { get; }

    void Initialize();

    void SetUserId(string id);

    /// <summary>Marks all later events, such as with the difficulty tier.</summary>
    /// <param name="number">1 to 3.</param>
    void SetDimension(int number, string value);

    void SendDesign(string name, float value = 0f);

    /// <param name="place">One to three names, from the large to the small.</param>
    void SendProgression(ProgressionStatus status, int? score, params ReadOnlySpan<string> place);

    void SendError(ErrorSeverity severity, string message);

    void SendAd(AdAction action, AdType type, string network, string placement);

    void StartTimer(string name);

    /// <summary>Ends the timer.</summary>
    /// <returns>What it ran, in milliseconds; 0 for one that didn't.</returns>
    long StopTimer(string name);
}

public enum ProgressionStatus
{
    Start,
    Complete,
    Fail,
}

public enum ErrorSeverity
{
    Debug,
    Info,
    Warning,
    Error,
    Critical,
}

public enum AdAction
{
    Request,
    Loaded,
    Show,
    Clicked,
    RewardReceived,
    FailedShow,
}

public enum AdType
{
    RewardedVideo,
}
