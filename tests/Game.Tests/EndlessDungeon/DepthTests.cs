using Velmoor.Engine.Input;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Tests.Levels;

namespace Velmoor.Game.Tests.EndlessDungeon;

/// <summary>
/// The floors are balanced for a player who walks up to each foe and takes what comes. One who steps out of every warning
/// gets much deeper, which is what the board rewards.
/// </summary>
public class DepthTests
{
    private const float StepSeconds = 1f / 30f;
    private const float Reach = 2f;

    [Theory(Explicit = true)]
    [InlineData(19, 6)] // the cellar door has just opened, and floor 5 has the first chest
    [InlineData(55, 12)] // out of the Long Wood
    [InlineData(121, 18)] // out of Rustmaw
    [InlineData(191, 25)] // out of Hollow Deep
    public void A_usual_hero_falls_near_the_floor_that_is_meant_for_him(int missionID, int floor)
    {
        var reached = Enumerable.Range(1, 8).Select(seed => FightUntilDefeat(missionID, seed)).ToList();

        Console.WriteLine($"mission {missionID}: floors {string.Join(", ", reached)}");
        Assert.InRange(reached.Average(), floor * 0.85 - 1, floor * 1.15 + 1);
    }

    private static int FightUntilDefeat(int missionID, int seed)
    {
        using var game = MissionScene.Play(missionID, new GameOptions { Seed = seed });
        Travel.Level.BuildArea(AreaData.Find(EndlessDungeonFeature.AreaKey));
        game.RunUntil(() => EndlessDungeonFeature.Tracker.IsFighting, what: "The run");
        for (var seconds = 0f; EndlessDungeonFeature.Tracker.IsFighting; seconds += StepSeconds)
        {
            Assert.True(seconds < 1800f, "The run has come to a standstill.");
            if (MissionScene.IsPlaying && GameMode_EndlessDungeon.Instance is { } mode)
                WalkToNearestFoe(mode);
            game.Step(StepSeconds);
        }

        return EndlessDungeonFeature.CurrentRunLevel;
    }

    private static void WalkToNearestFoe(GameMode_EndlessDungeon mode)
    {
        var ways = mode.SpawnedEnemies.Select(foe => (foe.Transform.Position - Travel.Hero.Transform.Position).Flat());
        var way = ways.DefaultIfEmpty().MinBy(each => each.Length());
        Controls.MovePadStick(way.Length() > Reach ? Vector2.Normalize(new Vector2(way.X, way.Z)) : Vector2.Zero);
    }
}
