namespace Velmoor.Engine.Collisions;

/// <summary>The floor of an area, as high as a function says at each place. Everything below it is solid.</summary>
public sealed class GroundCollider : Collider
{
    private const float Stride = 0.5f; // how fine a slanting ray feels for the ground
    private const float Deep = 100f;

    /// <summary>The height of the floor above a place, given as x and z of the world. NaN is a hole.</summary>
    public required Func<Vector2, float> HeightAt { get; init; }

    /// <summary>How far the floor reaches along x and z.</summary>
    public Vector2 Size
    {
        get;
        set => Change(ref field, value);
    } = new(200f, 200f);

    public override CollisionShape Shape =>
        CollisionShape.Box(Transform.PointToWorld(Center), new Vector3(Size.X * 0.5f, Deep, Size.Y * 0.5f), Quaternion.Identity);

    public override Vector3 ClosestPoint(Vector3 point)
    {
        var height = HeightBelow(point);
        return height < point.Y ? point with { Y = height } : point;
    }

    internal override bool Touches(in CollisionShape other) => other.Center.Y - other.HalfBounds().Y <= HeightBelow(other.Center);

    /// <summary>Always out of the ground, also from below.</summary>
    internal override Vector3 NormalToward(Vector3 point, out float distance)
    {
        var normal = NormalAt(point);
        distance = (point.Y - HeightBelow(point)) * normal.Y;
        return normal;
    }

    internal override bool IsMetBy(in Sweep sweep, in CollisionShape shape, out float distance, out Vector3 normal)
    {
        distance = 0f;
        normal = Vector3.UnitY;
        if (!(Above(sweep, 0f) > 0f))
            return false;

        if (sweep.Direction is { X: 0f, Z: 0f })
        {
            distance = Above(sweep, 0f);
            normal = NormalAt(sweep.Origin);
            return sweep.Direction.Y < 0f && distance <= sweep.Length;
        }

        var start = 0f; // later when it comes from beyond the edge
        if (!shape.Contains(sweep.Origin) && !new Sweep(sweep.Origin, sweep.Direction, sweep.Length, radius: 0f).Meets(shape, out start, out _))
            return false;

        for (var from = start; from < sweep.Length; from += Stride)
        {
            var to = MathF.Min(from + Stride, sweep.Length);
            if (Above(sweep, to) <= 0f)
            {
                distance = FindCrossing(sweep, from, to);
                normal = NormalAt(sweep.At(distance));
                return true;
            }

            if (!shape.Contains(sweep.At(to)))
                return false;
        }

        return false;
    }

    /// <summary>Square to the floor, which may be steep.</summary>
    private Vector3 NormalAt(Vector3 point)
    {
        const float step = 0.1f;
        var east = HeightBelow(point + Vector3.UnitX * step) - HeightBelow(point - Vector3.UnitX * step);
        var north = HeightBelow(point + Vector3.UnitZ * step) - HeightBelow(point - Vector3.UnitZ * step);
        var normal = Vector3.Normalize(new Vector3(-east, 2f * step, -north));
        return float.IsFinite(normal.Y) ? normal : Vector3.UnitY; // beside a hole
    }

    private float HeightBelow(Vector3 point) => HeightAt(point.XZ());

    private float Above(in Sweep sweep, float distance)
    {
        var point = sweep.At(distance);
        return point.Y - sweep.Radius - HeightBelow(point);
    }

    private float FindCrossing(in Sweep sweep, float above, float below)
    {
        for (var i = 0; i < 12; i++)
        {
            var middle = (above + below) * 0.5f;
            if (Above(sweep, middle) > 0f)
                above = middle;
            else
                below = middle;
        }

        return above;
    }
}
