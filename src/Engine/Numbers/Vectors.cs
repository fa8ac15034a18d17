namespace Velmoor.Engine.Numbers;

/// <summary>What the library's vectors lack.</summary>
public static class Vectors
{
    /// <summary>Length 1, or zero for zero, where the library gives NaN.</summary>
    public static Vector3 Normalized(this Vector3 vector)
    {
        var length = vector.Length();
        return length > 1e-9f ? vector / length : Vector3.Zero;
    }

    public static Vector2 Normalized(this Vector2 vector)
    {
        var length = vector.Length();
        return length > 1e-9f ? vector / length : Vector2.Zero;
    }

    /// <summary>The vector without its height.</summary>
    public static Vector3 Flat(this Vector3 vector) => vector with { Y = 0f };

    /// <summary>A place or a way as it lies on a map.</summary>
    public static Vector2 XZ(this Vector3 vector) => new(vector.X, vector.Z);
}
