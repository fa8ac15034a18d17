using QV.Abilities;
using QV.Buffs;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>What the calls of a row mean for one owner. Without an owner it only finds out whether they make sense.</summary>
internal sealed class AbilityPlan(QvAbilityData data, GameActor? owner)
{
    private readonly List<Func<AbilityContext, bool>> _conditions = [];

    public QvAbilityData Data => data;
    public GameActor? Owner => owner;
    public Action? EndGrant { get; init; }

    // Of an ability that belongs to a buff
    public Buff? BoundBuff { get; init; }
    public Action? AddBoundStack { get; init; }
    public int BoundStackCapacity { get; init; }

    public bool OnInit { get; set; }
    public bool OnUpdate { get; set; }
    public List<Trigger> Triggers { get; } = [];
    public AbilityCooldown? Cooldown { get; set; }
    public List<Odometer> Odometers { get; } = [];
    public List<AbilityEffect> Effects { get; } = [];

    /// <summary>The first mistake throws.</summary>
    public AbilityPlan Read()
    {
        Configure(TriggerCalls.Registry, data.GetTriggerCalls(), QvAbilityData.NormalizeTriggerName);
        Configure(ConditionCalls.Registry, data.GetConditionCalls(), QvAbilityData.NormalizeConditionName);
        if (data.GetEffectCalls().SkipLast(1).Any(call => call.Name == "EndAbility"))
            throw new ArgumentException("EndAbility must be the last effect.");
        Configure(EffectCalls.Registry, data.GetEffectCalls(), QvAbilityData.NormalizeEffectName);
        return this;
    }

    public void When(Func<AbilityContext, bool> condition) => _conditions.Add(condition);
    public void Do(Action<AbilityContext> effect) => Effects.Add(new PlainEffect(effect, isStateful: false));

    /// <summary>Those behind one that fails are not asked.</summary>
    public bool ConditionsHold(AbilityContext context)
    {
        foreach (var condition in _conditions)
        {
            if (!condition(context))
                return false;
        }

        return true;
    }

    /// <summary>For what only an ability at work can have, such as its buff.</summary>
    public void RequireWhenBound(bool condition, string fault)
    {
        if (owner is not null && !condition)
            throw new InvalidOperationException(fault);
    }

    private void Configure(AbilityBindingRegistry<AbilityPlan> registry, IReadOnlyList<AbilityCall> calls, Func<string, string> normalize)
    {
        foreach (var call in calls)
        {
            if (!registry.TryConfigure(normalize(call.Name), this, call))
                throw new InvalidOperationException($"Unsupported canonical ability call {call.Name} in {data.Key}");
        }
    }
}
