namespace Velmoor.Engine.Pathfinding;

/// <summary>A stretch of ground that only some may walk on.</summary>
/// <param name="Outline">Its corners as x and z of the world.</param>
/// <param name="Area">A bit of its own; 1 is ordinary ground.</param>
public sealed record NavZone(Vector2[] Outline, int Area);
