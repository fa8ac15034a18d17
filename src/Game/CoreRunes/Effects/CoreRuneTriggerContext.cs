using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>Something that has happened to or through the wearer of a rune.</summary>
public readonly record struct CoreRuneTriggerContext(CoreRuneRuntimeTrigger Trigger, GameActor? Target, AttackMessage? AttackMessage = null)
{
    /// <summary>The key of the attack, the status or the ability.</summary>
    public string? Tag { get; init; } = AttackMessage?.attackData?.Key;

    /// <summary>Who has acted. In a signal it is the wearer where the event names nobody.</summary>
    public GameActor? Source { get; init; } = AttackMessage?.attacker;

    /// <summary>The ability that was used, where it is one of the older kind.</summary>
    public Ability? Ability { get; init; }

    /// <summary>Damage, healing or mana.</summary>
    public int Amount { get; init; } = Math.Max(0, AttackMessage?.damage ?? 0);

    public int StackCount { get; init; }

    /// <summary>The share of his health that a hit leaves the wearer; -1 for other events.</summary>
    public float TargetHealthRatio { get; init; } = -1f;

    public float Timestamp { get; } = Time.Now;
    public ElementalType ElementalType => AttackMessage?.elementalType ?? ElementalType.None;
}

/// <summary>A rule has fired.</summary>
/// <param name="Magnitude">The core's value, in percent.</param>
public sealed record CoreRuneEffectSignal(
    string CoreKey, string EffectKey, int Magnitude, int TriggerCount, int ConsumedStacks, CoreRuneTriggerContext Context);
