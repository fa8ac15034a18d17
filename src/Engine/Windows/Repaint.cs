using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Ui;

namespace Velmoor.Engine.Windows;

/// <summary>
/// Spares a machine without a graphics card the pictures that would look like the one on the screen, and most of those that
/// nobody looks at, for the player has touched nothing for long or turned to another window.
/// </summary>
internal sealed class Repaint(Func<bool> looksTheSame)
{
    private const double LongestInterval = 0.5; // another window may have wiped the picture away
    private const float RestsBehindOthers = 1f; // seconds after the last touch; even there a mouse can come by
    private const float RestsInMenu = 30f;
    private const float RestsInWorld = 120f; // whoever lets the hero fight alone wants to see it

    private double _lastPicture = double.NegativeInfinity;

    /// <summary>Whether the present frame was drawn.</summary>
    public bool IsDone { get; private set; }

    /// <summary>Off draws every frame, as for pictures and measurements.</summary>
    public bool IsThrifty { get; set; }

    public bool HasFocus { get; set; }

    private float RestsAfter =>
        !HasFocus ? RestsBehindOthers
        : Backdrop.Blur < 1f && Camera.Main?.Subject.Exists() == true ? RestsInWorld
        : RestsInMenu;

    /// <summary>Asked once a frame, when all has moved.</summary>
    public bool IsDue()
    {
        var now = GameHost.Current.Clock.ExactRealNow;
        IsDone = !IsThrifty
            || now - _lastPicture >= LongestInterval
            || WorldCover.IsAnyInPlay // each picture makes some of the ground that the loading waits for
            || (Controls.RestingSeconds < RestsAfter && !looksTheSame());
        if (IsDone)
            _lastPicture = now;
        return IsDone;
    }
}
