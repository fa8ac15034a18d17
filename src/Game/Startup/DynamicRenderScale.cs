using Velmoor.Engine.Windows;

namespace Velmoor.Game.Startup;

/// <summary>Draws the world with about as many pixels in any window: more than a small one has, fewer than a huge one.</summary>
public sealed class DynamicRenderScale : Component
{
    private const float ReferenceScale = 1f, MinScale = 0.5f, MaxScale = 1.5f;

    public Vector2 ReferenceResolution { get; set; } = new(1080f, 1920f);

    protected override void OnStarted()
    {
        var pixels = Screen.Size.X * Screen.Size.Y / (ReferenceResolution.X * ReferenceResolution.Y);
        Screen.RenderScale = Math.Clamp(ReferenceScale / MathF.Sqrt(pixels), MinScale, MaxScale);
        Log.Info($"Resolution: {Screen.Width}x{Screen.Height}, Render Scale: {Screen.RenderScale}");
    }
}
