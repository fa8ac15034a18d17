using Clipper2Lib;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Engine.Tests.Areas;

public class AreaBuilderTests
{
    private const string Meadow = """{ "map": { "drawing": "MapTrees", "wash": "#9CC75C" }, "ground": ["#5F9142", "#8DB34A", "#4A7A40"], "beyond": "#467A3C", "paints": { "trail": { "colours": ["#C9A66B"] } } }""";

    [Fact]
    public void Things_come_with_their_values_references_and_events()
    {
        using var game = new GameHost();
        var area = Build("""
            {
              "id": "switch", "template": "TestSwitch", "at": [3, 0.5, 4], "turn": 90,
              "set": { "Switch.Door": "north door", "Switch.Settings": { "colours": ["red"] }, "Bulb.Brightness": 7 },
              "on": { "Switch.OnPressed": ["north door: Door.Open", "Bulb.Flash"] }
            },
            { "id": "north door", "template": "TestDoor", "at": [0, 9] }
            """);

        var pressed = area.FindByName("switch")!.Get<Switch>();
        var door = area.FindByName("north door")!.Get<Door>();
        Assert.Same(door, pressed.Door);
        Assert.Equal(["red"], pressed.Settings.Colours);
        Assert.Equal(7, pressed.Object.GetInChildren<Bulb>().Brightness);
        Assert.Equal(new Vector3(3f, 0.5f, 4f), pressed.Transform.Position);
        Assert.Equal(0f, Vector3.Distance(Vector3.UnitX, pressed.Transform.Forward), 1e-4f);
        Assert.True(pressed.KnewItsDoor); // values are there before the first hook

        pressed.OnPressed.Invoke();
        Assert.Equal((1, 1), (door.TimesOpened, pressed.Object.GetInChildren<Bulb>().TimesFlashed));
    }

    [Theory]
    [InlineData("""{ "id": "a", "template": "TestDoor", "at": [0, 0], "set": { "Door.Hieght": 2 } }""", "\"a\": Door.Hieght: Door has no value \"Hieght\"; it has Height")]
    [InlineData("""{ "id": "a", "template": "TestDoor", "at": [0, 0], "set": { "Door.Height": "tall" } }""", "\"a\": Door.Height:")]
    [InlineData("""{ "id": "a", "template": "TestSwitch", "at": [0, 0], "set": { "Switch.Door": "b" } }""", "\"a\": Switch.Door: there is no \"b\"")]
    [InlineData("""{ "id": "a", "template": "TestSwitch", "at": [0, 0], "on": { "Switch.OnPressed": ["Bulb.Dance"] } }""", "Bulb has no method \"Dance\"")]
    [InlineData("""{ "template": "TestDor", "at": [0, 0] }""", "\"TestDor\": there is no template \"TestDor\"")]
    public void A_mistake_is_told_and_the_rest_is_built(string thing, string told)
    {
        using var game = new GameHost();
        game.Expect(told);
        var area = Build(thing + """, { "id": "last", "template": "TestDoor", "at": [0, 0] }""");
        Assert.NotNull(area.FindByName("last")!.Get<Door>());
        game.Step();
    }

    [Theory]
    [InlineData(""" "ground": [{ "way": [[0, 0]], "paint": "sand" }] """, "\"sand\": lands/Meadow.json has no such paint; it has trail")]
    [InlineData(""" "ground": [{ "way": [[0, 0]] }], "props": { "Oke": [[1, 1]], "Oak": [[5, 5]] } """, "props, \"Oke\": there is no such prop")]
    [InlineData(""" "ground": [{ "way": [[0, 0]] }], "walls": { "Fence": [[[1, 1], [5, 5]]] } """, "walls, \"Fence\": there is no such prop")]
    public void So_is_a_name_that_nobody_knows(string ground, string told)
    {
        using var game = new GameHost();
        game.Expect("areas/Test.json, " + told);
        Build("", ground);
        game.Step();
    }

