namespace Velmoor.Engine.Drawing;

/// <summary>When an area is seen. Each difficulty has an hour of its own.</summary>
public enum Hour
{
    Day,
    Night,

    /// <summary>Under a low red sun.</summary>
    Sundown,
}
