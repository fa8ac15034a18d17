namespace Velmoor.Game.Gear;

/// <summary>What kind of thing a piece is. The kind of a weapon decides how heroes swing it and what they can cast.</summary>
public enum EquipmentType
{
    None = 0,
    Any = 1,
    Bow = 2,
    Sword = 3,
    Hammer = 4,
    Mace = 5,
    GreatSword = 6,
    Wand = 7,
    Staff = 8,
    Helmet = 9,
    WizardHat = 10,
    Shield = 11,
    Robe = 12,
    LightArmor = 13,
    HeavyArmor = 14,
    Pet = 15,
    Mount = 16,
    Boots = 17,
    Rings = 18,
    Amulets = 19,
    Gloves = 20,
    Armor = 21,
    HeadGear = 22,
    Mounts = 23,
}
