namespace Velmoor.Engine.Collisions;

/// <summary>A ball that moves along a straight line, or a point when it has no radius, to find what it meets first.</summary>
internal readonly struct Sweep
{
    private const float Farthest = 10_000f; // stands for no limit: endless numbers break the sums
    private const float Contact = 1e-4f; // metres
    private const int MostSteps = 32;

    public Vector3 Origin { get; }
    public Vector3 Direction { get; }
    public float Length { get; }
    public float Radius { get; }

    public Sweep(Vector3 origin, Vector3 direction, float length, float radius)
    {
        Origin = origin;
        Direction = direction.Normalized();
        Length = Direction == Vector3.Zero ? 0f : MathF.Min(length, Farthest);
        Radius = radius;
    }

    /// <summary>The upright box around all places that the ball passes.</summary>
    public Bounds Bounds => new(Origin + Direction * (Length * 0.5f), Vector3.Abs(Direction) * (Length * 0.5f) + new Vector3(Radius));

    public Vector3 At(float distance) => Origin + Direction * distance;

    /// <summary>A quick test that rules out most of what lies beside the way.</summary>
    public bool Nears(in CollisionShape shape)
    {
        var along = Math.Clamp(Vector3.Dot(shape.Center - Origin, Direction), 0f, Length);
        var reach = shape.Reach + Radius;
        return Vector3.DistanceSquared(At(along), shape.Center) <= reach * reach;
    }

    public Sweep Shortened(float length) => new(Origin, Direction, length, Radius);

    /// <summary>
    /// Each step goes as far as the plane that touches the solid at its nearest point: never too far, and at once right for a flat face.
    /// What the ball starts in is not met.
    /// </summary>
    public bool Meets(in CollisionShape shape, out float distance, out Vector3 normal)
    {
        distance = 0f;
        normal = Vector3.Zero;
        for (var step = 0; step < MostSteps; step++)
        {
            var center = At(distance);
            var offset = center - shape.ClosestPoint(center);
            var apart = offset.Length();
            if (step == 0 && apart <= Radius)
                return false;

            normal = apart > 0f ? offset / apart : -Direction;
            if (apart - Radius <= Contact)
                return true;

            var closing = -Vector3.Dot(normal, Direction);
            if (closing <= 0f)
                return false;

            distance += (apart - Radius) / closing;
            if (distance > Length)
                return false;
        }

        return true; // grazes it
    }
}
