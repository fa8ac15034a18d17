using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Drawing.Shapes;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Engine.Areas;

/// <summary>One prop of an area, with its place worked out.</summary>
internal readonly record struct PlacedProp(string Recipe, Vector3 At, float Turn, Vector3 Scale)
{
    public ModelPlan Plan => RecipeBook.Plan(Recipe, []);
    public PropTraits Traits => Plan.Prop;
    public Vector2 Place => At.XZ();

    /// <summary>It only has to be drawn: no light, no smoke and no motion need an object.</summary>
    public bool IsStill => Traits is { Light: null, Air: null } traits && traits.Turns == Vector3.Zero;

    public Matrix4x4 ToWorld => Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(Angle.AroundUp(Turn)) * Matrix4x4.CreateTranslation(At);

    /// <summary>The outlines of what nobody can walk through.</summary>
    public IEnumerable<Vector2[]> Feet()
    {
        var blocks = Traits.Blocks;
        var turn = Matrix3x2.CreateRotation(-Turn * Angle.ToRadians) * Matrix3x2.CreateTranslation(At.X, At.Z);
        foreach (var foot in Traits.Feet)
        {
            var half = new Vector2(blocks[0] * Scale.X, blocks[^1] * Scale.Z) * 0.5f;
            var middle = new Vector2(foot * Scale.X, 0f);
            yield return [.. NavObstacle.UnitCorners(isRound: blocks.Length == 1).Select(corner => Vector2.Transform(corner * half + middle, turn))];
        }
    }

    /// <summary>A prop by itself. What grows looks any way and has any size within its bounds, always the same at the same place.</summary>
    public static PlacedProp Stand(string recipe, Placement placement, Func<Vector2, float> heightAt)
    {
        var varies = RecipeBook.Plan(recipe, []).Prop.Varies;
        var place = placement.At.Place;
        var (x, z) = ((int)MathF.Round(place.X * 50f), (int)MathF.Round(place.Y * 50f));
        var turn = placement.Turn ?? (varies > 0f ? Noise.Hash(x, z, 1) * 360f : Thing.TowardCamera);
        var size = (placement.Size ?? 1f) * (1f + (Noise.Hash(x, z, 2) * 2f - 1f) * varies);
        return new PlacedProp(recipe, new Vector3(place.X, heightAt(place) + placement.At.Height, place.Y), turn, new Vector3(size));
    }

    /// <summary>Pieces in a row along a line, stretched a little so that they fit.</summary>
    public static IEnumerable<PlacedProp> Row(string recipe, MapPoint[] line, Func<Vector2, float> heightAt, float width = 1f)
    {
        var length = RecipeBook.Plan(recipe, []).Prop.Length;
        for (var i = 1; i < line.Length; i++)
        {
            var way = line[i].Place - line[i - 1].Place;
            var count = Math.Max((int)MathF.Round(way.Length() / length), 1);
            for (var piece = 0; piece < count; piece++)
                yield return Lay(line[i - 1].Place + way * ((piece + 0.5f) / count), way, way.Length() / count, width);
        }

        for (var i = 1; i < line.Length - 1 && width > 1f; i++)
        {
            foreach (var piece in Fan(line[i].Place, line[i].Place - line[i - 1].Place, line[i + 1].Place - line[i].Place))
                yield return piece;
        }

        // Where a broad row turns, its legs leave a gap on the outer side.
        IEnumerable<PlacedProp> Fan(Vector2 corner, Vector2 before, Vector2 after)
        {
            var bend = MathF.Atan2(before.X * after.Y - before.Y * after.X, Vector2.Dot(before, after)); // more than 0 to the left
            var gap = MathF.Abs(bend) * width * 0.5f;
            var count = (int)MathF.Ceiling(gap / length - 0.2f);
            for (var piece = 0; piece < count; piece++)
            {
                var way = Vector2.Transform(before.Normalized(), Matrix3x2.CreateRotation(bend * (piece + 0.5f) / count));
                var outward = new Vector2(way.Y, -way.X) * MathF.Sign(bend);
                yield return Lay(corner + outward * width * 0.25f, way, gap / count, width * 0.5f);
            }
        }

        PlacedProp Lay(Vector2 place, Vector2 way, float along, float across) => new(
            recipe,
            new Vector3(place.X, heightAt(place), place.Y),
            MathF.Atan2(-way.Y, way.X) / Angle.ToRadians,
            new Vector3(along / length, 1f, across));
    }
}
