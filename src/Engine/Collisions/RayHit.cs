namespace Velmoor.Engine.Collisions;

/// <summary>What a ray or a moving ball met.</summary>
/// <param name="Collider">Whose surface it was.</param>
/// <param name="Point">The place on the surface.</param>
/// <param name="Normal">Out of the surface, of length 1.</param>
/// <param name="Distance">How far the ray, or the middle of the ball, had come.</param>
public readonly record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance);
