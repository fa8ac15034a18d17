using System.Diagnostics.CodeAnalysis;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Gear.Tables;

/// <summary>What single pieces give besides the affixes that they share with others.</summary>
public static class EquipmentAffixTable
{
    public static IReadOnlyList<EquipmentAffixData> LoadOptional(GameDataManager store) =>
        store.LoadOptionalGameData<EquipmentAffixData>("EquipmentAffixData", rows =>
        {
            var ids = new HashSet<int>();
            var keys = new HashSet<string>();
            foreach (var row in rows)
            {
                Validate(row, store);
                if (!ids.Add(row.ID) || !keys.Add(row.Key))
                    Fail(row, "duplicate ID or Key");
                if (store.GetGameDataWithKey<EquipmentData>(row.EquipmentDataKey) is null)
                    Fail(row, "unknown EquipmentDataKey " + row.EquipmentDataKey);
            }
        });

    public static void Validate(EquipmentAffixData row, GameDataManager store)
    {
        if (string.IsNullOrWhiteSpace(row.Key) || string.IsNullOrWhiteSpace(row.EquipmentDataKey))
            Fail(row, "Key and EquipmentDataKey are required");
        _ = row.RequiredTier; // throws for a line that no piece has
        if (!Enum.TryParse<QvAffixType>(row.AffixType, out var type) || !Enum.IsDefined(type))
            Fail(row, "unknown AffixType " + row.AffixType);

        var key = row.GetGrantKey();
        switch (type)
        {
            case QvAffixType.SkillGrant:
                if (store.GetGameDataWithKey<SkillData>(key) is not { Available: true })
                    Fail(row, "missing or unavailable skill " + key);
                break;
            case QvAffixType.StatGrant:
                if (!row.TryGetStatGrant(out _, out _))
                    Fail(row, "StatGrant requires ValueKey and an integer Value");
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
            default:
                Fail(row, "no KIV binding for " + type);
                break;
        }
    }

    [DoesNotReturn]
    public static void Fail(EquipmentAffixData row, string reason) =>
        throw new InvalidOperationException($"EquipmentAffixData '{row.Key}': {reason}");
}
