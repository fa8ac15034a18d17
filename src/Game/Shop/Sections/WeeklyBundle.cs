using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Sections;

/// <summary>An offer that can be had a few times each week. The card gives the content, so its row holds none.</summary>
public sealed class WeeklyBundle : Component
{
    /// <summary>Of the timer row with the week's limit, and of the record that counts up to it.</summary>
    public required string KEY { get; init; }
    public required GetItemHandler GetItemHandler { get; init; }
    public required SceneObject PurchaseButton { get; init; }
    public required SceneObject PurchasedText { get; init; }
    public required Label CounterText { get; init; }

    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += RefreshUIs;
        RefreshUIs();
    }

    protected override void OnDeactivated() => GameTimerManager.OnTicked -= RefreshUIs;

    public void PurchaseComplete()
    {
        var week = new GameTimerSaveData { KEY = KEY, CountRemain = Checkout.TakenThisWeek(KEY) + 1 };
        week.SetTime(GameTimerManager.LocalTimeTick); // which stores it
        GetItemHandler.GetItemsWithRewardBurst();
        if (this.Exists())
            RefreshUIs();
    }

    public void RefreshUIs()
    {
        var taken = Checkout.TakenThisWeek(KEY);
        var most = GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(KEY)!.MaxCount;
        if (taken == 0)
            SaveHandler.GetWithKey<GameTimerSaveData>(KEY)?.RemoveTimer(); // last week's
        CounterText.Text = $"({taken}/{most})";
        PurchaseButton.Active = taken < most;
        PurchasedText.Active = taken >= most;
    }

    /// <param name="key">Names the offer, its timer and its reward alike.</param>
    internal static void Add(Pane section, string key)
    {
        var (card, _, lines) = OfferCard.AddFrame(section, key, icon: key, rarity: 4);
        var head = lines.Row("Head", alignment: Spot.Left);
        head.Heading("ShopRelated/Offer_" + key, "ShopItem_Title");
        var foot = lines.Row("Foot");
        var reward = RewardStrip.Add(foot, key);
        var place = OfferCard.AddButtonPlace(foot);
        var product = IAPHandler.Add(place, key);
        product.Reward = reward;
        product.OnPurchaseComplete.Wire(card.Object.Add(new WeeklyBundle
        {
            KEY = key,
            GetItemHandler = reward,
            PurchaseButton = product.Object,
            PurchasedText = place.Text("Shop/MoreOnMonday", "Purchased", ShopKit.Name, Palette.FadedInk).Object,
            CounterText = head.Text("", "Counter", color: Palette.FadedInk),
        }).PurchaseComplete);
    }
}
