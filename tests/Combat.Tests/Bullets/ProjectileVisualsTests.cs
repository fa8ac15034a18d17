/*
 * Checks the height of a falling projectile's visible part and the size of its shadow against
 * hand-computed values, with a small fall state whose progress the test sets itself.
 */
using QV.Bullets;

namespace QV.Tests.Bullets;

public class ProjectileVisualsTests
{
    [Fact]
    public void The_visible_part_falls_while_its_shadow_grows_below()
    {
        using var game = new GameHost();
        var rock = new SceneObject("Rock");
        var root = rock.AddChild("Root");
        var ground = rock.AddChild("Ground");
        var shadow = ground.AddChild("Shadow");
        shadow.Transform.LocalScale = new Vector3(2f);
        rock.Transform.Position = new Vector3(3f, 1f, 4f);
        var fall = new Fall { GroundHeight = 0.5f };
        var visuals = new ProjectileVisuals(rock.Transform, root.Transform)
            .WithFalling(fall, shadow.Transform, ground.Transform, initialHeight: 7f, initialShadowSize: 0.5f, facing: 90f);

        visuals.Launch();
        Assert.Equal((new Vector3(3f, 8f, 4f), new Vector3(1f)), (root.Transform.Position, shadow.Transform.LocalScale));
        // Halfway, the root is between 1 + 7 = 8 and the ground at 0.5, which is 4.25. The shadow
        // grows from 0.5 to 1 times its own scale of 2, so it measures 0.75 × 2 = 1.5.
        fall.FallProgress = 0.5f;
        visuals.Update();
        Assert.Equal((new Vector3(3f, 4.25f, 4f), new Vector3(1.5f)), (root.Transform.Position, shadow.Transform.LocalScale));
        // Progress beyond 1 counts as 1, so nothing sinks below the ground.
        fall.FallProgress = 2f;
        visuals.Update();
        Assert.Equal(0.5f, root.Transform.Position.Y, 0.001f);
        Assert.Equal(0.5f, ground.Transform.Position.Y, 0.001f);

        visuals.StopEmission();
        visuals.HideRoot();
        visuals.Reset();
        Assert.Equal((7f, true, true), (root.Transform.LocalPosition.Y, root.ActiveInHierarchy, ground.ActiveInHierarchy));
    }

    private sealed class Fall : IProjectileFallState
    {
        public float FallProgress { get; set; }
        public float GroundHeight { get; init; }
    }
}
