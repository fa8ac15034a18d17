using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Areas;

/// <summary>Strews the small things of a land over its ground: always the same ones at the same place.</summary>
internal sealed class Undergrowth(Land land, Terrain terrain, GroundPainter painter)
{
    /// <summary>All in one square around its middle, seen from there.</summary>
    public IEnumerable<(string Recipe, Matrix4x4 Place)> Around(Vector2 middle)
    {
        foreach (var (salt, growth) in land.Grows.Index())
        {
            var count = Math.Max((int)MathF.Round(GroundPainter.Side / growth.Every), 1);
            var cell = GroundPainter.Side / count;
            for (var i = 0; i < count * count; i++)
            {
                var corner = middle - new Vector2(GroundPainter.Side * 0.5f) + new Vector2(i / count, i % count) * cell;
                var (x, z) = ((int)MathF.Round(corner.X * 8f), (int)MathF.Round(corner.Y * 8f));
                var place = corner + new Vector2(Noise.Hash(x, z, salt), Noise.Hash(x, z, salt + 100)) * cell;
                if (Noise.Patches(place.X * 0.7f + salt * 31f, place.Y * 0.7f) < 0.25f + growth.Patchy * 0.4f || !Grows(growth, place))
                    continue;

                var prop = PlacedProp.Stand(growth.Of, new Placement { At = new MapPoint(place) }, terrain.Height);
                yield return (growth.Of, prop.ToWorld * Matrix4x4.CreateTranslation(-middle.X, 0f, -middle.Y));
            }
        }
    }

    private bool Grows(Growth growth, Vector2 place)
    {
        if (growth.Beyond && terrain.Beyond(place) < 0.4f || terrain.ToWater(place) < 0.3f)
            return false;
        var (paint, cover) = painter.PaintAt(place);
        return growth.On is null ? cover < 0.25f : paint == growth.On && cover > 0.6f;
    }
}
