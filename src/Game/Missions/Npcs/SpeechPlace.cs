using Velmoor.Game.Hud;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>Room for a speech bubble beside its speaker, and the point of its edge from which the tail points at them.</summary>
internal readonly record struct SpeechPlace(Rect Bubble, Vector2 Tail)
{
    private const float TailLength = 24f;
    private const float Corner = 42f; // the tail keeps off it

    /// <summary>Over the speaker's head if there is room, else below the feet, else beside them. Null where all is taken.</summary>
    /// <param name="last">The corner of the bubble until now: it goes no farther from there than it must.</param>
    public static SpeechPlace? Find(Rect speaker, Vector2 size, Rect window, ReadOnlySpan<Rect> taken, Vector2? last = null)
    {
        SpeechPlace? nearest = null;
        var way = float.PositiveInfinity;
        ReadOnlySpan<Vector2> sides = [Vector2.UnitY, -Vector2.UnitY, Vector2.UnitX, -Vector2.UnitX];
        foreach (var side in sides)
        {
            var tail = speaker.Center + side * (speaker.Size / 2f + new Vector2(TailLength));
            var straight = Rect.Around(tail + side * size / 2f, size);
            var along = Vector2.One - Vector2.Abs(side);
            var leeway = along * (size / 2f - new Vector2(Corner)); // so far it can slide until the tail is at its corner
            var low = Vector2.Max(straight.Corner - leeway, window.Corner);
            var high = Vector2.Min(straight.Corner + leeway, window.Corner + window.Size - size);
            if (low.X > high.X || low.Y > high.Y)
                continue;

            var start = Vector2.Clamp(last ?? straight.Corner, low, high);
            foreach (var direction in (ReadOnlySpan<Vector2>)[along, -along])
            {
                var free = FreePlace.SlideFree(new Rect(start.X, start.Y, size.X, size.Y), direction, taken);
                var distance = Vector2.Distance(free.Corner, last ?? start);
                if (Vector2.Clamp(free.Corner, low, high) == free.Corner && distance < way)
                    (nearest, way) = (new SpeechPlace(free, tail), distance);
            }

            if (nearest is not null && last is null)
                break;
        }

        return nearest;
    }
}
