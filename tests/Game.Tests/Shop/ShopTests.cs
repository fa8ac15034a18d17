/*
 * Buys, claims and opens what the shop offers and compares wallet, pieces and texts with what the
 * data rows promise. Most tests call Open for a game in mission 9 whose shows end with a reward,
 * set the purse with Own, enter a page and press buttons through the helpers of Shopping. Time
 * limits are tested by letting the game's clock run with Sleep, shows by setting the faults of the
 * hosted ad service before the tap. Two tests need no shop view and start from Rewards.NewGame:
 * the one that counts chest draws and the one that reads reward labels.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;
using Velmoor.Game.Shop;
using Velmoor.Game.Shop.Chests;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Sections;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Items;
using Velmoor.Game.Tests.Missions;
using Velmoor.Services.Ads;
using static Velmoor.Game.Items.CurrencyType;
using static Velmoor.Game.Shop.Views.ShopView.ShopPageId;

namespace Velmoor.Game.Tests.Shop;

public class ShopTests
{
    private static GameDataManager Tables => GameDataManager.Instance;

    [Fact]
    public void Every_offer_on_the_shelves_takes_its_price_once_and_gives_what_it_shows()
    {
        using var game = Open();
        DifficultySystem.RecordWaystone(tier: 0, act: 0, "MillHill", indexInArea: 0);
        var taken = new List<string>();
        foreach (var page in Enum.GetValues<ShopView.ShopPageId>())
        {
            foreach (var card in game.Enter(page).Object.FindAllInChildren<OfferCard>())
            {
                var offer = card.Product.GetIAPData()!;
                offer.TryGetPrice(out var currency, out var price);
                // One more than the price, so that exactly 1 is left after a single charge,
                // whatever the offer costs.
                Own(currency, price + 1);
                var wallet = Shopping.WalletAfter(offer);
                // CountGoods already includes the price just put in the purse, so it is taken off
                // again and the reward amounts are added. With 101 goods, a price of 60 and
                // rewards of 5, the sum must be 46 afterwards.
                var goods = Shopping.CountGoods() - price + offer.GetRewards().Sum(item => item.value);
                if (offer.GetContentType() == ContentType.Hero)
                    goods++; // the weapon that she brings

                game.Buy(card.Object.Name);

                Assert.Equal((offer.Key, 1, goods), (offer.Key, Wallet.Amount(currency), Shopping.CountGoods()));
                Assert.Equal(wallet, Shopping.ReadWallet());
                taken.Add(offer.Key);
            }
        }

        // Guards the loops above: a page that showed no cards would otherwise pass without a
        // single check.
        Assert.Equal(15, taken.Count);
        Assert.NotNull(HeroSaveData.Find(1));
    }

    [Fact]
    public void The_arrows_lead_to_the_other_specials()
    {
        using var game = Open();
        // The purse holds the two prices and no more, so the zero at the end shows that both
        // specials were paid for.
        Own(Gem, 60 + 1200);
        game.Enter(SpecialBundle);
        for (var page = 1; page <= 2; page++)
        {
            // Next comes before the purchase, so the special shown first is passed over and the
            // two after it are bought.
            game.TapOn("ShopMenu (SpecialBundle)", "Next");
            game.Buy("ShopMenu (SpecialBundle)");
        }

        Assert.Equal((0, true), (Wallet.Amount(Gem), Checkout.HasGoldenTicket));
        Assert.NotNull(HeroSaveData.Find(Tables.GetGameDataWithKey<IAPData>("Hero_Oru")!.ItemID));
    }

    /// <summary>
    /// The days lie between two attempts to take the same offer. WarmSoup is still gone after 0.9
    /// days and back after 1.1, while 0.001 days is about 86 seconds, enough for GoldPurse and not
    /// for SundayCart.
    /// </summary>
    [Theory]
    [InlineData("WolfWhistle", 400, false)]
    [InlineData("WarmSoup", 0.9, false)]
    [InlineData("WarmSoup", 1.1, true)]
    [InlineData("SundayCart", 0.001, false)]
    [InlineData("SundayCart", 7, true)]
    [InlineData("KeyRound", 29, false)]
    [InlineData("Tea", 0.9, false)]
    [InlineData("GoldPurse", 0.001, true)]
    public void An_offer_comes_back_only_when_its_row_says_so(string key, double days, bool isBack)
    {
        using var game = Open();
        Own(Gem, 9000);
        Own(Gold, 90_000);
        var grants = 0;

        Take();
        // Writes everything out and reads it back, so the second attempt is decided by what was
        // saved and not by what was still in memory.
        game.Await(SaveHandler.FlushPendingWritesAsync());
        game.Await(SaveHandler.ReloadAllDataAsync());
        game.Sleep(TimeSpan.FromDays(days));
        Take();

        // A refused second attempt leaves the count at 1. The same number shows that the double
        // tap in Take did not grant twice.
        Assert.Equal(isBack ? 2 : 1, grants);

        void Take()
        {
            Checkout.Begin(Tables.GetGameDataWithKey<IAPData>(key)!, () => grants++);
            // Without a question there is nothing to confirm, and grants stays at whatever Begin
            // itself has counted.
            if (Scene.Find<PurchaseConfirmationView>() is not { } question)
                return;
            question.PurchaseButton.OnClick.Invoke();
            question.PurchaseButton.OnClick.Invoke(); // a double tap
            game.Step();
        }
    }

    [Theory]
    [InlineData(14, 3000, 2000)]
    [InlineData(228, 110_000, 75_000)]
    public void Gold_for_gems_and_gems_for_gold_are_worth_the_same_minutes_at_each_level(int level, int purse, int price)
    {
        using var game = Open();
        var party = PartySaveData.GetPartySaveData();
        // The level is stored before the page is entered, because both the purse's content and the
        // price asked below depend on it.
        party.currentLevel = level;
        SaveHandler.Set(party);
        Own(Gem, 20);
        Own(Gold, 0);

        game.Enter(Currency);
        game.Buy("GoldPurse");

        Assert.Equal((0, purse), (Wallet.Amount(Gem), Wallet.Amount(Gold)));
        Assert.True(Tables.GetGameDataWithKey<IAPData>("HoleInThePurse")!.TryGetPrice(out _, out var asked));
        // The two trades keep step as the level rises: 3000 gold given against 2000 asked at level
        // 14, and 110 000 against 75 000 at level 228, about three to two both times.
        Assert.Equal(price, asked);
    }

    [Fact]
    public void The_hamper_is_had_three_times_in_each_week()
    {
        using var game = Open();
        // Enough for both weeks with 240 gems to spare, so it is the weekly limit that ends the
        // loop below and not an empty purse.
        Own(Gem, 600);
        Own(MagicKey, 0);
        game.Enter(SpecialBundle);
        for (var week = 1; week <= 2; week++)
        {
            while (game.Get<WeeklyBundle>().PurchaseButton.Active)
                game.Buy("WeeklyHamper");

            // Three hampers a week at 60 gems, with 2 magic keys in each: 420 gems and 6 keys
            // after the first week, 240 and 12 after the second.
            Assert.Equal((600 - 180 * week, 6 * week), (Wallet.Amount(Gem), Wallet.Amount(MagicKey)));
            Assert.Equal("(3/3)", game.Get<WeeklyBundle>().CounterText.Text);
            Assert.False(Checkout.CanTake(Tables.GetGameDataWithKey<IAPData>("WeeklyHamper")!));
            game.Sleep(TimeSpan.FromDays(7));
            game.Step();
        }
    }

    [Fact]
    public void The_ladder_pays_four_steps_a_day_and_none_for_a_show_that_was_left()
    {
        using var game = Open();
        Own(Gem, 0);
        game.Enter(Currency);

        // These are running totals of gems. The first claim pays 10 without a show, the second is
        // closed early and adds nothing, then three watched shows add 10, 15 and 25, and a sixth
        // claim finds the ladder finished at 60.
        Assert.Equal([10, 10, 20, 35, 60, 60], new[] { false, false, true, true, true, true }.Select(Claim));
        game.Sleep(TimeSpan.FromDays(1));
        // A new day starts the ladder again at its free step, which pays 10 even though the ending
        // is set to ClosedEarly.
        Assert.Equal(70, Claim(watches: false));

        long Claim(bool watches)
        {
            // Set before the tap, since the show that the tap may start takes its ending from
            // here.
            HostedServices.Host.Ads.Faults.Ending = watches ? ClipEnding.Rewarded : ClipEnding.ClosedEarly;
            game.Step(0.7f);
            game.TapOn("DailyGems", "Claim");
            game.SitThroughShow();
            game.CloseRewards();
            return Wallet.Amount(Gem);
        }
    }

    [Theory]
    [InlineData(Currency, "DailyGems", "Claim", Gem, 10)]
    [InlineData(Chest, "BackRoom_Silver", "Show", SilverKey, 1)]
    public void A_show_that_ends_after_midnight_pays_and_leaves_the_new_day_its_own(
        ShopView.ShopPageId page, string card, string button, CurrencyType currency, int prize)
    {
        // Fifteen seconds before midnight, which leaves time to enter the page and take the free
        // step while it is still the 28th.
        using var game = Open(new GameOptions { StartUtc = new DateTime(2026, 7, 28, 23, 59, 45, DateTimeKind.Utc) });
        DifficultySystem.RecordWaystone(tier: 0, act: 1, "Capstead");
        game.Enter(page);
        if (card == "DailyGems")
            Take(); // the first step needs no show
        // Clears what the free step paid, so that both rows count from zero.
        Own(currency, 0);
        game.RunUntil(() => GameTimerManager.UtcNow.Second >= 55, withinSeconds: 15f);
        // Asked for at about 23:59:55, the show starts at about 00:00:04 of the next day. Nine
        // seconds also stay under the ten after which a show that does not start is given up.
        HostedServices.Host.Ads.Faults.StartTakes = TimeSpan.FromSeconds(9);

        // The second Take already belongs to the 29th. In the back room it finds its Show button
        // again because the show that ran past midnight was counted to the day it was asked for.
        Assert.Equal([prize, 2 * prize], new[] { Take(), Take() });
        Assert.Equal(29, GameTimerManager.UtcNow.Day);

        long Take()
        {
            game.TapOn(card, button);
            game.SitThroughShow();
            game.CloseRewards();
            game.Run(0.7f);
            return Wallet.Amount(currency);
        }
    }

    [Theory]
    [InlineData(Chest, "ChestCardBase_EpicChest", "Free")]
    [InlineData(Chest, "BackRoom_Silver", "Show")]
    [InlineData(Currency, "DailyGems", "Claim")]
    [InlineData(SpecialBundle, "WeeklyHamper", "Buy")]
    public void What_was_paid_or_watched_for_comes_though_the_shop_has_closed(ShopView.ShopPageId page, string card, string button)
    {
        using var game = Open();
        DifficultySystem.RecordWaystone(tier: 0, act: 0, "Capstead", indexInArea: 0);
        Own(Gem, 500);
        var shop = game.Enter(page);
        if (card == "DailyGems")
        {
            game.TapOn(card, button); // the first step needs no show
            game.CloseRewards();
            game.Run(0.7f);
        }

        var given = 0;
        GetItemHandler.OnGetItems += (items, _) => given += items.Count;
        // The show needs a second to start and the shop is destroyed about 0.2 seconds after the
        // tap, so the request is still open when the card that made it is gone.
        HostedServices.Host.Ads.Faults.StartTakes = TimeSpan.FromSeconds(1);
        game.TapOn(card, button);
        game.Run(0.2f);
        // For the cards without Buy no question is open, and both sides are null.
        Assert.Equal(button == "Buy" ? 3 : null, Scene.Find<PurchaseConfirmationView>()?.ItemContainer.Children.Count); // the question shows what is in it
        shop.Object.Destroy();
        game.Step();
        // The question must outlive the shop: it is confirmed here after the view that raised it
        // has been destroyed.
        if (button == "Buy")
            game.Tap("Buttons/Confirm");
        game.SitThroughShow();

        Assert.NotEqual(0, given);
    }

    [Theory]
    [InlineData("EpicChest", MagicKey)]
    [InlineData("CommonSkillBook", SilverSkillKey)]
    [InlineData("MagicSkillBook", MagicSkillKey)]
    public void A_card_gives_one_of_its_listed_things_for_its_own_key_and_one_for_a_show(string card, CurrencyType key)
    {
        using var game = Open();
        Own(key, 1);
        game.Enter();
        var drawn = new List<string>();
        // Collects the pool key of what is given, in the same form that BuildEntries uses, so that
        // the two lists can be compared below.
        GetItemHandler.OnGetItems += (items, _) => drawn.AddRange(items.Select(PoolKeyOf));

        foreach (var button in (string[])["Open", "Free"])
        {
            game.TapOn("ChestCardBase_" + card, button);
            game.SitThroughShow();
            game.CloseRewards();
        }

        var listed = ChestPoolEntry.BuildEntries(Tables.GetGameDataWithKey<GetItemsData>(card)!).Select(entry => entry.Key);
        // One key pays for Open and the show pays for Free, so two things come out and the key
        // count stops at zero.
        Assert.Equal((0, 2), (Wallet.Amount(key), drawn.Count));
        Assert.Empty(drawn.Except(listed));
    }

    [Fact]
    public void A_chest_opens_for_a_key_and_every_four_hours_for_a_show()
    {
        using var game = Open();
        Own(SilverKey, 1);
        game.Enter();
        // The game may begin with pieces of its own, so the openings are counted from here.
        var before = SaveHandler.GetAll<UniqueEquipmentSaveData>().Count;

        // Running totals again: Open adds a piece for the key, NoKey adds none, Free adds one for
        // a show, and Wait adds none until four hours have gone by.
        Assert.Equal([1, 1, 2, 2], new[] { "Open", "NoKey", "Free", "Wait" }.Select(Opened));
        game.Sleep(TimeSpan.FromHours(4));
        Assert.Equal(3, Opened("Free"));

        int Opened(string button)
        {
            game.TapOn("ChestCardBase_CommonChest", button);
            game.SitThroughShow();
            game.CloseRewards();
            return SaveHandler.GetAll<UniqueEquipmentSaveData>().Count - before;
        }
    }

    [Fact]
    public void The_back_room_opens_with_its_land_and_its_price_climbs_until_midnight()
    {
        using var game = Open();
        var backRoom = game.Enter().Object.FindAllInChildren<ShopMenuController>().Single(section => section.RequiredAreaKey != "");
        // Checked before the waystone is recorded, to show that the section starts out closed.
        Assert.False(backRoom.Body.Active);
        DifficultySystem.RecordWaystone(tier: 0, act: 1, "Capstead");
        Own(SilverKey, 0);
        Own(Gold, 2030);
        // The shop is already open when the land is reached, so the section gets two seconds to
        // notice it.
        game.Pass(2);

        Assert.EndsWith("630", backRoom.Object.GetInChildren<RewardVideoHandlerWithAdsOrCurrency>().AdsPurchaseButton.Note!.Text); // "then 630"
        // Pairs of keys and gold. The show costs nothing, the first payment takes 630 and the
        // second 730, and the 670 then left does not cover a third, so nothing changes.
        Assert.Equal([(1, 2030), (2, 1400), (3, 670), (3, 670)], new[] { "Show", "Pay", "Pay", "Pay" }.Select(Take));
        game.Sleep(TimeSpan.FromDays(1));
        // After midnight the show is free again and the price is back at 630, which leaves 40 of
        // the 670.
        Assert.Equal([(4, 670), (5, 40)], new[] { "Show", "Pay" }.Select(Take));

        (long, long) Take(string button)
        {
            game.TapOn("BackRoom_Silver", button);
            game.SitThroughShow();
            return (Wallet.Amount(SilverKey), Wallet.Amount(Gold));
        }
    }

    [Fact]
    public void The_header_rolls_up_under_a_drag_and_comes_back_at_the_top()
    {
        using var game = Open();
        var list = game.Enter().Object.FindAllInChildren<ShopHeaderScrollRect>().Single();
        // The full height is kept before the drag, because Decoration.Height shrinks as the header
        // rolls up.
        var height = list.Decoration.Height;

        game.Drag("Chest/List", new Vector2(0f, 200f), seconds: 0.6f);
        // A VerticalPosition of 1 is the top of the list, so anything below it means that the
        // content has moved as well.
        Assert.Equal((list.CollapsedHeight, true), (list.Decoration.Height, list.VerticalPosition < 1f));
        // Longer than the first drag, so that the list is carried back to its top. The second that
        // follows lets it settle before the exact comparison.
        game.Drag("Chest/List", new Vector2(0f, -500f), seconds: 0.4f);
        game.Run(1f);

        Assert.Equal((height, 1f), (list.Decoration.Height, list.VerticalPosition));
    }

    [Fact]
    public void The_wheel_rolls_the_header_up_and_down_too()
    {
        using var game = Open();
        var list = game.Enter().Object.FindAllInChildren<ShopHeaderScrollRect>().Single();
        game.Tap("ChestCardBase_CommonChest/ShopItem_Title"); // the pointer stays there

        // Three notches one way collapse the header, and nine the other way are more than enough
        // to bring the list back to its top.
        foreach (var (notches, isCollapsed) in new[] { (-3f, true), (9f, false) })
        {
            Controls.TurnWheel(new Vector2(0f, notches));
            game.Run(1f);
            Assert.Equal((isCollapsed, isCollapsed), (list.Decoration.Height == list.CollapsedHeight, list.VerticalPosition < 1f));
        }
    }

    [Fact]
    public void A_skill_of_the_books_can_be_looked_at_over_the_shop()
    {
        using var game = Open();
        game.Enter();

        game.TapOn("Previews", "IceBreaker");
        game.Run(0.4f);

        game.Tap("SkillDetailCard/Window/Close"); // fails when it lies below the shop
    }

    [Theory]
    [InlineData("CommonChest")]
    [InlineData("EpicChest")]
    [InlineData("CommonSkillBook")]
    [InlineData("MagicSkillBook")]
    public void The_chances_shown_are_those_of_twenty_thousand_openings(string key)
    {
        const int openings = 20_000;
        using var game = Rewards.NewGame();
        var chest = Tables.GetGameDataWithKey<GetItemsData>(key)!;
        var drawn = new List<string>();
        GetItemHandler.OnGetItems += Count;
        // NoView keeps reward views out of the way, and the draws arrive through the event alone.
        for (var i = 0; i < openings; i++)
            GetItemHandler.GetItemsFromCode(GetItemsData.FetchGetItemList(chest.GetItems), GetItemHandler.NoView);
        GetItemHandler.OnGetItems -= Count;

        var counts = drawn.CountBy(name => name).ToDictionary();
        var entries = ChestPoolEntry.BuildEntries(chest);
        // Every opening has to give one listed thing: a draw under an unlisted key would leave
        // this sum short of 20 000.
        Assert.Equal(openings, entries.Sum(entry => counts.GetValueOrDefault(entry.Key)));
        foreach (var entry in entries)
        {
            var expected = entry.Probability * openings;
            // The margin is a multiple of the square root of the expected count, which is roughly
            // the spread of a rare draw. A probability of 0.05 gives 1000 expected and accepts
            // about 842 to 1190. A thing that was not drawn has no entry in counts and is read as
            // 0.
            Assert.InRange(counts.GetValueOrDefault(entry.Key), expected - 5 * MathF.Sqrt(expected), expected + 6 * MathF.Sqrt(expected));
        }

        void Count(List<GameItem> items, int view) => drawn.AddRange(items.Select(PoolKeyOf));
    }

    [Theory]
    [InlineData("WelcomeBasket", "x2", "Silver Key x2\nCoins x310")]
    [InlineData("Tea", "x15", "")] // a single reward fills every label, and has no summary
    [InlineData("AuntiesLetter", "x0", "Gems x30\nCoins x250")]
    public void Reward_texts_count_what_the_offer_holds(string key, string keys, string summary)
    {
        using var game = Rewards.NewGame();
        var card = new SceneObject("Card");
        var (amount, lines) = (card.AddChild("Amount", new Label()), card.AddChild("Lines", new Label()));

        // Shows the amount of one item type behind its prefix. AuntiesLetter holds no silver key,
        // which gives x0 and not an empty label.
        card.Add(new IAPRewardTextBinder
        {
            IAPDataKey = key,
            ContentTexts = [new() { AmountText = amount, ItemType = ItemType.SilverKey, Prefix = "x" }],
        });
        // The summary keeps the order of Lines and leaves out types that the offer does not hold,
        // so WelcomeBasket has no line for gems. LabelOverride replaces the type's usual name.
        card.Add(new IAPRewardSummaryTextBinder
        {
            IAPDataKey = key,
            SummaryText = lines,
            Lines =
            [
                new() { ItemType = ItemType.SilverKey },
                new() { ItemType = ItemType.Gems },
                new() { ItemType = ItemType.Gold, LabelOverride = "Coins" },
            ],
        });

        // No step runs in between, so the binders must fill their labels as they are added to the
        // card.
        Assert.Equal((keys, summary), (amount.Text, lines.Text));
    }

    /// <summary>
    /// Rebuilds the key of a ChestPoolEntry from the item given: a piece has its row's key and its
    /// tier, as in Sword_Tier2, and a skill has its row's key alone. Another kind of item fails the
    /// cast, and with it the test.
    /// </summary>
    private static string PoolKeyOf(GameItem item) => item is UniqueEquipmentSaveData piece
        ? $"{Tables.GetGameDataWithID<EquipmentData>(piece.ID)!.Key}_Tier{piece.Tier}"
        : Tables.GetGameDataWithID<SkillData>(((SkillSaveData)item).ID)!.Key;

    /// <summary>
    /// Mission 9 is neither of the two that the shop lessons are played in. The rewarded ending is
    /// a starting point, and a test that wants another sets it later.
    /// </summary>
    private static GameHost Open(GameOptions? options = null)
    {
        var game = MissionScene.Play(9, options);
        HostedServices.Host.Ads.Faults.Ending = ClipEnding.Rewarded;
        return game;
    }
}
