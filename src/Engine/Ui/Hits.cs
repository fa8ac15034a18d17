using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>What a finger would meet at a place of the window.</summary>
public static class Hits
{
    /// <summary>The topmost, or null.</summary>
    public static Graphic? TopAt(Vector2 pixel)
    {
        Graphic? top = null;
        Search(pixel, graphic =>
        {
            top = graphic;
            return true;
        });
        return top;
    }

    /// <summary>All of them, topmost first.</summary>
    public static void AllAt(Vector2 pixel, List<Graphic> hits)
    {
        hits.Clear();
        Search(pixel, graphic =>
        {
            hits.Add(graphic);
            return false;
        });
    }

    /// <summary>Goes from the front to the back until somebody has seen enough.</summary>
    private static void Search(Vector2 pixel, Func<Graphic, bool> isEnough)
    {
        var canvases = Canvas.InPlay;
        for (var i = canvases.Length - 1; i >= 0; i--)
        {
            var canvas = canvases[i].Object;
            if (Search(canvas, pixel, IsReachable(canvas.Parent), isEnough, isTop: true))
                return;
        }
    }

    private static bool Search(SceneObject thing, Vector2 pixel, bool isReachable, Func<Graphic, bool> isEnough, bool isTop = false)
    {
        if (!thing.Active)
            return false;
        var box = thing.Transform.Box;
        if (box is not null)
        {
            if (!isTop && box.Canvas is { ActiveAndEnabled: true })
                return false; // has its own turn
            if (box.Fader is { Acts: true } group)
                isReachable = group.BlocksPointer && (isReachable || group.IgnoresParentGroups);
            if (box.Mask is { IsGone: false, Enabled: true } && !box.Contains(pixel))
                return false;
        }

        var children = thing.ChildList;
        for (var i = children.Count - 1; i >= 0; i--)
        {
            if (Search(children[i], pixel, isReachable, isEnough))
                return true;
        }

        if (!isReachable || box is null)
            return false;
        var components = thing.ComponentSpan;
        for (var i = components.Length - 1; i >= 0; i--)
        {
            if (components[i] is Graphic { CatchesPointer: true, Enabled: true } graphic && box.Contains(pixel)
                && graphic.CatchesAt?.Invoke(pixel) != false && isEnough(graphic))
                return true;
        }

        return false;
    }

    private static bool IsReachable(SceneObject? thing)
    {
        for (; thing is not null; thing = thing.Parent)
        {
            if (thing.Transform.Box?.Fader is not { Acts: true } group)
                continue;
            if (!group.BlocksPointer)
                return false;
            if (group.IgnoresParentGroups)
                break;
        }

        return true;
    }
}
