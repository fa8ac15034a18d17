using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Bars;

namespace Velmoor.Game.Hud;

/// <summary>Keeps a piece of the HUD where it belongs in an upright window, and in a wide one. <see cref="HudLayout"/> lists the places.</summary>
public sealed class HudPlace : Component
{
    private Placement? _place;

    public required Placement Upright { get; set; }
    public required Placement Wide { get; set; }

    protected override void OnActivated() => Follow();

    protected override void OnFrameUpdate() => Follow();

    /// <summary>
    /// The way of words in the world out from below the HUD and off the hero's bar, and wholly into the window. Null if they are mostly
    /// outside, or find no free place.
    /// </summary>
    internal static Vector2? WayClear(Box words, Box window, bool onlySideways = false)
    {
        var start = words.RectIn(window);
        var edge = window.Rect;
        if (!edge.Contains(start.Center) && !edge.Contains(start.Center with { Y = start.Y }))
            return null;

        var x = MathF.Max(edge.X, MathF.Min(start.X, edge.Right - start.Width));
        var area = start with { X = x, Y = MathF.Min(start.Y, edge.Bottom - start.Height) };
        var room = edge.Grow(0.1f);
        Vector2? shortest = null;
        ReadOnlySpan<Vector2> directions = [Vector2.UnitX, -Vector2.UnitX, Vector2.UnitY, -Vector2.UnitY];
        foreach (var direction in onlySideways ? directions[..2] : directions)
        {
            var free = SlideFree(area, direction, window);
            var way = free.Corner - start.Corner;
            if (free == area)
                return way;

            var isInside = room.Contains(free.Corner) && room.Contains(free.Corner + free.Size);
            if (isInside && (shortest is not { } best || way.LengthSquared() < best.LengthSquared()))
                shortest = way;
        }

        return shortest;
    }

    /// <summary>Moves words on in one direction until nothing covers them.</summary>
    private static Rect SlideFree(Rect area, Vector2 direction, Box window)
    {
        const float gap = 3f;
        while (FindCover(area, window) is { } cover)
        {
            area = direction.X != 0f
                ? area with { X = direction.X > 0f ? cover.Right + gap : cover.X - gap - area.Width }
                : area with { Y = direction.Y > 0f ? cover.Bottom + gap : cover.Y - gap - area.Height };
        }

        return area;
    }

    private static Rect? FindCover(Rect words, Box window)
    {
        var pieces = Scene.InPlay<HudPlace>();
        for (var i = 0; i < pieces.Count; i++)
        {
            var piece = Box.Of(pieces[i].Object).RectIn(window);
            if (!piece.Overlap(words).IsEmpty && pieces[i].Find<CanvasGroup>() is not { Alpha: 0f })
                return piece;
        }

        var bars = Scene.InPlay<StatsBarHero>();
        for (var i = 0; i < bars.Count; i++)
        {
            var bar = Box.Of(bars[i].Object).RectIn(window);
            if (!bar.Overlap(words).IsEmpty)
                return bar;
        }

        return null;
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
