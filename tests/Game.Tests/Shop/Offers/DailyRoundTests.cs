using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Shop.Offers;

public class DailyRoundTests
{
    private const int Day = 86400;

    [Fact]
    public void Two_rounds_deliver_one_after_the_other_once_a_day_while_they_run()
    {
        using var game = MissionScene.Play(20);
        ItemSystem.GetCurrency(CurrencyType.Gem, 500);
        var (keys, lanterns) = (Wallet.Amount(CurrencyType.MagicKey), Wallet.Amount(CurrencyType.EndlessDungeonPremiumKey));
        var screen = UIController.PopupUI(Template.Named(nameof(InventoryOverview)), UILayers.Screens);
        foreach (var round in (string[])["KeyRound", "LanternRound"])
        {
            Checkout.Begin(GameDataManager.Instance.GetGameDataWithKey<IAPData>(round)!, grant: () => { });
            game.Step(0.3f);
            game.Tap("Confirm");
            game.Step(0.3f);
            Assert.True(PopUPMenuUI_BundlePass_Activated.IsOpen);
            game.SkipUntil(() => !PopUPMenuUI_BundlePass_Activated.IsOpen);
        }

        Assert.Equal((0, 0), Delivered());
        UIController.CloseUIImmediately(screen);
        game.Step();
        Assert.Equal((1, 0), Delivered());

        foreach (var (daysLater, deliveries) in new[] { (0, 1), (1, 2), (5, 3), (25, 3) })
        {
            game.Step(daysLater * Day);
            for (var i = 0; i < 4; i++)
                game.Step(0.5f);
            game.SkipUntil(() => !DailyRounds.HasGift() && Scene.Find<PopUPMenuUI_IAPDailyReward>() is null);
            DailyRounds.QueueForLogin();
            Assert.False(DailyRounds.HasGift());
            Assert.Equal((deliveries, deliveries), Delivered());
        }

        (long, long) Delivered() => (Wallet.Amount(CurrencyType.MagicKey) - keys, Wallet.Amount(CurrencyType.EndlessDungeonPremiumKey) - lanterns);
    }
}
