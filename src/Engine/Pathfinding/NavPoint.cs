namespace Velmoor.Engine.Pathfinding;

/// <summary>A place on walkable ground.</summary>
/// <param name="Position">Where it is.</param>
/// <param name="Area">The bit of the area that it belongs to.</param>
public readonly record struct NavPoint(Vector3 Position, int Area)
{
    /// <summary>The triangle of the mesh in which it lies, until the ground is cut anew.</summary>
    internal int Triangle { get; init; }

    internal Vector2 Place => Position.XZ();
}
