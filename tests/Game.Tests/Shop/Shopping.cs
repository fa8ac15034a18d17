/*
 * Drives the shop as a customer would, and works out what the purse should hold afterwards. Enter
 * opens the view, TapOn finds a button by card and name, and Buy joins it with Confirm and
 * CloseRewards into a whole purchase. The waiting helpers return at once when there is nothing to
 * wait for, so tests call them after a tap whether or not it started a show or brought a reward.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Shop.Views;

namespace Velmoor.Game.Tests.Shop;

/// <summary>What a customer does.</summary>
internal static class Shopping
{
    /// <summary>Every coin, key, scroll, material and piece, in one sum.</summary>
    public static long CountGoods() => Enum.GetValues<CurrencyType>().Sum(Wallet.Amount)
        + SaveHandler.GetAll<RawItemSaveData>().Sum(material => material.amount) + SaveHandler.GetAll<UniqueEquipmentSaveData>().Count;

    /// <summary>Without the scrolls, whose kinds are rolled.</summary>
    public static Dictionary<CurrencyType, long> ReadWallet() =>
        Enum.GetValues<CurrencyType>().Where(kind => !CurrencyItem.IsUpgradeMaterialCurrencyType(kind)).ToDictionary(kind => kind, Wallet.Amount);

    /// <summary>What <see cref="ReadWallet"/> should find once the offer is taken.</summary>
    public static Dictionary<CurrencyType, long> WalletAfter(IAPData offer)
    {
        var wallet = ReadWallet();
        offer.TryGetPrice(out var currency, out var price);
        // ReadWallet leaves out the upgrade materials, so an offer priced in one of those would
        // throw here.
        wallet[currency] -= price;
        foreach (var item in offer.GetRewards())
        {
            // Pieces, skills and raw materials are no currency, and upgrade materials are missing
            // from the wallet, so both are passed over.
            if (GetItemsData.TryGetCurrencyType(item.itemType, out var kind) && wallet.ContainsKey(kind))
                wallet[kind] += item.value;
        }

        return wallet;
    }

    /// <summary>
    /// Without a page the shop stays on the one it opens with. A tutorial panel still on screen is
    /// closed first.
    /// </summary>
    public static ShopView Enter(this GameHost game, ShopView.ShopPageId? page = null)
    {
        Scene.Find<TutorialPanel>()?.Close();
        var shop = ShopView.Open()!;
        if (page is not null)
            shop.Tabs.Choose((int)page);
        game.Run(0.4f);
        return shop;
    }

    /// <summary>Scrolls to a button of a card, and taps it.</summary>
    public static void TapOn(this GameHost game, string card, string button)
    {
        var boxes = game.Get<ShopView>().Object.FindAllInChildren<Box>();
        // Single makes the lookup a check too: a card or button that is missing, or there twice,
        // throws.
        var box = boxes.Single(box => box.Object.Name == card).Object.FindAllInChildren<Button>().Single(found => found.Object.Name == button).Box;
        // A card further down the list has to be scrolled into sight before it can be tapped.
        box.FindInParents<ScrollView>()!.Reveal(box);
        game.Step();
        var path = button;
        // Climbs from the button towards the card and puts each parent's name in front, so Buy
        // becomes Row/Buy and then Card/Row/Buy. The full path tells this button from those of the
        // same name on other cards.
        for (var at = box.Object.Parent!; !path.StartsWith(card + "/", StringComparison.Ordinal); at = at.Parent!)
            path = $"{at.Name}/{path}";
        game.Tap(path);
    }

    public static void Buy(this GameHost game, string card, ShopView.ShopPageId? page = null)
    {
        if (page is not null)
            game.Enter(page);
        game.TapOn(card, "Buy");
        game.Confirm();
        Scene.Find<PartyView>()?.CloseView(); // a hero shows himself there
        game.Run(0.3f);
    }

    /// <summary>Says yes to the question that is opening, and looks at what came.</summary>
    public static void Confirm(this GameHost game)
    {
        game.Run(0.2f);
        game.Tap("Buttons/Confirm");
        game.CloseRewards();
    }

    public static void TapPointedAt(this GameHost game, string name)
    {
        // Waits for the hand to reach the named button, so a lesson that points elsewhere fails
        // here. The Enter key then presses it without a position being needed.
        game.RunUntil(() => Scene.Find<SharedButtonTutorialOverlay>()?.PointedAt?.Object.Name == name);
        game.Run(0.4f);
        game.Push(Key.Enter);
    }

    public static void CloseRewards(this GameHost game)
    {
        for (var taps = 0; Scene.Find<GetItemView>() is not null; taps++)
        {
            // Allows 40 pushes, about 16 seconds, before a view that will not close is reported.
            Assert.True(taps < 40, "The reward stays");
            game.Step(0.4f);
            game.Push(Key.Enter);
        }
    }

    public static void SitThroughShow(this GameHost game) => game.RunUntil(() => !RewardVideoManager.Instance!.IsShowingAd);

    /// <summary>Leaves the game lying, until its clock has caught up.</summary>
    public static void Sleep(this GameHost game, TimeSpan time)
    {
        // Aims two seconds short and plays the rest in Pass. An hour from 12:00:00 waits for
        // 12:59:58 and then runs on normally, so that timers ending on the hour go off during
        // ordinary play.
        var until = GameTimerManager.UtcNow + time - TimeSpan.FromSeconds(2);
        game.Step((float)time.TotalSeconds);
        game.RunUntil(() => GameTimerManager.UtcNow >= until);
        game.Pass(2);
    }
}
