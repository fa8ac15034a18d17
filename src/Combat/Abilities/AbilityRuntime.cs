using QV.GameActors;

namespace QV.Abilities;

/// <summary>One ability at work: runs its effects as often as its conditions allow, and keeps lasting effects in step.</summary>
public sealed class AbilityRuntime<TContext>
{
    private readonly IReadOnlyList<IAbilityCondition<TContext>?> _conditions;
    private readonly IReadOnlyList<IAbilityEffect<TContext>?> _effects;
    private bool _isStateActive;

    /// <summary>Whom the ability belongs to.</summary>
    public GameActorBase? Owner { get; }

    public AbilityRuntime(
        GameActorBase? owner,
        IReadOnlyList<IAbilityCondition<TContext>?> conditions,
        IReadOnlyList<IAbilityEffect<TContext>?> effects)
    {
        ArgumentNullException.ThrowIfNull(conditions);
        ArgumentNullException.ThrowIfNull(effects);
        Owner = owner;
        _conditions = conditions;
        _effects = effects;
    }

    /// <summary>How often the effects may run: the least that any condition allows, 1 without conditions.</summary>
    public int ConsumeConditions(TContext context)
    {
        var times = _conditions.Count == 0 ? 1 : int.MaxValue;
        for (var i = 0; i < _conditions.Count; i++)
        {
            times = Math.Min(times, _conditions[i]?.Consume(context) ?? 0);
            if (times <= 0)
                return 0; // the others are not asked: asking may use them up
        }

        return times;
    }

    public void Execute(TContext context)
    {
        for (var times = ConsumeConditions(context); times > 0; times--)
        {
            for (var i = 0; i < _effects.Count; i++)
                _effects[i]?.Execute(context);
        }
    }

    /// <summary>Lets lasting effects begin or end with the conditions.</summary>
    public void UpdateStatefulEffects(TContext context)
    {
        if (!HasStatefulEffects())
            return;
        var holds = ConsumeConditions(context) > 0;
        if (holds == _isStateActive)
            return;

        _isStateActive = holds;
        for (var i = 0; i < _effects.Count; i++)
        {
            if (_effects[i] is not { IsStateful: true } effect)
                continue;
            if (holds)
                effect.EnterState(context);
            else
                effect.ExitState(context);
        }
    }

    /// <summary>Drops all effects without ending their state. The next update may begin it again.</summary>
    public void Cleanup()
    {
        for (var i = 0; i < _effects.Count; i++)
            _effects[i]?.CleanupState();
        _isStateActive = false;
    }

    private bool HasStatefulEffects()
    {
        for (var i = 0; i < _effects.Count; i++)
        {
            if (_effects[i] is { IsStateful: true })
                return true;
        }

        return false;
    }
}
