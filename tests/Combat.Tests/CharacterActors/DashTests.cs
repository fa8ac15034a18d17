/*
 * Runs dashes, jumps, warps and plain motions on Walker's meadow and checks where they end, when,
 * and who is told. MoveDash and JumpDash start a motion that advances as the game steps and
 * reports through callbacks. A motion broken off by another dash, a warp or the pool leaves its
 * completed callback uncalled. The callbacks write to _told, so the tests can compare their order
 * as well.
 */
using QV.CharacterActors;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Pathfinding;

namespace QV.Tests.CharacterActors;

public class DashTests
{
    private readonly List<string> _told = [];

    /// <summary>The ground ends at 14.6 and a dash stops 0.05 before its end; it keeps the speed that was asked for.</summary>
    [Theory]
    [InlineData(4f, 8f, 1f, 8f, 1f)]
    [InlineData(10.55f, 20.55f, 1f, 14.55f, 0.4f)]
    [InlineData(14.45f, 114.45f, 1f, 14.55f, 0f)]
    [InlineData(14.54f, 18f, 1f, 14.54f, 0f)] // nothing to be gained
    [InlineData(14f, 14.9f, 0.5f, 14.6f, 0.3333f)] // just off the ground: to its rim
    [InlineData(5f, 5.04f, 1f, 5f, 0f)]
    [InlineData(5f, 9f, 0f, 5f, 0f)]
    public void A_dash_goes_as_far_as_the_ground_at_its_own_speed(float from, float to, float duration, float expected, float seconds)
    {
        // A shortened dash ends sooner: 10.55 to 20.55 in 1 s is 10 m/s, and the 4 m up to 14.55
        // take 0.4 s. From 14 to 14.9 in 0.5 s is 1.8 m/s, and the 0.6 m to the rim take 0.333 s.
        const float frame = 0.01f;
        using var game = new GameHost(new GameOptions { FrameSeconds = frame });
        var walker = Walker.At(from, 5f);
        game.Step();
        var start = Time.Now;
        // Negative until the callback runs. Dashes of no length or no duration must report too,
        // otherwise this stays at -1 and the time check fails.
        var end = -1f;
        Dash(walker, to, duration, () => end = Time.Now);
        game.RunUntil(() => end >= 0f, withinSeconds: 2f);
        Assert.Equal(expected, walker.Transform.Position.X, 0.005f);
        Assert.Equal(seconds, end - start, frame * 2.5f);
        Assert.True(walker.Agent!.IsOnMesh && !walker.Agent.IsStopped);
    }

    /// <summary>
    /// A goal that is no number and an agent that is switched off both refuse the dash, leaving
    /// position, agent and callback untouched.
    /// </summary>
    [Theory]
    [InlineData(float.NaN, true)]
    [InlineData(5f, false)]
    public void Who_cannot_dash_stays_and_nobody_is_called(float to, bool hasAgent)
    {
        using var game = new GameHost();
        var walker = Walker.At(10f, 5f);
        walker.Agent!.Enabled = hasAgent;
        Dash(walker, to, 0.1f, () => _told.Add("completed"));
        game.Run(0.5f);
        Assert.Equal((10f, hasAgent), (walker.Transform.Position.X, walker.Agent.Enabled));
        Assert.Empty(_told);
    }

    [Fact]
    public void A_jump_lands_before_it_reports_and_the_agent_is_back_by_then()
    {
        using var game = new GameHost();
        var walker = Walker.At(5f, 5f);
        walker.View!.Transform.LocalPosition = new Vector3(0.1f, 0.5f, 0f);
        Jump(walker, 9f);
        game.Run(0.5f);
        // Halfway through the jump of 1 s, x is midway between 5 and 9, and the view stands at its
        // own 0.5 plus the jump power of 2.
        Assert.Equal((7f, 2.5f), (MathF.Round(walker.Transform.Position.X, 1), MathF.Round(walker.View.Transform.LocalPosition.Y, 1)));
        Assert.True(walker.IsJumping && !walker.Agent!.Enabled);
        game.Run(0.6f);
        Assert.Equal(["off", "landed at 0.5", "completed on ground"], _told);
        Assert.False(walker.IsJumping);
    }

    [Fact]
    public void A_dash_that_is_broken_off_calls_nobody_and_leaves_the_character_on_its_feet()
    {
        using var game = new GameHost();
        var walker = Walker.At(5f, 5f);
        Jump(walker, 9f);
        game.Run(0.25f);
        // The new dash replaces the jump at once: the view is down and IsJumping is false before
        // another frame passes.
        Dash(walker, 5f, 1f, () => _told.Add("second"));
        Assert.Equal((0f, false), (walker.View!.Transform.LocalPosition.Y, walker.IsJumping));
        game.Run(0.5f);
        walker.Object.Active = false; // the pool takes it back
        walker.Object.Active = true;
        Assert.True(walker.Agent!.IsOnMesh);
        game.Run(2f);
        Assert.Equal(["off"], _told);
    }

