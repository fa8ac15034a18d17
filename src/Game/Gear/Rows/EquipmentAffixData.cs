using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Gear.Rows;

/// <summary>What one piece of equipment gives, once its tier is high enough.</summary>
[Table("EquipmentAffixData", Kind = TableKind.Local)]
public sealed class EquipmentAffixData : AffixGrantData
{
    [KeyOf(typeof(EquipmentData))]
    public string EquipmentDataKey { get; init; } = "";

    /// <summary>The line of the piece that it stands in.</summary>
    public int AffixIndex { get; init; }

    /// <summary>The lowest tier of the piece at which it counts.</summary>
    public int RequiredTier => AffixIndex switch
    {
        -1 => 0,
        >= 0 and <= (int)UniqueEquipmentRank.Heroic => GameValue.GetLowestTier(AffixIndex),
        _ => throw new InvalidOperationException($"EquipmentAffixData has invalid AffixIndex: {Key}"),
    };

    /// <summary>The ability, buff or skill that is granted; for a stat its tag.</summary>
    public string GetGrantKey() => GetAffixType() == QvAffixType.AbilityGrant || string.IsNullOrWhiteSpace(Value) ? ValueKey : Value;
}
