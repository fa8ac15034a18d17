/*
 * Checks the rules that single trade rows carry, without opening a board. Random requests are
 * asked what they give, what they cost for a material of some rarity and which of them a roll
 * selects. Fixed offers are compared by the signature built from their contents. Only the
 * signature test starts a host and loads a table, because an item key has to be turned into an ID
 * there.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Tests.Items;

public class TradeRowTests
{
    [Theory]
    [InlineData("Gold", 5, true, ItemType.Gold, 0)]
    [InlineData("Rarity2", 1, true, ItemType.RawItem, 2)]
    [InlineData("Rarity2", 0, false, ItemType.None, 0)]
    [InlineData("Rarity0", 1, false, ItemType.None, 0)]
    [InlineData("rarity2", 1, false, ItemType.None, 0)]
    public void A_request_says_what_it_gives(string reward, int amount, bool isRight, ItemType type, int rarity)
    {
        var request = new RandomAuctionData { Reward = reward, RewardAmount = amount };
        // Tuple elements are evaluated from left to right, so TryGetReward has filled both out
        // variables before they are read.
        Assert.Equal((isRight, type, rarity), (request.TryGetReward(out var foundType, out var foundRarity), foundType, foundRarity));
    }

    /// <summary>
    /// The cases fit a budget divided by rarity + 1 and rounded down: 12 / 3 gives 4, and 3 / 4
    /// gives 0. An infinite or missing budget asks for nothing.
    /// </summary>
    [Theory]
    [InlineData(12d, 2, 4)]
    [InlineData(3d, 3, 0)]
    [InlineData(double.PositiveInfinity, 0, 0)]
    [InlineData(null, 0, 0)]
    public void A_request_asks_for_fewer_of_what_is_rare(double? budget, int rarity, int expected) =>
        Assert.Equal(expected, new RandomAuctionData { CostTotalRarity = budget }.GetCostAmount(new RawItemData { Rarity = rarity }));

    /// <summary>
    /// Zero and NaN weights drop out, which leaves 1 for "a" and 3 for "c", 4 in total. A roll of
    /// 0.24 lands at 0.96, still in "a"; 0.26 lands at 1.04, in "c". Both ends of the range must
    /// also find a row.
    /// </summary>
    [Theory]
    [InlineData(0f, "a")]
    [InlineData(0.24f, "a")]
    [InlineData(0.26f, "c")]
    [InlineData(1f, "c")]
    public void Requests_are_drawn_by_weight(float roll, string expected)
    {
        (string Key, float Weight)[] weights = [("none", 0f), ("a", 1f), ("b", float.NaN), ("c", 3f)];
        var requests = weights.Select(entry => new RandomAuctionData { Key = entry.Key, Weight = entry.Weight });
        Assert.Equal(expected, RandomAuctionData.SelectWeighted(requests, roll)!.Key);
    }

    [Fact]
    public void An_offer_is_known_by_what_it_says()
    {
        using var game = new GameHost();
        var tables = new GameDataManager();
        tables.Initialize();
        tables.LoadGameData<RawItemData>("RawItemData");
        var wool = tables.GetGameDataWithKey<RawItemData>("MeadowWool")!.ID;

        // This row names the material directly as its cost type, while the next one says RawItem
        // and gives the material as key. ID and Weight differ too, yet both must count as the same
        // offer.
        var older = new AuctionHouseData
        {
            ID = 1,
            Key = "Offer-Common-Wool",
            Cost_ItemType = "MeadowWool",
            CostAmount = 3,
            Result_ItemType = "Gems",
            ResultAmount = 1,
        };
        var offer = new AuctionHouseData
        {
            ID = 2,
            Key = "Offer-Common-Wool",
            Cost_ItemType = "RawItem",
            Cost_ItemKey = "MeadowWool",
            CostAmount = 3,
            Result_ItemType = "Gems",
            ResultAmount = 1,
            Weight = 9f,
        };

        Assert.Equal((ItemType.RawItem, wool, (int)CurrencyType.Gem), (older.GetCostItemType(), older.GetCostItemID(), older.GetResultItemID()));
        Assert.Equal(older.GetOfferSignatureKey(), offer.GetOfferSignatureKey());
        // A literal pins the start of the signature: if its recipe changed, the two rows above
        // could still agree with each other, but not with this.
        Assert.Equal("55c99165",
            new AuctionHouseData { Key = "Request-Area0-Random", Limited = 2, MustShow = true, Ranking = "S+" }.GetOfferSignatureKey()[..8]);
    }
}
