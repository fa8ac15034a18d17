namespace Velmoor.Engine.Collisions;

/// <summary>A solid in the world. There are two kinds: a box, and a thick line, which is a capsule or, without length, a sphere.</summary>
public readonly struct CollisionShape
{
    private readonly Vector3 _half; // a box: half its size along its own axes; a thick line: from the centre to its end

    public Vector3 Center { get; }
    public Quaternion Rotation { get; }
    public float Radius { get; }
    public bool IsBox { get; }

    /// <summary>No point of the shape lies farther from its centre.</summary>
    public float Reach { get; }

    public Vector3 HalfSize => _half;
    public Segment Line => new(Center - _half, Center + _half);

    private CollisionShape(Vector3 center, Vector3 half, float radius, Quaternion rotation, bool isBox)
    {
        Center = center;
        _half = half;
        Radius = radius;
        Rotation = rotation;
        IsBox = isBox;
        Reach = half.Length() + radius;
    }

    public static CollisionShape Sphere(Vector3 center, float radius) =>
        new(center, Vector3.Zero, radius, Quaternion.Identity, isBox: false);

    /// <param name="from">The centre of the ball at one end, not the tip.</param>
    /// <param name="to">The centre of the ball at the other end.</param>
    /// <param name="radius">How thick the line is.</param>
    public static CollisionShape Capsule(Vector3 from, Vector3 to, float radius) =>
        new((from + to) * 0.5f, (to - from) * 0.5f, radius, Quaternion.Identity, isBox: false);

    public static CollisionShape Box(Vector3 center, Vector3 halfSize, Quaternion rotation) =>
        new(center, halfSize, 0f, rotation, isBox: true);

    public CollisionShape Lowered(float by) => new(Center - Vector3.UnitY * by, _half, Radius, Rotation, IsBox);

    /// <summary>The point of the solid that lies nearest; the given point itself when it is inside.</summary>
    public Vector3 ClosestPoint(Vector3 point)
    {
        if (IsBox)
        {
            var local = ToLocal(point);
            var nearest = Vector3.Clamp(local, -_half, _half);
            return nearest == local ? point : Center + Vector3.Transform(nearest, Rotation);
        }

        var onLine = Line.ClosestPoint(point);
        var offset = point - onLine;
        var distance = offset.Length();
        return distance <= Radius ? point : onLine + offset * (Radius / distance);
    }

    public bool Contains(Vector3 point) => ClosestPoint(point) == point;

    /// <summary>How far the shape reaches from its centre toward a side, given as a direction of length 1.</summary>
    public float ReachAlong(Vector3 direction) => IsBox
        ? Vector3.Dot(_half, Vector3.Abs(Vector3.Transform(direction, Quaternion.Conjugate(Rotation))))
        : MathF.Abs(Vector3.Dot(_half, direction)) + Radius;

    /// <summary>Half the size of the upright box around the shape.</summary>
    public Vector3 HalfBounds() => new(ReachAlong(Vector3.UnitX), ReachAlong(Vector3.UnitY), ReachAlong(Vector3.UnitZ));

    /// <summary>Where a point of the world lies seen from the shape's centre, along its own axes.</summary>
    internal Vector3 ToLocal(Vector3 point) => Vector3.Transform(point - Center, Quaternion.Conjugate(Rotation));
}
