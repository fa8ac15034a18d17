using System.Diagnostics;
using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Ui;

namespace Velmoor.Engine.Windows;

/// <summary>Leaves out pictures that would look like the one on the screen, and most of those that nobody looks at.</summary>
internal sealed class Repaint(WorldRenderer world, UiRenderer ui, WindowControls controls)
{
    private static readonly TimeSpan LongestStill = TimeSpan.FromSeconds(0.25); // another window may have wiped the picture away
    private static readonly TimeSpan UnseenInterval = TimeSpan.FromSeconds(0.1);

    private long _lastPicture;

    /// <summary>Whether the present frame was drawn.</summary>
    public bool IsDone { get; private set; }

    /// <summary>Off draws every frame, as for pictures and measurements.</summary>
    public bool IsThrifty { get; set; }

    /// <summary>Asked once a frame, when all has moved.</summary>
    public bool IsDue()
    {
        IsDone = !IsThrifty || Stopwatch.GetElapsedTime(_lastPicture) >= (IsStill ? LongestStill : controls.HasFocus ? TimeSpan.Zero : UnseenInterval);
        if (IsDone)
            _lastPicture = Stopwatch.GetTimestamp();
        return IsDone;
    }

    private bool IsStill => world.IsStill && ui.IsStill;
}
