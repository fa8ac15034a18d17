/*
 * Loads, checks and selects the affix rows that belong to one piece of equipment by its key.
 * LoadOptional validates the whole table against the store that is being filled, so a bad row
 * stops the load with an exception. Later, Select gives the rows that a tier has earned, and
 * TryGetSlotDescriptions gives the texts for a card. Both read the table through RowsOf, which
 * yields nothing until the data manager is initialized. Broken rows are reported through Fail,
 * which names the row's key.
 */
using System.Diagnostics.CodeAnalysis;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Tables;

/// <summary>What single pieces give besides the affixes that they share with others.</summary>
public static class EquipmentAffixTable
{
    /// <summary>
    /// The checks look up equipment, skills, abilities and buffs in the given store, so those
    /// tables must be found there by the time the rows are checked.
    /// </summary>
    public static IReadOnlyList<EquipmentAffixData> LoadOptional(GameDataManager store) =>
        store.LoadOptionalGameData<EquipmentAffixData>("EquipmentAffixData", rows =>
        {
            var ids = new HashSet<int>();
            var keys = new HashSet<string>();
            foreach (var row in rows)
            {
                Validate(row, store);
                // IDs and keys must each be unique on their own: two rows with different IDs but
                // the same Key are refused.
                if (!ids.Add(row.ID) || !keys.Add(row.Key))
                    Fail(row, "duplicate ID or Key");
                if (store.GetGameDataWithKey<EquipmentData>(row.EquipmentDataKey) is null)
                    Fail(row, "unknown EquipmentDataKey " + row.EquipmentDataKey);
            }
        });

    /// <summary>Whether the table names the piece. Then its own affix columns don't count.</summary>
    public static bool HasRows(EquipmentDataBase equipment) => RowsOf(equipment).Any();

    /// <summary>The rows that a piece of this tier grants, line by line. Throws for a skill that has no template.</summary>
    public static List<EquipmentAffixData> Select(EquipmentDataBase equipment, int tier)
    {
        // A tier keeps what lower tiers gave: tier 2 gets the rows that require 0, 1 or 2. The ID
        // settles the order within a line, so the result doesn't depend on the order of the table.
        var rows = RowsOf(equipment).Where(row => tier >= row.RequiredTier).OrderBy(row => row.AffixIndex).ThenBy(row => row.ID).ToList();
        foreach (var row in rows)
        {
            // Checked again, now against the live data. After this a skill grant's key is known to
            // lead to an available skill, and what is left to test is its template.
            Validate(row, GameDataManager.Instance);
            if (row.GetAffixType() == QvAffixType.SkillGrant
                && GameDataManager.Instance.GetGameDataWithKey<SkillData>(row.GetGrantKey()) is { } skill
                && SkillControllerBase.FindTemplate(skill) is null)
                Fail(row, "missing skill prefab/controller " + skill.TemplatePath);
        }

        return rows;
    }

    /// <summary>The texts of one line of a piece's card.</summary>
    /// <returns>False when the piece has neither rows nor a text of its own, so that its affix columns are to be shown.</returns>
    public static bool TryGetSlotDescriptions(EquipmentDataBase equipment, int index, out List<string> descriptions)
    {
        // A negative AffixIndex counts as the first line, so -1 and 0 both show at index 0. Tiers
        // aren't looked at here, so rows of higher tiers are listed too.
        descriptions = RowsOf(equipment)
            .Where(row => Math.Max(0, row.AffixIndex) == index && !string.IsNullOrWhiteSpace(row.DescriptionKey))
            .OrderBy(row => row.ID).Select(row => row.GetDescription()).ToList();
        // True with an empty list means that this line has no text, though the piece does have
        // rows; the caller must not fall back to the affix columns then.
        if (equipment is not EquipmentData piece || string.IsNullOrWhiteSpace(piece.DescriptionKey))
            return HasRows(equipment);

        // The piece's own text comes once, on the first line, after the texts of its rows.
        if (index == 0)
            descriptions.Add(GameDataValue.FillForDisplay(Translate.T(piece.DescriptionKey).FillValue(piece.DescriptionValue), piece.Key));
        return true;
    }

    /// <summary>
    /// Throws at the first rule that a row breaks and returns quietly for a good one. The general
    /// columns come first, since the switch relies on a known type.
    /// </summary>
    public static void Validate(EquipmentAffixData row, GameDataManager store)
    {
        if (string.IsNullOrWhiteSpace(row.Key) || string.IsNullOrWhiteSpace(row.EquipmentDataKey))
            Fail(row, "Key and EquipmentDataKey are required");
        _ = row.RequiredTier; // throws for a line that no piece has
        // TryParse also accepts numbers, so "999" would pass without the IsDefined test.
        if (!Enum.TryParse<QvAffixType>(row.AffixType, out var type) || !Enum.IsDefined(type))
            Fail(row, "unknown AffixType " + row.AffixType);

        var key = row.GetGrantKey();
        switch (type)
        {
            case QvAffixType.SkillGrant:
                // The pattern fails for a skill that isn't found as well as for one that isn't
                // available.
                if (store.GetGameDataWithKey<SkillData>(key) is not { Available: true })
                    Fail(row, "missing or unavailable skill " + key);
                break;
            case QvAffixType.StatGrant:
                if (!row.TryGetStatGrant(out _, out _))
                    Fail(row, "StatGrant requires ValueKey and an integer Value");
                // The result is dropped; the call is made so that a row whose calculation type
                // can't be read may fail here instead of when it is granted.
                row.GetCalculationType();
                break;
            case QvAffixType.AbilityGrant:
                if (!AbilityTable.HasDefinition(store, key))
                    Fail(row, "unknown ability " + key);
                break;
            case QvAffixType.BuffGrant:
                if (store.GetGameDataWithKey<KivBuffData>(key) is null)
                    Fail(row, "unknown native buff " + key);
                break;
            // A type can be a defined enum name and still have no grant here, so it is refused
            // instead of being skipped.
            default:
                Fail(row, "no KIV binding for " + type);
                break;
        }
    }

    /// <summary>
    /// The attribute tells the null analysis that code after a call isn't reached. The compiler's
    /// rules for switch sections ignore it, hence the break after Fail in the default case.
    /// </summary>
    [DoesNotReturn]
    public static void Fail(EquipmentAffixData row, string reason) =>
        throw new InvalidOperationException($"EquipmentAffixData '{row.Key}': {reason}");

    /// <summary>
    /// The filter is lazy, so each caller that walks the result goes through the table again. Keys
    /// are compared with case.
    /// </summary>
    private static IEnumerable<EquipmentAffixData> RowsOf(EquipmentDataBase equipment) => GameDataManager.IsInitialized
        ? (GameDataManager.Instance.GetAllGameData<EquipmentAffixData>() ?? []).Where(row => row.EquipmentDataKey == equipment.Key)
        : [];
}
