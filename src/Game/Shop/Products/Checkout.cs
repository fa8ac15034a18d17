using Velmoor.Engine.Sound;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Products;

/// <summary>
/// The one rule by which an offer is taken, in the shop, in a popup and in a pass. Price, record and content change in one
/// frame, so all of it is stored or nothing.
/// </summary>
public static class Checkout
{
    private const string RecordPrefix = "Shop_";
    private const string GoldenTicketRecord = RecordPrefix + "removeads";

    /// <summary>An offer was paid, written down and granted.</summary>
    [field: ThreadStatic]
    public static event Action<IAPData>? OnOfferTaken;

    /// <summary>Its owner gets the reward of every show without watching.</summary>
    public static bool HasGoldenTicket => SaveHandler.GetWithKey<GameTimerSaveData>(GoldenTicketRecord) is not null;

    /// <summary>When it was last taken, by the game clock; null when it never was.</summary>
    public static long? TakenAt(IAPData offer) => SaveHandler.GetWithKey<GameTimerSaveData>(RecordKey(offer))?.SavedTime;

    public static bool CanTake(IAPData offer) => offer.IsAvailable && !IsUsedUp(offer);

    /// <summary>Whether the player has had it as often as it may be had for now.</summary>
    public static bool IsUsedUp(IAPData offer)
    {
        if (offer.GetContentType() == ContentType.Hero)
            return HeroSaveData.Find(offer.ItemID) is not null;
        if (TakenAt(offer) is not { } takenAt)
            return false;

        return offer.GetOneTimeOnlyResolved() || offer.GetPurchaseRefreshPeriod() switch
        {
            IAPPurchaseRefreshPeriod.Weekly when Duration(offer) is { MaxCount: > 0 } week => TakenThisWeek(week.Key) >= week.MaxCount,
            IAPPurchaseRefreshPeriod.Weekly => !GameTimerManager.WeekHasPassed(takenAt),
            IAPPurchaseRefreshPeriod.AfterExpired => IsRunning(offer),
            _ => false,
        };
    }

    /// <summary>Whether the time that began with the last taking still lasts, such as the thirty days of a round.</summary>
    public static bool IsRunning(IAPData offer) => TakenAt(offer) is { } takenAt && Duration(offer)?.HasPassed(takenAt) == false;

    /// <summary>What is left of that time.</summary>
    public static long RemainingSeconds(IAPData offer) => IsRunning(offer) ? Duration(offer)!.GetRemainingTime(TakenAt(offer)!.Value) : 0;

    /// <summary>The count that a weekly card keeps under the key of its timer row.</summary>
    public static int TakenThisWeek(string timerKey) =>
        SaveHandler.GetWithKey<GameTimerSaveData>(timerKey) is { } week && !GameTimerManager.WeekHasPassed(week.SavedTime) ? week.CountRemain : 0;

    /// <summary>Takes a free offer at once and a paid one after a question, or tells the player why not.</summary>
    /// <param name="grant">Gives the content; runs once or not at all.</param>
    /// <param name="over">What asks, so that the question lies above it.</param>
    /// <param name="content">What the question shows; left out, the rewards of the offer's row.</param>
    public static void Begin(IAPData offer, Action grant, SceneObject? over = null, List<GetItem>? content = null)
    {
        if (!CanBeDelivered(offer) || !offer.TryGetPrice(out var currency, out var price))
            HintViewManager.PlayMessage("ProductNotAvailable");
        else if (IsUsedUp(offer))
            HintViewManager.PlayMessage("RewardClaimed");
        else if (price == 0)
            Take(offer, grant);
        else if (Wallet.CheckPrice(currency, price))
            Ask(offer, currency, price, grant, over, content ?? offer.GetShownRewards());
    }

    internal static void WriteDown(IAPData offer) => GameTimerManager.CreateNewGameTimerKey(RecordKey(offer));

    /// <summary>Nobody pays for a reward that the tables no longer have, or while there is no clock to stamp the record with.</summary>
    private static bool CanBeDelivered(IAPData offer) =>
        offer.IsAvailable && GameTimerManager.LocalTimeTick > 0
        && (offer.RewardGetItemsData.Length == 0 || offer.GetRewards().Exists(GetItemHandler.CanGrant));

    private static void Ask(IAPData offer, CurrencyType currency, int price, Action grant, SceneObject? over, List<GetItem> content)
    {
        if (PurchaseConfirmationView.Open(PurchaseConfirmationView.Shop, over) is not { } question)
            return;

        question.SetView(price, currency, () => Take(offer, grant));
        question.TitleText.Find<LocalizedText>()?.Enabled = false;
        question.TitleText.Text = $"{Translate.T("Shop/Question", offer.GetTitle())}\n{offer.GetNote()}".TrimEnd();
        question.ItemContainer.Active = content.Count > 0;
        Kit.In(question.ItemContainer).ShowRewards(content);
    }

    private static void Take(IAPData offer, Action grant)
    {
        WriteDown(offer);
        Audio.Play("interface/Buy");
        grant();
        OnOfferTaken?.Invoke(offer);
    }

    private static string RecordKey(IAPData offer) => RecordPrefix + offer.GetShopSaveKeyResolved();

    private static GameTimerData? Duration(IAPData offer) => GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(offer.DurationTimerKey);
}
