using System.Runtime.CompilerServices;
using Clipper2Lib;

namespace Velmoor.Engine.Areas;

/// <summary>A piece of ground: a way and its width, a round spot (a way of one place), or all inside an outline.</summary>
public record Stretch
{
    /// <summary>The middle of the way from place to place. Its heights are those of the ground.</summary>
    public MapPoint[] Way { get; init; } = [];

    /// <summary>Metres across.</summary>
    public float Width { get; init; } = 4f;

    /// <summary>The corners of a level piece of ground, in place of a way.</summary>
    public MapPoint[] Outline { get; init; } = [];

    internal bool IsLevel => Way.Concat(Outline).All(spot => spot.Height == 0f);

    /// <summary>The upright box around it.</summary>
    internal (Vector2 Min, Vector2 Max) Bounds
    {
        get
        {
            var places = Way.Concat(Outline).Select(spot => spot.Place).ToArray();
            var aside = new Vector2(Way.Length > 0 ? Width * 0.5f : 0f);
            return (places.Aggregate(Vector2.Min) - aside, places.Aggregate(Vector2.Max) + aside);
        }
    }

    /// <summary>Metres to its edge, negative inside, and the height of its ground there.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)] // asked a hundred thousand times while an area opens
    internal float DistanceTo(Vector2 point, out float height)
    {
        var (nearest, second) = (Leg.None, Leg.None);
        var corners = Way.Length > 0 ? Way : Outline;
        var isInside = false;
        for (var i = Way.Length > 1 ? 1 : 0; i < corners.Length; i++)
        {
            var last = i > 0 ? i - 1 : Way.Length > 0 ? 0 : corners.Length - 1;
            var (from, to) = (corners[last].Place, corners[i].Place);
            var side = to - from;
            var along = side == Vector2.Zero ? 0f : Math.Clamp(Vector2.Dot(point - from, side) / side.LengthSquared(), 0f, 1f);
            var spot = from + side * along;
            var leg = new Leg(Vector2.DistanceSquared(point, spot), i, spot, corners[last].Height + (corners[i].Height - corners[last].Height) * along);
            if (leg.Distance < nearest.Distance)
                (nearest, second) = (leg, nearest);
            else if (leg.Distance < second.Distance)
                second = leg;

            if (from.Y > point.Y != to.Y > point.Y && point.X < from.X + (point.Y - from.Y) / side.Y * side.X)
                isInside = !isInside;
        }

        var distance = MathF.Sqrt(nearest.Distance);
        height = nearest.Height;
        if (second.Height != height && Math.Abs(second.Number - nearest.Number) == 1)
            height += (second.Height - height) * ShareInBend(corners[Math.Min(nearest.Number, second.Number)].Place, nearest, second);
        return Way.Length > 0 ? distance - Width * 0.5f : isInside ? -distance : distance;
    }

    /// <summary>
    /// Inside a bend that rises, two legs are equally near at different heights. There one goes over into the other, or people would
    /// step up half a metre. Beside a straight way the next leg's nearest spot is the joint, and nothing changes.
    /// </summary>
    private static float ShareInBend(Vector2 joint, in Leg nearest, in Leg second)
    {
        const float Reach = 1f; // metres by which the second may be farther away
        var farther = MathF.Sqrt(second.Distance) - MathF.Sqrt(nearest.Distance);
        if (farther >= Reach || second.Spot == joint)
            return 0f;

        var evenness = MathF.Min(Vector2.Distance(second.Spot, joint) / Vector2.Distance(nearest.Spot, joint), 1f);
        return 0.5f * evenness * (1f - farther / Reach);
    }

    /// <summary>The way with its round ends: one may step half the width beyond the first and the last place.</summary>
    internal MapPoint[] WholeWay()
    {
        if (Way.Length < 2)
            return Way;
        var (first, last) = (Way[0], Way[^1]);
        return
        [
            first with { Place = first.Place + (first.Place - Way[1].Place).Normalized() * Width * 0.5f },
            .. Way[1..^1],
            last with { Place = last.Place + (last.Place - Way[^2].Place).Normalized() * Width * 0.5f },
        ];
    }

    /// <summary>The corners around it, for a way around each of its legs: one that runs in a circle must not fill it.</summary>
    internal IEnumerable<Vector2[]> Outlines()
    {
        const double Millimetres = 1000d;
        if (Way.Length == 0)
            return [Array.ConvertAll(Outline, corner => corner.Place)];

        var corners = Way.Select(spot => new Point64(spot.Place.X * Millimetres, spot.Place.Y * Millimetres)).ToArray();
        var legs = corners.Length == 1 ? [corners] : corners.Zip(corners.Skip(1), (start, end) => new[] { start, end });
        return
            from leg in legs
            from ring in Clipper.InflatePaths(
                [new Path64(leg)], Width * 0.5 * Millimetres, JoinType.Round, EndType.Round, arcTolerance: 0.06 * Millimetres)
            select ring.Select(corner => new Vector2((float)(corner.X / Millimetres), (float)(corner.Y / Millimetres))).ToArray();
    }

    /// <summary>The side of the stretch that ends at a corner, as seen from a point: its nearest spot, and the square of the way there.</summary>
    private readonly record struct Leg(float Distance, int Number, Vector2 Spot, float Height)
    {
        public static readonly Leg None = new(float.PositiveInfinity, int.MaxValue, default, 0f);
    }
}
