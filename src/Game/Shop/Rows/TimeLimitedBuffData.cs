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

    /// <summary>Why the row can't be used, or null.</summary>
    /// <param name="isDuplicate">An earlier row has the same effect.</param>
    public string? FindFault(GameTimerData? timer, bool isDuplicate) => timer switch
    {
        _ when string.IsNullOrWhiteSpace(Key) => "missing Key",
        _ when GetEffect() == TimeLimitedBuffEffect.None => $"unknown EffectType '{EffectType}'",
        _ when isDuplicate => $"duplicate EffectType '{EffectType}'",
        null => $"TimerKey '{TimerKey}' was not found in GameTimerData",
        _ when timer.IsRoutineBased() => $"timer '{TimerKey}' uses RefreshRoutine '{timer.RefreshRoutine}'",
        _ when timer.HasCustomCondition() => $"timer '{TimerKey}' has CustomCondition '{timer.CustomCondition}'",
        _ when timer.GetTimeNeed() < 1 => $"timer '{TimerKey}' has no positive duration",
        _ when !float.IsFinite(Value) || Value < 0f || (Value >= 100f && GetEffect() == TimeLimitedBuffEffect.EnemyRespawnTimeReduction) =>
            $"invalid Value '{Value}'",
        _ => null,
    };
}
