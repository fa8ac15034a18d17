/*
 * Covers the way from an aim to shots in the air: BulletAimDirection picks a direction,
 * BulletLaunchPatternSettings.Build lays out places and turns around it, and BulletLaunchSequence
 * spreads shots over time. Build hands each place and turn to a callback and collects what that
 * returns, so the tests make a text or a distance of a shot and need no projectile. The sequence
 * runs on an empty component in a host with fixed frames.
 */
using QV.Bullets;

namespace QV.Tests.Bullets;

public class LaunchPatternTests
{
    /// <summary>Degrees to the right of an aim along x, and metres from the centre.</summary>
    [Theory]
    [InlineData(BulletLaunchPattern.Single, 5, -1, 40f, "0")] // always one, unless more are asked for
    [InlineData(BulletLaunchPattern.Single, 1, 3, 40f, "-20 0 20")]
    [InlineData(BulletLaunchPattern.Single, 1, 3, 0f, "0 0 0")]
    [InlineData(BulletLaunchPattern.Fan, 3, -1, 0f, "-30 0 30")]
    [InlineData(BulletLaunchPattern.Fan, 0, -1, 0f, "0")]
    [InlineData(BulletLaunchPattern.Fan, 3, -1, 20f, "-40 0 40")]
    [InlineData(BulletLaunchPattern.Fan, 3, -1, 500f, "-90 0 90")]
    [InlineData(BulletLaunchPattern.Radial, 4, -1, 0f, "45+2 135+2 -135+2 -45+2")]
    public void Shots_are_laid_out_around_the_aim(BulletLaunchPattern kind, int count, int countOverride, float arc, string expected)
    {
        using var game = new GameHost();
        var centre = new Vector3(1f, 2f, 3f);
        // The arc argument widens the pattern's own: a single shot starts from 0 and a fan from
        // 60, so 20 more give 80 and the ends -40 and 40, while 500 is held at 180. Four radial
        // shots stand 90 degrees apart, beginning at the phase of 45.
        var pattern = new BulletLaunchPatternSettings { Kind = kind, Count = count, RadialPhase = 45f, MinRadius = 2f };
        var shots = pattern.Build(centre, new Vector3(7f, 0f, 0f), ignoreRotation: false, (place, turn) =>
        {
            var forward = Vector3.Transform(Vector3.UnitZ, turn);
            var distance = Vector3.Distance(place, centre);
            // A shot away from the centre must fly outwards, along the line from the centre to its
            // place.
            Assert.True(distance < 0.01f || Vector3.Distance((place - centre) / distance, forward) < 0.01f);
            var degrees = MathF.Round(MathF.Atan2(-forward.Z, forward.X) / Angle.ToRadians);
            return distance < 0.01f ? $"{degrees:0}" : $"{degrees:0}+{distance:0}";
        }, countOverride, arc);
        // A tiny negative angle rounds to minus zero and prints as "-0".
        Assert.Equal(expected, string.Join(' ', shots).Replace("-0", "0"));
    }

    [Fact]
    public void Scattered_shots_lie_in_their_ring_and_fly_along_the_aim()
    {
        using var game = new GameHost();
        var pattern = new BulletLaunchPatternSettings { Kind = BulletLaunchPattern.Scatter, Count = 200, MinRadius = 2f, MaxRadius = 4f };
        var distances = pattern.Build(Vector3.Zero, Vector3.Zero, ignoreRotation: false, (place, turn) =>
        {
            // A zero aim leaves the turn at identity, wherever in the ring the shot lies.
            Assert.Equal((0f, Quaternion.Identity), (place.Y, turn));
            return place.Length();
        });
        Assert.All(distances, distance => Assert.InRange(distance, 1.999f, 4.001f));
        // (9 - 4) / (16 - 4) is 5/12, so about 83 of 200 shots fall within 3 metres; the wide
        // bounds allow for chance.
        Assert.InRange(distances.Count(distance => distance < 3f), 60, 105); // 5/12 of the ring's area
    }

    [Theory]
    [InlineData(BulletAimMode.OwnerTarget, 3f, 9f, 0f, 1f, "1 0 0")] // level with the ground
    [InlineData(BulletAimMode.OwnerTarget, 0f, 9f, 0f, 1f, "0 1 0")] // straight above: as the owner looks
    [InlineData(BulletAimMode.OwnerForward, 3f, 0f, 0f, 0f, "0 0 1")]
    [InlineData(BulletAimMode.None, 3f, 0f, 0f, 1f, "0 0 1")]
    public void The_aim_falls_back_to_whoever_points_somewhere(BulletAimMode mode, float targetX, float targetY, float targetZ, float ownerUp, string expected)
    {
        // The target's height is dropped first, so (3, 9, 0) gives x, while (0, 9, 0) leaves
        // nothing and the owner's direction steps in. With that at zero too, or with mode None,
        // the answer is z.
        var aim = BulletAimDirection.Resolve(mode, Vector3.Zero, Vector3.Zero, new Vector3(0f, ownerUp, 0f), new Vector3(targetX, targetY, targetZ));
        Assert.Equal(expected, $"{aim.X} {aim.Y} {aim.Z}");
    }

    [Fact]
    public void Waves_follow_each_other_once_their_shots_are_out()
    {
        // An eighth of a second is exact in binary, so the times add up without error and print as
        // written.
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.125f });
        var fired = new List<string>();
        var launcher = new SceneObject("Launcher").Add<Launcher>();
        // The pause of 1 second runs from the last shot of a wave, 0.75 to 1.75. None follows the
        // last wave, so done comes together with 1b at 2.
        launcher.Start(BulletLaunchSequence.Waves(
            count: 2,
            initialDelay: 0.5f,
            waveDelay: 1f,
            wave => BulletLaunchSequence.Shots(["a", "b"], shot => fired.Add($"{wave}{shot}@{Time.Now}"), delay: 0.25f),
            completed: () => fired.Add($"done@{Time.Now}")));
        game.Run(5f);
        Assert.Equal(["0a@0.5", "0b@0.75", "1a@1.75", "1b@2", "done@2"], fired);
    }

    /// <summary>
    /// Gives the sequence a component to run on.
    /// </summary>
    private sealed class Launcher : Component;
}
