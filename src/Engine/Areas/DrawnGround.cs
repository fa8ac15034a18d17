using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Areas;

/// <summary>The ground as one sees it, in squares that are made when the camera comes near.</summary>
internal static class DrawnGround
{
    /// <summary>How far one may look beyond the ways, in metres.</summary>
    public const float Margin = 24f;

    private const float Reach = GroundPainter.Side * 0.75f; // from the middle of a square to its corners
    private const float Overhang = 3f; // of crowns and their shadows

    private static readonly Lazy<AreaPlan> Meadow = new(() => new AreaPlan(
        "Meadow",
        DesignFile.Parse<AreaFile>("""
            {
              "land": "Meadow",
              "ground": [{ "way": [[0, -6], [0, 40]], "width": 30, "paint": "" }],
              "paints": [{ "way": [[8, -24], [7, -6], [10, 6], [8, 18], [10, 32], [8, 70]], "width": 4.6 }],
              "places": [],
            }
            """),
        Land.Read("Meadow")));

    public static void Lay(SceneObject root, AreaPlan plan)
    {
        var land = root.AddChild("Land");
        foreach (var middle in Squares(plan))
        {
            var square = new Surface { Make = () => plan.Painter.Build(middle), Reach = Reach, Grain = plan.Land.Grain };
            land.AddChild("Square", square).Transform.LocalPosition = new Vector3(middle.X, 0f, middle.Y);
        }
    }

    /// <summary>Covers the ground with all that the land puts there by itself.</summary>
    public static void Grow(SceneObject root, AreaPlan plan)
    {
        var plants = root.AddChild("Undergrowth");
        foreach (var middle in Squares(plan))
        {
            var square = plants.AddChild("Square", new Scenery { Things = () => GrownAround(middle, plan), Reach = Reach + Overhang });
            square.Transform.LocalPosition = new Vector3(middle.X, 0f, middle.Y);
        }
    }

    private static IEnumerable<(string Recipe, Matrix4x4 Place)> GrownAround(Vector2 middle, AreaPlan plan) =>
        from prop in plan.Edge.Where(piece => MiddleOfSquare(piece.Place) == middle && piece.IsStill).Concat(plan.Undergrowth.Around(middle))
        select (prop.Recipe, prop.ToWorld * Matrix4x4.CreateTranslation(-middle.X, 0f, -middle.Y));

    private static Vector2 MiddleOfSquare(Vector2 place) =>
        new Vector2(MathF.Floor(place.X / GroundPainter.Side) + 0.5f, MathF.Floor(place.Y / GroundPainter.Side) + 0.5f) * GroundPainter.Side;

    private static IEnumerable<Vector2> Squares(AreaPlan plan)
    {
        const float Side = GroundPainter.Side;
        var (min, max) = plan.Terrain.Bounds;
        for (var x = MathF.Floor((min.X - Margin) / Side); x * Side < max.X + Margin; x++)
        {
            for (var z = MathF.Floor((min.Y - Margin) / Side); z * Side < max.Y + Margin; z++)
                yield return new Vector2(x + 0.5f, z + 0.5f) * Side;
        }
    }

    /// <summary>Mown grass beside a path, for things to stand on in galleries and screens.</summary>
    [Template("Meadow")]
    private static void BuildMeadow(SceneObject root) => Lay(root, Meadow.Value);
}
