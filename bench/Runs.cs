using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.Heroes;

namespace Velmoor.Bench;

/// <summary>
/// A hero runs through a large area, whose ground is made before him. In time of all processors, which other programs disturb
/// least; the world itself is not painted.
/// </summary>
public static class Runs
{
    private const float Arrived = 2f; // metres

    private static readonly string[] Way = ["lighthouse", "wisp crossing", "sealed chest 2", "bench bramble", "sealed chest 1", "forest edge"];

    [Measurement("run", NeedsScreen = true)]
    private static void Run()
    {
        foreach (var size in new[] { (1152, 720), (1152, 720), (540, 960) }) // the first one warms up
        {
            using var window = new GameWindow("Run", size, isFine: false);
            using var game = new GameHost(new GameOptions { Begin = window.Equip });
            Scene.Load("area:NorthernForest");
            var renderer = game.FindSystem<WorldRenderer>()!;
            renderer.IsDry = true;
            for (var frame = 0; frame < 10; frame++) // in the game a loading screen hides them
                window.Show(game, seconds: 1f / 60f);

            var hero = PartyManager.Instance!.LeaderHeroPlayer!;
            var (legs, frames, mostLoads) = (new Legs(), new List<double>(), 0);
            foreach (var goal in Way.Select(name => Scene.FindByName(name)!.Transform.Position))
            {
                while (Vector3.Distance(hero.Transform.Position, goal) > Arrived)
                {
                    Legs.Steer(legs.DirectionTo(hero, goal));
                    var start = Environment.CpuUsage.TotalTime;
                    window.Show(game, seconds: 1f / 60f);
                    frames.Add((Environment.CpuUsage.TotalTime - start).TotalMilliseconds);
                    mostLoads = Math.Max(mostLoads, renderer.Drawn.Loads);
                }
            }

            frames.Sort();
            Console.WriteLine($"  {size}: {frames.Count} frames of {frames[frames.Count / 2]:0.0} ms, {frames[^(frames.Count / 100)]:0.0} ms the longest "
                + $"hundredth, {frames[^1]:0.0} ms the longest; at most {mostLoads} pieces of ground a frame");
        }
    }
}
