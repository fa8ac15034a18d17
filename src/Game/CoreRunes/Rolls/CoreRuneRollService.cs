/*
 * Builds runes and rerolls supports by joining the draws of AffixRoller with the rules of rarity.
 * New runes and merge previews are separate records, while the two reroll methods write into the
 * SavedAffixes of the rune they are given. Methods that take a pool check it before they draw or
 * change anything. CoreRuneTransactionService wraps these calls to take payment and save the
 * result.
 */
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Gear;

namespace Velmoor.Game.CoreRunes.Rolls;

/// <summary>Rolls new runes, new supports and merges. It changes records in memory only, and asks no price.</summary>
public sealed class CoreRuneRollService
{
    /// <summary>A row for each rarity of the rune, a column for each rarity of the support, in percent.</summary>
    private static readonly int[,] SupportRarityWeightsByCoreRuneRarity =
    {
        { 50, 25, 15, 8, 2 },
        { 40, 27, 18, 11, 4 },
        { 30, 28, 21, 14, 7 },
        { 20, 27, 24, 18, 11 },
        { 10, 23, 27, 23, 17 },
    };

    private readonly ICoreRuneRandom _random;
    private readonly AffixRoller _affixes;

    public CoreRuneRollService(ICoreRuneRandom? random = null)
    {
        _random = random ?? new EngineCoreRuneRandom();
        _affixes = new AffixRoller(_random);
    }

    /// <summary>
    /// The rune's rarity is clamped into the table, but an unknown support rarity weighs nothing.
    /// Rarities count from 1, hence the minus one.
    /// </summary>
    public static int GetSupportRarityWeight(int coreRuneRarity, int supportRarity) => CoreRuneRarity.IsValid(supportRarity)
        ? SupportRarityWeightsByCoreRuneRarity[CoreRuneRarity.Clamp(coreRuneRarity) - 1, supportRarity - 1]
        : 0;

    /// <summary>In percent: 80, 65, 50 and 35.</summary>
    public static int GetMergeSuccessRate(int rarity) => rarity is >= CoreRuneRarity.Normal and <= CoreRuneRarity.Epic ? 95 - 15 * rarity : 0;

    public CoreRuneSaveData RollRandomCoreRune(CoreRuneCandidatePool pool, string key) => BuildRune(CoreRuneFamily.None, pool, key);

    public CoreRuneSaveData RollFamilyCoreRune(CoreRuneFamily family, CoreRuneCandidatePool pool, string key) => family == CoreRuneFamily.None
        ? throw new ArgumentException("Family craft requires a concrete rune family.", nameof(family))
        : BuildRune(family, pool, key);

    /// <summary>
    /// At 80 percent the draws 0 to 79 succeed. A rarity that cannot merge has the rate 0 and fails
    /// without a draw.
    /// </summary>
    public bool RollMergeSucceeded(int rarity) => GetMergeSuccessRate(rarity) is > 0 and var rate && _random.NextInt(0, 100) < rate;

    /// <summary>A copy of the rune as a merge would leave it: one rarity up, with a core value of that rarity.</summary>
    public CoreRuneSaveData CreateMergePreview(CoreRuneSaveData source, CoreRuneCandidatePool pool)
    {
        Validate(source, pool);
        if (!source.CanIncreaseRarity())
            throw new InvalidOperationException("Legendary core runes cannot be merged further.");

        // Copied, so that the new value does not reach the source.
        var core = source.GetCoreAffix()!.Copy();
        // The catalog helps when the pool does not hold the core. If neither knows it, or it rolls
        // no value, the value stays.
        if ((pool.FindCoreAffix(core.Key) ?? CoreRuneContentCatalog.FindCandidate(core.Key)) is { RollsValue: true } candidate)
        {
            var band = candidate.GetRollRange(source.GetNextRarity());
            // In a band of 10 to 15, an old 7 becomes 10, an old 12 becomes 13 and an old 15
            // stays.
            core.rolledValue = Math.Clamp(core.rolledValue + 1, band.MinValue, band.MaxValue);
        }

        var supports = source.GetSupportAffixes().Select(static affix => affix.Copy());
        // Create takes only these five values. The others are carried over by hand below, so a new
        // field of the record has to be added there to follow the rune.
        var preview = CoreRuneSaveData.Create(source.Family, core, supports, source.IsFamilyLimitedCraft, source.KEY);
        (preview.ID, preview.Level, preview.amount) = (source.ID, source.Level, 1);
        (preview.isNew, preview.BalanceUpdated) = (source.isNew, source.BalanceUpdated);
        (preview.Favourited, preview.EquipmentPosition) = (source.Favourited, source.EquipmentPosition);
        (preview.Rarity, preview.Tier) = (source.GetRarity(), source.GetNextRarity());
        return preview;
    }

    public AffixSave RerollSupportAffix(CoreRuneSaveData rune, CoreRuneCandidatePool pool, int supportIndex)
    {
        Validate(rune, pool);
        // ElementAtOrDefault gives null for a negative index as well as for one past the end.
        var support = rune.GetSupportAffixes().ElementAtOrDefault(supportIndex) ?? throw new ArgumentOutOfRangeException(nameof(supportIndex));
        return support.isLocked
            ? throw new InvalidOperationException("Locked support affixes cannot be rerolled individually.")
            : Replace([support], rune, pool)[0];
    }

    public List<AffixSave> RerollAllUnlockedSupportAffixes(CoreRuneSaveData rune, CoreRuneCandidatePool pool)
    {
        Validate(rune, pool);
        // With every support locked, nothing is rolled and an empty list comes back.
        return Replace(rune.GetSupportAffixes().FindAll(static affix => !affix.isLocked), rune, pool);
    }

    private static void Validate(CoreRuneSaveData rune, CoreRuneCandidatePool pool)
    {
        rune.EnsureValidAffixShape();
        ValidatePool(pool);
    }

    private static void ValidatePool(CoreRuneCandidatePool pool)
    {
        if (pool.CoreAffixes.Count == 0)
            throw new InvalidOperationException("Core rune candidate pool requires at least one core affix candidate.");
        if (pool.SupportAffixes.Count == 0)
            throw new InvalidOperationException("Core rune candidate pool requires support affix candidates.");
    }

    private CoreRuneSaveData BuildRune(CoreRuneFamily family, CoreRuneCandidatePool pool, string key)
    {
        ValidatePool(pool);
        var candidate = _affixes.RollCoreCandidate(pool, family);
        var core = _affixes.RollCore(candidate);
        // The drawn family sets the weights even for a random rune, whose family argument is None.
        var supports = _affixes.RollSupports(pool, candidate.Family, CoreRuneRarity.Normal, CoreRuneSaveData.RequiredSupportAffixCount, [], []);
        return CoreRuneSaveData.Create(candidate.Family, core, supports, isFamilyLimitedCraft: family != CoreRuneFamily.None, key);
    }

    private List<AffixSave> Replace(List<AffixSave> old, CoreRuneSaveData rune, CoreRuneCandidatePool pool)
    {
        // Except is lazy, but RollSupports reads it to the end before the loop below changes
        // SavedAffixes.
        var kept = rune.GetSupportAffixes().Except(old);
        var rolled = _affixes.RollSupports(pool, rune.Family, rune.GetRarity(), old.Count, kept, replaced: old);
        foreach (var (before, after) in old.Zip(rolled))
            rune.SavedAffixes[rune.SavedAffixes.IndexOf(before)] = after;
        // The affixes are already exchanged here. A caller that must undo a failure has to keep
        // the old state, as Reforge does through Remember.
        rune.EnsureValidAffixShape();
        return rolled;
    }
}
