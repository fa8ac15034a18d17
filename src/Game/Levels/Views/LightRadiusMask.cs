using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.Spawns;

namespace Velmoor.Game.Levels.Views;

/// <summary>Lets the dark close in around the hero's light and the lamps of the area.</summary>
[HookOrder(1000)] // after the camera has moved
public sealed class LightRadiusMask : Component
{
    private const float ClearMetres = 5f;
    private const float FadingMetres = 8f;
    private const float LampShare = 0.6f; // of its range: a cave full of crystals must stay a cave
    private const float LampMargin = 0.3f; // of the window: a lamp just outside shines in

    private readonly LightMask _mask = new();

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

    protected override void OnCreated() => Overlay.MaskTexture = _mask;

    protected override void OnLateFrameUpdate()
    {
        if (Camera.Main is not { } camera || PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            return;

        AddLight(camera, hero.Transform.Position, ClearMetres, FadingMetres);
        foreach (var lamp in Lamp.InPlay)
        {
            if (EnemySpawnDirector.IsPositionInCameraView(camera, lamp.Transform.Position, LampMargin))
                AddLight(camera, lamp.Transform.Position, clearMetres: 0f, lamp.Range * LampShare);
        }

        _mask.Present();
        Overlay.Apply();
    }

    private void AddLight(Camera camera, Vector3 position, float clearMetres, float fadingMetres)
    {
        var middle = camera.WorldToScreen(position).AsVector2();
        var metre = Vector2.Distance(middle, camera.WorldToScreen(position + camera.Transform.Right).AsVector2());
        _mask.AddLight(Screen.Size, middle, clearMetres * metre, fadingMetres * metre);
    }
}
