/*
 * Opens the popups of offers and the pass views by scene name, and prepares accounts that are past
 * their first offers. Open is the common way to an offer: it activates the bundle and then shows
 * it as its button would. SeeOffersUpTo writes only save data and opens nothing. The round scene
 * buys a product by itself, in a game at mission 20, and then shows the notices that follow.
 */
using Velmoor.Engine.Scenes;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Data;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Offers.Records;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Shop.Offers.Rules;
using Velmoor.Game.Shop.Passes;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Shop.Passes.Views;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Startup;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The popups of offers, and the passes.</summary>
internal static class OfferScreens
{
    /// <summary>
    /// The first presents are taken. After the welcome basket nothing pops up by chance, however far a test turns the clock:
    /// <see cref="PopupBundleThrottleSaveData.ResetThrottleState"/> lets offers come again.
    /// </summary>
    public static void SeeOffersUpTo(int missionID)
    {
        // An account that has not got beyond this mission is left untouched, so the welcome basket
        // can still come up by itself.
        if (missionID <= MainMission3PopupBundleTelemetry.CompletedMissionId)
            return;

        var now = GameTimerManager.LocalTimeTick;
        // Only offers that need no main mission and never run out count as first presents. They
        // are marked as popped now, and their products are written down as taken.
        foreach (var present in PopupBundleData.Shipped.Where(static data => data is { RequiredMainMissionId: 0, UnlimitedTime: true }))
        {
            new PopupBundleSaveData { KEY = present.Key }.MarkPopped(now);
            Checkout.WriteDown(present.GetResolvedIAPData()!);
        }

        // No clock tick can pass long.MaxValue, so the last popup never lies in the past and the
        // wait after it does not end.
        SaveHandler.Set(new PopupBundleThrottleSaveData { LastGlobalPopupTime = long.MaxValue });
    }

    [ScreenScene("welcome-basket")]
    private static void OpenWelcomeBasket()
    {
        // Drops a timer that an earlier showing may have left, so that the basket does not open on
        // an old countdown. Without one, nothing happens.
        SaveHandler.GetWithKey<GameTimerSaveData>("Shop_WelcomeBasket")?.RemoveTimer();
        Open("WelcomeBasket");
    }

    [ScreenScene("offer")]
    private static void OpenOffer() => Open("SundayCart");

    [ScreenScene("offer-for-shortage")]
    private static void OpenLoan() => Open("BadgerLoan");

    [ScreenScene("passes")]
    private static void OpenPasses()
    {
        // Five helpings of 25 bring 125 experience to the active passes before the view opens. One
        // free reward is then marked as claimed, so that claimed and unclaimed ones are seen
        // together.
        for (var dailies = 0; dailies < 5; dailies++)
            BattlePassSaveData.AddExperienceToAllActivePasses(25);
        BattlePassRewardSaveData.GetCurrentSave(0, BattlePassManager.DefaultPassKey)!.Edit(reward => reward.FreeRewardClaimed = true);
        BattlePassView.Open(BattlePassManager.DefaultPassKey);
    }

    [ScreenScene("resource-pass")]
    private static void OpenResourcePass() => BattlePassView.Open(BattlePassManager.UniversalMaterialPassKey);

    /// <summary>Its notices are no popups, and go by themselves.</summary>
    [Template("round", Labels = $"Scene {BootScene.Label}")]
    private static void BuildRound(SceneObject root) => new ScreenScene("round", Mission: 20, BuyRound).Build(root);

    private static void BuyRound()
    {
        var round = GameDataManager.Instance.GetGameDataWithKey<IAPData>("KeyRound")!;
        // The purchase is recorded first, so that the notice and the daily round queued for login
        // both find it in the account.
        Checkout.WriteDown(round);
        PopUPMenuUI_BundlePass_Activated.ShowForProduct(round);
        DailyRounds.QueueForLogin();
    }

    private static void Open(string key)
    {
        var offers = PopupBundleManager.Instance!;
        // The bundle has to be active, counted from the current tick, before its button popup is
        // opened. An unknown key fails here.
        offers.Active.ActivateBundleAtOnce(offers.GetBundleByKey(key)!, GameTimerManager.LocalTimeTick);
        offers.OpenBundlePopupForButton(key);
    }
}
