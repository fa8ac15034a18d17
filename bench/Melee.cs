using System.Diagnostics;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Outings;

namespace Velmoor.Bench;

/// <summary>A minute of the worst fight: 150 foes with their scripts and 500 projectiles around an armed hero, with hits, numbers, deaths and drops.</summary>
internal static class Melee
{
    private const int Frames = 3600;
    private const int FramesBetweenKills = 60;

    [Measurement("melee")]
    private static void Run()
    {
        using var game = new GameHost();
        Arena.Open();
        PoolingSystem.Instance.MaxPoolSizePerTemplate = 1000; // as in the game
        var hero = Brawl.Begin(Vector3.Zero, count: 150);
        var arrow = new ProjectilePlan(FlightKind.Shot, "Default", new(LookFamily.Arrow, Color.White)) { Speed = 8f, Range = 22f }.Template;
        var frames = 0;
        while (frames < Frames) // the pools fill in the first minute
            Frame();
        GC.Collect(); // twice, so that what was built is old, as it is after a few minutes of play
        GC.Collect();

        var times = new double[Frames];
        var (bytes, collections, longestPause) = (GC.GetAllocatedBytesForCurrentThread(), GC.CollectionCount(0), TimeSpan.Zero);
        for (var i = 0; i < Frames; i++)
        {
            var (start, paused) = (Stopwatch.GetTimestamp(), GC.GetTotalPauseDuration());
            Frame();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            longestPause = TimeSpan.FromTicks(Math.Max(longestPause.Ticks, (GC.GetTotalPauseDuration() - paused).Ticks));
        }

        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Array.Sort(times);
        Console.WriteLine(FormattableString.Invariant($"a frame of the melee: {times[Frames / 2]:0.00} ms, {bytes / Frames} bytes on average"));
        Console.WriteLine(FormattableString.Invariant(
            $"collections in a minute: {GC.CollectionCount(0) - collections}, the longest {longestPause.TotalMilliseconds:0.0} ms"));

        var pausedBefore = GC.GetTotalPauseDuration();
        GC.Collect(0);
        Console.WriteLine(FormattableString.Invariant($"the next collection: {(GC.GetTotalPauseDuration() - pausedBefore).TotalMilliseconds:0.0} ms"));

        void Frame()
        {
            for (var i = 0; i < 3; i++) // for 2.75 s each; one in thirty flies low enough to hit
                PoolingSystem.LaunchBullet(arrow, Vector3.UnitY * (i == 0 && frames % 10 == 0 ? 1f : 6f), Angle.AroundUp(frames * 37f + i * 120f), hero, true);
            if (++frames % FramesBetweenKills == 0 && hero.Target is Enemy { IsDead: false } victim)
            {
                victim.ApplyEffectDamage(int.MaxValue, hero, hero);
                Arena.AddFoe(victim.SourceKey, NavmeshUltility.RandomDirection() * 10f, level: 500).SetToAlert(invokeOthers: false);
            }

            game.Step();
        }
    }
}
