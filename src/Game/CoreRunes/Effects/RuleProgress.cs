using Velmoor.Game.Actors;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>
/// How far the effect of one core is from firing, for its wearer or for each target, and the statuses that it has seen on them.
/// The rules of a core share it.
/// </summary>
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
            (state.Count, state.IsLatched) = (rule.UsesAbsoluteStackCount ? 0 : count, false);
            return false;
        }

        if (state.IsLatched)
            return false;
        (state.Count, state.IsLatched) = (0, rule.UsesAbsoluteStackCount);
        state.CooldownEnd = context.Timestamp + rule.CooldownSeconds;
        return true;
    }

    /// <summary>The events counted since it last fired.</summary>
    /// <param name="target">Null for a rule that counts all targets together.</param>
    public int CountOf(GameActor? target) => (target is null ? _ofWearer : Find(target))?.Count ?? 0;

    public int StacksOf(string statusKey, GameActor target) => Find(target)?.StatusStacks.GetValueOrDefault(statusKey) ?? 0;

    public void TrackStatus(string statusKey, GameActor target, int stacks) => Of(target).StatusStacks[statusKey] = stacks;

    public void ForgetStatus(string statusKey, GameActor target)
    {
        if (Find(target) is not { } state)
            return;

        state.StatusStacks.Remove(statusKey);
        state.IsLatched = false;
    }

    /// <summary>A foe that the pool brings back is not found, for its lease has ended.</summary>
    private State? Find(GameActor target)
    {
        foreach (var state in _ofTargets)
        {
            if (state.Target == target)
                return state;
        }

        return null;
    }

    private State Of(GameActor target)
    {
        if (Find(target) is { } known)
            return known;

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
        public Dictionary<string, int> StatusStacks => field ??= new(StringComparer.OrdinalIgnoreCase);
    }
}
