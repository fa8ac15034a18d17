using System.Numerics;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Tests.Drawing;

public class ParticleSystemTests
{
    [Fact]
    public void A_system_takes_its_children_along_when_it_is_asked_to()
    {
        using var game = new GameHost();
        var fire = new SceneObject("Fire").Add(System(new ParticleSettings { Burst = 5, PlaysByItself = false }));
        var smoke = fire.Object.AddChild("Smoke", System(new ParticleSettings { Rate = 50f, Loops = true, PlaysByItself = false }));

        fire.Play(withChildren: false);
        game.Run(seconds: 0.2f);
        Assert.Equal((5, 0), (fire.Count, smoke.Count));

        fire.Play();
        game.Run(seconds: 0.2f);
        Assert.Equal(10, fire.Count);
        Assert.InRange(smoke.Count, 9, 11);

        fire.Stop(); // no more, but what flies flies on
        game.Run(seconds: 0.2f);
        Assert.InRange(smoke.Count, 9, 11);
        fire.Clear();
        Assert.Equal((0, 0, false, false), (fire.Count, smoke.Count, fire.IsPlaying, smoke.IsPlaying));
    }

    [Theory]
    [InlineData(ParticleSpace.World, 0f)]
    [InlineData(ParticleSpace.Local, 4f)]
    public void Particles_follow_their_object_only_in_its_own_space(ParticleSpace space, float expected)
    {
        using var game = new GameHost();
        var system = new SceneObject("Wisp").Add(System(new ParticleSettings { Burst = 1, Speed = Vector2.Zero, Space = space }));
        system.Transform.Position = new Vector3(4f, 0f, 0f);

        var live = new Particle[1];
        Assert.Equal(1, system.GetParticles(live));
        Assert.Equal(expected, system.ToWorld(live[0].Position).X, tolerance: 0.0001f);
    }

    [Fact]
    public void Only_unscaled_particles_fly_while_the_game_is_paused()
    {
        using var game = new GameHost();
        var sparks = new SceneObject("Sparks").Add(System(new ParticleSettings { Burst = 1 }));
        var confetti = new SceneObject("Confetti").Add(System(new ParticleSettings { Burst = 1, UsesUnscaledTime = true }));
        TimeScale.Hold(sparks, 0f);

        game.Run(seconds: 2f);

        Assert.Equal((1, 0), (sparks.Count, confetti.Count));
    }

    [Fact]
    public void A_particle_that_flies_through_its_target_is_told_once()
    {
        using var game = new GameHost();
        var hero = new SceneObject("Hero").Add(new SphereCollider { Radius = 0.5f, IsTrigger = true });
        hero.Transform.Position = new Vector3(0f, 2f, 0f);
        var geyser = new SceneObject("Geyser").Add(System(new ParticleSettings { Burst = 3, Speed = new Vector2(4f), Spread = 0f }));
        geyser.Target = hero;
        var hits = 0;
        geyser.OnEntered += particles => hits += particles.Count;

        game.Run(seconds: 0.9f);

        Assert.Equal(3, hits);
    }

    private static ParticleSystem System(ParticleSettings settings) => new() { Settings = settings with { Life = new Vector2(1f) } };
}
