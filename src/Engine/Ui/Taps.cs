using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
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

    /// <summary>Puts a finger on something and leaves it there, until <see cref="Controls.Lift"/>.</summary>
    public static void Press(this GameHost game, string name)
    {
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

    private static Vector2 Reach(string name)
    {
        var fault = "there is none in play";
        foreach (var box in Scene.FindAll<Box>())
        {
            if (!IsNamed(box.Object, name))
                continue;
            var middle = box.Transform.PointToWorld(new Vector3(box.Rect.Center, 0f));
            var point = new Vector2(middle.X, middle.Y);
            if (!new Rect(0f, 0f, Screen.Width, Screen.Height).Contains(point))
            {
                fault = $"{box.Object} lies outside the window, at {point}";
                continue;
            }

            var hit = Hits.TopAt(point)?.Object;
            var receiver = ReceiverOf(hit);
            if (receiver is not null && receiver == ReceiverOf(box.Object))
                return point;
            fault = hit is null ? $"no finger meets {box.Object}" : $"{hit} lies over {box.Object}";
        }

        throw new InvalidOperationException($"\"{name}\" can't be touched: {fault}");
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
