using Clipper2Lib;

namespace Velmoor.Engine.Areas;

/// <summary>Tells what a land places by rule where there is no room: at what the designer has placed, and in the camera's way.</summary>
internal sealed class Clearance
{
    private const float HiddenPerMetre = 0.87f; // metres of ground behind a thing, for each metre of its height
    private const float Low = 1.1f; // everybody is seen behind what is no higher

    private const double MostShared = 1; // square metres of two houses: the back corners where their row turns

    private readonly List<PathD> _houses = [];
    private readonly Terrain _terrain;
    private readonly StretchMap<Stretch> _taken;
    private readonly StretchMap<Stretch> _onShow;

    public Clearance(AreaFile area, Terrain terrain, PlacedProp[] props)
    {
        _terrain = terrain;
        Stretch[] spots = [.. props.Select(SpotOf)];
        var walls = area.Walls.Values.SelectMany(lines => lines).Select(line => new Stretch { Way = line, Width = 0.4f });
        _taken = new StretchMap<Stretch>([.. spots, .. walls, .. area.Paints]);
        _onShow = new StretchMap<Stretch>(spots);
    }

    /// <summary>A piece of a row needs only its thickness, or everything that stands near a wall would leave a gap in it.</summary>
    public bool HasRoomFor(PlacedProp prop)
    {
        var across = prop.Traits is { Length: > 0f, Blocks: [.., var thickness] } ? thickness : prop.Plan.Reach;
        return !IsNear(_taken, prop.Place, across * prop.Scale.Y * 0.5f) && !(prop.Traits.IsHouse && RunsThroughHouse(prop));
    }

    /// <summary>No other house will have room where this one stands.</summary>
    public void KeepClear(PlacedProp prop)
    {
        if (prop.Traits.IsHouse)
            _houses.Add(OutlineOf(prop));
    }

    /// <summary>Whether it would stand between the camera and walkable ground, or a prop that the designer wants seen.</summary>
    public bool IsInTheView(PlacedProp prop)
    {
        var hidden = (prop.Plan.Height * prop.Scale.Y - Low) * HiddenPerMetre;
        for (var behind = hidden; behind > 0f; behind -= 1f)
        {
            var place = prop.Place + Vector2.UnitY * behind;
            if (_terrain.Beyond(place) < 0f || IsNear(_onShow, place, 0f))
                return true;
        }

        return false;
    }

    private bool RunsThroughHouse(PlacedProp prop)
    {
        var outline = OutlineOf(prop);
        return _houses.Exists(house => Clipper.Area(Clipper.Intersect([outline], [house], FillRule.NonZero)) > MostShared);
    }

    private static PathD OutlineOf(PlacedProp house) => new(house.Feet().First().Select(corner => new PointD(corner.X, corner.Y)));

    private static bool IsNear(StretchMap<Stretch> stretches, Vector2 place, float metres)
    {
        foreach (var stretch in stretches.Near(place))
        {
            if (stretch.DistanceTo(place, out _) < metres)
                return true;
        }

        return false;
    }

    /// <summary>A long prop takes a strip of ground, any other a round spot.</summary>
    private static Stretch SpotOf(PlacedProp prop)
    {
        if (prop.Traits.Blocks is not [var width, var depth] || width <= depth)
        {
            var across = prop.Traits.Blocks is [.., var foot] ? foot : prop.Plan.Reach;
            return new Stretch { Way = [new MapPoint(prop.Place)], Width = across * prop.Scale.X };
        }

        var half = Vector3.TransformNormal(Vector3.UnitX * (width - depth) * 0.5f, prop.ToWorld);
        var aside = half.XZ();
        return new Stretch { Way = [new MapPoint(prop.Place - aside), new MapPoint(prop.Place + aside)], Width = depth * prop.Scale.Z };
    }
}
