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
        Meter.Print("open the shop, one frame, and close it", () =>
        {
            var shop = ShopView.Open()!;
            game.Step();
            UIController.CloseUIImmediately(shop.Object, UICleanupPolicy.None);
        });
    }
}
