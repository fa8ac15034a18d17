using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>Something that has happened to or through the wearer of a rune.</summary>
public readonly record struct CoreRuneTriggerContext(CoreRuneRuntimeTrigger Trigger, GameActor? Target, AttackMessage? AttackMessage = null)
{
    /// <summary>The key of the attack, the status or the ability.</summary>
    public string? Tag { get; init; } = AttackMessage?.attackData?.Key;

    public int StackCount { get; init; }
    public ElementalType ElementalType => AttackMessage?.elementalType ?? ElementalType.None;
}

/// <summary>A rule has fired.</summary>
/// <param name="Magnitude">The core's value, in percent.</param>
public sealed record CoreRuneEffectSignal(
    string CoreKey, string EffectKey, int Magnitude, int TriggerCount, int ConsumedStacks, CoreRuneTriggerContext Context);
