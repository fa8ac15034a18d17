using QV.Buffs;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities.Rows;

/// <summary>
/// A buff of the game. Designers write it in a handier form, which <see cref="Tables.BuffTable"/> translates. Every grant
/// works on a copy, so that nothing of a fight gets into the table.
/// </summary>
[Table("BuffData", Kind = TableKind.Local)]
public sealed class KivBuffData : QvBuffData, IGameData, ICheckedRow
{
    /// <summary>What happens when the time of a stack is over: "RemoveBuff" or "RemoveStack".</summary>
    public string OnDurationExpired { get; init; } = "";

    /// <summary>Every stack is a buff of its own with its own time.</summary>
    public bool IndependentStackTimers { get; init; }

    /// <summary>A stat of the source that lengthens the duration, in milliseconds.</summary>
    public string DurationBonusStatTag { get; init; } = "";

    public bool ScaleDebuffDuration { get; init; }

    /// <summary>The attack that hits with every tick.</summary>
    public string TickAttackKey { get; init; } = "";

    /// <summary>Unset counts as true.</summary>
    public bool? RefreshDurationOnReapply { get; init; }

    /// <summary>The private row whose stacks this buff holds.</summary>
    public string StackBuffKey { get; init; } = "";

    /// <summary>The private row that counts how often this buff was applied.</summary>
    public string ReapplyStackKey { get; init; } = "";

    public bool QueryStacksOnTick { get; init; }
    public bool AppliedStatusStacks { get; init; }
    public bool ShowAfterFirstTick { get; init; }

    /// <summary>Unset shows the count of everything that can stack.</summary>
    public bool? ShowStackCount { get; init; }

    public string StatusEffectPosition { get; init; } = "";
    public bool RestartVisualOnGrant { get; init; }
    public bool VisualOnStackEvent { get; init; }
    public string ValueSuffix { get; init; } = "";

    // Only grants have what follows.
    internal bool HasTicked { get; set; }

    /// <summary>From when the next tick is counted: the last one, or the start of a stack that has a timer of its own.</summary>
    internal float LastTickTime { get; set; } = float.NegativeInfinity;

    /// <summary>Takes one stack away and tells whether some are left.</summary>
    internal Func<bool>? RemoveExpiryStack { get; set; }

    internal Action? AddReapplyStack { get; set; }
    internal Func<QvBuffData>? DisplayStackDefinition { get; set; }
    internal Func<int>? StatusStackCount { get; set; }

    /// <summary>The table's row.</summary>
    internal KivBuffData? AuthoredDefinition { get; private set; }

    internal AffixSave? GrantSave { get; private set; }

    internal BuffValues Values => new(Duration, Value, AnimationSpeedPercent, TickValue, SecondaryValue);
    internal bool RefreshesOnReapply => RefreshDurationOnReapply ?? true;
    internal bool HasExpiryPolicy => OnDurationExpired.Length > 0;
    internal bool IsPeriodic => TickAttackKey.Length > 0 || GetRuntimeEffectType() == "Heal";

    /// <summary>Its effect writes into the row, so each grant needs a copy of its own.</summary>
    internal bool HoldsState => IsPeriodic || StackBuffKey.Length > 0;

    /// <summary>Its stacks run out together, as <see cref="OnDurationExpired"/> says.</summary>
    internal bool SharesTimer => HasExpiryPolicy && !IndependentStackTimers;

    /// <summary>It does nothing over time, has no life of its own and holds no private stacks.</summary>
    internal bool IsPlainAndPermanent =>
        Duration <= 0f && StackBuffKey.Length == 0 && ReapplyStackKey.Length == 0 && !QueryStacksOnTick
        && RuntimeEffectType is "" or Tables.BuffCells.PlainEffect && !Actors.GameActor.IsStandardStatusKey(Key)
        && KivAbilityData.FindForBuff(Key) is null;

    public StatusEffectPosition GetStatusEffectPosition() => Names.ParseExact<StatusEffectPosition>(StatusEffectPosition);

    public string? FindMistake()
    {
        if (Array.Find([Value, TickValue], cell => cell.Length > 0 && !AbilityValueResolver.IsValue(cell)) is { } value)
            return $"Value: found \"{value}\", expected a number, a product or a placeholder";
        if (IconPath.Length > 0 && new IconAttribute().Expect(IconPath) is { } icon)
            return $"IconPath: found \"{IconPath}\", expected {icon}";
        return BuffStartVisualPrefabPath.Length > 0 && new MadeFromAttribute().Expect(BuffStartVisualPrefabPath) is { } template
            ? $"Visuals: found \"{BuffStartVisualPrefabPath}\", expected {template}"
            : null;
    }

    /// <param name="values">Its numbers for this grant; without them those of this row.</param>
    public KivBuffData CopyForGrant(KivBuffData authored, AffixSave? save, BuffValues? values = null)
    {
        var copy = (KivBuffData)CopyWith(values ?? Values);
        copy.TakeStateFrom(null);
        copy.AuthoredDefinition = authored;
        copy.GrantSave = save;
        return copy;
    }

    /// <summary>Takes over what a running effect keeps on its row. Without a row, forgets it.</summary>
    internal void TakeStateFrom(KivBuffData? other)
    {
        HasTicked = other?.HasTicked ?? false;
        LastTickTime = other?.LastTickTime ?? float.NegativeInfinity;
        RemoveExpiryStack = other?.RemoveExpiryStack;
        AddReapplyStack = other?.AddReapplyStack;
        DisplayStackDefinition = other?.DisplayStackDefinition;
        StatusStackCount = other?.StatusStackCount;
    }
}
