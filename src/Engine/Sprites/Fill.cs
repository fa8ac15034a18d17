namespace Velmoor.Engine.Sprites;

/// <summary>How much of a picture shows, and where it begins.</summary>
public readonly record struct Fill(float Amount, FillSide From = FillSide.Left, bool IsRound = false, bool IsClockwise = true)
{
    /// <summary>The part of an area that shows when it fills up from a side.</summary>
    internal Rect PartOf(Rect area)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        (this with { IsRound = false }).Outline(Math.Clamp(Amount, 0f, 1f), corners);
        var (corner, size) = (area.Corner + corners[0] * area.Size, (corners[2] - corners[0]) * area.Size);
        return new Rect(corner.X, corner.Y, size.X, size.Y);
    }

    /// <summary>
    /// The corners of what shows, as shares of width and height. Straight: from a side towards the other. Round: a pie
    /// around the middle, which comes first.
    /// </summary>
    internal int Outline(float amount, Span<Vector2> corners)
    {
        if (!IsRound)
        {
            var (left, top, right, bottom) = From switch
            {
                FillSide.Left => (0f, 0f, amount, 1f),
                FillSide.Right => (1f - amount, 0f, 1f, 1f),
                FillSide.Top => (0f, 0f, 1f, amount),
                _ => (0f, 1f - amount, 1f, 1f),
            };
            (corners[0], corners[1], corners[2], corners[3]) = (new(left, top), new(right, top), new(right, bottom), new(left, bottom));
            return 4;
        }

        var start = (int)From * 2; // eighths of a turn, clockwise from the top
        var way = IsClockwise ? 1f : -1f;
        var end = amount * 8f;
        var count = 0;
        corners[count++] = new Vector2(0.5f);
        corners[count++] = Border(start);
        for (var corner = 1; corner < end; corner += 2)
            corners[count++] = Border(start + way * corner);
        corners[count++] = Border(start + way * end);
        return count;

        static Vector2 Border(float eighths)
        {
            var angle = eighths * MathF.PI / 4f;
            var ray = new Vector2(MathF.Sin(angle), -MathF.Cos(angle));
            return new Vector2(0.5f) + ray * (0.5f / MathF.Max(MathF.Abs(ray.X), MathF.Abs(ray.Y)));
        }
    }
}

/// <summary>In clockwise order.</summary>
public enum FillSide
{
    Top,
    Right,
    Bottom,
    Left,
}
