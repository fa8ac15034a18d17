/*
 * Answers whether two collision shapes overlap, without giving a contact point or depth. Touches
 * first compares the balls around both shapes, then picks a closer test by which of them are
 * boxes. A shape that is no box is treated as a line with a radius around it. Tests with a box
 * work in that box's own axes, where it is upright and centred on zero, so its half size alone
 * describes it. Mere contact counts as touching.
 */
namespace Velmoor.Engine.Collisions;

/// <summary>Tells whether two solids share a point.</summary>
public static class Touching
{
    public static bool Touches(this in CollisionShape a, in CollisionShape b)
    {
        // Relies on Reach covering the whole solid from its Center; a smaller value would drop
        // real contacts here.
        var reach = a.Reach + b.Reach;
        if (Vector3.DistanceSquared(a.Center, b.Center) > reach * reach)
            return false;

        return (a.IsBox, b.IsBox) switch
        {
            (false, false) => Segment.DistanceSquared(a.Line, b.Line) <= (a.Radius + b.Radius) * (a.Radius + b.Radius),
            (false, true) => LineTouchesBox(a, b),
            (true, false) => LineTouchesBox(b, a),
            (true, true) => BoxTouchesBox(a, b),
        };
    }

    /// <summary>The distance to a box falls and then rises along a line, so halving on its slope finds the nearest point.</summary>
    private static bool LineTouchesBox(in CollisionShape line, in CollisionShape box)
    {
        const int halvings = 14; // a line of 16 m to 1 mm
        var from = box.ToLocal(line.Line.From);
        var along = box.ToLocal(line.Line.To) - from;
        float low = 0f, high = 1f;
        for (var i = 0; i < halvings; i++)
        {
            var middle = (low + high) * 0.5f;
            var point = from + along * middle;
            // Clamping gives the box's nearest point, so the offset is zero inside the box and a
            // line running through it is caught too.
            var offset = point - Vector3.Clamp(point, -box.HalfSize, box.HalfSize);
            if (offset.LengthSquared() <= line.Radius * line.Radius)
                return true;

            var slope = Vector3.Dot(offset, along);
            if (slope == 0f) // a ball, or the nearest point itself
                return false;
            // A positive slope means the distance grows towards the line's end, so the nearest
            // point lies in the lower half.
            if (slope > 0f)
                high = middle;
            else
                low = middle;
        }

        return false;
    }

    /// <summary>Two boxes are apart exactly when a plane along one of their faces, or along an edge of each, parts them.</summary>
    private static bool BoxTouchesBox(in CollisionShape a, in CollisionShape b)
    {
        var between = b.ToLocal(a.Center);
        // The right factor acts first: out of a's axes into the world, then into b's. The
        // conjugate undoes b's rotation only while that has length 1.
        var turn = Quaternion.Conjugate(b.Rotation) * a.Rotation;
        ReadOnlySpan<Vector3> axesOfA =
        [
            Vector3.Transform(Vector3.UnitX, turn), Vector3.Transform(Vector3.UnitY, turn), Vector3.Transform(Vector3.UnitZ, turn),
        ];
        ReadOnlySpan<Vector3> axesOfB = [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ];
        foreach (var axis in axesOfA)
        {
            if (Parts(axis, between, axesOfA, a.HalfSize, b.HalfSize))
                return false;
        }

        foreach (var axis in axesOfB)
        {
            if (Parts(axis, between, axesOfA, a.HalfSize, b.HalfSize))
                return false;
        }

        foreach (var edgeOfA in axesOfA)
        {
            foreach (var edgeOfB in axesOfB)
            {
                var axis = Vector3.Cross(edgeOfA, edgeOfB);
                // Nearly parallel edges give a tiny cross product whose direction is mostly
                // rounding error; the face axes already cover that case.
                if (axis.LengthSquared() > 1e-6f && Parts(axis, between, axesOfA, a.HalfSize, b.HalfSize))
                    return false;
            }
        }

        return true;
    }

    /// <summary>
    /// Compares the centres' distance along the axis with how far both boxes extend on it. The axis
    /// need not have length 1, as both sides scale with it. Upright boxes of half size 1 with
    /// centres 2 apart on X give 2 &gt; 2, so nothing parts them.
    /// </summary>
    private static bool Parts(Vector3 axis, Vector3 between, ReadOnlySpan<Vector3> axesOfA, Vector3 halfA, Vector3 halfB)
    {
        var reachOfA = halfA.X * MathF.Abs(Vector3.Dot(axis, axesOfA[0]))
            + halfA.Y * MathF.Abs(Vector3.Dot(axis, axesOfA[1]))
            + halfA.Z * MathF.Abs(Vector3.Dot(axis, axesOfA[2]));
        var reachOfB = Vector3.Dot(halfB, Vector3.Abs(axis));
        return MathF.Abs(Vector3.Dot(axis, between)) > reachOfA + reachOfB;
    }
}
