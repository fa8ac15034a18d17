using Velmoor.Engine.Assets;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Data;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Offers.Rounds;

/// <summary>Brings the daily gift of every round that runs, once a UTC day and one after the other.</summary>
public sealed class DailyRounds : Singleton
{
    private const string RecordPrefix = "ShopDaily_";

    private readonly List<IAPData> _pendingRewards = [];

    protected override void OnActivated()
    {
        RoutineManager.OnDayPassed += QueueForLogin;
        Checkout.OnOfferTaken += Announce;
    }

    protected override void OnDeactivated()
    {
        RoutineManager.OnDayPassed -= QueueForLogin;
        Checkout.OnOfferTaken -= Announce;
    }

    public static bool IsDueToday(IAPData round) =>
        round.HasDailyReward() && !string.IsNullOrWhiteSpace(round.DailyRewardPopUpPath) && Checkout.IsRunning(round)
        && (SaveHandler.GetWithKey<GameTimerSaveData>(RecordKey(round)) is not { } last || GameTimerManager.DayHasPassed(last.SavedTime));

    public static void QueueForLogin()
    {
        foreach (var row in GameDataManager.Instance.GetAllGameData<IAPData>() ?? [])
            Newest<DailyRounds>()?.QueueForProduct(row);
    }

    public static bool HasGift() => Newest<DailyRounds>() is { _pendingRewards.Count: > 0 };

    public static void BringGift()
    {
        var pending = Newest<DailyRounds>()!._pendingRewards;
        var round = pending[0];
        pending.RemoveAt(0);
        if (IsDueToday(round))
            Present(round);
    }

    private static string RecordKey(IAPData round) => RecordPrefix + round.GetShopSaveKeyResolved();

    private void Announce(IAPData taken)
    {
        PopUPMenuUI_BundlePass_Activated.ShowForProduct(taken);
        QueueForProduct(taken);
    }

    private void QueueForProduct(IAPData row)
    {
        if (IsDueToday(row) && !_pendingRewards.Contains(row))
            _pendingRewards.Add(row);
    }

    private static void Present(IAPData round)
    {
        var path = round.DailyRewardPopUpPath;
        if (Assets.Load<Template>(path) is not { } template || UIController.GetRectTransformWithLayer(UILayers.Notices) is not { } layer)
        {
            Log.Warning($"[IAPDailyReward] Popup missing for {round.Key}: {path}");
            return;
        }

        if (TimedPopupBase.InstantiatePopup<PopUPMenuUI_IAPDailyReward>(template, layer) is not { } popup)
        {
            Log.Error($"[IAPDailyReward] Popup controller missing or invalid: {path}");
            return;
        }

        if (EndlessDungeonFeature.IsInEndlessDungeon)
            UIPauseManager.AcquirePause(popup); // the next floor's foes would come behind it

        var gift = round.GetDailyRewards();
        GameTimerManager.CreateNewGameTimerKey(RecordKey(round));
        GetItemHandler.GetItemsFromCodeSilently(gift);
        popup.Initialize(round, gift);
    }
}
