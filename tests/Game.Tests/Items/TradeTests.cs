/*
 * Plays trades on the auction boards, from the stored records up to taps in the view. A board
 * belongs to an area and is either of offers or of requests; GetAuctionItems hands out its
 * records, and a Deal joins a record with its table row to pay and receive. DealsOf and Afford
 * prepare most scenes: the first wraps the current board, the second grants a price. The tests
 * then replace boards by refresh, by a new day or by an older save format, and check that a deal
 * is made once, wholly or not at all.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Items.Trade;
using Velmoor.Game.Items.Trade.Records;
using Velmoor.Game.Items.Trade.Requests;
using Velmoor.Game.Items.Trade.Views;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Tests.Items;

public class TradeTests
{
    [Fact]
    public void Every_board_is_full_trades_once_and_is_new_on_the_next_day()
    {
        using var game = MissionScene.Play(20);
        foreach (var area in new[] { "Area0", "NorthernForest", "ClankMarket", "Velmoor_Inside" })
        {
            foreach (var isRequest in new[] { false, true })
            {
                var items = AuctionHouseManager.GetAuctionItems(area, isRequest);
                Assert.Equal(4, items.Count);
                foreach (var deal in items.Select(item => new Deal(item.GetOfferData()!, item)))
                {
                    // Read before the price is granted, so that a single payment brings the count
                    // back to exactly this number.
                    var before = deal.Owned;
                    Afford(deal);
                    // Both attempts run before Owned is read, since tuple elements are evaluated
                    // in order. The second must fail, and must not take the price again.
                    Assert.Equal((true, false, before), (deal.TryMake(), deal.TryMake(), deal.Owned));
                }

                // The time is kept in milliseconds, and 86,400,000 of them are one day. Moving the
                // last refresh back makes the next GetAuctionItems pin up a new board without
                // running the clock.
                AuctionHouseManager.GetOrCreateHouse(area, isRequest).LastRefreshTime -= 86_400_000;
                Assert.All(AuctionHouseManager.GetAuctionItems(area, isRequest), item => Assert.True(AuctionHouseManager.IsOpen(item)));
            }
        }
    }

    [Fact]
    public void A_player_swaps_by_taps_and_an_offer_of_a_replaced_board_is_gone()
    {
        using var game = MissionScene.Play(20);
        LevelManager.Instance!.BuildArea(AreaData.Find("Area0"));
        game.Run(4f);
        var area = AuctionHouseView.GetCurrentAreaKey();
        var deals = DealsOf(isRequest: false);
        // Every deal gets its price in advance, so that the refusal of deals[1] at the end comes
        // from its replaced board and not from an empty purse.
        deals.ForEach(Afford);
        var before = deals[0].Owned;
        var props = LevelManager.Instance.ClonedArea!.Object.FindAllInChildren<MapProp_PopUpUI>();
        props.Single(prop => prop.UIName == nameof(AuctionHouseView)).OnButtonClicked();
        game.Run(0.5f);

        game.Tap("Slot0/Line/Trade");
        game.Run(0.5f);
        game.Tap("Buttons/Confirm");
        game.Run(0.5f);
        Assert.Equal((true, before - deals[0].Row.CostAmount), (deals[0].Record.Purchased, deals[0].Owned));
        Assert.Equal("Ring Scroll x40: yours now.", Toast);
        Assert.Equal(Sprite.None, Scene.FindAll<AuctionPanel>()[0].CostCard.ItemIcon.Sprite); // what was paid is gone

        // Replaces the board at once, while deals still holds the records of the old one.
        AuctionHouseManager.RefreshAuctionHouse(area, isRequest: false);
        Assert.False(deals[1].TryMake());
    }

    [Fact]
    public void A_game_killed_during_a_double_tapped_trade_has_paid_once_and_got_or_neither()
    {
        // Set while the game is prepared and read after all restarts, because the price is known
        // only once the board exists.
        var price = 0;
        var found = KilledGames.During(
            missionID: 20,
            prepare: game =>
            {
                Afford(FirstOffer());
                // The price is granted twice, so that a second payment would find the means and
                // show up in the result.
                Afford(FirstOffer());
                price = FirstOffer().Row.CostAmount;
                OpenBoard(game);
                game.Tap("Slot0/Line/Trade");
                game.Run(0.5f);
            },
            act: game =>
            {
                game.Tap("Buttons/Confirm");
                // The second confirmation calls the handler directly, with no Run after the first,
                // as a fast double tap would.
                game.Get<AuctionPurchaseConfirmationView>().HandlePurchaseClicked();
            },
            look: _ => (FirstOffer().Owned, Scrolls: Wallet.Amount(CurrencyType.RingScroll), FirstOffer().IsOpen));

        var before = found[0];
        // Distinct folds the kills into the different states that were found. Just two may remain:
        // nothing paid with the offer open, or the price gone, 40 scrolls gained and the offer
        // closed. Paid without scrolls would add a third.
        Assert.Equal([(before.Owned, before.Scrolls, true), (before.Owned - price, before.Scrolls + 40, false)], found.Distinct());

        // Looks the offer up anew on each call, because every restarted game has records of its
        // own.
        static Deal FirstOffer() => DealsOf(isRequest: false)[0];
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_open_board_is_pinned_up_anew_at_midnight(bool isRequest)
    {
        // Ten seconds before midnight. The wait below needs about twelve seconds to reach
        // 00:00:02, which is within its limit of fifteen.
        using var game = MissionScene.Play(20, new GameOptions { StartUtc = new DateTime(2030, 3, 5, 23, 59, 50, DateTimeKind.Utc) });
        OpenBoard(game).GetInChildren<TabBar>().Choose(isRequest ? 1 : 0);
        var yesterday = DealsOf(isRequest);
        yesterday.ForEach(Afford);
        // One slot is used up before midnight, so four active buttons afterwards prove that the
        // panels show new deals.
        Assert.True(yesterday[0].TryMake());

        game.RunUntil(() => GameTimerManager.UtcNow is { Day: 6, Second: 2 }, withinSeconds: 15f);

        Assert.Equal([true, true, true, true], Scene.FindAll<AuctionPanel>().Select(panel => panel.PurchaseButton.Object.Active));
        Assert.DoesNotContain(yesterday, deal => deal.IsOpen);
    }

    [Fact]
    public void A_paid_refresh_takes_its_gems_and_replaces_the_board()
    {
        using var game = MissionScene.Play(20);
        Rewards.Give("Gems(100)");
        GameTimerManager.CreateNewGameTimerKey("BoardRefresh_Show"); // with no free refresh left
        OpenBoard(game);
        // The gems are read after the gift, so the difference below is the price of the refresh
        // alone.
        var (before, gems) = (DealsOf(isRequest: false), Wallet.Amount(CurrencyType.Gem));

        game.Tap("Refresh/Pay");

        Assert.Equal(gems - 20, Wallet.Amount(CurrencyType.Gem));
        Assert.DoesNotContain(before, deal => deal.IsOpen);
        // The panels themselves must hold the new deals; a board replaced only in the save would
        // leave closed ones on the screen.
        Assert.Equal(4, Scene.FindAll<AuctionPanel>().Count(panel => panel.Deal.IsOpen));
    }

    /// <summary>
    /// Each case starts with one piece, which is also the price. A trade that works leaves 1 - 1 +
    /// 3 = 3; one that is refused must leave the 1 untouched.
    /// </summary>
    [Theory]
    [InlineData("UniqueEquipment", false, 3)]
    [InlineData("UniqueEquipment", true, 1)] // a favourite is no payment
    [InlineData("Mount", false, 1)] // cannot be granted
    public void Pieces_are_taken_and_given_one_by_one_or_not_at_all(string resultType, bool isFavourite, int piecesAfter)
    {
        using var game = Rewards.NewGame();
        // The key is borrowed from a row of the real table, so that it names a piece that can be
        // granted.
        var key = GameDataManager.Instance.GetAllGameData<AuctionHouseData>()!.First(row => row.Result_ItemType == "UniqueEquipment").Result_ItemKey;
        var row = new AuctionHouseData
        {
            Cost_ItemType = "UniqueEquipment",
            Cost_ItemKey = key,
            CostAmount = 1,
            Result_ItemType = resultType,
            Result_ItemKey = key,
            ResultAmount = 3,
        };
        var deal = new Deal(row, new AuctionItemSaveData { KEY = "offer" });
        // No board made this record, so it has to be stored by hand before the deal is tried.
        SaveHandler.Set(deal.Record);
        Afford(deal);
        // The piece exists only after Afford has granted it, so it cannot be marked any earlier.
        SaveHandler.GetAll<UniqueEquipmentSaveData>()[0].Edit(piece => piece.Favourited = isFavourite);

        deal.TryMake();

        Assert.Equal(piecesAfter, SaveHandler.GetAll<UniqueEquipmentSaveData>().Count);
    }

    [Fact]
    public void Limited_requests_end_with_their_day_or_their_region()
    {
        using var game = MissionScene.Play(20);
        var met = new List<int>();
        // Sixty boards are drawn and completed without running the clock, so all of them fall on
        // one day. A limit that did not hold would let its request turn up more often than the
        // counts below.
        for (var round = 0; round < 60; round++)
        {
            AuctionHouseManager.RefreshAuctionHouse("Area0", isRequest: true);
            foreach (var request in AuctionHouseManager.GetAuctionItems("Area0", isRequest: true))
            {
                // Completing the request is what counts towards its limit; merely drawing it again
                // would test nothing.
                RandomAuctionService.Complete(request);
                Assert.True(request.Purchased);
                met.Add(request.ID);
            }
        }

        Assert.Equal((1, 3), (CountOf("DailyStones"), CountOf("FirstOrders")));

        // A request carries the ID of its table row, which is how the drawn ones are counted by
        // row.
        int CountOf(string key) => met.Count(id => id == GameDataManager.Instance.GetGameDataWithKey<RandomAuctionData>(key)!.ID);
    }

    [Fact]
    public void A_board_from_before_the_rules_on_materials_no_longer_asks_for_what_only_a_boss_drops()
    {
        using var game = MissionScene.Play(20);
        var policy = RandomAuctionService.CreateMaterialPolicy();
        var house = AuctionHouseManager.GetOrCreateHouse("Area0", isRequest: true);
        var request = AuctionHouseManager.GetHouseItems(house.KEY)[0];
        request.CostRawItemKey = GameDataManager.Instance.GetAllGameData<RawItemData>()!.First(row => policy.IsBossMaterial(row.Key)).Key;
        // Version 0 marks the board as made before the present rules. Together with the boss
        // material set above, it makes the request one that may no longer be traded.
        house.MaterialPolicyVersion = 0;
        Assert.False(AuctionHouseManager.IsOpen(request));

        var repaired = AuctionHouseManager.GetAuctionItems("Area0", isRequest: true)[0];

        // The repair keeps the record's key and swaps the material, so the slot stays the same and
        // can be traded again.
        Assert.Equal((request.KEY, true, true),
            (repaired.KEY, policy.IsRegularMaterial(repaired.CostRawItemKey), AuctionHouseManager.IsOpen(repaired)));
        Assert.Equal(RandomAuctionService.MaterialPolicyVersion, house.MaterialPolicyVersion);
    }

    [Theory]
    [InlineData(1, 0)]
    [InlineData(2, 2)]
    public void An_older_save_is_wiped_or_counted_by_region(int version, int finished)
    {
        using var game = Rewards.NewGame();
        var template = GameDataManager.Instance.GetGameDataWithID<RandomAuctionData>(7)!;
        // The version is stored in the same kind of record as the counts, with FinishedCount
        // holding the number.
        SaveHandler.Set(new AuctionItemCompletionSaveData { KEY = "__AuctionSaveVersion", FinishedCount = version });
        SaveHandler.Set(new AuctionItemCompletionSaveData { KEY = "RandomAuction_v2_7_Area0", AuctionHouseDataID = 7, FinishedCount = 2 });

        // The first call reports that it brought the save up to date, the second that nothing was
        // left to do. Counts from version 1 are gone afterwards; the 2 from version 2 stay.
        Assert.Equal((true, false), (TradeSaveFormat.EnsureSaveVersion(), TradeSaveFormat.EnsureSaveVersion()));
        Assert.Equal(finished, RequestLimits.GetRegionProgress(template, "Area0").FinishedCount);
    }

    private static SceneObject OpenBoard(GameHost game)
    {
        var board = UIController.PopupUI(Template.Named(nameof(AuctionHouseView)), UILayers.Screens)!;
        game.Run(0.5f);
        return board;
    }

    private static List<Deal> DealsOf(bool isRequest) =>
        AuctionHouseManager.GetAuctionItems(AuctionHouseView.GetCurrentAreaKey(), isRequest)
            .ConvertAll(item => new Deal(item.GetOfferData()!, item));

    /// <summary>
    /// Grants exactly the deal's own cost, so each call pays for one trade.
    /// </summary>
    private static void Afford(Deal deal) => GetItemHandler.GetItemsFromCodeSilently([deal.Cost]);
}
