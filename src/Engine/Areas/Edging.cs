using Clipper2Lib;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Areas;

/// <summary>One line of things along the whole outline of the walkable ground: a hedge, a wall of scrap, house fronts, lamps.</summary>
public sealed record EdgeBand
{
    /// <summary>Props and groups to pick from; "" is a gap. What stands in rows is laid along the outline and faces the ground.</summary>
    public string[] Of { get; init; } = [];

    /// <summary>Taken where the pick would hide walkable ground from the camera.</summary>
    public string[] Low { get; init; } = [];

    /// <summary>Taken in water.</summary>
    public string[] Shore { get; init; } = [];

    /// <summary>Metres from the outline to the middle of a piece.</summary>
    public float Out { get; init; } = 0.6f;

    /// <summary>Metres from one piece to the next.</summary>
    public float Every { get; init; } = 1.4f;

    public float Size { get; init; } = 1f;

    /// <summary>For how many metres one pick is kept.</summary>
    public float Run { get; init; }
}

/// <summary>Shows where the ground ends: lines its outline with the bands of the land, always alike.</summary>
internal sealed class Edging(Land land, Terrain terrain, Clearance clearance)
{
    private const int Decimals = 2;
    private const float LastStep = 0.6f; // metres that each piece goes outward by itself, so that narrow gaps get theirs too
    private const float Smallest = 0.5f;
    private const float Sharp = 0.7f; // the cosine of a corner's turn
    private const double Rounding = 0.02; // metres

    public IEnumerable<PlacedProp> Along(Vector2[][] outlines)
    {
        var ground = Clipper.Union(new PathsD(outlines.Select(Counterclockwise)), [], FillRule.NonZero, Decimals);
        foreach (var (salt, band) in land.Edge.Index())
        {
            var step = MathF.Min(band.Out, LastStep);
            foreach (var ring in Clipper.InflatePaths(ground, band.Out - step, JoinType.Miter, EndType.Polygon, precision: Decimals))
            {
                var legs = Legs(Clipper.SimplifyPath(ring, Rounding), keepsCorners: salt == 0).ToArray(); // the first band is the closed one
                var posts = legs.SelectMany((leg, i) => EvenSteps(leg, legs[(i + legs.Length - 1) % legs.Length][^1], band.Every))
                    .Select(post => Outward(post.From, post.Way, step)).ToArray();
                var perRun = Math.Max((int)(band.Run / band.Every), 1);
                for (var i = 0; i < posts.Length; i++)
                {
                    var first = posts[i / perRun * perRun];
                    var chance = Noise.Hash((int)(first.X * 8f), (int)(first.Y * 8f), salt);
                    foreach (var piece in Between(posts[i], posts[(i + 1) % posts.Length], band, chance).Where(clearance.HasRoomFor))
                    {
                        clearance.KeepClear(piece);
                        yield return piece;
                    }
                }
            }
        }
    }

    private static PathD Counterclockwise(Vector2[] outline)
    {
        var path = new PathD(outline.Select(corner => new PointD(corner.X, corner.Y)));
        return Clipper.IsPositive(path) ? path : Clipper.ReversePath(path);
    }

    /// <summary>A ring from one sharp corner to the next, each side with the corner that it starts at.</summary>
    private static IEnumerable<Side[]> Legs(PathD ring, bool keepsCorners)
    {
        var corners = ring.ConvertAll(corner => new Vector2((float)corner.x, (float)corner.y));
        var sides = corners.Select((corner, i) => new Side(corner, corners[(i + 1) % corners.Count] - corner)).ToArray();
        var starts = Enumerable.Range(0, sides.Length)
            .Where(i => keepsCorners && Vector2.Dot(sides[i].Way.Normalized(), sides[(i + sides.Length - 1) % sides.Length].Way.Normalized()) < Sharp)
            .DefaultIfEmpty(0).ToArray();
        Side[] twice = [.. sides, .. sides];
        return starts.Zip(starts.Skip(1).Append(starts[0] + sides.Length), (start, end) => twice[start..end]);
    }

    /// <summary>Places along a leg, all equally far apart, and the way that it runs there.</summary>
    private static IEnumerable<Side> EvenSteps(Side[] leg, Side before, float every)
    {
        yield return leg[0] with { Way = before.Way.Normalized() + leg[0].Way.Normalized() };

        var length = leg.Sum(side => side.Way.Length());
        var count = (int)MathF.Round(length / every);
        var (index, passed) = (0, 0f);
        for (var i = 1; i < count; i++)
        {
            var along = length * i / count;
            while (passed + leg[index].Way.Length() < along)
                passed += leg[index++].Way.Length();
            yield return leg[index] with { From = leg[index].From + leg[index].Way.Normalized() * (along - passed) };
        }
    }

    /// <summary>The ground lies left of the way round it. In a narrow gap the step ends in the middle.</summary>
    private Vector2 Outward(Vector2 place, Vector2 way, float metres)
    {
        var step = new Vector2(way.Y, -way.X).Normalized() * metres;
        return ((float[])[1f, 0.6f, 0.3f, 0f]).Select(share => place + step * share).MaxBy(spot => terrain.Beyond(spot));
    }

    private PlacedProp[] Between(Vector2 from, Vector2 to, EdgeBand band, float chance)
    {
        if (terrain.ToWater(from) < 0.2f)
            return Pick(band.Shore);
        var pieces = Pick(band.Of);
        return pieces.Any(clearance.IsInTheView) ? Pick(band.Low) : pieces;

        PlacedProp[] Pick(string[] names) => names.Length == 0 ? [] : Stand(names[(int)(chance * names.Length) % names.Length], from, to, band);
    }

    private PlacedProp[] Stand(string name, Vector2 from, Vector2 to, EdgeBand band)
    {
        if (name.Length == 0)
            return [];

        var (middle, way) = ((from + to) * 0.5f, to - from);
        var turn = MathF.Atan2(-way.Y, way.X) / Angle.ToRadians;
        var traits = land.Groups.ContainsKey(name) ? null : RecipeBook.Plan(name, []).Prop;
        if (traits is { Length: > 0f })
        {
            var scale = new Vector3(MathF.Max(way.Length() / traits.Length, Smallest * 0.5f), band.Size, band.Size);
            return [new PlacedProp(name, new Vector3(middle.X, terrain.StandHeight(middle), middle.Y), turn, scale)];
        }

        var size = band.Size * Math.Clamp(terrain.Beyond(from) / LastStep * 1.2f, Smallest, 1f); // smaller where the gap is narrow
        var placement = new Placement { At = new MapPoint(from), Size = size, Turn = traits is { Varies: 0f } ? turn : null };
        return [.. land.Stand(name, placement, terrain.StandHeight)];
    }

    private readonly record struct Side(Vector2 From, Vector2 Way);
}
