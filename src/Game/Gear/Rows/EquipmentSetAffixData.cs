using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Gear.Rows;

/// <summary>What a hero gains who wears enough pieces of a set.</summary>
[Table("EquipmentSetAffixData", Kind = TableKind.Local)]
public sealed class EquipmentSetAffixData : AffixGrantData
{
    [Term("Equipments/EquipmentSetName_")]
    public string SetKey { get; init; } = "";

    /// <summary>Pieces.</summary>
    [Within(1)]
    public int RequiredCount { get; init; }
}
