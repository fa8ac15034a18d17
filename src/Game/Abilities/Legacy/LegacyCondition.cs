/*
 * Decides whether the condition of an ability's row holds, from the name and value that the
 * constructor reads once off the row. Passes lets Test find the plain answer and then turns it
 * round if the value began with "!". IsDueThisFrame serves the conditions that go by frames, time
 * or distance, for which the clock and the odometer are kept between calls. The hit, the receiver
 * and the actor whose stats are rolled are read from the ability at each call, so they must be set
 * before the question is asked.
 */
using Velmoor.Game.Abilities.Calls;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Legacy;

/// <summary>The condition of a row of the older form. What can't be read or is missing fails, and so passes under a "!".</summary>
internal sealed class LegacyCondition
{
    private readonly Ability _ability;
    private readonly Condition _condition;
    private readonly bool _isNegated;
    private readonly string _value;
    /// <summary>
    /// Null when the value isn't a number. Comparing with null gives false, so a health ratio check
    /// then fails, and passes under a "!".
    /// </summary>
    private readonly float? _number;
    private readonly Odometer _odometer = new();
    private float _lastFiredAt;

    /// <summary>Whom the last count has found.</summary>
    public List<GameActor> CountCheckGameActors { get; private set; } = [];

    /// <summary>It sets the ability off by itself, whatever the trigger is.</summary>
    public bool NeedsFrames => _condition is Condition.DistanceTraveled or Condition.DeltaTime or Condition.OnUpdate;

    /// <summary>Metres or seconds, which rows write in thousandths. They have no opposite.</summary>
    private float? Interval => _isNegated ? null : _number / 1000f;

    public LegacyCondition(Ability ability)
    {
        _ability = ability;
        _condition = AbilityData.GetCondition(ability.abilityData.Condition);
        (_isNegated, _value) = AbilityData.GetConditionValue(ability.abilityData.ConditionValue);
        _number = QvBuffData.TryParseFloat(_value, out var number) ? number : null;
    }

    /// <summary>
    /// A row without a condition passes even if its value starts with "!".
    /// </summary>
    public bool Passes(GameActor? checkTarget) => _condition == Condition.None || Test(checkTarget) != _isNegated;

    public bool IsDueThisFrame(GameActor receiver)
    {
        // With the value 1500 and a last firing at 10 s, due is 11.5 s, and the first call later
        // than that fires. A negated or unreadable value gives no due time, and DeltaTime then
        // ends up false on the next line.
        if (_condition != Condition.DeltaTime || _lastFiredAt + Interval is not { } due || Time.Now <= due)
            return _condition == Condition.OnUpdate || (_condition == Condition.DistanceTraveled && HasWalkedEnough(receiver));

        _lastFiredAt = Time.RecentOrNow(due);
        return true;
    }

    public void RestartDistance()
    {
        if (_ability.abilityReceiver is { } receiver)
            _odometer.Reset(receiver);
    }

    /// <summary>
    /// DeltaTime is true here because only IsDueThisFrame looks at its clock.
    /// </summary>
    private bool Test(GameActor? target) => _condition switch
    {
        Condition.DistanceTraveled => HasWalkedEnough(_ability.abilityReceiver),
        Condition.DeltaTime => true,
        Condition.GameActorHasAbility => DynamicFunctions.Condition_GameActorHasAbility(_value, target),
        Condition.GameActorHasAnyAbility => DynamicFunctions.Condition_GameActorHasAnyAbility(_value, target),
        Condition.GameActorIsElite => DynamicFunctions.Condition_GameActorIsElite(target),
        Condition.RollChance => _number is { } percent && DynamicFunctions.GetRollChance(percent),
        Condition.AttackHasTag => _ability.cachedAttackMessage?.attackData is { } attack && attack.HasTag(_value) && attack.RollProcChance(),
        Condition.GameActorCountCheck => Count(),
        Condition.RollAgainstStats => RollAgainstStats(_ability.startConditionTarget),
        Condition.ExecutionCheck => DynamicFunctions.DoExecutionCheck(_ability.cachedAttackMessage),
        Condition.IsCriticalHit => _ability.cachedAttackMessage is { isCritical: true },
        Condition.GameActorHealthRatioGreaterThan => ConditionCalls.HealthRatioOf(target) > _number,
        Condition.GameActorHealthRatioLessThan => ConditionCalls.HealthRatioOf(target) < _number,
        _ => FailAsUnknown(),
    };

    private bool FailAsUnknown()
    {
        _ability.Trace?.Invoke($"Unknown condition function: {_condition} for ability {_ability.abilityData.ID}");
        return false;
    }

    private bool HasWalkedEnough(GameActor? receiver) => receiver is not null && Interval is { } metres && _odometer.HasPassed(receiver, metres);

    /// <summary>
    /// A count that fails still replaces the list of found actors, while a missing receiver leaves
    /// the earlier list in place.
    /// </summary>
    private bool Count()
    {
        if (_ability.abilityReceiver is not { } receiver)
            return false;

        (var passes, CountCheckGameActors) = DynamicFunctions.GetGameActorCountCheck(DynamicFunctions.SplitInput(_value), receiver);
        return passes;
    }

    /// <summary>
    /// The status check comes first, so a row that applies a standard status rolls for that status
    /// whatever its key is. "StunOnHit" uses the same roll without a status key.
    /// </summary>
    private bool RollAgainstStats(GameActor? actor)
    {
        var row = _ability.abilityData;
        if (AbilityData.GetDynamicFunctionType(row.AbilityFunction) == AbilityFunction.ApplyStatusEffect
            && GameActor.IsStandardStatusKey(row.AbilityFunctionValue))
            return AbilityConditionResolver.RollStatusChance(_value, row.AbilityFunctionValue, actor);
        return row.Key == "StunOnHit"
            ? AbilityConditionResolver.RollStatusChance(_value, statusKey: null, actor)
            : DynamicFunctions.DoRollAgainstStats(_value, actor);
    }
}
