using Velmoor.Game.Gear;

namespace Velmoor.Game.Items.Grants;

/// <summary>What chests may hold.</summary>
public static class RandomUniqueEquipmentChestPool
{
    public static bool IsEligible(bool available, EquipmentGroup group, bool includeWeapon) =>
        available && group is not (EquipmentGroup.Pets or EquipmentGroup.Mounts) && (includeWeapon || group != EquipmentGroup.Weapon);
}
