using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Areas;

/// <summary>Strews the small things of a land over its ground, and the large ones beyond it: always the same ones at the same place.</summary>
internal sealed class Undergrowth(Land land, Terrain terrain, GroundPainter painter, Clearance clearance)
{
    private const int FirstSaltOfWilds = 40;

    /// <summary>All in one square around its middle.</summary>
    public IEnumerable<PlacedProp> Around(Vector2 middle) => SmallThings(middle).Concat(Wilds(middle));

    /// <summary>One place in each cell of a grid, but for those outside the patches.</summary>
    /// <param name="apart">Metres between two of them at least, along x or z.</param>
    private static IEnumerable<Vector2> Places(Vector2 middle, float every, float patchy, int salt, float apart = 0f)
    {
        var count = Math.Max((int)MathF.Round(GroundPainter.Side / every), 1);
        var cell = GroundPainter.Side / count;
        for (var i = 0; i < count * count; i++)
        {
            var corner = middle - new Vector2(GroundPainter.Side * 0.5f) + new Vector2(i / count, i % count) * cell;
            var (x, z) = ((int)MathF.Round(corner.X * 8f), (int)MathF.Round(corner.Y * 8f));
            var place = corner + new Vector2(Noise.Hash(x, z, salt), Noise.Hash(x, z, salt + 100)) * MathF.Max(cell - apart, 0f);
            if (Noise.Patches(place.X * 0.7f + salt * 31f, place.Y * 0.7f) >= 0.25f + patchy * 0.4f)
                yield return place;
        }
    }

    private IEnumerable<PlacedProp> SmallThings(Vector2 middle) =>
        from entry in land.Grows.Index()
        from place in Places(middle, entry.Item.Every, entry.Item.Patchy, entry.Index)
        where Grows(entry.Item, place)
        select PlacedProp.Stand(entry.Item.Of, new Placement { At = new MapPoint(place) }, terrain.Height);

    private IEnumerable<PlacedProp> Wilds(Vector2 middle) =>
        from entry in land.Wilds.Index()
        let wild = entry.Item
        from place in Places(middle, wild.Every, wild.Patchy, FirstSaltOfWilds + entry.Index, RoomFor(wild))
        where terrain.Beyond(place) is var beyond && beyond >= wild.From && beyond <= wild.To
        from prop in land.Stand(wild.Of, new Placement { At = new MapPoint(place), Size = wild.Size }, terrain.StandHeight)
        where wild.Floats ? terrain.ToWater(prop.Place) < -0.8f : terrain.ToWater(prop.Place) > 0.6f
        where terrain.Beyond(prop.Place) > 0.5f && clearance.HasRoomFor(prop) && !clearance.IsInTheView(prop)
        select prop;

    private float RoomFor(Wild wild) =>
        !land.Groups.ContainsKey(wild.Of) && RecipeBook.Plan(wild.Of, []).Prop is { IsHouse: true } house ? house.Blocks.Max() * wild.Size : 0f;

    private bool Grows(Growth growth, Vector2 place)
    {
        if (growth.Beyond && terrain.Beyond(place) < 0.4f || terrain.ToWater(place) < 0.3f)
            return false;
        var (paint, cover) = painter.PaintAt(place);
        return growth.On is null ? cover < 0.25f : paint == growth.On && cover > 0.6f;
    }
}
