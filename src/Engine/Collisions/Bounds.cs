namespace Velmoor.Engine.Collisions;

/// <summary>An upright box in the world.</summary>
public readonly record struct Bounds(Vector3 Center, Vector3 HalfSize);
