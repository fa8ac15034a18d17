using Velmoor.Engine.Areas;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Levels.Views;

/// <summary>Draws on the map what an area's land looks like: a wash of its color, and a few drawings of what stands there.</summary>
internal static class MapScenery
{
    /// <summary>From an area on the left of the road, clear of the road and of its neighbours' names.</summary>
    private static readonly (float Right, float Up, float Size)[] Places =
        [(-200f, 45f, 126f), (390f, -24f, 114f), (510f, -6f, 150f), (640f, -54f, 120f)];

    public static void AddWash(SceneObject map, MapLook look, Vector2 area) =>
        map.AddChild("Wash", new Image { Sprite = Sprite.Glow, Color = look.Wash, CatchesPointer = false })
            .Sized(2000f, 760f).At(Spot.Center, 0f, area.Y);

    public static void AddDrawings(SceneObject map, MapLook look, Vector2 area)
    {
        foreach (var (right, up, size) in Places)
        {
            map.AddChild("Drawing", new Image { Sprite = look.Drawing, Color = Color.White.WithAlpha(0.8f), CatchesPointer = false })
                .Sized(size, size).At(Spot.Center, area.X - MathF.Sign(area.X) * right, area.Y + up);
        }
    }
}
