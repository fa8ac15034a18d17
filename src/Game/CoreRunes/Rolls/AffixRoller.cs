/*
 * Turns a candidate pool into AffixSave records, with each random draw taken from the given
 * ICoreRuneRandom. CoreRuneRollService calls RollCoreCandidate first, because the family of that
 * core sets the weights with which RollSupports then draws the supports. RollSupports works on its
 * own shrinking list of open candidates, so the list in the pool is left unchanged. A lack of
 * candidates ends in an exception instead of a shorter result.
 */
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.Gear;

namespace Velmoor.Game.CoreRunes.Rolls;

/// <summary>Draws single affixes: first the candidate by weight, then a rarity, then a value of that rarity's band.</summary>
internal sealed class AffixRoller(ICoreRuneRandom random)
{
    /// <summary>
    /// Saved for an affix that rolls no value, without asking for a random number.
    /// </summary>
    private const int UnrolledValue = 100;

    /// <param name="family">None for any.</param>
    public CoreRuneAffixCandidate RollCoreCandidate(CoreRuneCandidatePool pool, CoreRuneFamily family) =>
        ChooseWeighted(pool.CoreAffixes.Where(core => family == CoreRuneFamily.None || core.Family == family), static core => core.SameFamilyWeight)
        ?? throw new InvalidOperationException("No eligible core rune affix candidates were found.");

    /// <summary>
    /// A core starts in the band of Normal. CreateMergePreview lifts its value when the rarity
    /// rises.
    /// </summary>
    public AffixSave RollCore(CoreRuneAffixCandidate candidate) =>
        new() { Key = candidate.Key, rolledValue = RollValue(candidate, CoreRuneRarity.Normal), AffixSaveType = AffixSaveType.Runeword };

    /// <summary>No two supports of a rune share a key, an effect or a stat, and none comes back in place of itself.</summary>
    public List<AffixSave> RollSupports(
        CoreRuneCandidatePool pool, CoreRuneFamily family, int runeRarity, int count, IEnumerable<AffixSave> kept, IEnumerable<AffixSave> replaced)
    {
        // FindAll makes a new list, which the removals below may shrink. Replaced affixes are
        // barred by key alone, so another affix with the same stat may take their place.
        var open = pool.SupportAffixes.FindAll(candidate => !replaced.Any(affix => IsSame(affix.Key, candidate.Key)));
        foreach (var affix in kept)
        {
            RemoveItsLike(open, pool.FindSupportAffix(affix.Key)
                ?? throw new InvalidOperationException($"Support affix candidate '{affix.Key}' was not found in the provided pool."));
        }

        var rolled = new List<AffixSave>(count);
        while (rolled.Count < count)
        {
            var chosen = ChooseWeighted(open, candidate => candidate.GetWeightForFamily(family))
                ?? throw new InvalidOperationException("Not enough eligible support affixes remained to satisfy core rune uniqueness rules.");
            rolled.Add(RollSupport(chosen, runeRarity));
            RemoveItsLike(open, chosen);
        }

        return rolled;
    }

    private static void RemoveItsLike(List<CoreRuneAffixCandidate> open, CoreRuneAffixCandidate taken) =>
        open.RemoveAll(other => IsSame(other.Key, taken.Key) || IsSame(other.AffixKey, taken.AffixKey) || IsSame(other.StatTag, taken.StatTag));

    /// <summary>
    /// Blank never equals blank, so candidates without a stat tag do not push each other out.
    /// </summary>
    private static bool IsSame(string? one, string other) =>
        !string.IsNullOrWhiteSpace(one) && one.Equals(other, StringComparison.OrdinalIgnoreCase);

    private AffixSave RollSupport(CoreRuneAffixCandidate candidate, int runeRarity)
    {
        var rarity = candidate.RollsValue ? RollSupportRarity(runeRarity) : CoreRuneRarity.Normal;
        return new AffixSave
        {
            Key = candidate.Key,
            rolledValue = RollValue(candidate, rarity),
            Rarity = rarity,
            UsesPercentSupportCalculation = CoreRuneContentCatalog.UsesPercentSupportCalculation(candidate.StatTag),
            AffixSaveType = AffixSaveType.Explicit,
        };
    }

    private int RollSupportRarity(int runeRarity)
    {
        var draw = random.NextInt(0, 100);
        for (var rarity = CoreRuneRarity.Normal; rarity <= CoreRuneRarity.Legendary; rarity++)
        {
            // With the weights 50, 25, 15, 8 and 2, a draw of 80 falls to 30, 5 and then -10,
            // which picks the third rarity.
            draw -= CoreRuneRollService.GetSupportRarityWeight(runeRarity, rarity);
            if (draw < 0)
                return rarity;
        }

        throw new InvalidOperationException("Core Rune support-affix rarity weights must total 100.");
    }

    private int RollValue(CoreRuneAffixCandidate candidate, int rarity)
    {
        var band = candidate.GetRollRange(rarity);
        // NextInt leaves out its upper bound, so one is added to make MaxValue reachable.
        return candidate.RollsValue ? random.NextInt(band.MinValue, band.MaxValue + 1) : UnrolledValue;
    }

    /// <returns>Null when none has any weight.</returns>
    private CoreRuneAffixCandidate? ChooseWeighted(IEnumerable<CoreRuneAffixCandidate> candidates, Func<CoreRuneAffixCandidate, int> weightOf)
    {
        var eligible = candidates.Where(candidate => weightOf(candidate) > 0).ToList();
        if (eligible.Count == 0)
            return null;

        var draw = random.NextInt(0, eligible.Sum(weightOf));
        // With weights 3 and 5, a draw of 4 leaves 1 after the first and -4 after the second, so
        // the second is taken.
        return eligible.First(candidate => (draw -= weightOf(candidate)) < 0);
    }
}
