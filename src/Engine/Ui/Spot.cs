namespace Velmoor.Engine.Ui;

/// <summary>One of nine places in a rectangle, in reading order.</summary>
public enum Spot
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

/// <summary>Room left free at the four sides.</summary>
public readonly record struct Margins(float Left, float Top, float Right, float Bottom)
{
    public float Across => Left + Right;
    public float Down => Top + Bottom;

    public Margins(float across, float down) : this(across, down, across, down)
    {
    }

    public static implicit operator Margins(float all) => new(all, all, all, all);
}

internal static class Spots
{
    /// <summary>As shares of width and height, y up.</summary>
    public static Vector2 Share(this Spot spot) => new((int)spot % 3 * 0.5f, 1f - (int)spot / 3 * 0.5f);
}
