using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Outings;

namespace Velmoor.Bench;

/// <summary>The game's logic in a fight, without drawing.</summary>
public static class Crowds
{
    [Measurement("crowd")]
    private static void Run()
    {
        foreach (var isArmed in new[] { true, false })
        {
            foreach (var count in new[] { 300, 300, 300, 15, 150, 300 }) // the first three warm up
            {
                using var game = new GameHost();
                Arena.Open();
                Brawl.Begin(Vector3.Zero, count, isArmed);
                game.Run(seconds: 0.5f);
                Meter.Print($"a frame of {(isArmed ? "an armed" : "an unarmed")} hero among {count} foes", () => game.Step(), rounds: 160); // the buffs last five seconds
                if (!isArmed)
                    PrintQuietFrames(game);
            }
        }
    }

    /// <summary>Blows make garbage, and so does the first use of an effect. The frames between them should not.</summary>
    private static void PrintQuietFrames(GameHost game)
    {
        const int Frames = 600;
        game.Run(seconds: 10f);
        var quiet = 0;
        for (var i = 0; i < Frames; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            game.Step();
            quiet += GC.GetAllocatedBytesForCurrentThread() == before ? 1 : 0;
        }

        Console.WriteLine($"    {quiet} of {Frames} later frames allocate nothing");
    }
}
