using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing.Effects;

/// <summary>A bolt that never lies still between two things.</summary>
public sealed class Lightning : Renderer
{
    public Transform? From { get; set; }
    public Transform? To { get; set; }

    /// <summary>How thick and wild it is.</summary>
    public float LightningSize { get; set; } = 1f;

    public Color Color { get; set; } = Color.Hex(0xBFE8FF);
}
