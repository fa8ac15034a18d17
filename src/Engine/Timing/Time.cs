namespace Velmoor.Engine.Timing;

/// <summary>The time of the running game, in seconds. All values stand still within a frame.</summary>
public static class Time
{
    /// <summary>Game time: stands still while the time scale is 0.</summary>
    public static float Now => Clock.Now;

    /// <summary>How much game time this frame lasts; 0 while paused.</summary>
    public static float Delta => Clock.Delta;

    /// <summary>Goes on while paused, but not while the application sleeps.</summary>
    public static float UnscaledNow => Clock.UnscaledNow;

    public static float UnscaledDelta => Clock.UnscaledDelta;

    /// <summary>Everything that passed since the start, sleep included.</summary>
    public static float RealNow => Clock.RealNow;

    /// <summary>How long one physics step lasts.</summary>
    public static float StepDelta => GameHost.Current.StepSeconds;

    public static DateTime UtcNow => Clock.UtcNow;
    public static int Frame => Clock.Frame;

    /// <summary>How many frames a second the window should draw.</summary>
    public static int TargetFrameRate
    {
        get => GameHost.Current.TargetFrameRate;
        set => GameHost.Current.TargetFrameRate = value;
    }

    private static Clock Clock => GameHost.Current.Clock;

    /// <summary>
    /// When something begins that follows on something else without a pause: the moment at which that ended, if it is only a
    /// few frames ago, else now. So a row of blows or waits lasts as long at any frame rate.
    /// </summary>
    public static float RecentOrNow(float endedAt)
    {
        const int fewFrames = 5;
        return Now - endedAt < fewFrames * Delta ? endedAt : Now;
    }

    /// <summary>A wait in real time for tasks. It also ends while the game is paused.</summary>
    public static Task RealDelay(float seconds, CancellationToken cancellation = default) =>
        Task.Delay(TimeSpan.FromSeconds(seconds), Clock, cancellation);
}
