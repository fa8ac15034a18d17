/*
 * Grants the bound equipment at tier 0 and then announces one pick-up; without a Bind beforehand
 * it gives nothing and raises no event.
 */
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Items.Drops.Kinds;

/// <summary>A piece of equipment.</summary>
public sealed class DropItem_Unique : DropItem
{
    /// <summary>
    /// Each thread has its own subscribers: a handler added on one thread is not called for
    /// pick-ups on another.
    /// </summary>
    [field: ThreadStatic]
    public static event Action<int>? OnUniquePickUp;

    public EquipmentData? UniqueEquipmentData { get; private set; }

    /// <summary>Comes before <see cref="DropItem.Initialize"/>.</summary>
    public void Bind(EquipmentData uniqueEquipmentData) =>
        (UniqueEquipmentData, Look.IconSprite) = (uniqueEquipmentData, uniqueEquipmentData.GetIcon());

    protected override void Give()
    {
        if (UniqueEquipmentData is null)
            return;

        ItemSystem.GetNewUniqueEquipment(UniqueEquipmentData.ID, tier: 0);
        OnUniquePickUp?.Invoke(1);
    }
}
