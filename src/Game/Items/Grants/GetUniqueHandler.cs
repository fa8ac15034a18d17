namespace Velmoor.Game.Items.Grants;

/// <summary>Gives a piece of equipment when a button or an animation calls it.</summary>
public sealed class GetUniqueHandler : Component
{
    public int UniqueID { get; set; }

    public void GetUnique() => ItemSystem.GetNewUniqueEquipment(UniqueID, tier: 0);
}
