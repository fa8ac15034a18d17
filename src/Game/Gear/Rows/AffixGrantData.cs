using QV.Affixes;
using QV.GameActors;
using Velmoor.Game.Data;

namespace Velmoor.Game.Gear.Rows;

/// <summary>Something that a piece, a set or a skill gives to whoever has it.</summary>
public abstract class AffixGrantData : AffixDefinition, IGameData
{
    public string CalculationType { get; init; } = "";

    // A term, and what fills its {0}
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
}
