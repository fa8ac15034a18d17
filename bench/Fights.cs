using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Outings;

namespace Velmoor.Bench;

/// <summary>The processor's part of a frame: the game and all that is sent to the graphics card.</summary>
public static class Fights
{
    [Measurement("fight", NeedsScreen = true)]
    private static void Run()
    {
        using var window = new GameWindow("Fight", (1080, 1920), isFine: true);
        foreach (var count in new[] { 150, 15, 50, 150, 300 }) // the first one warms up
        {
            using var game = new GameHost(new GameOptions { Begin = window.Equip });
            Arena.Open("Area0");
            Brawl.Begin(new Vector3(0f, 0f, 30f), count);
            var renderer = game.FindSystem<WorldRenderer>()!;
            renderer.IsDry = true;
            Meter.Print($"a frame of {count} people fighting in Mossgate", () => game.Step(), rounds: 600);
            var (parts, calls, _) = renderer.Drawn;
            Console.WriteLine($"    {parts} parts in {calls} draw calls");
        }
    }
}
