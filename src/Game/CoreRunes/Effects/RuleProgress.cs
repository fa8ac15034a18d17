using Velmoor.Game.Actors;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>How far the effect of one core is from firing, for its wearer or for each target. The rules of a core share it.</summary>
internal sealed class RuleProgress
{
    private readonly State _ofWearer = new(null);
    private readonly List<State> _ofTargets = [];

    /// <param name="count">The events or stacks that it has come to.</param>
    /// <returns>Whether the rule fires.</returns>
    public bool Advance(EffectRule rule, in CoreRuneTriggerContext context, out int count)
    {
        var state = rule.PerTarget && context.Target is { } target ? Of(target) : _ofWearer;
        count = rule.UsesAbsoluteStackCount ? context.StackCount : state.Count + 1;
        if (context.Timestamp < state.CooldownEnd)
            return false;

        if (count < rule.RequiredCount)
        {
            (state.Count, state.IsLatched) = (count, false);
            return false;
        }

        if (state.IsLatched)
            return false;
        (state.Count, state.IsLatched) = (0, rule.UsesAbsoluteStackCount);
        state.CooldownEnd = context.Timestamp + rule.CooldownSeconds;
        return true;
    }

    public void Unlatch(GameActor target) => Of(target).IsLatched = false;

    /// <summary>A foe that the pool brings back starts anew, for its lease has ended.</summary>
    private State Of(GameActor target)
    {
        foreach (var state in _ofTargets)
        {
            if (state.Target == target)
                return state;
        }

        _ofTargets.RemoveAll(static state => state.Target is null);
        _ofTargets.Add(new State(target.Lease()));
        return _ofTargets[^1];
    }

    private sealed class State(Lease<GameActor>? lease)
    {
        public GameActor? Target => lease is { } held && held.TryGet(out var target) ? target : null;
        public int Count { get; set; }
        public bool IsLatched { get; set; }
        public float CooldownEnd { get; set; }
    }
}