    [Fact]
    public void Ways_fences_and_props_make_the_walkable_ground()
    {
        using var game = new GameHost();
        Build("", """
            "ground": [{ "way": [[0, 0], [0, 20], [0, 4, 30]], "width": 6 }, { "way": [[0, 10], [12, 10]], "width": 2, "deck": "Plank" }, { "way": [[-20, 0], [-10, 0], [-10, 10], [-20, 10], [-20, 0]], "width": 2 }],
            "water": [{ "way": [[8, 0], [8, 20]], "width": 6 }],
            "walls": { "RailFence": [[[-4, 15], [1.5, 15]]] },
            "props": { "Oak": [{ "at": [0, 5], "turn": 0 }] }
            """);

        Assert.True(Navigation.Sample(new Vector3(0f, 2f, 25f), 0.1f, out _)); // the way rises by 4 m
        Assert.True(Navigation.Sample(new Vector3(8f, 0f, 10f), 0.1f, out _)); // a bridge over the water
        Assert.False(Navigation.Sample(new Vector3(8f, 0f, 5f), 1f, out _));
        Assert.False(Navigation.Sample(new Vector3(0f, 0f, 5f), 0.5f, out _)); // in the tree
        Assert.False(Navigation.Sample(new Vector3(-15f, 0f, 5f), 1f, out _)); // inside a ring road
        Assert.True(Navigation.RayCast(new Vector3(0f, 0f, 13f), new Vector3(0f, 0f, 17f), out _)); // through the fence
        Assert.False(Navigation.RayCast(new Vector3(2.3f, 0f, 13f), new Vector3(2.3f, 0f, 17f), out _)); // past its end
        Assert.True(Physics.SphereCast(new Vector3(0f, 1f, 13f), 0.2f, Vector3.UnitZ, out _, 4f, Layers.Mask("Wall")));
    }

    [Fact]
    public void Planks_lie_wherever_one_can_walk_on_a_deck_that_bends_and_branches()
    {
        using var game = new GameHost();
        var plan = new AreaPlan("areas/Test.json", DesignFile.Parse<AreaFile>("""
            {
              "land": "Meadow", "places": [], "water": [{ "way": [[0, 0]], "width": 90 }],
              "ground": [
                { "way": [[-9, -12], [4, 0], [-8, 9]], "width": 4, "deck": "Plank" },
                { "way": [[4, 0], [20, 5]], "width": 4, "deck": "Plank" },
              ],
            }
            """), DesignFile.Parse<Land>(Meadow));
        var planks = plan.Rows.SelectMany(row => row.Pieces).ToList();
        var holes = new List<Vector3>();

        for (var x = -12f; x < 24f; x += 0.25f)
        {
            for (var z = -15f; z < 12f; z += 0.25f)
            {
                var place = new Vector3(x, 0f, z);
                if (plan.File.Ground.Any(deck => deck.DistanceTo(place.XZ(), out _) < -0.4f) && !planks.Exists(plank => LiesUnder(plank, place)))
                    holes.Add(place);
            }
        }

        Assert.Empty(holes);

        static bool LiesUnder(PlacedProp plank, Vector3 place)
        {
            Matrix4x4.Invert(plank.ToWorld, out var toPlank);
            var spot = Vector3.Transform(place, toPlank);
            return MathF.Abs(spot.X) < plank.Traits.Length * 0.5f + 0.05f && MathF.Abs(spot.Z) < 0.52f;
        }
    }

