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

/// <summary>The ten positions that a hero fills with pieces.</summary>
public static class EquipmentPositions
{
    public static readonly IReadOnlyList<EquipmentPosition> Slots =
    [
        EquipmentPosition.MainHand, EquipmentPosition.Head, EquipmentPosition.Body, EquipmentPosition.Hands, EquipmentPosition.Feet,
        EquipmentPosition.Ring1, EquipmentPosition.Ring2, EquipmentPosition.Necklace, EquipmentPosition.Pet, EquipmentPosition.Mount,
    ];

    /// <summary>What is worn there; None for a position that is no slot.</summary>
    public static EquipmentGroup GetEquipmentGroupForSlot(this EquipmentPosition position) => position switch
    {
        EquipmentPosition.MainHand => EquipmentGroup.Weapon,
        EquipmentPosition.Head => EquipmentGroup.HeadGear,
        EquipmentPosition.Body => EquipmentGroup.Armor,
        EquipmentPosition.Hands => EquipmentGroup.Gloves,
        EquipmentPosition.Feet => EquipmentGroup.Boots,
        EquipmentPosition.Ring1 or EquipmentPosition.Ring2 => EquipmentGroup.Rings,
        EquipmentPosition.Necklace => EquipmentGroup.Amulets,
        EquipmentPosition.Pet => EquipmentGroup.Pets,
        EquipmentPosition.Mount => EquipmentGroup.Mounts,
        _ => EquipmentGroup.None,
    };
}
