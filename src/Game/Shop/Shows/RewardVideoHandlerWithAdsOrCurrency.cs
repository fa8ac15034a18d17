using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Shows;

/// <summary>Something that is had for a show first, and then for a price that rises with each use until the timer refills.</summary>
public sealed class RewardVideoHandlerWithAdsOrCurrency : RewardVideoHandler
{
    private long _askedAt;

    public required KitButton AdsPurchaseButton { get; init; }
    public required PurchaseButton CurrencyPurchaseButton { get; init; }
    public CurrencyType CurrencyType { get; set; } = CurrencyType.Gem;
    public long CurrencyCost { get; set; }
    public int AddCostPerPurchase { get; set; } = 50;

    /// <summary>Empty is without a limit, like <see cref="CurrencyTimerKey"/>.</summary>
    public string AdsTimerKey { get; set; } = "";
    public string CurrencyTimerKey { get; set; } = "";

    public Label? CounterText { get; set; }
    public Label? TimerText { get; set; }
    public string CounterTextPrefixKey { get; set; } = "Shop/UsesLeft";
    public string TimerTextPrefixKey { get; set; } = "Shop/RefillIn";

    /// <summary>Comes after a use of either kind was counted.</summary>
    public EventList OnPurchaseCompleted { get; } = new() { OutlivesListeners = true };
    public EventList OnCurrencyPurchaseCompleted { get; } = new() { OutlivesListeners = true };

    public long DynamicCurrencyCost => CurrencyCost < 1 ? 0 : CurrencyCost + (long)Math.Max(0, Paid.Most - Paid.Left) * AddCostPerPurchase;

    protected override string Placement => AdsTimerKey.Length > 0 ? AdsTimerKey : KEY;

    private RefillingUses Shows => new(AdsTimerKey);
    private RefillingUses Paid => new(CurrencyTimerKey);

    protected override void OnActivated()
    {
        CurrencySaveData.OnAmountChanged += RefreshUIs;
        GameTimerSaveData.OnGameTimerSaveDataChanged += RefreshUIs;
        GameTimerManager.OnTicked += InvokeTick;
        GameTimerManager.OnApplicationResumed += CatchUp;
        CatchUp();
    }

    protected override void OnDeactivated()
    {
        CurrencySaveData.OnAmountChanged -= RefreshUIs;
        GameTimerSaveData.OnGameTimerSaveDataChanged -= RefreshUIs;
        GameTimerManager.OnTicked -= InvokeTick;
        GameTimerManager.OnApplicationResumed -= CatchUp;
    }

    /// <summary>Adds both buttons, of which one is seen at a time.</summary>
    public static RewardVideoHandlerWithAdsOrCurrency Add(
        Pane parent, string adsTimerKey, string currencyTimerKey, CurrencyType currency, long cost, int step)
    {
        var handler = parent.Object.Add(new RewardVideoHandlerWithAdsOrCurrency
        {
            AdsPurchaseButton = parent.Button("Show", "ShopRelated/ShopView_Free", Meaning.Go, "Ad", note: ""),
            CurrencyPurchaseButton = parent.PriceButton("Pay"),
            AdsTimerKey = adsTimerKey,
            CurrencyTimerKey = currencyTimerKey,
            CurrencyType = currency,
            CurrencyCost = cost,
            AddCostPerPurchase = step,
        });
        handler.AdsPurchaseButton.OnClick.Wire(handler.HandleAdsPurchaseClicked);
        handler.CurrencyPurchaseButton.OnClick.Wire(handler.HandleCurrencyPurchaseClicked);
        return handler;
    }

    public void HandleAdsPurchaseClicked()
    {
        if (Shows.HasAny)
            PlayRewardedVideo();
        else if (!Paid.HasAny)
            HintViewManager.PlayMessage("CantRefreshAnymore");
    }

    public override void PlayRewardedVideo()
    {
        _askedAt = GameTimerManager.LocalTimeTick;
        base.PlayRewardedVideo();
    }

    public void HandleCurrencyPurchaseClicked()
    {
        if (Shows.HasAny)
            return;

        if (!Paid.HasAny)
        {
            HintViewManager.PlayMessage("CantRefreshAnymore");
        }
        else if (Wallet.TryPay(CurrencyType, DynamicCurrencyCost))
        {
            Paid.Consume();
            OnCurrencyPurchaseCompleted.Invoke();
            OnPurchaseCompleted.Invoke();
        }
    }

    protected override void RewardVideoCompleted()
    {
        if (!Shows.HaveRefilledSince(_askedAt)) // else midnight has passed during the show, and the use was yesterday's
            Shows.Consume();
        base.RewardVideoCompleted();
        OnPurchaseCompleted.Invoke();
    }

    private void InvokeTick()
    {
        Shows.Tick();
        Paid.Tick();
        RefreshUIs();
    }

    private void CatchUp()
    {
        Shows.CatchUp();
        Paid.CatchUp();
        RefreshUIs();
    }

    private void RefreshUIs()
    {
        var most = Shows.Most + Paid.Most;
        CounterText?.Text = most >= 1 ? Translate.T(CounterTextPrefixKey, Shows.Left + Paid.Left, most) : "";
        var (show, paid) = (Shows.RemainingSeconds, Paid.RemainingSeconds);
        var nearest = show > 0 && paid > 0 ? Math.Min(show, paid) : Math.Max(show, paid);
        TimerText?.Text = nearest >= 1 ? Translate.T(TimerTextPrefixKey, GameTimeUtlity.SecondToTimeSpanString(nearest)) : "";

        AdsPurchaseButton.Object.Active = Shows.HasAny;
        AdsPurchaseButton.Note?.Text = Translate.T("Shop/ThenPrice", CurrencyItem.GetSpriteTag(CurrencyType) + DynamicCurrencyCost);
        CurrencyPurchaseButton.Object.Active = !Shows.HasAny;
        CurrencyPurchaseButton.SetAvailabilityColor(Paid.HasAny);
        if (Paid.HasAny)
            CurrencyPurchaseButton.SetCost(CurrencyType, DynamicCurrencyCost);
        else
            CurrencyPurchaseButton.SetCostText(Translate.T("ShopRelated/SoldOut"));
    }
}
