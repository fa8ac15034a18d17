/*
 * Keeps a rectangle as corner and size and works out its other edges from them, with Bottom at the
 * larger Y.
 */
namespace Velmoor.Engine;

/// <summary>An upright rectangle: the corner with the smallest coordinates, and the size.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public float Right => X + Width;
    public float Bottom => Y + Height;
    public Vector2 Corner => new(X, Y);
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => new(X + Width / 2f, Y + Height / 2f);
    public bool IsEmpty => Width <= 0f || Height <= 0f;

    public static Rect Between(float left, float top, float right, float bottom) => new(left, top, right - left, bottom - top);

    public static Rect Around(Vector2 center, Vector2 size) => new(center.X - size.X / 2f, center.Y - size.Y / 2f, size.X, size.Y);

    /// <summary>
    /// The left and top edges belong to it, the right and bottom ones don't, so a point on the
    /// border between two neighbours lies in only one.
    /// </summary>
    public bool Contains(Vector2 point) => point.X >= X && point.X < Right && point.Y >= Y && point.Y < Bottom;

    /// <summary>What both cover; empty when they only touch.</summary>
    public Rect Overlap(Rect other)
    {
        var left = MathF.Max(X, other.X);
        var top = MathF.Max(Y, other.Y);
        // Rectangles that lie apart would get a negative size: 0 to 2 against 5 to 8 gives 2 - 5 =
        // -3, which becomes 0.
        return new Rect(left, top, MathF.Max(0f, MathF.Min(Right, other.Right) - left), MathF.Max(0f, MathF.Min(Bottom, other.Bottom) - top));
    }

    public Rect Grow(float margin) => new(X - margin, Y - margin, Width + 2f * margin, Height + 2f * margin);
}
