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
            }
        }
    }
}
