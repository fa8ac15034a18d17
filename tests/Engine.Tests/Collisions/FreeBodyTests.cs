using Velmoor.Engine.Collisions;

namespace Velmoor.Engine.Tests.Collisions;

public class FreeBodyTests
{
    [Fact]
    public void A_drop_bounces_comes_to_rest_on_the_ground_and_flies_when_something_explodes()
    {
        using var game = new GameHost();
        new SceneObject("Ground").Add(new GroundCollider { HeightAt = _ => 1f });
        var wall = new SceneObject("Wall");
        wall.Transform.Position = new Vector3(2f, 0f, 0f);
        wall.Add(new BoxCollider { Size = new Vector3(1f, 10f, 10f) });
        var drop = new SceneObject("Drop");
        drop.Transform.Position = new Vector3(0f, 4f, 0f);
        drop.Add(new BoxCollider { Size = new Vector3(0.4f) });
        var thuds = drop.Add<Thuds>();
        var body = drop.Add(new FreeBody { Velocity = new Vector3(4f, 0f, 0f), AngularVelocity = new Vector3(200f, 90f, 300f) });

        game.RunUntil(() => body.IsAsleep, withinSeconds: 5f);
        Assert.Equal(1.2f, drop.Transform.Position.Y, 0.01f);
        Assert.InRange(drop.Transform.Position.X, -3f, 1.3f); // the wall threw it back
        Assert.True(thuds.Count > 3);

        body.AddExplosionForce(6f, drop.Transform.Position - Vector3.UnitX, radius: 2f, lift: 1f);
        TimeScale.Hold(this, 0f);
        game.Run(0.2f);
        Assert.Equal(1.2f, drop.Transform.Position.Y, 0.01f); // not while paused
        TimeScale.Release(this);
        game.Run(0.2f);
        Assert.True(drop.Transform.Position.Y > 1.3f && body.Velocity.X > 0f);
    }

    private sealed class Thuds : Component
    {
        public int Count { get; private set; }

        protected override void OnContactBegin(Collider other) => Count++;
    }
}