    [Fact]
    public void The_edge_is_closed_all_round_and_nothing_tall_hides_the_ground()
    {
        using var game = new GameHost();
        var land = DesignFile.Parse<Land>(Meadow) with
        {
            Edge = [new EdgeBand { Of = ["Oak"], Low = ["Bush"], Every = 1f }],
            Wilds = [new Wild { Of = "Birch", Every = 1f, From = 1f }],
        };
        var plan = new AreaPlan("areas/Test.json", DesignFile.Parse<AreaFile>("""
            {
              "land": "Meadow", "places": [],
              "ground": [{ "way": [[0, 0], [12, 0], [12, 4.6], [0, 4.6], [0, 0]], "width": 4 }], // round a gap of 0.6 m
              "paints": [{ "way": [[12, 2], [30, 2]], "width": 4 }], // the road goes on
            }
            """), land);

        foreach (var place in new Vector2[] { new(6f, -2f), new(6f, 6.6f), new(-2f, 2f), new(4f, 2.3f), new(8f, 2.3f) })
            Assert.Contains(plan.Edge, piece => Vector2.Distance(piece.Place, place) < 0.9f);
        Assert.DoesNotContain(plan.Edge, piece => plan.Terrain.Beyond(piece.Place) < -0.05f || Vector2.Distance(piece.Place, new(14.6f, 2f)) < 2f);
        Assert.All(plan.Edge.Where(piece => piece.At.X is > 3f and < 9f), piece => Assert.True(piece.At.Z < 0f ? piece.Recipe == "Bush" : piece.At.Z < 6f || piece.Recipe == "Oak"));

        var southOfTheWay = plan.Undergrowth.Around(new Vector2(8f, -8f)).Where(tree => tree.At.X is > 3f and < 9f).ToList();
        Assert.InRange(southOfTheWay.Max(tree => tree.At.Z), -6f, -3.9f);
    }

    [Fact]
    public void No_house_runs_through_another()
    {
        const float Most = 1.1f; // square metres
        foreach (var plan in AreaPlan.Readable())
        {
            var squares = plan.Edge.Select(piece => Vector2.Round(piece.Place / GroundPainter.Side)).Distinct();
            var houses = squares.SelectMany(square => plan.Undergrowth.Around(square * GroundPainter.Side)).Concat(plan.Edge).Concat(plan.Props)
                .Where(prop => prop.Traits.IsHouse && prop.Plan.Height > 2f).ToList();
            foreach (var (i, house) in houses.Index())
            {
                foreach (var other in houses.Take(i).Where(other => Vector2.Distance(house.Place, other.Place) < 8f))
                {
                    var shared = Clipper.Area(Clipper.Intersect([Outline(house)], [Outline(other)], FillRule.NonZero));
                    Assert.True(shared < Most, $"{plan.Path}: {house.Recipe} at {house.Place} runs through {other.Recipe} at {other.Place}");
                }
            }
        }

        static PathD Outline(PlacedProp house) => new(house.Feet().First().Select(corner => new PointD(corner.X, corner.Y)));
    }

    private static SceneObject Build(string things, string ground = """ "ground": [{ "way": [[0, 0]], "width": 30 }] """)
    {
        var area = DesignFile.Parse<AreaFile>($$"""{ "land": "Meadow", {{ground}}, "places": [], "things": [{{things}}] }""");
        var plan = new AreaPlan("areas/Test.json", area, DesignFile.Parse<Land>(Meadow));
        return new Template("Test", root => new AreaBuilder(plan, root).Build()).Instantiate();
    }

    [Template("TestSwitch")]
    private static void BuildSwitch(SceneObject root)
    {
        root.Add(new Switch());
        root.AddChild("Bulb", new Bulb());
    }

    [Template("TestDoor")]
    private static void BuildDoor(SceneObject root) => root.Add(new Door());

    private sealed class Switch : Component
    {
        public Door? Door { get; set; }
        public SwitchSettings Settings { get; set; } = new();
        public EventList OnPressed { get; } = new();
        public bool KnewItsDoor { get; private set; }

        protected override void OnCreated() => KnewItsDoor = Door is not null;
    }

    private sealed record SwitchSettings
    {
        public List<string> Colours { get; set; } = [];
    }

    private sealed class Bulb : Component
    {
        public int Brightness { get; set; }
        public int TimesFlashed { get; private set; }

        public void Flash() => TimesFlashed++;
    }

    private sealed class Door : Component
    {
        public float Height { get; set; }
        public int TimesOpened { get; private set; }

        public void Open() => TimesOpened++;
    }
}
