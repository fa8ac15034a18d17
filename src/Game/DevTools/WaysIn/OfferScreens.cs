using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Offers.Records;
using Velmoor.Game.Shop.Offers.Rules;
using Velmoor.Game.Shop.Products;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The popups of offers, and the passes.</summary>
internal static class OfferScreens
{
    private const long YearMilliseconds = 365 * TimeSpan.MillisecondsPerDay;

    /// <summary>
    /// The first presents are taken. After the welcome basket nothing pops up by chance, however far a test turns the clock:
    /// <see cref="PopupBundleThrottleSaveData.ResetThrottleState"/> lets offers come again.
    /// </summary>
    public static void SeeOffersUpTo(int missionID)
    {
        if (missionID <= MainMission3PopupBundleTelemetry.CompletedMissionId)
            return;

        var now = GameTimerManager.LocalTimeTick;
        foreach (var present in PopupBundleData.Shipped.Where(static data => data is { RequiredMainMissionId: 0, UnlimitedTime: true }))
        {
            new PopupBundleSaveData { KEY = present.Key }.MarkPopped(now);
            Checkout.WriteDown(present.GetResolvedIAPData()!);
        }

        SaveHandler.Set(new PopupBundleThrottleSaveData { LastGlobalPopupTime = now + YearMilliseconds });
    }

    [ScreenScene("welcome-basket")]
    private static void OpenWelcomeBasket()
    {
        SaveHandler.GetWithKey<GameTimerSaveData>("Shop_WelcomeBasket")?.RemoveTimer();
        Open("WelcomeBasket");
    }

    [ScreenScene("offer")]
    private static void OpenOffer() => Open("SundayCart");

    [ScreenScene("offer-for-shortage")]
    private static void OpenLoan() => Open("BadgerLoan");

    private static void Open(string key)
    {
        var offers = PopupBundleManager.Instance!;
        offers.Activate(offers.GetBundleByKey(key)!, GameTimerManager.LocalTimeTick, nameof(OfferScreens));
        offers.OpenBundlePopupForButton(key);
    }
}
