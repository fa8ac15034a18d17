using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Tests.Heroes;

public class PartySaveDataTests
{
    [Theory]
    [InlineData(350, 3, 50, 1)]
    [InlineData(100, 2, 0, 1)]
    [InlineData(0, 1, 0, 0)]
    [InlineData(-5, 1, 0, 0)]
    public void Experience_fills_level_after_level(int amount, int level, int left, int events)
    {
        using var game = new GameHost();
        SaveHandler.InitializeInMemory();
        var heard = 0;
        PartySaveData.OnPartySaveChanged += () => heard++;

        PartySaveData.GetPartySaveData().AddExperience(amount);

        var party = PartySaveData.GetPartySaveData();
        Assert.Equal((level, left, events), (party.currentLevel, party.currentExperience, heard));
    }

    [Theory]
    [InlineData(3, 50, 1.5f, 450)]
    [InlineData(1, 30, 2f, 270)]
    [InlineData(1, 0, 0f, 1)]
    [InlineData(1, 0, float.NaN, 0)]
    public void A_reward_in_levels_is_priced_from_where_the_player_stands(int level, int experience, float gain, int price) =>
        Assert.Equal(price, new PartySaveData { currentLevel = level, currentExperience = experience }.GetExperienceForLevelGain(gain));

    [Fact]
    public void A_variant_that_the_player_has_seen_stays()
    {
        using var game = new GameHost();
        SaveHandler.InitializeInMemory();
        var party = PartySaveData.GetPartySaveData();

        party.SetMission1ABTestAssignment("test", "six", 6, revision: 1, assignedAtUnix: 10, validatedAtUnix: 10);
        party.SetMission1ABTestAssignment("test", "six", 6, revision: 1, assignedAtUnix: 20, validatedAtUnix: 20);
        party.LockMission1ABTestExposure(30);
        party.ClearMission1ABTestPrefetch();
        party.MarkMission1ABTestExposureRecorded(40);

        Assert.Equal(
            (Mission1EnrollmentState.ExposedLocked, "six", 10L, 20L, 30L, true),
            (party.Mission1EnrollmentState, party.Mission1ABTestVariantID, party.Mission1ABTestAssignedAtUnix, party.Mission1ABTestValidatedAtUnix,
                party.Mission1ABTestExposedAtUnix, party.Mission1ABTestExposureRecorded));
    }
}
