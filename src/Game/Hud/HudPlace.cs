using Velmoor.Engine.Ui;

namespace Velmoor.Game.Hud;

/// <summary>Covers the world. What follows the world keeps off it.</summary>
public class HudPiece : Component;

/// <summary>Keeps a piece of the HUD where it belongs in an upright window, and in a wide one. <see cref="HudLayout"/> lists the places.</summary>
public sealed class HudPlace : HudPiece
{
    private Placement? _place;

    public required Placement Upright { get; set; }
    public required Placement Wide { get; set; }

    protected override void OnActivated() => Follow();

    protected override void OnFrameUpdate() => Follow();

    private void Follow()
    {
        var place = Canvas.IsWindowWide ? Wide : Upright;
        if (place == _place)
            return;

        _place = place;
        this.At(place.Spot, place.Right, place.Up);
    }
}

/// <summary>A spot of the window, and the way from there.</summary>
public readonly record struct Placement(Spot Spot, float Right, float Up);
