using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Levels.Props.Gates;

/// <summary>Closes a way for as long as it stands: a row of pieces along its x, which nobody walks through.</summary>
public sealed class Roadblock : Component
{
    private const float Thickness = 0.5f;

    /// <summary>Metres. It must reach from one edge of the ground to the other.</summary>
    public float Width { get; set; } = 4f;

    /// <summary>A prop that stands in rows.</summary>
    public string Recipe { get; set; } = "GatePickets";

    internal static Roadblock Add(SceneObject parent) => parent.AddChild("Roadblock", new Roadblock());

    protected override void OnCreated()
    {
        var length = RecipeBook.Plan(Recipe, []).Prop.Length;
        var count = Math.Max(1, (int)MathF.Round(Width / length));
        for (var i = 0; i < count; i++)
        {
            var piece = Object.AddChild("Piece", new Model { Recipe = Recipe }).Transform;
            piece.LocalPosition = Vector3.UnitX * Width * ((i + 0.5f) / count - 0.5f);
            piece.LocalScale = new Vector3(Width / count / length, 1f, 1f);
        }

        Object.Add(new NavObstacle { Size = new Vector2(Width, Thickness) });
    }
}
