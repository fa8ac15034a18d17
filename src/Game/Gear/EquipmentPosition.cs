namespace Velmoor.Game.Gear;

/// <summary>Where an owned piece is.</summary>
public enum EquipmentPosition
{
    Bag = 0,

    /// <summary>Worn without a slot, as core runes are.</summary>
    Equipped = 1,

    Shop = 2,
    MainHand = 3,
    OffHand = 4,
    Head = 5,
    Body = 6,
    Hands = 7,
    Feet = 8,
    Ring1 = 9,
    Ring2 = 10,
    Necklace = 11,
    Pet = 12,
    Mount = 13,
}
