/*
 * Links a price button to an offer of the shop. The offer is found by IAPDataKey, first in the
 * product table and then among the popup bundles, and is looked up anew at each use. A click runs
 * Purchase, which hands Checkout a callback; once the offer is paid and recorded, Deliver grants
 * the content through the surrounding IOfferGrant or through GrantPurchaseRewards, and then raises
 * OnPurchaseComplete. While active, the button redraws its price on clock ticks, currency changes
 * and finished purchases. The static grant methods work without any button.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Products;

/// <summary>
/// The button of one offer: <c>IAPHandler.Add(card, "Tea")</c>. It shows the price and leads through the <see cref="Checkout"/>.
/// Inside an <see cref="IOfferGrant"/> that one gives the content, elsewhere the button does.
/// </summary>
public sealed class IAPHandler : Component
{
    public required PurchaseButton Button { get; init; }
    public string IAPDataKey { get; set; } = "";
    /// <summary>
    /// Works in one direction: RefreshVisibility switches the object off but never on again, so
    /// whoever wants it back must activate it.
    /// </summary>
    public bool HideIfUnavailable { get; set; }
    public Label? AmountText { get; set; }

    /// <summary>Gives the content of an offer whose row holds none.</summary>
    public GetItemHandler? Reward { get; set; }

    /// <summary>Shows how long a timed offer still stands, or how long a round that was taken still runs.</summary>
    public Label? TimeLimitText { get; set; }

    /// <summary>Comes after the content was granted.</summary>
    public EventList OnPurchaseComplete { get; } = new() { OutlivesListeners = true };

    /// <summary>
    /// Null when there is no bundle manager or no bundle for this key, which marks an ordinary shop
    /// offer.
    /// </summary>
    private PopupBundleData? Bundle => PopupBundleManager.Instance?.GetBundleByIAPDataKey(IAPDataKey);

    private IOfferGrant? Screen => Object.FindInParents<IOfferGrant>(includeInactive: true);

    /// <summary>
    /// The events are static, so OnDeactivated must take off the same three handlers. The refresh
    /// at the end catches up on what changed while the button was inactive.
    /// </summary>
    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += RefreshPrice;
        CurrencySaveData.OnAmountChanged += RefreshPrice;
        Checkout.OnOfferTaken += RefreshPriceAfter;
        RefreshVisibility();
    }

    protected override void OnDeactivated()
    {
        GameTimerManager.OnTicked -= RefreshPrice;
        CurrencySaveData.OnAmountChanged -= RefreshPrice;
        Checkout.OnOfferTaken -= RefreshPriceAfter;
    }

    public static IAPHandler Add(Pane parent, string iapDataKey = "", string name = "Buy")
    {
        var button = parent.PriceButton(name);
        var handler = button.Object.Add(new IAPHandler { Button = button, IAPDataKey = iapDataKey });
        button.OnClick.Wire(handler.Purchase);
        return handler;
    }

    /// <summary>
    /// The switch yields just the prefix, and the amount is added to it: 50 gems read "x50", 5
    /// stamina read the currency's sprite tag and " x5", and a kind without a prefix reads "5".
    /// </summary>
    public static string FormatPrimaryAmountText(ItemType kind, int amount) => kind switch
    {
        ItemType.Gems or ItemType.CraftingRecipe => "x",
        ItemType.Stamina or ItemType.SilverKey or ItemType.MagicKey or ItemType.SilverSkillKey or ItemType.MagicSkillKey
            when GetItemsData.TryGetCurrencyType(kind, out var currency) => CurrencyItem.GetSpriteTag(currency) + " x",
        _ => "",
    } + amount.ToString();

    /// <summary>
    /// Null before the game data is loaded, and when neither the table nor a bundle knows the key;
    /// callers have to handle both.
    /// </summary>
    public IAPData? GetIAPData() =>
        GameDataManager.IsInitialized ? GameDataManager.Instance.GetGameDataWithKey<IAPData>(IAPDataKey) ?? Bundle?.Product : null;

    public void ConfigureIAPDataKey(string key)
    {
        IAPDataKey = key;
        RefreshVisibility();
    }

    /// <summary>
    /// An active button needs no more than an available row. An inactive one that belongs to a
    /// bundle also needs that bundle to be available in the shop.
    /// </summary>
    public bool IsAvailableForCurrentOffer() =>
        GetIAPData() is { IsAvailable: true }
        && (Object.ActiveInHierarchy || Bundle is not { } bundle || PopupBundleManager.IsBundleAvailableInShop(bundle));

    public void RefreshVisibility()
    {
        // A key that finds no offer does not hide the button, because the pattern fails on null; a
        // row that is marked unavailable does.
        if (HideIfUnavailable && GetIAPData() is { IsAvailable: false })
        {
            Object.Active = false;
            return;
        }

        AmountText?.Text = DescribeAmount(GetIAPData());
        RefreshPrice();
    }

    public void Purchase()
    {
        if (GetIAPData() is not { } offer)
        {
            Log.Warning($"[IAPHandler] No reward could be resolved for '{IAPDataKey}'.");
            HintViewManager.PlayMessage("ProductNotAvailable");
            return;
        }

        var screen = Screen; // now: the popup may run out while the question is open
        // A null content makes Checkout show the rewards of the offer's own row in the question.
        Checkout.Begin(offer, () => Deliver(offer, screen), over: Object, content: Reward?.Content);
    }

    /// <summary>Gives the content of an offer, and lets it fly from where it was taken.</summary>
    public static void GrantPurchaseRewards(IAPData offer, Transform? from)
    {
        // The reward text is tried as a single reward first, then as the key of a reward row, and
        // last the offer's content type decides.
        if (IAPData.TryParseSingleRewardKey(offer.RewardGetItemsData, out var kind, out var amount))
        {
            // An amount below 1 ends the whole method, so no burst is played either.
            if (amount < 1)
                return;
            GrantSingleReward(offer.RewardGetItemsData, kind, amount);
        }
        else if (GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(offer.RewardGetItemsData) is { } reward)
        {
            Log.Info("[IAPHandler] Granting GetItemsData reward: " + reward.Key);
            GetItemHandler.GetItemsFromCodeAutoView(offer.GetRewards(), reward.GetItemViewID);
        }
        else
        {
            // An empty text is normal for offers described by content type and is not logged; a
            // filled one that nothing resolves is, and both go on to the content type.
            if (!string.IsNullOrWhiteSpace(offer.RewardGetItemsData))
            {
                Log.Warning($"[IAPHandler] RewardGetItemsData '{offer.RewardGetItemsData}' "
                    + "could not be resolved as either single-reward format or GetItemsData entry.");
            }

            GrantItemsByContentType(offer);
        }

        if (from is not null)
            PlayResolvedPurchaseRewardBurst(offer, from);
    }

    public static void PlayResolvedPurchaseRewardBurst(IAPData offer, Transform from) =>
        CoinBurstController.Instance?.PlayRewardBurst(offer.GetRewards(), from);

    /// <summary>Tickets and rounds need no grant: the checkout's record is all that they are.</summary>
    public static void GrantItemsByContentType(IAPData offer)
    {
        Log.Info($"[IAPHandler] Granting IAP reward from IAPData: {offer.Key} content type {offer.GetContentType()}");
        // Gems need an amount of at least 1 and a hero an ID above 0; whatever fails its condition
        // is logged above but grants nothing.
        if (offer.GetContentType() == ContentType.Gems && offer.GetResolvedAmount() >= 1)
            ItemSystem.GetCurrency(CurrencyType.Gem, offer.GetResolvedAmount());
        else if (offer.GetContentType() == ContentType.Hero && offer.ItemID > 0)
            HeroSaveData.UnlockHero(offer.ItemID);
    }

    private static void GrantSingleReward(string key, ItemType kind, int amount)
    {
        Log.Info($"[IAPHandler] Granting single reward from key format: {key} itemType={kind} amount={amount}");
        // A kind that has no currency is paid as the same amount of gold, so 5 of it become 5
        // gold.
        if (!GetItemsData.TryGetCurrencyType(kind, out var currency))
        {
            Log.Warning($"[IAPHandler] Cannot convert ItemType.{kind} to CurrencyType, returning Gold");
            currency = CurrencyType.Gold;
        }

        ItemSystem.GetCurrency(currency, amount);
    }

    /// <summary>
    /// A single reward is described by its own kind and amount. With none or several, the row's
    /// content type and amount are used, and a missing offer reads "0".
    /// </summary>
    private static string DescribeAmount(IAPData? offer) => offer?.GetRewards() is [var only]
        ? FormatPrimaryAmountText(only.itemType, GetItemsData.ResolveRewardAmount(only))
        : FormatPrimaryAmountText(offer?.GetContentType() == ContentType.Gems ? ItemType.Gems : ItemType.None, offer?.GetResolvedAmount() ?? 0);

    /// <summary>
    /// Checkout has already written the record when this runs. The screen was found at the click,
    /// so the grant takes the same way even if the popup has closed since.
    /// </summary>
    private void Deliver(IAPData offer, IOfferGrant? screen)
    {
        // The button may be destroyed while the question is open; OrNull then gives null, and the
        // content is granted without a burst.
        if (screen is null)
            GrantPurchaseRewards(offer, this.OrNull()?.Transform);
        else
            screen.GrantOffer(offer);
        OnPurchaseComplete.Invoke();
    }

    /// <summary>
    /// Which offer was taken does not matter; the parameter is there to fit the event.
    /// </summary>
    private void RefreshPriceAfter(IAPData taken) => RefreshPrice();

    private void RefreshPrice()
    {
        // Without an offer or a price the button keeps what it last showed.
        if (GetIAPData() is not { } offer || !offer.TryGetPrice(out var currency, out var price))
            return;

        var canTake = Checkout.CanTake(offer);
        Button.SetAvailabilityColor(canTake);
        // A price appears when the offer can be taken and costs something. Otherwise words do:
        // free when it can be taken, taken when the row is available but used up, and sold out
        // when the row is unavailable.
        if (canTake && price > 0)
            Button.SetCost(currency, price);
        else
            Button.SetCostText(Translate.T(canTake ? "ShopRelated/ShopView_Free" : offer.IsAvailable ? "Shop/Taken" : "ShopRelated/SoldOut"));

        RefreshTimeLimitText(offer);
    }

    private void RefreshTimeLimitText(IAPData offer)
    {
        if (TimeLimitText is null || Screen is not null) // a popup has a countdown of its own
            return;

        // A bundle's countdown goes before the time of a round that was taken. At 0 the text is
        // emptied, so an old time does not linger.
        var seconds = Bundle?.SecondsLeft ?? Checkout.RemainingSeconds(offer);
        TimeLimitText.Text = seconds > 0 ? GameTimeUtlity.SecondToTimeSpanString(seconds) : "";
    }
}
