/*
 * Joins the core and support tables into one index by key and answers from it. The index is built
 * once, when the class is initialized, and checks every row on the way. Names, descriptions,
 * ranges and rarities are looked up there, so they also work for legacy cores and for families
 * that can't be acquired. CreatePool instead reads the tables directly and filters them by family,
 * without the legacy rows. For saved affixes, the catalog also limits the rolled value and
 * converts it into the form that equipment uses.
 */
using System.Collections.Frozen;
using System.Diagnostics.CodeAnalysis;
using QV.GameActors;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using static Velmoor.Game.CoreRunes.CoreRuneFamily;

namespace Velmoor.Game.CoreRunes.Catalog;

/// <summary>Answers all questions about the affixes of runes. The affixes themselves stand in the two tables beside it.</summary>
public static class CoreRuneContentCatalog
{
    public const string CorePrefix = "CoreRune_";
    public const string SupportPrefix = "CoreRuneSupport_";

    private static readonly CoreRuneFamily[] CraftableFamilies = [Fire, Ice, Poison, Physical, Shadow, Guardian];
    private static readonly string[] PercentStats = ["MaxHealth", "Armor", "SummonHealth"];
    /// <summary>
    /// An invalid row makes this initializer throw, and with it the first use of the class fails,
    /// not just the lookup of that row.
    /// </summary>
    private static readonly FrozenDictionary<string, CoreRuneContentDefinition> DefinitionByKey = IndexByKey();

    /// <summary>Cores, legacy cores and supports.</summary>
    public static IEnumerable<CoreRuneContentDefinition> AllDefinitions =>
        CoreAffixTable.Rows.Concat(CoreAffixTable.LegacyRows).Concat(SupportAffixTable.Rows);

    public static IReadOnlyList<CoreRuneFamily> GetCraftableFamilies() => CraftableFamilies;

    /// <summary>
    /// None passes because an affix without a family belongs to all of them.
    /// </summary>
    public static bool IsFamilyAvailableForAcquisition(CoreRuneFamily family) => family == None || CraftableFamilies.Contains(family);

    public static IReadOnlyList<CoreRuneContentDefinition> GetCoreDefinitions() => CoreAffixTable.Rows;

    public static IReadOnlyList<CoreRuneContentDefinition> GetSupportDefinitions() => SupportAffixTable.Rows;

    /// <summary>The affixes of the families that players can get.</summary>
    public static CoreRuneCandidatePool CreatePool() =>
        new() { CoreAffixes = Available(CoreAffixTable.Rows), SupportAffixes = Available(SupportAffixTable.Rows) };

    /// <summary>
    /// Null is replaced before the lookup, since the dictionary throws on a null key.
    /// </summary>
    public static bool TryGetDefinition(string? key, [NotNullWhen(true)] out CoreRuneContentDefinition? definition) =>
        DefinitionByKey.TryGetValue(key ?? "", out definition);

    public static CoreRuneAffixCandidate? FindCandidate(string? key) => TryGetDefinition(key, out var definition) ? definition.Candidate : null;

    public static bool IsSupportAffixKey(string? key) => key is not null && key.StartsWith(SupportPrefix, StringComparison.OrdinalIgnoreCase);

    /// <summary>A support that was saved without a rarity has that of its value.</summary>
    public static int GetSupportAffixRarity(AffixSave? affix) => affix switch
    {
        not null when CoreRuneRarity.IsValid(affix.Rarity) => affix.Rarity,
        not null when IsSupportAffixKey(affix.Key) && FindCandidate(affix.Key) is { } candidate => candidate.GetRarityForValue(affix.rolledValue),
        _ => CoreRuneRarity.Normal,
    };

    public static string GetDisplayName(string? key) =>
        TryGetDefinition(key, out var definition) ? definition.DisplayName : IsSupportAffixKey(key) ? "Unknown Rune Affix" : "Unknown Core Rune";

    public static string GetDescription(string? key, int rolledValue) => TryGetDefinition(key, out var definition)
        ? string.Format(definition.DescriptionTemplate, ClampRolledValue(definition.Candidate, rolledValue))
        : "Effect details are unavailable.";

