/*
 * Times a host that starts, loads one area, steps once and ends, and after that a lasting host
 * that goes back and forth between two areas. The first visit is timed alone, because one-off work
 * such as compiling would vanish among the repeated rounds.
 */
using System.Diagnostics;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Scenes;

namespace Velmoor.Bench;

/// <summary>How long a player, or a test, waits for an area with a hero in it.</summary>
public static class Areas
{
    [Measurement("areas")]
    private static void Run()
    {
        var start = Stopwatch.GetTimestamp();
        Visit("area:Area0");
        Console.WriteLine($"  {"the first one of the process",-60} {Stopwatch.GetElapsedTime(start).TotalMicroseconds,10:0.0} us");
        foreach (var scene in new[] { "area:Area0", "area:MillHill", "area:NorthernForest", "area:Velmoor_Inside", "area:Cave_BossRoom" })
            Meter.Print($"a host starts, shows a frame of {scene} and ends", () => Visit(scene), rounds: 60);

        using var game = new GameHost();
        // Flipped after each load, so no round asks for the area it is already in.
        var toWood = true;
        Meter.Print("from one area into another", () =>
        {
            Scene.Load(toWood ? "area:NorthernForest" : "area:Area0");
            toWood = !toWood;
            game.Step();
        }, rounds: 60);
    }

    private static void Visit(string scene)
    {
        using var game = new GameHost(new GameOptions { Begin = _ => Scene.Load(scene) });
        game.Step();
    }
}
