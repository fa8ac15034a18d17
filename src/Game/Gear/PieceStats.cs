using QV.GameActors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Gear;

/// <summary>What a piece does for whoever wears it, also before somebody does.</summary>
internal static class PieceStats
{
    private const string WeaponDamage = "WeaponDamage";
    private const int LevelsForTier = 3; // what a tier is worth

    /// <summary>For choosing between pieces of one kind.</summary>
    public static float WorthOf(UniqueEquipmentSaveData piece) =>
        piece.Level + LevelsForTier * piece.Tier + (piece.Row!.MinValue + piece.Row.MaxValue) / 100f;

    /// <summary>The weapon damage that the leader would have with this weapon in place of his own.</summary>
    public static CombatUnit OfLeaderWith(EquipmentSaveData piece, EquipmentDataBase row)
    {
        var stats = new CombatUnit();
        if (PartyManager.Instance?.LeaderHeroPlayer is { CombatUnit: not null } leader)
        {
            var stat = leader.GetStat(WeaponDamage);
            stats.AddStat(WeaponDamage, stat.GetBaseValue());
            foreach (var modifier in stat.GetAllModifiers().Except(leader.uniqueWeapon?.Equipped_StatModifiers ?? []))
                Add(modifier.GetValue(), modifier.CalculationType);
        }

        foreach (var (line, roll) in LinesOf(piece, row))
        {
            if (line.GetAffixType() == QvAffixType.StatGrant && KivEquipmentAffixBindings.ReadStat(line, roll) is (WeaponDamage, var amount, var calculation))
                Add(amount, calculation);
        }

        return stats;

        void Add(float amount, CalculationType calculation) => new StatModifier().AttachToCombatUnit(stats, WeaponDamage, amount, calculation);
    }

    /// <summary>The plain stat of its kind; null for a weapon, whose damage is its own.</summary>
    public static (string Tag, int Amount)? FindImplicit(EquipmentDataBase row, int level) => row.GetEquipmentGroup() switch
    {
        EquipmentGroup.Weapon or EquipmentGroup.None => null,
        EquipmentGroup.Amulets => ("Attack", row.MinValue),
        _ => ("MaxHealth", GameValue.GetUniqueEquipmentHealthBoost(level)),
    };

    /// <summary>All that a piece of its tier grants, with its rolls.</summary>
    public static IEnumerable<(EquipmentAffixData Line, AffixSave? Roll)> LinesOf(EquipmentSaveData piece, EquipmentDataBase row)
    {
        foreach (var roll in piece.SavedAffixes)
        {
            foreach (var line in ReadAffix(roll.Key))
                yield return (line, roll);
        }

        foreach (var line in EquipmentAffixTable.Select(row, piece.Tier))
            yield return (line, null);
        if (row is not EquipmentData data || EquipmentAffixTable.HasRows(row))
            yield break;

        for (var rank = 0; rank <= GameValue.ConvertTierToRarityIndex(piece.Tier); rank++)
        {
            foreach (var line in data.GetAffixListByRank(rank).SelectMany(ReadAffix))
                yield return (line, null);
        }
    }

    private static IEnumerable<EquipmentAffixData> ReadAffix(string? key) =>
        AffixData.GetAffixDataWithFallback(key, log: false) is { } affix ? EquipmentAffixData.Project(affix) : [];
}
