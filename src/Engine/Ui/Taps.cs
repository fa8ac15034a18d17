using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Ui.Pointing;
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Ui;

/// <summary>
/// Lets a test touch the screen as a player does: by a name, or the end of a path such as "WishView/Close". What lies
/// over a thing, outside the window or behind a mask keeps the finger off, and then the test fails.
/// </summary>
public static class Taps
{
    public static void Tap(this GameHost game, string name)
    {
        game.Press(name);
        Controls.Lift();
        game.Step();
    }

    /// <summary>Taps the same place twice, so fast that nobody can have seen what the first tap did.</summary>
    public static void DoubleTap(this GameHost game, string name)
    {
        game.Tap(name);
        Controls.Touch(Controls.Mouse.Position);
        game.Step();
        Controls.Lift();
        game.Step();
    }

    /// <summary>Puts a finger on something and leaves it there, until <see cref="Controls.Lift"/>.</summary>
    public static void Press(this GameHost game, string name)
    {
        Pointers.IsNextPressDeliberate = true; // who names a thing has seen it
        Controls.Touch(Reach(name));
        game.Step();
    }

    /// <summary>Drags something by pixels of the window, up and right above 0.</summary>
    public static void Drag(this GameHost game, string name, Vector2 way, float seconds = 0.2f)
    {
        var start = Reach(name);
        Controls.Touch(start);
        game.Step();
        var steps = Math.Max(1, (int)(seconds / game.Options.FrameSeconds));
        for (var i = 1; i <= steps; i++)
        {
            Controls.Move(start + way * i / steps);
            game.Step();
        }

        Controls.Lift();
        game.Step();
    }

    /// <summary>The first thing of this name that a finger can reach now.</summary>
    public static Box? FindTouchable(string name) => Named(name).Find(box => IsTouchable(box.Object));

    /// <summary>Whether a finger meets a thing in its middle.</summary>
    public static bool IsTouchable(SceneObject thing) => FindObstacle(thing) is null;

    /// <summary>In pixels of the window.</summary>
    public static Vector2 MiddleOf(SceneObject thing)
    {
        var middle = thing.Transform.PointToWorld(new Vector3(thing.Get<Box>().Rect.Center, 0f));
        return new Vector2(middle.X, middle.Y);
    }

    private static Vector2 Reach(string name)
    {
        if (FindTouchable(name) is { } box)
            return MiddleOf(box.Object);
        var reason = Named(name) is [.., var last] ? FindObstacle(last.Object) : "there is none in play";
        throw new InvalidOperationException($"\"{name}\" can't be touched: {reason}");
    }

    private static List<Box> Named(string name) => Scene.FindAll<Box>().FindAll(box => IsNamed(box.Object, name));

    private static string? FindObstacle(SceneObject thing)
    {
        var point = MiddleOf(thing);
        if (!new Rect(0f, 0f, Screen.Width, Screen.Height).Contains(point))
            return $"{thing} lies outside the window, at {point}";

        var hit = Hits.TopAt(point)?.Object;
        if (ReceiverOf(hit) is { } receiver && receiver == ReceiverOf(thing))
            return null;
        return hit is null ? $"no finger meets {thing}" : $"{hit} lies over {thing}";
    }

    private static SceneObject? ReceiverOf(SceneObject? thing) =>
        PointerEvent.ReceiverOf((PointerAct)(Hook.PointerDown | Hook.PointerClick | Hook.DragMove), thing);

    private static bool IsNamed(SceneObject thing, string name)
    {
        var at = thing;
        foreach (var part in name.Split('/').Reverse())
        {
            if (at is null || (at.Name != part && at.Name != part + "(Clone)"))
                return false;
            at = at.Parent;
        }

        return true;
    }
}
