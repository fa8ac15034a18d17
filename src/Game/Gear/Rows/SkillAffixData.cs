using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Gear.Rows;

/// <summary>What a skill gives to its owner while it is equipped.</summary>
[Table("SkillAffixData", Kind = TableKind.Local)]
public sealed class SkillAffixData : AffixGrantData
{
    [KeyOf(typeof(SkillData))]
    public string SkillDataKey { get; init; } = "";
}
