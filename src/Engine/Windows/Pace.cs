using System.Diagnostics;
using Raylib_cs;

namespace Velmoor.Engine.Windows;

/// <summary>
/// Lets every picture stay equally long: for one of the screen's turns or several, at the wanted rate or above. At 60 pictures a second,
/// a screen with 75 turns would show every fourth one twice.
/// </summary>
/// <param name="followsScreen">False where the processor draws, which no screen holds up.</param>
internal sealed class Pace(bool followsScreen)
{
    private const int FramesBetweenLooks = 300; // asking takes time, but the player may have moved the window to another screen

    private long _lastShown = Stopwatch.GetTimestamp();
    private int _frames;
    private int _screenRate;

    /// <param name="frameRate">Pictures a second that the game wants.</param>
    /// <param name="screenRate">Turns a second, 0 or 1 where the system doesn't know.</param>
    /// <returns>How many turns a picture stays, and how many there are in a second.</returns>
    public static (int Turns, int Rate) Plan(int frameRate, int screenRate)
    {
        if ((screenRate + 1) % 12 == 0)
            screenRate++; // some systems call 59.94 turns 59, and 143.86 143
        return screenRate < frameRate ? (1, frameRate) : (screenRate / frameRate, screenRate);
    }

    /// <summary>
    /// To be called before a picture is shown. Some drivers hold it until the next turn, others count on an even beat: a while before the
    /// right turn suits both.
    /// </summary>
    public void WaitForTurn(int frameRate)
    {
        if (followsScreen && _frames++ % FramesBetweenLooks == 0)
            _screenRate = Raylib.GetMonitorRefreshRate(Raylib.GetCurrentMonitor());
        var (turns, rate) = Plan(frameRate, _screenRate);
        if (turns > 1)
            WaitUntil((turns - 0.7) / rate);
    }

    /// <summary>To be called once it is shown, for the drivers that haven't held it.</summary>
    public void WaitForNextFrame(int frameRate)
    {
        const double Margin = 0.05; // of a turn: waiting on would miss the next one
        var (turns, rate) = Plan(frameRate, _screenRate);
        if (Stopwatch.GetElapsedTime(_lastShown).TotalSeconds < (turns - Margin) / rate)
            WaitUntil((double)turns / rate);
        _lastShown = Stopwatch.GetTimestamp();
    }

    private void WaitUntil(double secondsAfterLast)
    {
        var left = secondsAfterLast - Stopwatch.GetElapsedTime(_lastShown).TotalSeconds;
        if (left > 0d)
            Raylib.WaitTime(left);
    }
}
