using Velmoor.Engine.Areas;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Engine.Tests.Areas;

public class SlopesTests
{
    [Theory]
    [InlineData(4f, 0f, true)] // 2 m above the middle of the lane
    [InlineData(-4f, 0f, true)]
    [InlineData(-4f, 2f, false)] // as high as the lane's middle, but over everybody's head
    [InlineData(0f, 2f, false)]
    public void Two_things_touch_on_a_slope_when_they_would_on_level_ground(float uphill, float aboveGround, bool touch)
    {
        using var game = new GameHost();
        AddHill();
        var lane = new SceneObject("Lane");
        lane.Transform.Position = Slopes.OnGround(Vector3.Zero);
        var trigger = lane.Add(new BoxCollider { Size = new Vector3(1f, 1f, 10f), IsTrigger = true });
        var watch = lane.Add<Watch>();
        var ball = new SceneObject("Ball");
        ball.Transform.Position = Slopes.Follow(lane.Transform.Position, new Vector3(0f, aboveGround, uphill));
        ball.Add(new SphereCollider());
        game.Step();

        Assert.Equal(uphill * 0.5f + aboveGround, ball.Transform.Position.Y - lane.Transform.Position.Y, 0.1f);
        Assert.Equal(touch, watch.HasMet);
        Assert.Equal(touch ? 2 : 1, Physics.Overlap(trigger.Shape, new Collider[3]));
    }

    [Fact]
    public void What_flies_over_the_edge_of_a_way_flies_on_level()
    {
        using var game = new GameHost();
        AddHill();
        Assert.Equal(Slopes.HeightAt(Vector3.Zero), Slopes.HeightAt(Vector3.UnitX * 12f), 0.1f);
    }

    [Fact]
    public void A_way_rises_evenly_inside_a_bend()
    {
        var hill = DesignFile.Parse<AreaFile>("""{ "land": "Meadow", "places": [], "ground": [{ "way": [[0, 0], [0, 4, 20], [20, 8, 20]], "width": 8 }] }""");
        var terrain = new Terrain(hill, Land.Read("Meadow"));
        for (var metres = 0f; metres < 3f; metres += 0.1f) // across the corner, from 3.4 m to 4.6 m
            Assert.InRange(HeightAt(metres + 0.1f) - HeightAt(metres), 0f, 0.1f);

        float HeightAt(float metres) => terrain.WalkHeight(new Vector2(1f, 17f) + new Vector2(metres * 0.7f));
    }

    [Fact]
    public void Chips_and_dust_keep_above_a_slope()
    {
        using var game = new GameHost();
        AddHill();
        var dust = new ParticleSettings { Burst = 12, Circle = 3f, Speed = Vector2.Zero, Size = new Vector2(0.1f), Life = new Vector2(2f) };
        var chips = dust with { Speed = new Vector2(4f), Spread = 60f, Gravity = 15f, Bounces = true };
        var source = new SceneObject("Source");
        source.Transform.Position = Slopes.OnGround(Vector3.Zero);
        ParticleSystem[] systems = [source.Add(new ParticleSystem { Settings = dust }), source.Add(new ParticleSystem { Settings = chips })];
        var flying = new Particle[dust.Burst];
        for (var frame = 0; frame < 90; frame++)
        {
            game.Step();
            foreach (var system in systems)
            {
                Assert.Equal(flying.Length, system.GetParticles(flying));
                Assert.All(flying, particle => Assert.InRange(Slopes.Level(particle.Position).Y, -0.1f, 2f));
            }
        }
    }

    [Fact]
    public void Whoever_bursts_leaves_his_parts_on_the_slope()
    {
        using var game = new GameHost();
        AddHill();
        var barrel = new SceneObject("Barrel").Add(new Model { Recipe = "Barrel" });
        barrel.Transform.Position = Slopes.OnGround(Vector3.Zero);
        var shards = Shards.Of(barrel, push: Vector3.UnitZ * 3f);
        game.Run(1.5f);

        var heights = Array.ConvertAll(shards.Parts.ToArray(), part => Slopes.Level(part.At).Y - part.Thickness);
        Assert.All(heights, height => Assert.Equal(0f, height, 0.1f));
    }

    private static void AddHill()
    {
        var hill = DesignFile.Parse<AreaFile>("""{ "land": "Meadow", "places": [], "ground": [{ "way": [[0, -20], [0, 20, 20]], "width": 8 }] }""");
        new SceneObject("Hill").Add(new AreaInPlay(new AreaPlan("areas/Test.json", hill, Land.Read("Meadow"))));
    }

    private sealed class Watch : Component
    {
        public bool HasMet { get; private set; }

        protected override void OnOverlapBegin(Collider other) => HasMet = true;
    }
}
