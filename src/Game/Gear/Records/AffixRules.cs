/*
 * Decides which affix rows a piece may carry and turns its saved rolls into stat modifiers.
 * Everything starts from a roll's key, which is resolved to a row in the game data. The preview
 * method checks each roll for availability and then reads the ability of the same key, while the
 * candidate method gathers what the kept rolls occupy and sifts the whole affix table against it.
 */
using QV.GameActors;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear.Records;

/// <summary>Which affixes fit a piece, and what its rolls would add.</summary>
public static class AffixRules
{
    /// <summary>
    /// True means that the row exists and is available; tags are not compared here. A row that
    /// exists but is unavailable gives false without a warning.
    /// </summary>
    public static bool AffixIsAvaiable(string? key, EquipmentDataBase? equipmentData)
    {
        if (string.IsNullOrEmpty(key))
            return Refuse("AffixIsAvaiable called with null or empty key");
        if (equipmentData is null)
            return Refuse("AffixIsAvaiable called with null equipmentData");
        return AffixData.GetAffixDataWithFallback(key, log: true)?.Available ?? Refuse("No EquipmentAffixData found for key: " + key);

        static bool Refuse(string warning)
        {
            Log.Warning(warning);
            return false;
        }
    }

    /// <summary>Whether two lists share a tag. A blank list fits everything.</summary>
    public static bool HaveCrossReferenceTags(string? a, string? b) =>
        string.IsNullOrWhiteSpace(a) || string.IsNullOrWhiteSpace(b)
        || DelimitedStringParser.SplitEntries(a).Intersect(DelimitedStringParser.SplitEntries(b)).Any();

    /// <summary>For previews: adds the stats that the piece's rolls set to two units of the caller's own.</summary>
    public static void GetBuffedDummyCombatUnits(
        EquipmentSaveData saveData, EquipmentDataBase equipmentData, CombatUnit equipmentCombatUnit, CombatUnit heroCombatUnit)
    {
        foreach (var saved in saveData.SavedAffixes.Where(saved => AffixIsAvaiable(saved.Key, equipmentData)))
        {
            if (GameDataManager.Instance.GetGameDataWithKey<AbilityData>(saved.Key!) is not { } ability)
            {
                Log.Error(saved.Key + "IS MISSING");
                continue;
            }

            // The ability's target picks the unit; a roll aimed at anything else is skipped.
            var unit = AbilityData.GetGameActorType(ability.AbilityTarget) switch
            {
                GameActorTarget.AbilityGiver => equipmentCombatUnit,
                GameActorTarget.AbilityReceiver => heroCombatUnit,
                _ => null,
            };
            if (unit is null || AbilityData.GetDynamicFunctionType(ability.AbilityFunction) != AbilityFunction.SetStatModifier)
                continue;
            // The row can't be null here, because the filter above has already resolved the same
            // key.
            var value = RowOf(saved)!.GetRolledMinMaxValue(saved);
            new StatModifier().AttachToCombatUnit(unit, ability.StatTag, value, GameValue.GetCalculationType(ability.CalculationType));
        }
    }

    /// <summary>What the piece could still roll: at most one affix for each stat.</summary>
    /// <param name="excludeAffix">A roll that is about to be replaced. It blocks nothing but its own key.</param>
    public static List<AffixData> GetApplicableExplicAffixes(
        this EquipmentSaveData piece, EquipmentDataBase equipmentData, AffixSave? excludeAffix = null)
    {
        var kept = piece.SavedAffixes.Where(saved => saved != excludeAffix).ToList();
        // Rolls whose row is gone drop out, so they block only their own key.
        var rows = kept.Select(RowOf).OfType<AffixData>().ToList();
        var explicitRows = kept.Where(saved => saved.AffixSaveType == AffixSaveType.Explicit).Select(RowOf).OfType<AffixData>();
        // Every kept roll bars the keys that it blocks, but only explicit ones bar their own
        // family.
        var barredFamilies = SetOf([.. rows.SelectMany(row => row.GetBlockedKeys()), .. explicitRows.Select(row => row.AffixKey)]);
        // Taken from all rolls, including the excluded one, so a replacement can't be the same
        // affix again.
        var usedKeys = SetOf(piece.SavedAffixes.Select(saved => saved.Key));
        var usedStats = SetOf(rows.Select(row => row.StatTag));

        var candidates = new List<AffixData>();
        foreach (var row in GameDataManager.Instance.GetAllGameData<AffixData>() ?? [])
        {
            var fits = row.Available && !string.IsNullOrWhiteSpace(row.EquipmentTags)
                && HaveCrossReferenceTags(equipmentData.EquipmentTags, row.EquipmentTags);
            if (!fits || usedKeys.Contains(row.Key) || barredFamilies.Contains(row.AffixKey.Trim()))
                continue;
            // Add both tests and claims the stat, so it must come after the other checks, or a
            // refused row would use it up. Of two fitting rows for one free stat, the first in
            // table order wins; rows without a stat don't compete.
            if (string.IsNullOrWhiteSpace(row.StatTag) || usedStats.Add(row.StatTag.Trim()))
                candidates.Add(row);
        }

        return candidates;
    }

    private static AffixData? RowOf(AffixSave saved) => AffixData.GetAffixDataWithFallback(saved.Key, log: false);

    /// <summary>
    /// Trimmed and compared without case, so " attack" and "Attack" count as one; blanks are left
    /// out.
    /// </summary>
    private static HashSet<string> SetOf(IEnumerable<string?> names) =>
        new(names.Select(name => name?.Trim() ?? "").Where(name => name.Length > 0), StringComparer.OrdinalIgnoreCase);
}
