using QV.Affixes;
using QV.GameActors;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Rows;

/// <summary>Something that a piece, a set or a skill gives to whoever has it.</summary>
public abstract class AffixGrantData : AffixDefinition, IGameData
{
    public string CalculationType { get; init; } = "";

    // A term, and what fills its {0}
    [Term]
    public string DescriptionKey { get; init; } = "";

    public string DescriptionValue { get; init; } = "";

    public override CalculationType GetCalculationType()
    {
        if (string.IsNullOrWhiteSpace(CalculationType))
            return QV.GameActors.CalculationType.Additive;
        return Enum.TryParse<CalculationType>(CalculationType, out var type) && Enum.IsDefined(type)
            ? type
            : throw new InvalidOperationException($"Affix has invalid CalculationType: {Key}");
    }

    /// <summary>Throws for a grant that nobody can make.</summary>
    public static void Validate(AffixGrantData row, GameDataManager store)
    {
        if (string.IsNullOrWhiteSpace(row.Key))
            throw new InvalidOperationException("Grant requires a Key.");
        switch (row.AffixType)
        {
            case nameof(QvAffixType.StatGrant):
                if (!row.TryGetStatGrant(out _, out _))
                    throw new InvalidOperationException($"Invalid stat grant: {row.Key}");
                row.GetCalculationType();
                break;
            case nameof(QvAffixType.AbilityGrant):
                if (!AbilityTable.HasDefinition(store, row.Value))
                    throw new InvalidOperationException($"Unknown ability: {row.Key}");
                break;
            case nameof(QvAffixType.BuffGrant):
                if (store.GetGameDataWithKey<KivBuffData>(row.Value) is null)
                    throw new InvalidOperationException($"Unknown buff: {row.Key}");
                break;
            default:
                throw new InvalidOperationException($"Unsupported grant type: {row.Key}");
        }
    }

    /// <summary>The line that cards show for it.</summary>
    /// <param name="unit">The stats of the skill or piece that it belongs to.</param>
    /// <param name="owner">Those of the hero who has it.</param>
    public string GetDescription(CombatUnit? unit = null, CombatUnit? owner = null)
    {
        var value = DescriptionValue;
        if (value.Contains("{Value}"))
        {
            if (!TryGetStatGrant(out var tag, out var amount))
                throw new InvalidOperationException($"Description requires an explicit stat value: {Key}");
            value = value.Replace("{Value}", StringConst.GetDisplayNumber(tag, amount));
        }

        return GameDataValue.FillForDisplay(Translate.T(DescriptionKey).FillValue(value), Key, unit, owner);
    }
}
