/*
 * Ties an ability's start and end to the events of one watched actor, through two listeners that
 * get their callbacks in the constructor. A hit passes through AttackMessageCheck, which stores it
 * on the ability, and on to AttackDefenderCheck, which picks the target, tests the condition and
 * starts the ability. Heals skip the condition but respect the cooldown. Each end event leads to
 * EndAbility. Subscribe needs a start condition target or a receiver to be set beforehand.
 */
using Velmoor.Game.Abilities.Calls;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Abilities.Legacy;

/// <summary>Starts and ends an ability of the older form on the events that its row names. Only hits are put to its condition.</summary>
internal sealed class LegacyTriggers
{
    [KeyOf(typeof(KivBuffData))] private const string IgniteEmpower = "OnHit_IgniteEmpowerBuff";

    private readonly Ability _ability;
    private readonly TriggerListener _start;
    private readonly TriggerListener _end;

    private GameActor? Watched => _ability.startConditionTarget ?? _ability.abilityReceiver;
    private bool IsResting => _ability is { HasProcCooldown: true, timeRemain: > 0f };

    public LegacyTriggers(Ability ability)
    {
        _ability = ability;
        // The third callback starts the ability directly, with neither the cooldown nor the
        // condition looked at here.
        _start = new TriggerListener(AttackMessageCheck, AttackDefenderCheck, ability.DoAbilityHandle, OnHealExcludeLifeLeechCheck);
        _end = new TriggerListener(EndOnHit, (_, _) => ability.EndAbility(), ability.EndAbility, _ => ability.EndAbility());
    }

    public void Subscribe()
    {
        if (Watched is not { } actor)
        {
            _ability.Trace?.Invoke($"startConditionTarget is null for ability {_ability.abilityData.ID}");
            return;
        }

        _start.Listen(actor, _ability.abilityData.GetStartTrigger());
        _end.Listen(actor, _ability.abilityData.GetEndTrigger());
    }

    public void Unsubscribe()
    {
        if (Watched is null)
            _ability.Trace?.Invoke($"startConditionTarget is null when unsubscribing for ability {_ability.abilityData.ID}");
        // Stopping takes no actor, so it is done even when the watched one is gone.
        _start.StopListening();
        _end.StopListening();
    }

    private void AttackMessageCheck(AttackMessage? message)
    {
        _ability.Trace?.Invoke($"Attack Message Check for ability {_ability.abilityData.ID}");
        // A null message or one without attack data fails the pattern and ends here too.
        if (IsResting || message?.attackData is not { CanProcAbility: true })
            return;

        _ability.Trace?.Invoke("PROC ABILITY: " + _ability.abilityData.Key);
        // Stored before anything acts, because conditions and functions read the hit from the
        // ability.
        _ability.cachedAttackMessage = message;
        if (_ability is { abilityData.Key: IgniteEmpower, abilityReceiver: { } receiver } && message.defender.Exists())
        {
            message.defender.ApplyStatusEffect("Ignite", receiver, message.defender, message);
            // With a MaxStack of 3, hits at 1 or 2 stacks go on to the condition; the one at 3
            // still ignites, then removes the ability and starts nothing.
            if (_ability.stackCount >= _ability.abilityData.MaxStack) // its stacks count the hits that it has set on fire
            {
                receiver.RemoveAbility(IgniteEmpower);
                return;
            }
        }

        AttackDefenderCheck(message.attacker, message.defender);
    }

    private void AttackDefenderCheck(GameActor? attacker, GameActor? defender)
    {
        // The target is set before the condition is tested and stays set if that fails.
        _ability.abilityTarget = _ability.ResolveTarget(_ability.abilityData.AbilityTarget, (attacker, defender));
        var checkTarget = _ability.ResolveTarget(_ability.abilityData.StartConditionTarget, (attacker, defender));
        // Without anyone to check, the condition is skipped and the ability acts.
        if (checkTarget is null || _ability.CheckConditionTrigger(checkTarget))
            _ability.DoAbilityHandle();
    }

    private void OnHealExcludeLifeLeechCheck(int amount)
    {
        _ability.Trace?.Invoke($"OnHealExcludeLifeLeech trigger for ability {_ability.abilityData.ID}, amount={amount}");
        if (!IsResting)
            _ability.DoAbilityHandle();
    }

    private void EndOnHit(AttackMessage? message)
    {
        // Stored first, so that what runs at the end sees this hit; a null message clears the
        // earlier one.
        _ability.cachedAttackMessage = message;
        _ability.EndAbility();
    }
}
