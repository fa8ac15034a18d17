using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;

namespace Velmoor.Game.Hud;

/// <summary>Keeps a piece of the HUD where it belongs in an upright window, and in a wide one. <see cref="HudLayout"/> lists the places.</summary>
public sealed class HudPlace : Component
{
    /// <summary>From this width on, in units, the skill bar and the menu bar fit side by side.</summary>
    private const float WideFrom = 2700f;

    private Placement? _place;

    public required Placement Upright { get; set; }
    public required Placement Wide { get; set; }

    /// <summary>Moves it up from either place.</summary>
    public float Lift { get; set; }

    protected override void OnActivated() => Follow();

    protected override void OnFrameUpdate() => Follow();

    private void Follow()
    {
        var place = Screen.Width / Canvas.PixelsPerUnit >= WideFrom ? Wide : Upright;
        place = place with { Up = place.Up + Lift };
        if (place == _place)
            return;

        _place = place;
        this.At(place.Spot, place.Right, place.Up).Transform.LocalScale = new Vector3(place.Scale, place.Scale, 1f);
    }
}

/// <summary>A spot of the window, the way from there, and how large the thing is drawn.</summary>
public readonly record struct Placement(Spot Spot, float Right, float Up, float Scale = 1f);
