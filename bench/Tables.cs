/*
 * Times loading the game's tables, once by stopwatch for the first load and then repeatedly
 * through Meter, each time with a new GameDataManager.
 */
using System.Diagnostics;
using Velmoor.Engine.Hosting;
using Velmoor.Game.Data;

namespace Velmoor.Bench;

internal static class Tables
{
    [Measurement("tables")]
    public static void Run()
    {
        using var game = new GameHost();
        var watch = Stopwatch.StartNew();
        new GameDataManager().LoadAll();
        Console.WriteLine($"  the first load in a process: {watch.Elapsed.TotalMilliseconds:0.0} ms");
        Meter.Print("a further game loads all tables", () => new GameDataManager().LoadAll());
    }
}
