namespace Velmoor.Engine.Collisions;

/// <summary>A straight line between two points; a single point when they are the same.</summary>
public readonly record struct Segment(Vector3 From, Vector3 To)
{
    private const float Point = 1e-8f; // squared length below which a segment counts as one point

    public Vector3 ClosestPoint(Vector3 point)
    {
        var line = To - From;
        var length = line.LengthSquared();
        return length <= Point ? From : From + line * Math.Clamp(Vector3.Dot(point - From, line) / length, 0f, 1f);
    }

    /// <summary>The squared distance between the two nearest points of two segments.</summary>
    public static float DistanceSquared(in Segment a, in Segment b)
    {
        Vector3 lineA = a.To - a.From, lineB = b.To - b.From;
        float lengthA = lineA.LengthSquared(), lengthB = lineB.LengthSquared();
        if (lengthA <= Point)
            return Vector3.DistanceSquared(a.From, b.ClosestPoint(a.From));
        if (lengthB <= Point)
            return Vector3.DistanceSquared(b.From, a.ClosestPoint(b.From));

        // The nearest points of the two endless lines, then each pulled back onto its own segment.
        var between = a.From - b.From;
        var slant = Vector3.Dot(lineA, lineB);
        var alongA = Vector3.Dot(lineA, between);
        var alongB = Vector3.Dot(lineB, between);
        var crossing = lengthA * lengthB - slant * slant;
        var onA = crossing > Point ? Math.Clamp((slant * alongB - alongA * lengthB) / crossing, 0f, 1f) : 0f;
        var onB = (slant * onA + alongB) / lengthB;
        if (onB is < 0f or > 1f)
        {
            onB = Math.Clamp(onB, 0f, 1f);
            onA = Math.Clamp((slant * onB - alongA) / lengthA, 0f, 1f);
        }

        return (between + lineA * onA - lineB * onB).LengthSquared();
    }
}
