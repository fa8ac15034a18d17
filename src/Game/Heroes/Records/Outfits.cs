using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Heroes.Records;

/// <summary>Lets a hero put on what another wears, for that lies in no bag, and cast what he casts.</summary>
public static class Outfits
{
    /// <summary>Whose pieces would fill most of the hero's empty slots; null if nobody's would fill any.</summary>
    public static HeroSaveData? FindLender(HeroSaveData hero) => SaveHandler.GetAll<HeroSaveData>()
        .Where(other => ListWanted(hero, other).Any()).MaxBy(other => ListWanted(hero, other).Count());

    /// <summary>What the hero wears himself he keeps.</summary>
    public static void TakeOver(HeroSaveData hero, HeroSaveData lender) => hero.ApplyEquipmentPreset(
        new HeroEquipmentPreset { EquippedItems = EquipmentPresets.CreateEquipmentPresetEntries([.. hero.GetWornUniques(), .. ListWanted(hero, lender)]) },
        out _);

    /// <summary>For a leader who has no skill yet: the other's first, then the player's best, as far as the leader's weapon can cast them.</summary>
    public static void CopySkills(HeroSaveData leader, HeroSaveData other)
    {
        var weapon = leader.FindWeapon()?.Row;
        List<SkillSaveData> skills =
        [
            .. other.GetEquippedSkills().Union(SaveHandler.GetAll<SkillSaveData>().OrderByDescending(static skill => skill.Level))
                .Where(skill => skill.Row?.EquipmentTypeCanCastThisSkill(weapon) == true)
                .Take(SkillSlots.GetUnlockedSkillSlotCount()),
        ];
        skills.ForEach(skill => skill.SetToEquip(leader.ID, SkillSlots.GetFreeSlotIndex()));
    }

    private static IEnumerable<UniqueEquipmentSaveData> ListWanted(HeroSaveData hero, HeroSaveData lender)
    {
        var taken = hero.GetWornUniques().ConvertAll(piece => piece.EquipmentPosition);
        return lender.GetWornUniques().Where(piece => !taken.Contains(piece.EquipmentPosition) && EquipmentActions.CanWear(piece, hero.ID));
    }
}
