/*
 * Finds the graphic under a pixel, trying the canvases in play from last to first. Search goes
 * down each tree, later children first, and SearchGraphics asks an object's own components only
 * after its children. IsReachable works out what the canvas groups above a canvas allow, and
 * Search carries that down.
 */
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>What a finger would meet at a place of the window.</summary>
public static class Hits
{
    /// <summary>The topmost, or null.</summary>
    public static Graphic? TopAt(Vector2 pixel)
    {
        var canvases = Canvas.InPlay;
        for (var i = canvases.Length - 1; i >= 0; i--)
        {
            var canvas = canvases[i].Object;
            if (Search(canvas, pixel, IsReachable(canvas.Parent), isTop: true) is { } hit)
                return hit;
        }

        return null;
    }

    private static Graphic? Search(SceneObject thing, Vector2 pixel, bool isReachable, bool isTop = false)
    {
        if (!thing.Active)
            return null;
        var box = thing.Transform.Box;
        if (box is not null)
        {
            // isTop spares the canvas the search began at, which would otherwise end its own
            // search here.
            if (!isTop && box.Canvas is { IsGone: false })
                return null; // has its own turn, or is switched off
            // Below a group that doesn't block, only one that blocks and ignores its parents makes
            // this true again, so children are searched even while it is false.
            if (box.Fader is { Acts: true } group)
                isReachable = group.BlocksPointer && (isReachable || group.IgnoresParentGroups);
            // Outside a mask the whole branch is out; without one, children may be hit beyond
            // their parent's box.
            if (box.Mask is { IsGone: false, Enabled: true } && !box.Contains(pixel))
                return null;
        }

        var children = thing.ChildList;
        for (var i = children.Count - 1; i >= 0; i--)
        {
            if (Search(children[i], pixel, isReachable) is { } hit)
                return hit;
        }

        return isReachable && box is not null ? SearchGraphics(thing, box, pixel) : null;
    }

    private static Graphic? SearchGraphics(SceneObject thing, Box box, Vector2 pixel)
    {
        var components = thing.ComponentSpan;
        for (var i = components.Length - 1; i >= 0; i--)
        {
            if (components[i] is Graphic { CatchesPointer: true, Enabled: true } graphic && box.Contains(pixel))
                return graphic;
        }

        return null;
    }

    private static bool IsReachable(SceneObject? thing)
    {
        var group = CanvasGroup.Around(thing);
        // Ends early, and so yields false, at the first group that doesn't block.
        while (group is { BlocksPointer: true })
            group = group.Outer;
        return group is null;
    }
}
