using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;

namespace Velmoor.Game.Hud;

/// <summary>Keeps a piece of the HUD where it belongs in an upright window, and in a wide one. <see cref="HudLayout"/> lists the places.</summary>
public sealed class HudPlace : Component
{
    private Placement? _place;

    public required Placement Upright { get; set; }
    public required Placement Wide { get; set; }
    public float WideFrom { get; set; } = HudLayout.UsualWideFrom;

    /// <summary>In units.</summary>
    internal static float WindowWidth => Screen.Width / Canvas.PixelsPerUnit;

    protected override void OnActivated() => Follow();

    protected override void OnFrameUpdate() => Follow();

    private void Follow()
    {
        var place = WindowWidth >= WideFrom ? Wide : Upright;
        if (place == _place)
            return;

        _place = place;
        this.At(place.Spot, place.Right, place.Up).Transform.LocalScale = new Vector3(place.Scale, place.Scale, 1f);
    }
}

/// <summary>A spot of the window, the way from there, and how large the thing is drawn.</summary>
public readonly record struct Placement(Spot Spot, float Right, float Up, float Scale = 1f);
