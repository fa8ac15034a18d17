using Velmoor.Engine.Collisions;

namespace Velmoor.Engine.Tests.Collisions;

public class PhysicsTests
{
    private readonly Collider[] _found = new Collider[8];

    [Fact]
    public void A_query_sees_every_change_made_before_it()
    {
        using var game = new GameHost();
        var cart = new SceneObject("Cart");
        var crate = cart.AddChild("Crate", new BoxCollider());
        int At(float x) => Physics.OverlapSphere(new Vector3(x, 0f, 0f), 0.1f, _found);

        Assert.Equal(1, At(0f));
        cart.Transform.Position = new Vector3(500f, 0f, 0f); // a parent moves it far away
        Assert.Equal((0, 1), (At(0f), At(500f)));
        crate.Size = new Vector3(1000f, 1f, 1f);
        Assert.Equal(1, At(1f));
        cart.Transform.LocalScale = new Vector3(0.001f, 1f, 1f);
        Assert.Equal((0, 1), (At(1f), At(500f)));
        crate.Enabled = false;
        Assert.Equal(0, At(500f));
        crate.Enabled = true;
        cart.Destroy();
        Assert.Equal(0, At(500f));
    }

    [Fact]
    public void Answers_are_sorted_filtered_and_fit_the_buffer()
    {
        using var game = new GameHost();
        var pillars = Enumerable.Range(0, 12).Select(i => Pillar(x: 12 - i, i % 2 == 0 ? "Wall" : "HurtBox", isTrigger: i % 3 == 0)).ToList();
        pillars[4].Transform.Position += new Vector3(0.1f, 0f, 0f); // puts it first in its cell
        Assert.Equal(1, Physics.OverlapSphere(Vector3.Zero, 50f, _found.AsSpan(0, 1)));
        Assert.Equal(8, Physics.OverlapSphere(Vector3.Zero, 50f, _found));
        Assert.Equal(pillars.Take(8), _found);

        var everywhere = CollisionShape.Box(Vector3.Zero, new Vector3(50f), Quaternion.Identity);
        var count = Physics.Overlap(everywhere, _found, Layers.Mask("Wall"), includeTriggers: false);
        Assert.Equal([pillars[2], pillars[4], pillars[8], pillars[10]], _found.Take(count));
        count = Physics.OverlapCapsule(new Vector3(4.8f, 0f, -3f), new Vector3(4.8f, 0f, 3f), 0.2f, _found);
        Assert.Equal([pillars[7]], _found.Take(count));
    }

    [Fact]
    public void Rays_and_balls_meet_the_nearest_surface_that_they_do_not_start_in()
    {
        using var game = new GameHost();
        var ground = new SceneObject("Ground").Add(new GroundCollider { HeightAt = place => place.X > 5f ? float.NaN : place.Y * 0.5f });
        var wall = Pillar(3f, "Wall");
        var zone = Pillar(2f, "Default", isTrigger: true);
        Pillar(1f, "IgnoreQueries");

        Assert.True(Physics.RayCast(new Vector3(0f, 1f, 0f), Vector3.UnitX, out var hit));
        Assert.Equal((zone, 1.5f, -Vector3.UnitX), (hit.Collider, hit.Distance, hit.Normal));
        Assert.True(Physics.SphereCast(new Vector3(2f, 1f, 0f), 0.25f, new Vector3(9f, 0f, 0f), out hit)); // starts in the zone
        Assert.Equal((wall, 0.25f, 2.5f), (hit.Collider, hit.Distance, hit.Point.X));
        Assert.False(Physics.RayCast(new Vector3(0f, 1f, 0f), Vector3.UnitX, out _, length: 1.4f));
        Assert.False(Physics.RayCast(new Vector3(0f, 1f, 0f), Vector3.Zero, out _));

        var hits = new RayHit[4];
        var count = Physics.SphereCastAll(new Vector3(8f, 1f, 0f), 0.1f, -Vector3.UnitX, hits, length: 20f);
        Assert.Equal([wall, zone], hits.Take(count).Select(one => one.Collider));

        Assert.True(Physics.RayCast(new Vector3(-3f, 100f, 4f), -Vector3.UnitY, out hit));
        Assert.Equal((ground, 2f), (hit.Collider, hit.Point.Y));
        Assert.True(Physics.RayCast(new Vector3(-3f, 12f, 0f), new Vector3(0f, -1f, 1f), out hit)); // up the slope
        Assert.Equal(8f, hit.Point.Z, 0.01f);
        Assert.True(Physics.RayCast(new Vector3(-3f, 70f, -120f), new Vector3(0f, -1f, 1f), out hit)); // from beyond the edge
        Assert.Equal((ground, -33.33f), (hit.Collider, MathF.Round(hit.Point.Z, 2)));
        Assert.False(Physics.RayCast(new Vector3(6f, 100f, 0f), -Vector3.UnitY, out _)); // a hole
    }

    private static BoxCollider Pillar(float x, string layer, bool isTrigger = false)
    {
        var pillar = new SceneObject("Pillar") { Layer = Layers.Named(layer) };
        pillar.Transform.Position = new Vector3(x, 0f, 0f);
        return pillar.Add(new BoxCollider { Size = new Vector3(1f, 20f, 1f), IsTrigger = isTrigger });
    }
}
