using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Shop.Rows;

/// <summary>A bonus that a show gives for a while.</summary>
[Table("TimeLimitedBuffData", Kind = TableKind.Optional)]
public sealed class TimeLimitedBuffData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";

    [OneOf(typeof(TimeLimitedBuffEffect))]
    public string EffectType { get; init; } = "";

    /// <summary>Added to the hero's stats; for gold and returning foes percent.</summary>
    [Within(0)]
    public float Value { get; init; }

    /// <summary>The timer that says how long it lasts.</summary>
    [KeyOf(typeof(GameTimerData))]
    public string TimerKey { get; init; } = "";

    [Term]
    public string DescriptionTranslationKey { get; init; } = "";

    public TimeLimitedBuffEffect GetEffect()
    {
        if (EffectType.Equals("GoldDropAmountBonus", StringComparison.OrdinalIgnoreCase))
            return TimeLimitedBuffEffect.GoldBonus;
        return Names.Parse<TimeLimitedBuffEffect>(EffectType) is var effect && Enum.IsDefined(effect) ? effect : TimeLimitedBuffEffect.None;
    }
}
