using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Hud;

/// <summary>
/// The one rule by which what follows the world keeps out of the way: below no piece of the HUD, off the hero's bar, and off all
/// words that have taken their place before it.
/// </summary>
internal static class FreePlace
{
    /// <summary>
    /// The shortest way of words to a free place that lies wholly in the window. Null if they are mostly outside, or there is none.
    /// </summary>
    /// <param name="staysInLine">It only goes up or down, for beside its place it would point at another.</param>
    public static Vector2? FindWay(ScreenSpaceUIElement owner, Rect words, ScreenSpaceUIReferences references, bool staysInLine = false)
    {
        var edge = references.MainCanvas.Rect;
        if (!edge.Contains(words.Center) && !edge.Contains(words.Center with { Y = words.Y }))
            return null;

        var x = MathF.Max(edge.X, MathF.Min(words.X, edge.Right - words.Width));
        var area = words with { X = x, Y = MathF.Min(words.Y, edge.Bottom - words.Height) };
        var room = edge.Grow(0.1f);
        Vector2? shortest = null;
        ReadOnlySpan<Vector2> directions = [Vector2.UnitX, -Vector2.UnitX, Vector2.UnitY, -Vector2.UnitY];
        foreach (var direction in staysInLine ? directions[2..] : directions)
        {
            var free = SlideFree(owner, area, direction, references);
            var way = free.Corner - words.Corner;
            if (free == area)
                return way;

            var isInside = room.Contains(free.Corner) && room.Contains(free.Corner + free.Size);
            if (isInside && (shortest is not { } best || way.LengthSquared() < best.LengthSquared()))
                shortest = way;
        }

        return shortest;
    }

    /// <summary>What lies over a place, or would be covered there.</summary>
    public static Rect? FindObstacle(ScreenSpaceUIElement owner, Rect place, ScreenSpaceUIReferences references)
    {
        if (FindHudOver(place, references) is { } piece)
            return piece;

        foreach (var (other, area) in references.Words)
        {
            if (other != owner && !area.Overlap(place).IsEmpty)
                return area;
        }

        return null;
    }

    public static Rect? FindHudOver(Rect place, ScreenSpaceUIReferences references)
    {
        var pieces = Scene.InPlay<HudPlace>();
        for (var i = 0; i < pieces.Count; i++)
        {
            var piece = Box.Of(pieces[i].Object).RectIn(references.MainCanvas);
            if (!piece.Overlap(place).IsEmpty && pieces[i].Find<CanvasGroup>() is not { Alpha: 0f })
                return piece;
        }

        return null;
    }

    /// <summary>Moves words on in one direction until nothing covers them.</summary>
    private static Rect SlideFree(ScreenSpaceUIElement owner, Rect area, Vector2 direction, ScreenSpaceUIReferences references)
    {
        const float gap = 3f;
        while (FindObstacle(owner, area, references) is { } obstacle)
        {
            area = direction.X != 0f
                ? area with { X = direction.X > 0f ? obstacle.Right + gap : obstacle.X - gap - area.Width }
                : area with { Y = direction.Y > 0f ? obstacle.Bottom + gap : obstacle.Y - gap - area.Height };
        }

        return area;
    }
}
