using System.Diagnostics;
using Velmoor.Engine.Windows;

namespace Velmoor.Desktop;

/// <summary>Plays frames until the game or the options end it. Without a window, and for a picture, the clock is stepped.</summary>
internal sealed class GameLoop(GameHost game, GameWindow? window, Options options)
{
    private const int FramesDrawnForPicture = 3;

    /// <summary>A stepped clock would outrun a real network, and every request would time out.</summary>
    public bool KeepsToRealTime { get; init; }

    private bool IsPicture => options.Screenshot is not null;

    private int? LastFrame => options.Frames
        ?? (IsPicture ? (int)MathF.Ceiling(MathF.Max(1f, (options.Seconds ?? 0f) / game.Options.FrameSeconds)) : null);

    private bool IsOver =>
        game.WantsToQuit || window is { IsClosing: true } || Time.Frame >= LastFrame || (!IsPicture && Time.RealNow >= options.Seconds);

    public void PlayFrame()
    {
        game.IsDrawing = !IsPicture || Time.Frame + FramesDrawnForPicture >= LastFrame;
        if (window is null || !game.IsDrawing)
            game.Step();
        else if (IsPicture)
            window.Show(game, game.Options.FrameSeconds, picture: Time.Frame + 1 >= LastFrame ? options.Screenshot : null);
        else
            window.Show(game);

        if (KeepsToRealTime && !options.IsWatched)
            Thread.Sleep(TimeSpan.FromSeconds(game.Options.FrameSeconds));
    }

    /// <summary>Call it after the first frame, which is the start-up and says nothing about the speed.</summary>
    public void PlayOn(Func<bool> until)
    {
        var firstFrameEnded = DateTime.Now;
        var watch = Stopwatch.StartNew();
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        while (!IsOver && !until())
            PlayFrame();

        if (!IsPicture && (options.Seconds is not null || options.Frames is not null))
            PrintSpeed(watch.Elapsed, GC.GetAllocatedBytesForCurrentThread() - bytes, firstFrameEnded);
    }

    private static void PrintSpeed(TimeSpan time, long bytes, DateTime firstFrameEnded)
    {
        var frames = Math.Max(Time.Frame - 1, 1);
        var start = firstFrameEnded - Process.GetCurrentProcess().StartTime;
        Console.WriteLine(
            $"{Time.Frame} frames, {frames / time.TotalSeconds:0} a second, {bytes / frames} bytes allocated a frame, "
            + $"the first one {start.TotalSeconds:0.00} s after the start");
    }
}
