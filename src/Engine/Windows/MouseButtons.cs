using Raylib_cs;

namespace Velmoor.Engine.Windows;

/// <summary>Every press and release of the mouse's buttons in the open window, in order.</summary>
/// <remarks>
/// The window library only tells which buttons are down once a frame, which loses a click that begins and ends in between. So each
/// system has an ear between itself and the library, which reports all it hears here.
/// </remarks>
internal sealed class MouseButtons
{
    [SharedByAllGames] private static readonly Queue<Change> Changes = new(); // a process has one window

    private readonly bool _hasEar;

    public MouseButtons()
    {
        Changes.Clear();
        _hasEar = OperatingSystem.IsWindows() ? WindowsEar.TryOpen()
            : OperatingSystem.IsMacOS() ? MacEar.TryOpen()
            : X11Ear.TryOpen();
    }

    /// <param name="button">0 left, 1 right, 2 middle.</param>
    /// <param name="isDown">Pressed, or let go.</param>
    /// <param name="position">In points from the upper left corner of the window.</param>
    public static void Report(int button, bool isDown, Vector2 position) => Changes.Enqueue(new Change(button, isDown, position));

    /// <summary>Call it once a frame.</summary>
    public bool TryTake(out Change change)
    {
        for (var button = 0; button < 3 && !_hasEar; button++)
        {
            if (Raylib.IsMouseButtonPressed((MouseButton)button) || Raylib.IsMouseButtonReleased((MouseButton)button))
                Report(button, Raylib.IsMouseButtonDown((MouseButton)button), Raylib.GetMousePosition());
        }

        return Changes.TryDequeue(out change);
    }

    public readonly record struct Change(int Button, bool IsDown, Vector2 Position);
}
