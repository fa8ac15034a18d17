/*
 * Checks how supports are rolled: how a range splits into rarity bands, how often each rarity and
 * family comes up, and what a reroll may replace. The statistical tests roll thousands of supports
 * and compare shares with expected percentages, so their tolerances must leave room for chance.
 * Each test takes a fresh pool from the catalog and passes it to a CoreRuneRollService, which
 * changes the rune it rerolls.
 */
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Rolls;

namespace Velmoor.Game.Tests.CoreRunes;

public class RuneRollTests
{
    /// <summary>
    /// The bounds may come in either order, and a range too narrow for five bands is widened
    /// upwards. From 10 to 30 there are 21 values, so the bands hold 4, 4, 4, 4 and 5; 1 to 2 grows
    /// to 1 to 5, one value a band.
    /// </summary>
    [Theory]
    [InlineData(10, 30, "10-13 14-17 18-21 22-25 26-30")]
    [InlineData(7, 1, "1-1 2-2 3-4 5-5 6-7")]
    [InlineData(1, 2, "1-1 2-2 3-3 4-4 5-5")]
    public void A_range_falls_into_five_bands(int min, int max, string bands)
    {
        var candidate = new CoreRuneAffixCandidate { Key = "Any", MinRollPercent = min, MaxRollPercent = max };
        Assert.Equal(bands, string.Join(' ', Enumerable.Range(1, 5).Select(candidate.GetRollRange).Select(band => $"{band.MinValue}-{band.MaxValue}")));
    }

    [Fact]
    public void A_hundred_thousand_supports_follow_their_weights_and_bands()
    {
        const int runes = 20_000;
        using var game = new GameHost();
        var (pool, rolls) = (CoreRuneContentCatalog.CreatePool(), new CoreRuneRollService());
        var all = Enumerable.Range(0, runes).Select(_ => rolls.RollRandomCoreRune(pool, "")).ToList();
        var supports = all.SelectMany(rune => rune.GetSupportAffixes()).ToList();

        // Each of the 24 cores is expected 20,000 / 24 = 833 times, and must come within 130 of
        // that.
        Assert.Equal(24, all.CountBy(rune => rune.GetItemName()).Count(core => Math.Abs(core.Value - runes / 24) < 130));
        Assert.All(supports, affix => Assert.Equal(affix.Rarity, CoreRuneContentCatalog.FindCandidate(affix.Key)!.GetRarityForValue(affix.rolledValue)));
        Assert.All(supports.CountBy(affix => affix.Rarity), rarity =>
            Assert.Equal(new[] { 50, 25, 15, 8, 2 }[rarity.Key - 1], rarity.Value * 100.0 / supports.Count, tolerance: 0.6));
        // Only the first support counts, since the expected share is that of one draw from the
        // full pool: 720 of 1,320, or about 54.5%.
        var ofOwnFamily = all.Count(rune => CoreRuneContentCatalog.FindCandidate(rune.GetSupportAffixes()[0].Key)!.Family == rune.Family);
        Assert.Equal(6 * 120.0 / (6 * 120 + 30 * 20), ofOwnFamily / (double)runes, tolerance: 0.015);
    }

    [Theory]
    [InlineData(2, 40, 27, 18, 11, 4)]
    [InlineData(3, 30, 28, 21, 14, 7)]
    [InlineData(4, 20, 27, 24, 18, 11)]
    [InlineData(5, 10, 23, 27, 23, 17)]
    public void A_finer_rune_rerolls_finer_supports(int tier, params int[] percents)
    {
        using var game = new GameHost();
        var (pool, rolls) = (CoreRuneContentCatalog.CreatePool(), new CoreRuneRollService());
        var rune = rolls.RollRandomCoreRune(pool, "");
        rune.Tier = tier;

        // With nothing locked, 4,000 rerolls of five supports give 20,000 samples, all at the tier
        // set above.
        var supports = Enumerable.Range(0, 4000).SelectMany(_ => rolls.RerollAllUnlockedSupportAffixes(rune, pool)).ToList();

        Assert.All(percents.Index(), row =>
            Assert.Equal(row.Item, supports.Count(affix => affix.Rarity == row.Index + 1) * 100.0 / supports.Count, tolerance: 1.5));
    }

    [Fact]
    public void Rerolls_keep_what_is_locked_and_bring_nothing_back()
    {
        using var game = new GameHost();
        var (pool, rolls) = (CoreRuneContentCatalog.CreatePool(), new CoreRuneRollService());
        var rune = rolls.RollFamilyCoreRune(CoreRuneFamily.Ice, pool, "");
        rune.GetSupportAffixes()[1].isLocked = true;
        for (var i = 0; i < 100; i++)
        {
            // This list must outlive the reroll unchanged, as it is what the result is compared
            // with. The locked support has to be the same object, and the other four need four
            // different keys, none of them among the five held before.
            var before = rune.GetSupportAffixes();
            var rolled = rolls.RerollAllUnlockedSupportAffixes(rune, pool);
            Assert.Same(before[1], rune.GetSupportAffixes()[1]);
            Assert.Equal(4, rolled.Select(affix => affix.Key).Except(before.Select(affix => affix.Key)).Count());
        }
    }
}
