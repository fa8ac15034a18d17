using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Input;

/// <summary>
/// What a finger or the mouse does on something. It goes to the nearest object, from what it met upwards, that has a
/// component which answers. Copy it with changes, <c>pointer with { Button = 1 }</c>, to pass it on.
/// </summary>
public sealed record PointerEvent
{
    /// <summary>0 is the mouse or the first finger.</summary>
    public int PointerId { get; init; }

    /// <summary>0 left, 1 right, 2 middle.</summary>
    public int Button { get; init; }

    /// <summary>In pixels from the lower left corner of the window.</summary>
    public Vector2 Position { get; set; }

    public Vector2 PressPosition { get; init; }

    /// <summary>Since the last frame.</summary>
    public Vector2 Movement { get; set; }

    /// <summary>Notches of the wheel, up and to the right above 0.</summary>
    public Vector2 Scroll { get; init; }

    /// <summary>The press has become a drag.</summary>
    public bool IsDragging { get; set; }

    /// <summary>The topmost thing it met when it began.</summary>
    public SceneObject? Target { get; init; }

    /// <summary>Gives it to the nearest object, from this one upwards, that answers such an event. False when there is none.</summary>
    public bool SendTo(SceneObject thing, PointerAct act)
    {
        var receiver = ReceiverOf(act, thing);
        if (receiver is null)
            return false;

        foreach (var component in receiver.Answering((Hook)act))
        {
            if (component.ActiveAndEnabled)
                component.CallPointer((Hook)act, this);
        }

        return true;
    }

    internal static SceneObject? ReceiverOf(PointerAct act, SceneObject? thing)
    {
        for (; thing is not null; thing = thing.Parent)
        {
            foreach (var component in thing.Answering((Hook)act))
            {
                if (component.ActiveAndEnabled)
                    return thing;
            }
        }

        return null;
    }
}

/// <summary>The moments that components answer with their pointer hooks.</summary>
public enum PointerAct
{
    Down = Hook.PointerDown,
    Up = Hook.PointerUp,
    Click = Hook.PointerClick,
    Enter = Hook.PointerEnter,
    Leave = Hook.PointerLeave,
    DragBegin = Hook.DragBegin,
    DragMove = Hook.DragMove,
    DragEnd = Hook.DragEnd,
    ScrollWheel = Hook.ScrollWheel,
}
