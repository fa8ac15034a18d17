using System.Diagnostics;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Outings;

namespace Velmoor.Bench;

/// <summary>Ten minutes of the worst fight: 150 scripted foes and 500 projectiles, with hits, numbers, deaths and drops.</summary>
internal static class Melee
{
    private const int Minutes = 10;
    private const int FramesBetweenKills = 60;

    [Measurement("melee")]
    private static void Run()
    {
        using var game = new GameHost(new GameOptions { SchedulesGarbageCollection = true, FailsOnErrors = false }); // else it watches for unsaved changes, as tests do
        Arena.Open();
        PoolingSystem.Instance.MaxPoolSizePerTemplate = 1000; // as in the game
        var hero = Brawl.Begin(Vector3.Zero, count: 150);
        var arrow = new ProjectilePlan(FlightKind.Shot, "Default", new(LookFamily.Arrow, Color.White)) { Speed = 8f, Range = 22f }.Template;
        GarbageCollection.CollectAndPostpone(); // as the game does when it has built an area
        var frames = 0;
        for (var minute = 1; minute <= Minutes; minute++) // the pools fill in the first
            PrintMinute(minute, Frame);

        void Frame()
        {
            for (var i = 0; i < 3; i++) // for 2.75 s each; one in thirty flies low enough to hit
                PoolingSystem.LaunchBullet(arrow, Vector3.UnitY * (i == 0 && frames % 10 == 0 ? 1f : 6f), Angle.AroundUp(frames * 37f + i * 120f), hero, true);
            if (++frames % FramesBetweenKills == 0 && GameActorContainer.GetClosestCharacterActor(Vector3.Zero, Arena.Reach, hero) is Enemy victim)
            {
                victim.ApplyEffectDamage(int.MaxValue, hero, hero);
                Arena.AddFoe(victim.SourceKey, NavmeshUltility.RandomDirection() * 10f, level: 500).SetToAlert(invokeOthers: false);
            }

            game.Step();
        }
    }

    private static void PrintMinute(int minute, Action frame)
    {
        var times = new double[Meter.FramesPerMinute];
        var (bytes, collections, longestPause) = (GC.GetAllocatedBytesForCurrentThread(), GC.CollectionCount(0), 0.0);
        for (var i = 0; i < times.Length; i++)
        {
            var (start, paused) = (Stopwatch.GetTimestamp(), GC.GetTotalPauseDuration());
            frame();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            longestPause = Math.Max(longestPause, (GC.GetTotalPauseDuration() - paused).TotalMilliseconds);
        }

        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / times.Length;
        collections = GC.CollectionCount(0) - collections;
        Array.Sort(times);
        Console.WriteLine($"  minute {minute,2}: {times[times.Length / 2]:0.00} ms and {bytes} bytes a frame; "
            + $"{collections} collections, longest pause {longestPause:0.0} ms");
    }
}
