using QV.Affixes;
using QV.GameActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear;

/// <summary>Something that grants affixes and keeps what it takes to undo them: a piece, a skill, a rune, a hero with a set.</summary>
public interface IAffixEquipable
{
    List<AffixHandle> Equipped_AffixHandles { get; }

    /// <summary>By ability key, who holds the ability on its behalf.</summary>
    Dictionary<string, GameActor> Equippped_Abilities { get; }

    List<StatModifier> Equipped_StatModifiers { get; }

    /// <param name="affixSave">The roll; without one the affix gives its least.</param>
    static void EquipAffix(
        AffixData? affixData, GameActor equipment, GameActor? equipmentOwner, IAffixEquipable affixEquipable, AffixSave? affixSave)
    {
        if (affixData is not null && equipmentOwner is not null)
            KivEquipmentAffixBindings.Apply(affixData, equipment, equipmentOwner, affixEquipable, affixSave);
    }

    /// <summary>Takes back all that it has granted, the last first.</summary>
    static void UnEquipAffixes(IAffixEquipable affixEquipable)
    {
        var handles = affixEquipable.Equipped_AffixHandles;
        while (handles is [.., var last])
        {
            handles.RemoveAt(handles.Count - 1);
            last.Dispose();
        }

        foreach (var (key, holder) in affixEquipable.Equippped_Abilities.ToList())
            holder.OrNull()?.RemoveAbility(key);
        foreach (var modifier in affixEquipable.Equipped_StatModifiers)
            modifier.RemoveFromCombatUnit();
        affixEquipable.Equipped_StatModifiers.Clear();
        affixEquipable.Equippped_Abilities.Clear();
    }
}
