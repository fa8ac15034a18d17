using Velmoor.Game.Attacks;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>What a core waits for, and how often, before it fires its effect.</summary>
internal sealed record EffectRule(string CoreKey, CoreRuneRuntimeTrigger Trigger, string EffectKey)
{
    public int RequiredCount { get; init; } = 1;
    public float CooldownSeconds { get; init; }
    public ElementalType RequiredElement { get; init; }

    /// <summary>The event's own tag, or a status that its target has or died with.</summary>
    public string? RequiredTag { get; init; }

    public string? ExcludedAttackKey { get; init; }
    public bool RequireCritical { get; init; }

    /// <summary>Each target has its own count and cooldown.</summary>
    public bool PerTarget { get; init; }

    /// <summary>It counts the target's stacks, not events, and fires once until they have dropped again.</summary>
    public bool UsesAbsoluteStackCount { get; init; }

    public int ConsumedStacks { get; init; }
    public bool ConsumesAllStatusStacks { get; init; }

    public bool Matches(in CoreRuneTriggerContext context) =>
        context.Trigger == Trigger
        && (RequiredElement == ElementalType.None || RequiredElement == context.ElementalType)
        && (!RequireCritical || context.AttackMessage is { isCritical: true })
        && ExcludedAttackKey?.Equals(context.AttackMessage?.attackData?.Key, StringComparison.OrdinalIgnoreCase) != true
        && (RequiredTag is null || RequiredTag.Equals(context.Tag, StringComparison.OrdinalIgnoreCase)
            || (context.Target is { } target && (target.HasStatus(RequiredTag) || target.HadAbilityOnDeath(RequiredTag))))
        && (!ConsumesAllStatusStacks || context.StackCount >= 1);
}
