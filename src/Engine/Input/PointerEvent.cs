namespace Velmoor.Engine.Input;

/// <summary>What a finger or the mouse does on something. It bubbles up until an object has a component that answers.</summary>
public sealed class PointerEvent
{
    /// <summary>0 is the mouse or the first finger.</summary>
    public int PointerId { get; init; }

    /// <summary>0 left, 1 right, 2 middle.</summary>
    public int Button { get; init; }

    /// <summary>In pixels from the lower left corner of the window.</summary>
    public Vector2 Position { get; set; }

    public Vector2 PressPosition { get; init; }
    public Vector2 Movement { get; set; }
    public float Scroll { get; init; }
}
