using Velmoor.Game.Gear;

namespace Velmoor.Game.Tests.Gear;

public class EquipmentLevelsTests
{
    [Theory]
    [InlineData(1, 200, 1)]
    [InlineData(5, 1_000, 8)]
    [InlineData(26, 5_500, 30)]
    [InlineData(36, 11_000, 50)]
    [InlineData(46, 22_000, 100)]
    [InlineData(64, 85_000, 200)]
    [InlineData(66, 100_000, 150)] // fewer scrolls than before, on purpose
    [InlineData(85, 390_000, 150)]
    [InlineData(86, 172_000_000, 150)]
    public void The_price_of_a_level_follows_its_band(int toLevel, int gold, int scrolls)
    {
        var needs = EquipmentLevels.GetUpgradeNeeds(EquipmentGroup.Boots, toLevel);
        Assert.Equal((gold, scrolls), (needs.Gold, needs.Material));
    }
}
