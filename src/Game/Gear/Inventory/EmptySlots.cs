using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>Which of a hero's empty slots something in the bag would fill.</summary>
public static class EmptySlots
{
    private static readonly IReadOnlyList<EquipmentPosition> EquipHintPositions =
    [
        EquipmentPosition.MainHand, EquipmentPosition.Head, EquipmentPosition.Body, EquipmentPosition.Hands, EquipmentPosition.Feet,
        EquipmentPosition.Ring1, EquipmentPosition.Ring2, EquipmentPosition.Necklace, EquipmentPosition.Pet, EquipmentPosition.Mount,
    ];

    public static EquipmentGroup GetEquipmentGroupForSlot(EquipmentPosition position) => position switch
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

    /// <summary>Each piece counts once: one ring lights one of two empty hands.</summary>
    public static List<EquipmentPosition> FindFillable(int heroID)
    {
        if (HeroSaveData.Find(heroID) is not { } hero)
            return [];

        var empty = EquipHintPositions.Except(hero.GetWornUniques().Select(piece => piece.EquipmentPosition)).ToList();
        var fillable = new List<EquipmentPosition>();
        foreach (var piece in SaveHandler.GetAll<UniqueEquipmentSaveData>().Where(piece => !piece.IsWorn))
        {
            var group = piece.Row?.GetEquipmentGroup();
            if (empty.FindIndex(slot => GetEquipmentGroupForSlot(slot) == group) is >= 0 and var at && EquipmentActions.CanWear(piece, heroID))
            {
                fillable.Add(empty[at]);
                empty.RemoveAt(at);
            }
        }

        return fillable;
    }
}
