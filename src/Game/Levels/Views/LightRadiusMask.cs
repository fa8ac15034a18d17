using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Levels.Views;

/// <summary>Lets the dark close in around the hero's light.</summary>
[HookOrder(1000)] // after the camera has moved
public sealed class LightRadiusMask : Component
{
    private const float ClearMetres = 5f;
    private const float FadingMetres = 8f;

    public required LightMaskOverlay Overlay { get; init; }

    /// <summary>Adds it switched off, on a canvas of its own below the interface.</summary>
    public static SceneObject Add(SceneObject parent)
    {
        var canvas = parent.AddChild("LightRadiusMask", new Canvas { Order = 1 }).Object;
        var overlay = canvas.AddChild("Dark", new LightMaskOverlay { Color = Color.Hex(0x0B0814), Opacity = 0.6f, CatchesPointer = false });
        canvas.Add(new LightRadiusMask { Overlay = overlay });
        canvas.Active = false;
        return canvas;
    }

    protected override void OnLateFrameUpdate()
    {
        if (Camera.Main is not { } camera || PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            return;

        var middle = camera.WorldToScreen(hero.Transform.Position).AsVector2();
        var metre = Vector2.Distance(middle, camera.WorldToScreen(hero.Transform.Position + camera.Transform.Right).AsVector2());
        Overlay.SetCircularCutout(middle, ClearMetres * metre, FadingMetres * metre);
    }
}
