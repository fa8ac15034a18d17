namespace Velmoor.Game.Gear;

/// <summary>The groups in which a piece opens its affixes as its rarity rises.</summary>
public enum UniqueEquipmentRank
{
    Common = 0,
    Good = 1,
    Rare = 2,
    Epic = 3,
    Legendary = 4,
    Heroic = 5,
}
