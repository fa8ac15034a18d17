using QV.GameActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;

namespace Velmoor.Game.Gear;

/// <summary>A worn piece that gains a group of affixes with each rarity, and gives the plain stat of its kind.</summary>
public class UniqueEquipment : Equipment
{
    private const int NoRankGroup = -1;

    private readonly StatModifier _implicit = new();

    public EquipmentData? UniqueEquipmentData => EquipmentData as EquipmentData;
    public UniqueEquipmentSaveData? UniqueEquipmentSaveData => SaveDataBase as UniqueEquipmentSaveData;

    protected override void OnTeardown()
    {
        ReleaseUniqueBonuses();
        base.OnTeardown();
    }

    public override void Equip(EquipmentSaveData save, EquipmentDataBase data, GameActor wearer)
    {
        base.Equip(save, data, wearer);
        var hasOwnRows = EquipmentAffixTable.HasRows(data);
        for (var rank = 0; rank <= GameValue.ConvertTierToRarityIndex(save.Tier); rank++)
        {
            if (hasOwnRows)
                ApplyNativeUniqueRows(rank, wearer);
            else
                EquipAffixGroup(UniqueEquipmentData?.GetAffixListByRank(rank) ?? [], wearer);
        }

        EquipUniqueImplicits(save, data, wearer);
        FindInChildren<GearLook>(includeInactive: true)?.Rarity = save.GetItemRarity();
    }

    public override void UnEquip()
    {
        ReleaseUniqueBonuses();
        base.UnEquip();
    }

    protected override bool IsGrantedAtOnce(EquipmentAffixData row) => row.AffixIndex == NoRankGroup;

    private void ReleaseUniqueBonuses() => _implicit.RemoveFromCombatUnit();

    private void ApplyNativeUniqueRows(int rank, GameActor wearer) => ApplyAffixRows(wearer, row => row.AffixIndex == rank);

    private void EquipAffixGroup(List<string> affixKeys, GameActor wearer)
    {
        foreach (var key in affixKeys)
            IAffixEquipable.EquipAffix(AffixData.GetAffixDataWithFallback(key, log: true), this, wearer, this, affixSave: null);
    }

    private void EquipUniqueImplicits(EquipmentSaveData save, EquipmentDataBase data, GameActor wearer)
    {
        if (PieceStats.FindImplicit(data, save.Level) is var (tag, amount))
            _implicit.AttachToCombatUnit(wearer.CombatUnit, tag, amount, CalculationType.Additive);
        else
            ReleaseUniqueBonuses();
    }
}
