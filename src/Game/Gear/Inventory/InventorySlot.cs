namespace Velmoor.Game.Gear.Inventory;

/// <summary>A fixed place on a screen of belongings. The screen frees all of them whenever it is drawn anew.</summary>
public sealed class InventorySlot : Component
{
    public bool IsFree { get; private set; } = true;

    public void SetToOccupied() => IsFree = false;

    public void SetToFree() => IsFree = true;
}
