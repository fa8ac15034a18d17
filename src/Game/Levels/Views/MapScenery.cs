using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Levels.Views;

/// <summary>What the map shows around an area: a wash of its land's color, and a few drawings of what stands there.</summary>
internal sealed record MapScenery(string Drawing, Color Wash)
{
    private static readonly MapScenery Meadow = new("MapTrees", Color.Hex(0x9CC75C));
    private static readonly MapScenery Hills = new("MapHills", Color.Hex(0xB9CC58));
    private static readonly MapScenery Forest = new("MapPines", Color.Hex(0x66A862));
    private static readonly MapScenery Bog = new("MapReeds", Color.Hex(0x62AE9C));
    private static readonly MapScenery Snow = new("MapPeaks", Color.Hex(0xC4E0F5));
    private static readonly MapScenery Rust = new("MapRocks", Color.Hex(0xD9A064));
    private static readonly MapScenery Furnaces = new("MapChimneys", Color.Hex(0xD9805A));
    private static readonly MapScenery Caves = new("MapCrystals", Color.Hex(0xA994D4));
    private static readonly MapScenery Sea = new("MapWaves", Color.Hex(0x74BFE0));
    private static readonly MapScenery Town = new("MapRoofs", Color.Hex(0xB5A3C4));

    /// <summary>From an area on the left of the road, clear of the road and of its neighbours' names.</summary>
    private static readonly (float Right, float Up, float Size)[] Places =
        [(-200f, 45f, 126f), (390f, -24f, 114f), (510f, -6f, 150f), (640f, -54f, 120f)];

    public static MapScenery Of(AreaData area) => area.Key switch
    {
        "MillHill" or "Cave_BossRoom" => Hills,
        "OrcStronghold_BossRoom" or "Rematch_Fort" => Forest,
        "LanternBog" => Bog,
        "EarlyWinter" or "EarlyWinter_BossRoom" => Snow,
        "Furnaces" or "RustmawThrone" => Furnaces,
        "LostSea" or "LanternQuay" => Sea,
        "ClankMarket" or "Velmoor_Inside" or "SortingHall" or "Velmoor_Office" => Town,
        _ => area.Act switch { 0 => Meadow, 1 => Forest, 2 => Rust, _ => Caves },
    };

    public void AddWash(SceneObject map, Vector2 area) =>
        map.AddChild("Wash", new Image { Sprite = Sprite.Glow, Color = Wash, CatchesPointer = false })
            .Sized(2000f, 760f).At(Spot.Center, 0f, area.Y);

    public void AddDrawings(SceneObject map, Vector2 area)
    {
        foreach (var (right, up, size) in Places)
        {
            map.AddChild("Drawing", new Image { Sprite = Drawing, Color = Color.White.WithAlpha(0.8f), CatchesPointer = false })
                .Sized(size, size).At(Spot.Center, area.X - MathF.Sign(area.X) * right, area.Y + up);
        }
    }
}
