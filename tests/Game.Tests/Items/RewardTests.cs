/*
 * Checks how reward text becomes typed items. One test parses a whole list through GetItemsData
 * and compares the items field by field in order; the other splits a key for one kind of reward
 * through IAPData and needs no game host.
 */
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Rows;

namespace Velmoor.Game.Tests.Items;

public class RewardTests
{
    [Fact]
    public void A_reward_is_read_entry_by_entry_and_nonsense_is_left_out()
    {
        using var game = new GameHost();
        game.Expect("Unsupported reward token 'Cheese'");
        game.Expect("Malformed reward entry 'Gems'");

        var items = GetItemsData.FetchGetItemList(
            "Gold(500); Cheese(3); GetEquipment(OldRoot:30:2); GetEquipment(string:7); "
            + "GetSkill(102); Gems; GetHero(Pim); GetLV(1.5); Gold(much); Gold(1.5 min); RandomUpgradeMaterial(2 min); Gems(2 min)");

        // Twelve entries go in and ten come out: Cheese(3) and the bare Gems are dropped, while an
        // unreadable amount such as Gold(much) keeps its place with value 0.
        Assert.Equal(
            [
                (ItemType.Gold, 500, -1, null, 0),
                (ItemType.UniqueEquipment, 2, -1, "OldRoot", 10),
                (ItemType.UniqueEquipment, 1, -1, "7", 0),
                (ItemType.Skills, 1, 102, null, 0),
                (ItemType.Hero, 1, -1, "Pim", 0),
                (ItemType.Experience, 2, -1, GetItemsData.LevelRewardMarker, 0),
                (ItemType.Gold, 0, -1, null, 0),
                (ItemType.Gold, 190, -1, null, 0),
                (ItemType.UpgradeMaterials, 8, -1, null, 0),
                (ItemType.Gems, 0, -1, null, 0),
            ],
            items.Select(item => (item.itemType, item.value, item.itemID, item.itemKey, item.tier)));
        // GetLV(1.5) has the whole number 2 as its value, so the exact fraction is checked here.
        // Index 5 is its place once Cheese(3) has been dropped before it.
        Assert.Equal(1.5f, items[5].levelValue);
    }

    [Theory]
    [InlineData("Single_Gems_50", true, ItemType.Gems, 50)]
    [InlineData("single_coins-200_x", true, ItemType.Gold, 200)]
    [InlineData("Single_Cheese_5", true, ItemType.None, 5)]
    [InlineData("Single_Gold", false, ItemType.None, 0)]
    [InlineData("Double_Gold_5", false, ItemType.None, 0)]
    public void A_key_can_name_a_reward_of_one_kind(string key, bool isReward, ItemType type, int amount)
    {
        // An unknown kind is still a reward: Cheese with 5 gives true, None and 5. A missing
        // amount or another prefix gives false, None and 0.
        Assert.Equal(isReward, IAPData.TryParseSingleRewardKey(key, out var kind, out var count));
        Assert.Equal((type, amount), (kind, count));
    }
}
