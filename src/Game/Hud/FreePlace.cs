using System.Runtime.InteropServices;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Hud;

/// <summary>
/// The one rule by which what follows the world keeps out of the way: below no piece of the HUD, off the hero's bar, and off all
/// words that have taken their place before it.
/// </summary>
internal static class FreePlace
{
    private const float Gap = 3f;

    [ThreadStatic] private static List<Rect>? _hud;
    [ThreadStatic] private static int _hudFrame; // in which it was listed
    [ThreadStatic] private static List<Rect>? _taken;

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
        var taken = ListTaken(owner, references);
        Vector2? shortest = null;
        ReadOnlySpan<Vector2> directions = [Vector2.UnitX, -Vector2.UnitX, Vector2.UnitY, -Vector2.UnitY];
        foreach (var direction in staysInLine ? directions[2..] : directions)
        {
            var free = SlideFree(area, direction, taken);
            var way = free.Corner - words.Corner;
            if (free == area)
                return way;

            var isInside = room.Contains(free.Corner) && room.Contains(free.Corner + free.Size);
            if (isInside && (shortest is not { } best || way.LengthSquared() < best.LengthSquared()))
                shortest = way;
        }

        return shortest;
    }

    /// <summary>Moves an area on in one direction until it covers nothing.</summary>
    public static Rect SlideFree(Rect area, Vector2 direction, ReadOnlySpan<Rect> taken)
    {
        while (FindObstacle(area, taken) is { } obstacle)
        {
            area = direction.X != 0f
                ? area with { X = direction.X > 0f ? obstacle.Right + Gap : obstacle.X - Gap - area.Width }
                : area with { Y = direction.Y > 0f ? obstacle.Bottom + Gap : obstacle.Y - Gap - area.Height };
        }

        return area;
    }

    public static Rect? FindObstacle(Rect place, ReadOnlySpan<Rect> taken)
    {
        foreach (var area in taken)
        {
            if (!area.Overlap(place).IsEmpty)
                return area;
        }

        return null;
    }

    /// <summary>What lies over the world, and the words of others that must stay readable. Good until the next call.</summary>
    public static ReadOnlySpan<Rect> ListTaken(ScreenSpaceUIElement owner, ScreenSpaceUIReferences references)
    {
        var taken = _taken ??= [];
        taken.Clear();
        taken.AddRange(ListHud(references));
        foreach (var (other, area) in references.Words)
        {
            if (other != owner)
                taken.Add(area);
        }

        var messages = Scene.InPlay<HintMessage>();
        for (var i = 0; i < messages.Count; i++)
            taken.Add(Box.Of(messages[i].Object).RectIn(references.MainCanvas));
        return CollectionsMarshal.AsSpan(taken);
    }

    /// <summary>The pieces of the HUD that are seen in this frame.</summary>
    public static ReadOnlySpan<Rect> ListHud(ScreenSpaceUIReferences references)
    {
        if (_hud is null || _hudFrame != Time.Frame)
        {
            (_hud ??= []).Clear();
            _hudFrame = Time.Frame;
            var pieces = Scene.InPlay<HudPiece>();
            for (var i = 0; i < pieces.Count; i++)
            {
                if (pieces[i].Find<CanvasGroup>() is not { Alpha: 0f })
                    _hud.Add(Box.Of(pieces[i].Object).RectIn(references.MainCanvas));
            }
        }

        return CollectionsMarshal.AsSpan(_hud);
    }
}
