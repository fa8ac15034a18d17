using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Engine.Areas;

/// <summary>Pieces that stand in a row: a fence, or the planks of a jetty.</summary>
internal sealed class PropRow
{
    /// <param name="recipe">One piece of it, which runs along x.</param>
    /// <param name="line">From corner to corner.</param>
    /// <param name="heightAt">The ground on which it stands.</param>
    /// <param name="width">Metres across, for what lies across a way.</param>
    /// <param name="isFree">Tells whether there is room for a piece.</param>
    public PropRow(string recipe, MapPoint[] line, Func<Vector2, float> heightAt, float width = 1f, Func<Vector2, bool>? isFree = null)
    {
        Recipe = recipe;
        Pieces = [.. PlacedProp.Row(recipe, line, heightAt, width).Where(piece => isFree?.Invoke(piece.Place) ?? true)];
        var plan = RecipeBook.Plan(recipe, []);
        var corners = Array.ConvertAll(line, spot => new Vector3(spot.Place.X, heightAt(spot.Place), spot.Place.Y));
        Middle = corners.Aggregate((sum, corner) => sum + corner) / corners.Length;
        Reach = corners.Max(corner => Vector3.Distance(corner, Middle)) + plan.Reach * MathF.Max(width, 1f);
        if (plan.Prop.Blocks.Length == 0)
            return;
        Thickness = plan.Prop.Blocks[^1];
        Blocks = [.. corners.Zip(corners.Skip(1))];
    }

    public string Recipe { get; }
    public PlacedProp[] Pieces { get; }
    public Vector3 Middle { get; }

    /// <summary>Metres from the middle to the farthest piece.</summary>
    public float Reach { get; }

    /// <summary>Of what nobody can walk through.</summary>
    public float Thickness { get; }

    public (Vector3 From, Vector3 To)[] Blocks { get; } = [];

    /// <summary>The corners around each stretch that blocks.</summary>
    public IEnumerable<Vector2[]> Feet()
    {
        foreach (var (from, to) in Blocks)
        {
            var (start, end) = (from.XZ(), to.XZ());
            var aside = (end - start).Normalized() * (Thickness * 0.5f);
            aside = new Vector2(-aside.Y, aside.X);
            yield return [start - aside, end - aside, end + aside, start + aside];
        }
    }
}
