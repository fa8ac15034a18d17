/*
 * Walks, strafes, turns, pulls and stuns a character on Walker's meadow and compares its place,
 * angle and animator values with hand-computed ones. MoveAgent and MoveInDirection move the
 * character within the call, while destinations and pulls take effect as the game steps. The tests
 * set states such as IsRooted, IsStunned and IsRotationLocked on the character, and the motor's
 * calls heed them to different degrees.
 */
using QV.CharacterActors;
using QV.GameActors;

namespace QV.Tests.CharacterActors;

public class LocomotionTests
{
    private static readonly Vector3 East = new(2f, 0f, 0f);

    [Fact]
    public void A_character_walks_at_the_speed_of_its_stat_and_tells_once_that_it_does()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.02f });
        var walker = Walker.At(5f, 5f, speed: 3.5f);
        var told = new List<string>();
        walker.Moving.Add(() => told.Add("moving"));
        walker.Standing.Add(() => told.Add("standing"));
        game.Step();

        walker.Motor.MoveAgent(East, movementMultiplier: 1f, lookForward: false);
        // One frame at 3.5 m/s covers 3.5 × 0.02 = 0.07; the length of East, which is 2, does not
        // count.
        Assert.Equal(5.07f, walker.Transform.Position.X, 0.0001f);
        Assert.Equal((1f, 0f), (walker.Motor.GetAnimationMovementSpeed(), walker.Transform.Angles.Y));
        // Rooting holds MoveAgent but not MoveInDirection, which adds another 0.07 and turns the
        // character to 90 degrees, the east.
        walker.IsRooted = true;
        walker.Motor.MoveAgent(East, 1f, lookForward: true);
        Assert.Equal(5.07f, walker.Transform.Position.X, 0.0001f);
        walker.Motor.MoveInDirection(East, 1f, lookForward: true); // whoever calls this has his reasons
        Assert.Equal((5.14f, 90f), (MathF.Round(walker.Transform.Position.X, 3), MathF.Round(walker.Transform.Angles.Y)));
        // Stopping tells its listeners with each call, whereas the two steps before told of moving
        // once.
        walker.Motor.StopMovement();
        walker.Motor.StopMovement();
        Assert.Equal(["moving", "standing", "standing"], told);

        // The modifier pushes the stat far below 0, but the speed stops at 0.
        new StatModifier().AttachToCombatUnit(walker.CombatUnit, "MovementSpeed", -9999f, CalculationType.Additive);
        walker.Motor.MoveInDirection(East, 1f, lookForward: true);
        Assert.Equal(5.14f, walker.Transform.Position.X, 0.0001f); // never backwards
    }

    [Theory]
    [InlineData(true, 1f, 0f, 1f, 0f)]
    [InlineData(true, 0f, -3f, 0f, -1f)]
    [InlineData(false, 1f, 0f, 0f, 1f)]
    public void A_strafing_character_keeps_its_eyes_on_the_target(bool hasTarget, float toRight, float ahead, float x, float y)
    {
        using var game = new GameHost();
        var walker = Walker.At(5f, 5f);
        if (hasTarget)
            walker.Target = new SceneObject("Target").Transform;
        // With no target this assignment does nothing. The character then faces its way, so a walk
        // to the south reads as straight ahead (0, 1) at 180 degrees.
        walker.Target?.Position = new Vector3(10f, 2f, 5f); // to the east: its right is the south
        game.Step();

        // The animator's x is the share to the right and its y the share ahead, as seen by the
        // character. A length of 3 backwards still gives -1.
        walker.Motor.Strafe(new Vector3(ahead, 0f, -toRight), movementMultiplier: 1f);
        Assert.Equal((x, y), (MathF.Round(walker.Animator!.GetFloat("x"), 3), MathF.Round(walker.Animator.GetFloat("y"), 3)));
        Assert.Equal(hasTarget ? 90f : 180f, walker.Transform.Angles.Y, 0.01f);
    }

    [Fact]
    public void A_character_looks_along_its_way_to_a_place()
    {
        using var game = new GameHost();
        var walker = Walker.At(5f, 5f);
        var goal = new Vector3(5f, 0f, 9f);
        // 4 m at 3 m/s take 1.33 s, and 100 frames of 1/60 s last 1.67 s, which leaves time to
        // arrive.
        for (var frame = 0; frame < 100; frame++)
        {
            walker.Motor.MoveAgentWithDestionation(goal, movementMultiplier: 1f);
            game.Step();
        }

        Assert.Equal(0f, Vector3.Distance(goal, walker.Transform.Position), 0.02f);
        walker.IsRotationLocked = true;
        // The lock holds even against the instant speed, and further down a negative speed turns
        // nothing.
        walker.Motor.LookDirection(East, CharacterActorLocomotion.InstantRotationSpeed);
        Assert.Equal(0f, walker.Transform.Angles.Y, 0.01f);
        walker.IsRotationLocked = false;
        walker.Motor.LookDirection(East, -10f);
        Assert.Equal(0f, walker.Transform.Angles.Y, 0.01f);
        walker.Motor.LookDirection(East, 600f);
        // 600 degrees per second over a frame of 1/60 s make 10, short of the 90 asked for.
        Assert.Equal(10f, walker.Transform.Angles.Y, 0.01f);
    }

    [Fact]
    public void Pulls_add_up_as_long_as_they_last()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.125f });
        var walker = Walker.At(5f, 5f);
        game.Step();
        // Two frames of 0.125 s use up the brief pull; the lasting one has no duration and stays
        // until it is removed.
        var brief = new ExternalForce { PullPoint = new Vector3(99f, 0f, 5f), Power = 10f, Duration = 0.25f, StartTime = Time.Now };
        var lasting = new ExternalForce { PullPoint = new Vector3(5f, 0f, 5.5f), Power = 2f };
        walker.Motor.AddExternalNavmeshForce(brief);
        walker.Motor.AddExternalNavmeshForce(lasting);

        game.Step();
        // One step adds the pull times the frame time. The lasting point is 0.5 m away, so its
        // power of 2 counts as 1.
        Assert.Equal(new Vector3(10f, 0f, 1f) * 0.125f, walker.Agent!.Velocity); // the near point pulls less
        game.Step();
        Assert.Equal(2.5f, walker.Agent.Velocity.X, 0.05f);
        game.Step();
        Assert.Equal(0f, walker.Agent.Velocity.X, 0.2f); // the end of one stops the drift
        Assert.True(walker.Motor.HasTransientMotion);
        walker.Motor.RemoveExternamlNavmeshForce(lasting);
        Assert.False(walker.Motor.HasTransientMotion);
    }

    [Fact]
    public void A_weak_pull_lets_a_character_set_off_and_arrive()
    {
        using var game = new GameHost();
        var walker = Walker.At(5f, 5f);
        walker.Motor.AddExternalNavmeshForce(new ExternalForce { PullPoint = new Vector3(25f, 0f, 5f), Power = 0.1f });
        game.Step();
        var goal = new Vector3(5f, 0f, 9f);
        walker.Motor.MoveAgentWithDestionation(goal, 1f);
        game.Run(5f);
        Assert.True(Vector3.Distance(goal, walker.Transform.Position) < 0.1f);
    }

    [Fact]
    public void A_stunned_character_stands_and_can_walk_again_afterwards()
    {
        using var game = new GameHost();
        var walker = Walker.At(5f, 5f);
        var goal = new Vector3(5f, 0f, 25f);
        walker.Motor.MoveAgentWithDestionation(goal, 1f);
        game.Run(1f);
        walker.IsStunned = true;
        walker.Motor.AddExternalNavmeshForce(new ExternalForce { PullPoint = goal, Power = 10f, Duration = 0.1f, StartTime = Time.Now });
        game.Step();
        var place = walker.Transform.Position;
        game.Run(1f);
        // The pull of 0.1 s is long over, yet a stunned character still holds it; the first step
        // after the stun clears it.
        Assert.Equal((place, true), (walker.Transform.Position, walker.Motor.HasTransientMotion));

        walker.IsStunned = false;
        game.Step();
        Assert.False(walker.Motor.HasTransientMotion);
        walker.Motor.MoveAgentWithDestionation(goal, 1f);
        game.Run(1f);
        Assert.Equal(3f, Vector3.Distance(place, walker.Transform.Position), 0.1f);
    }

    [Fact]
    public void Off_the_ground_a_character_walks_freely_unless_something_holds_it()
    {
        using var game = new GameHost();
        var walker = Walker.At(5f, 5f);
        walker.Agent!.Enabled = false;
        // Height is dropped, and the 0.007 left over on the ground plane counts as no movement.
        walker.Motor.MoveWithoutNavMesh(new Vector3(0.005f, 1f, 0.005f), deltaTime: 1f, movementMultiplier: 1f);
        Assert.Equal(new Vector3(5f, 0f, 5f), walker.Transform.Position);
        // 3 m/s × 1 s × multiplier 2 = 6 m along -z, from 5 to -1, beyond the meadow's edge at 0.
        walker.Motor.MoveWithoutNavMesh(new Vector3(0f, 7f, -9f), 1f, 2f);
        Assert.Equal(new Vector3(5f, 0f, -1f), walker.Transform.Position);
        walker.IsStunned = true;
        walker.Motor.MoveWithoutNavMesh(East, 1f, 1f);
        Assert.Equal(new Vector3(5f, 0f, -1f), walker.Transform.Position);
    }
}
