/*
 * Checks the table registry and the local text source from outside: which sets of table keys are
 * accepted, how a text is tested against the row type of its table, and which keys the local
 * source serves. The registry finds a key in any case, as "gatedata" shows, while the local source
 * wants it exact.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Data.Sources;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Tests.Data;

public class GameDataTableRegistryTests
{
    /// <summary>
    /// Without these four, 26 of the 30 keys remain, and that is still a compatible set.
    /// </summary>
    private static readonly string[] Optional = ["RandomAuctionData", "RegionData", "DifficultyData", "TimeLimitedBuffData"];

    [Fact]
    public void A_set_may_lack_some_tables_and_name_one_in_the_older_way()
    {
        var all = GameDataTableRegistry.CreateKeySet();
        Assert.Equal(30, all.Count);
        Assert.Equal(26, GameDataTableRegistry.CreateCompatibleKeySet(all.Except(Optional)).Count);

        // Neither added key is among the 30, so Except leaves exactly these two. The older name
        // takes the place of EquipmentData and leads to the same row type.
        var older = GameDataTableRegistry.CreateCompatibleKeySet([.. all.Except(["EquipmentData"]), "UniqueEquipmentData", "DailyMissionData"]);
        Assert.Equal(["DailyMissionData", "UniqueEquipmentData"], older.Except(all).Order());
        Assert.DoesNotContain("EquipmentData", older);
        Assert.True(GameDataTableRegistry.TryGetRowType("uniqueequipmentdata", out var rowType));
        Assert.Equal(typeof(EquipmentData), rowType);
    }

    [Theory]
    [InlineData("gatedata", "[]", null)]
    [InlineData("BuffData", "[]", "Unknown Game Data table 'BuffData'.")]
    [InlineData("GateData", " ", "Game Data table 'GateData' is empty.")]
    [InlineData("GateData", "null", "Game Data table 'GateData' deserialized to null.")]
    [InlineData("GateData", "{}", "Game Data table 'GateData' is invalid. Expected a list of rows, found StartObject.")]
    public void A_text_is_tested_against_the_rows_of_its_table(string tableKey, string json, string? expected) =>
        Assert.Equal((expected is null, expected), (GameDataTableRegistry.TryValidateTableJson(tableKey, json, out var error), error));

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