    [Fact]
    public void A_motion_can_begin_anew_and_end_where_it_is()
    {
        // Steps of 0.125 s are exact in binary, so positions compare without tolerance: 8 m in 1 s
        // gives 4 after four steps and 1 after one.
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.125f });
        var sledge = new SceneObject("Sledge").Transform;
        var driver = new RoutineCharacterMotionDriver(Walker.At(5f, 5f));
        var motion = driver.Move(sledge, new Vector3(8f, 0f, 0f), duration: 1f, easing: 0, () => _told.Add("arrived"));
        game.Run(0.5f);
        Assert.Equal(4f, sledge.Position.X);
        motion.Rewind();
        game.Step();
        Assert.Equal(1f, sledge.Position.X);
        motion.Kill();
        game.Run(2f);
        Assert.Equal((1f, false, 0), (sledge.Position.X, motion.IsActive(), _told.Count));

        driver.Move(sledge, Vector3.Zero, duration: 0f, easing: 0, () => _told.Add("arrived"));
        // Even a duration of 0 arrives with the next step, not inside the call.
        Assert.Empty(_told);
        game.Step();
        Assert.Equal((0f, 1), (sledge.Position.X, _told.Count));
    }

    [Fact]
    public void A_warp_ends_a_dash_and_takes_hold_of_the_new_ground()
    {
        using var game = new GameHost();
        var walker = Walker.At(5f, 5f);
        walker.Warped.Add(() => _told.Add("warped"));
        Dash(walker, 10f, 1f, () => _told.Add("completed"));
        game.Run(0.2f);
        // 15.7 lies inside the wall; the nearest ground is the far rim at 16 + 0.4 = 16.4.
        walker.Motor.WarpTo(new Vector3(15.7f, 4f, 20f), Angle.AroundUp(90f));
        Assert.Equal((16.4f, 90f, true), (MathF.Round(walker.Transform.Position.X, 2), MathF.Round(walker.Transform.Angles.Y), walker.Agent!.IsOnMesh));
        game.Run(1f);
        Assert.Equal(["warped"], _told);

        walker.Motor.WarpTo(new Vector3(100f, 0f, 0f)); // the ground may come later
        Assert.Equal((100f, false), (walker.Transform.Position.X, walker.Agent.IsOnMesh));
        Assert.Equal(2, _told.Count);
    }

    [Fact]
    public void Walls_stop_a_dash_and_ground_is_found_below_and_beside()
    {
        using var game = new GameHost();
        var walker = Walker.At(5f, 5f);
        var wall = new SceneObject("Wall") { Layer = Layers.Named("Wall") };
        wall.Transform.Position = new Vector3(10f, 1f, 5f);
        wall.Add(new BoxCollider { Size = new Vector3(1f, 4f, 4f) });
        Assert.False(CharacterNavigation.IsBlockedByWall(walker.Transform, Vector3.UnitX, 20f).IsBlocked);
        CharacterNavigation.WallMask = Layers.Mask("Wall");
        var (isBlocked, stopPoint) = CharacterNavigation.IsBlockedByWall(walker.Transform, Vector3.UnitX, 20f);
        Assert.True(isBlocked);
        // The near face of the wall is at 10 - 0.5 = 9.5, and the stop point lies 1 before it.
        // Until WallMask named its layer, the same wall blocked nothing.
        Assert.Equal(0f, Vector3.Distance(new Vector3(8.5f, 1.5f, 5f), stopPoint), 0.01f);

        // The top of the wall is at 1 + 4 / 2 = 3. Once GroundMask names the Navmesh layer, the
        // wall no longer counts and the answer is 0.
        Assert.Equal(3f, CharacterNavigation.TopRayCastPoint(new Vector3(10f, 0f, 5f)).Y, 0.01f);
        CharacterNavigation.GroundMask = Layers.Mask("Navmesh");
        Assert.Equal(0f, CharacterNavigation.TopRayCastPoint(new Vector3(10f, 0f, 5f)).Y);
        // 5 + 10.3 = 15.3 falls inside the wall, nearer to the rim at 14.6 than to the one at
        // 16.4.
        var beside = walker.Motor.GetDashPoint(Vector3.UnitX, 10.3f, walker.Agent!);
        Assert.Equal(0f, Vector3.Distance(new Vector3(14.6f, 0f, 5f), beside), 0.01f);
    }

    /// <summary>
    /// The completed and landed callbacks read the walker at the moment they run, which shows
    /// whether agent and view were back in place by then.
    /// </summary>
    private void Jump(CharacterActorController walker, float to) => walker.Motor.JumpDash(
        Vector3.UnitX,
        new Vector3(to, 0f, 5f),
        duration: 1f,
        jumpPower: 2f,
        easing: 0,
        accountForEmptySpace: false,
        completed: () => _told.Add(walker.Agent!.IsOnMesh ? "completed on ground" : "completed"),
        jumpedOff: () => _told.Add("off"),
        landed: () => _told.Add($"landed at {walker.View!.Transform.LocalPosition.Y}"));

    private static void Dash(CharacterActorController walker, float to, float duration, Action completed) =>
        walker.Motor.MoveDash(Vector3.UnitX, new Vector3(to, 0f, 5f), duration, easing: 0, accountForEmptySpace: false, completed);
}
