using Velmoor.Game.Data;
using Velmoor.Game.Data.Sources;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Tests.Data;

public class GameDataTableRegistryTests
{
    private static readonly string[] Optional = ["RandomAuctionData", "RegionData", "DifficultyData", "TimeLimitedBuffData"];

    [Fact]
    public void A_set_may_lack_some_tables_and_name_one_in_the_older_way()
    {
        var all = GameDataTableRegistry.CreateKeySet();
        Assert.Equal(30, all.Count);
        Assert.Equal(26, GameDataTableRegistry.CreateCompatibleKeySet(all.Except(Optional)).Count);

        var older = GameDataTableRegistry.CreateCompatibleKeySet([.. all.Except(["EquipmentData"]), "UniqueEquipmentData", "DailyMissionData"]);
        Assert.Equal(["DailyMissionData", "UniqueEquipmentData"], older.Except(all).Order());
        Assert.DoesNotContain("EquipmentData", older);
        Assert.True(GameDataTableRegistry.TryGetRowType("uniqueequipmentdata", out var rowType));
        Assert.Equal(typeof(EquipmentData), rowType);
    }

    [Theory]
    [InlineData("AreaData", true)]
    [InlineData("BuffData", true)]
    [InlineData("buffdata", false)]
    [InlineData("UniqueEquipmentData", false)]
    [InlineData("../settings/services", false)]
    [InlineData(" ", false)]
    public void The_game_brings_only_its_own_tables(string tableKey, bool expected) =>
        Assert.Equal(expected, new LocalTxtGameDataSource().TryGetText(tableKey, out _));
}
