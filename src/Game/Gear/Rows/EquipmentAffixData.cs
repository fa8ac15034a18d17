using QV.GameActors;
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

    /// <summary>The rolled affix that it was made from; null for a row of the table.</summary>
    internal AffixData? SourceRow { get; private init; }

    /// <summary>What a rolled affix gives, as grants: its stat before its abilities.</summary>
    public static IEnumerable<EquipmentAffixData> Project(AffixData affix)
    {
        var type = affix.GetAffixType();
        if (type is Gear.AffixType.Stat or Gear.AffixType.AbilityAndStat)
            yield return Create(affix, QvAffixType.StatGrant);
        if (type is Gear.AffixType.Spell or Gear.AffixType.Ability or Gear.AffixType.AbilityAndStat)
            yield return Create(affix, QvAffixType.AbilityGrant);
    }

    public static EquipmentAffixData Create(AffixData affix, QvAffixType kind) => new()
    {
        ID = affix.ID,
        Key = affix.Key,
        AffixType = kind.ToString(),
        SourceRow = affix,
        ValueKey = kind == QvAffixType.StatGrant ? affix.StatTag : affix.AbilityKey,
    };

    public override CalculationType GetCalculationType() => SourceRow?.GetCalculationType() ?? base.GetCalculationType();

    /// <summary>The ability, buff or skill that is granted; for a stat its tag.</summary>
    public string GetGrantKey() => GetAffixType() == QvAffixType.AbilityGrant || string.IsNullOrWhiteSpace(Value) ? ValueKey : Value;
}
