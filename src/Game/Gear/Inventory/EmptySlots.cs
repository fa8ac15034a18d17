using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>Which of a hero's empty slots something in the bag would fill.</summary>
public static class EmptySlots
{
    public static bool Fits(UniqueEquipmentSaveData piece, EquipmentPosition slot, int heroID) =>
        piece.Row?.GetEquipmentGroup() == slot.GetEquipmentGroupForSlot() && EquipmentActions.CanWear(piece, heroID);

    /// <summary>Each piece counts once: one ring lights one of two empty hands.</summary>
    public static List<EquipmentPosition> FindFillable(int heroID)
    {
        if (HeroSaveData.Find(heroID) is not { } hero)
            return [];

        var empty = EquipmentPositions.Slots.Except(hero.GetWornUniques().Select(piece => piece.EquipmentPosition)).ToList();
        var fillable = new List<EquipmentPosition>();
        foreach (var piece in SaveHandler.GetAll<UniqueEquipmentSaveData>().Where(piece => !piece.IsWorn))
        {
            var at = empty.FindIndex(slot => Fits(piece, slot, heroID));
            if (at >= 0)
            {
                fillable.Add(empty[at]);
                empty.RemoveAt(at);
            }
        }

        return fillable;
    }
}
