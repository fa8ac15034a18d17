using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Actors.Triggers;

/// <summary>Something that must hold for a trigger to succeed.</summary>
public abstract class GameCondition : Component
{
    public abstract bool ConditionPass();
    public virtual string GetMessage() => "";
}

/// <summary>A worn piece has reached a rank.</summary>
public sealed class GameCondition_UniqueEquipmentTierCheck : GameCondition
{
    public UniqueEquipmentRank EquipmentRankNeed { get; set; }
    public required UniqueEquipment Equipment { get; init; }

    public override bool ConditionPass() =>
        Equipment.UniqueEquipmentSaveData is { } save && EquipmentData.IsUnlocked(EquipmentRankNeed, save.Tier);
}
