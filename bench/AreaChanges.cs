using System.Diagnostics;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Bench;

internal static class AreaChanges
{
    private static readonly string[] Round = ["Area0", "TutorialMap", "MillHill", "Cave_BossRoom", "Velmoor_Inside"];

    /// <summary>The work of the game's logic. Meshes are made when they are first drawn, which "areas" measures.</summary>
    [Measurement("area-changes")]
    private static void Run()
    {
        using var game = MissionScene.Play(20);
        foreach (var key in Round.Concat(Round))
        {
            var (all, longest) = Change(game, key);
            Console.WriteLine($"  into {key,-20} {all,8:0.0} ms in all, {longest,6:0.0} ms in the longest frame");
        }

        PrintLeftovers(10);
        for (var i = 10; i < 200; i++)
            Change(game, Round[i % Round.Length]);
        PrintLeftovers(200);

        void PrintLeftovers(int changes)
        {
            game.Run(seconds: 2f);
            var megabytes = GC.GetTotalMemory(forceFullCollection: true) / 1048576f;
            Console.WriteLine($"  after {changes} changes: {megabytes:0.0} MB, {Scene.FindAll<Component>(includeInactive: true).Count} components");
        }
    }

    private static (double All, double Longest) Change(GameHost game, string key)
    {
        var watch = Stopwatch.StartNew();
        LevelManager.Instance!.BuildArea(AreaData.Find(key));
        var (before, longest) = (0d, 0d);
        while (!MissionScene.IsPlaying)
        {
            game.Step();
            var now = watch.Elapsed.TotalMilliseconds;
            (before, longest) = (now, Math.Max(longest, now - before));
        }

        game.Run(seconds: 0.5f); // the camps fill
        return (before, longest);
    }
}
