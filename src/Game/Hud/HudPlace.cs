using Velmoor.Engine.Ui;

namespace Velmoor.Game.Hud;

/// <summary>Keeps a piece of the HUD where it belongs in an upright window, and in a wide one. <see cref="HudLayout"/> lists the places.</summary>
public sealed class HudPlace : Component
{
    private Placement? _place;

    public required Placement Upright { get; set; }
    public required Placement Wide { get; set; }

    protected override void OnActivated() => Follow();

    protected override void OnFrameUpdate() => Follow();

    /// <summary>The way of words in the world out from below the HUD and wholly into the window. Null if they are mostly outside.</summary>
    internal static Vector2? WayClear(Box words, Box window)
    {
        var start = words.RectIn(window);
        var edge = window.Rect;
        if (!edge.Contains(start.Center) && !edge.Contains(start.Center with { Y = start.Y }))
            return null;

        var x = MathF.Max(edge.X, MathF.Min(start.X, edge.Right - start.Width));
        var area = start with { X = x, Y = MathF.Min(start.Y, edge.Bottom - start.Height) };
        var pieces = Scene.InPlay<HudPlace>();
        for (var i = 0; i < pieces.Count; i++)
        {
            var piece = Box.Of(pieces[i].Object).RectIn(window);
            if (piece.Overlap(area).IsEmpty || pieces[i].Find<CanvasGroup>() is { Alpha: 0f })
                continue;
            var right = piece.Center.X < 0f ? piece.Right - area.X : piece.X - area.Right;
            var up = piece.Center.Y < 0f ? piece.Bottom - area.Y : piece.Y - area.Bottom; // y runs up, so Bottom is the upper edge
            area = MathF.Abs(right) < MathF.Abs(up) ? area with { X = area.X + right } : area with { Y = area.Y + up };
        }

        return area.Corner - start.Corner;
    }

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
