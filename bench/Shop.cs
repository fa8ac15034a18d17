/*
 * Times opening the shop, stepping one frame and closing it, in a mission that has already run for
 * two seconds. The first two visits are timed one by one, because compiling weighs on them; Meter
 * repeats the same Visit afterwards.
 */
using System.Diagnostics;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Bench;

internal static class Shop
{
    [Measurement("shop")]
    private static void Run()
    {
        using var game = MissionScene.Play(20);
        game.Run(2f);
        for (var time = 1; time <= 2; time++)
        {
            var start = Stopwatch.GetTimestamp();
            Visit();
            Console.WriteLine($"  visit {time} of a run, with the compiling of its code: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms");
        }

        Meter.Print("open the shop, one frame, and close it", Visit);

        void Visit()
        {
            var shop = ShopView.Open()!;
            game.Step();
            UIController.TryCloseUIImmediately(shop.Object, UICleanupPolicy.None);
        }
    }
}
