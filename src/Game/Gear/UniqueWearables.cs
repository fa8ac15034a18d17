using Velmoor.Game.Actors;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear;

/// <summary>Clothes and jewellery: they hang on their wearer and give their affixes.</summary>
public sealed class UniqueWearables : UniqueEquipment
{
    public override void Equip(EquipmentSaveData save, EquipmentDataBase data, GameActor wearer)
    {
        base.Equip(save, data, wearer);
        Object.SetParent(wearer.Object, keepWorldPlacement: false);
    }
}
