using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing;

/// <summary>
/// Says that something hides the whole world, as a loading screen does. The world is not drawn then, and the ground in the main
/// camera's picture is made on other threads, so that no frame waits for it.
/// </summary>
public sealed class WorldCover : Component
{
    [ThreadStatic] private static int _inPlay;

    /// <summary>The last frame found ground that is not made yet. Never so in a game without a window.</summary>
    [field: ThreadStatic]
    public static bool IsGroundInTheMaking { get; internal set; }

    internal static bool IsAnyInPlay => _inPlay > 0;

    protected override void OnActivated() => _inPlay++;

    protected override void OnDeactivated() => _inPlay--;
}