    public static int ClampRolledValue(string? key, int rolledValue) =>
        FindCandidate(key) is { } candidate ? ClampRolledValue(candidate, rolledValue) : rolledValue;

    /// <summary>
    /// The limits may stand in either order. Supports may exceed their written maximum, because a
    /// narrow range is widened to five values: one from 10 to 12 reaches 14 at the highest rarity,
    /// and cutting it to 12 would lose that roll. Cores stop at the written maximum.
    /// </summary>
    public static int ClampRolledValue(CoreRuneAffixCandidate candidate, int rolledValue)
    {
        var (min, max) = (candidate.MinRollPercent, candidate.MaxRollPercent);
        var highest = IsSupportAffixKey(candidate.Key) ? candidate.GetEffectiveMaxRollValue() : Math.Max(min, max);
        return Math.Clamp(rolledValue, Math.Min(min, max), highest);
    }

    public static bool UsesPercentSupportCalculation(string statTag) => PercentStats.Contains(statTag, StringComparer.OrdinalIgnoreCase);

    /// <summary>Supports that were rolled before these stats became percentages still add their plain value.</summary>
    public static CalculationType GetSupportCalculationType(AffixSave affix, string statTag) =>
        affix.UsesPercentSupportCalculation && UsesPercentSupportCalculation(statTag) ? CalculationType.PercentIncrease : CalculationType.Additive;

    /// <summary>A copy for granting as an affix of equipment, whose roll is not a value but a place in the row's range.</summary>
    public static AffixSave CreateRuntimeAffixSave(AffixSave saved, AffixData row)
    {
        var copy = saved.Copy();
        // A row with a single value has no range to find a place in, and dividing by its width
        // would fail; the saved roll is then kept, as it is for affixes without a rolled value.
        if (FindCandidate(saved.Key) is { RollsValue: true } candidate && row.MinValue < row.MaxValue)
        {
            // Turns the value into its percentage of the row's range. With a row from 10 to 20, a
            // value of 15 gives 0.5 and so a roll of 50; 10 gives 0, which is raised to 1, the
            // lowest roll. The cast keeps the division from dropping the fraction.
            var share = (ClampRolledValue(candidate, saved.rolledValue) - row.MinValue) / (float)(row.MaxValue - row.MinValue);
            copy.rolledValue = CoreRuneAffixCandidate.ClampToPercent((int)MathF.Ceiling(share * 100f));
        }

        return copy;
    }

    private static List<CoreRuneAffixCandidate> Available(IEnumerable<CoreRuneContentDefinition> rows) =>
        [.. rows.Select(static row => row.Candidate).Where(static candidate => IsFamilyAvailableForAcquisition(candidate.Family))];

    private static FrozenDictionary<string, CoreRuneContentDefinition> IndexByKey()
    {
        var byKey = new Dictionary<string, CoreRuneContentDefinition>(StringComparer.OrdinalIgnoreCase);
        foreach (var definition in AllDefinitions)
        {
            var key = definition.Candidate.Key;
            // The prefix has to fit the table, in exact case, because IsSupportAffixKey tells
            // supports from cores by the key alone.
            if (!key.StartsWith(SupportAffixTable.Rows.Contains(definition) ? SupportPrefix : CorePrefix, StringComparison.Ordinal))
                throw new InvalidOperationException("Invalid core rune catalog entry.");
            // Also catches keys that differ only in case, and a core that stands in both the
            // current and the legacy list.
            if (!byKey.TryAdd(key, definition))
                throw new InvalidOperationException("Duplicate core rune catalog key: " + key);
        }

        // The comparer has to be passed on, or the frozen copy would distinguish upper and lower
        // case.
        return byKey.ToFrozenDictionary(byKey.Comparer);
    }
}

/// <summary>An affix with its English words, which stand in where a term is missing. "{0}" is its value.</summary>
public sealed record CoreRuneContentDefinition(CoreRuneAffixCandidate Candidate, string DisplayName, string DescriptionTemplate);
