/*
 * Loads the bonuses of equipment sets and selects those of one set, ordered by the number of
 * pieces needed. LoadOptional throws on the first bad row, so a table that loads has passed every
 * check. Set keys are trimmed and compared without case in both methods, so " Wolf" and "wolf" are
 * one set.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear.Tables;

/// <summary>What sets give to those who wear enough of them.</summary>
public static class EquipmentSetAffixTable
{
    public static IReadOnlyList<EquipmentSetAffixData> LoadOptional(GameDataManager store) =>
        store.LoadOptionalGameData<EquipmentSetAffixData>("EquipmentSetAffixData", rows =>
        {
            var ids = new HashSet<int>();
            var keys = new HashSet<string>();
            // The known sets are gathered from the pieces themselves, so EquipmentData has to be
            // in the store before this runs.
            var sets = (store.GetAllGameData<EquipmentData>() ?? [])
                .Select(piece => piece.SetKey.Trim()).ToHashSet(StringComparer.OrdinalIgnoreCase);
            foreach (var row in rows)
            {
                AffixGrantData.Validate(row, store);
                // A blank SetKey is refused here because pieces without a set could put an empty
                // name among the known sets, and the next test would then let it pass.
                if (!ids.Add(row.ID) || !keys.Add(row.Key) || row.RequiredCount < 1 || string.IsNullOrWhiteSpace(row.SetKey))
                    throw new InvalidOperationException($"Invalid equipment set bonus: {row.Key}");
                if (!sets.Contains(row.SetKey.Trim()))
                    throw new InvalidOperationException($"Unknown equipment set: {row.SetKey}");
            }
        });

    /// <summary>All bonuses of a set, from the fewest pieces up.</summary>
    public static EquipmentSetAffixData[] Select(string setKey) => GameDataManager.IsInitialized
        ? [.. (GameDataManager.Instance.GetAllGameData<EquipmentSetAffixData>() ?? [])
            .Where(row => row.SetKey.Trim().Equals(setKey.Trim(), StringComparison.OrdinalIgnoreCase))
            .OrderBy(row => row.RequiredCount).ThenBy(row => row.ID)]
        : [];
}
