/*
 * Dresses a hero in ten pieces before the timing, then times only the refresh and one step.
 * Nothing is put on or taken off between rounds, so each repeats the same work.
 */
using Velmoor.Game.DevTools;

namespace Velmoor.Bench;

internal static class Dressing
{
    private static readonly string[] Outfit =
        ["HotPoker", "BeeVeil", "BeeCoat", "BeeGloves", "TinShoes", "WickRing", "OnionRing", "Wishbone", "CountMole", "Sunday"];

    [Measurement("dressing")]
    private static void Run()
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero("Aldren", isUnlocked: true);
        foreach (var piece in Outfit)
            Wardrobe.Wear(piece, tier: 10);

        Meter.Print("a hero dresses anew in ten mythic pieces, and a frame passes", () =>
        {
            hero.InvokeRefreshUniques();
            game.Step();
        });
    }
}
