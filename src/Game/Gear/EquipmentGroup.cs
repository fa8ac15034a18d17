namespace Velmoor.Game.Gear;

/// <summary>Where a piece is worn, and what its levels cost.</summary>
public enum EquipmentGroup
{
    None = 0,
    Weapon = 1,
    Rings = 2,
    HeadGear = 3,
    Armor = 4,
    Boots = 5,
    Amulets = 6,
    Gloves = 7,
    Pets = 8,
    Mounts = 9,
}
