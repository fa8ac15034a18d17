/*
 * Turns the wearer's events into CoreRuneTriggerContext values and passes them to the controller.
 * The constructor subscribes to everything at once; after-hits and used abilities go to the
 * controller's own handlers, the other events to Notify, some of them by way of Raise. Dispose
 * takes every listener off again.
 */
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using static Velmoor.Game.CoreRunes.Effects.CoreRuneRuntimeTrigger;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>Listens to the wearer of a rune until it is disposed, and tells the controller what each event means.</summary>
internal sealed class WearerEvents : IDisposable
{
    private readonly CharacterActor _wearer;
    private readonly CoreRuneEffectController _core;
    private Action? _stopListening;

    public WearerEvents(CharacterActor wearer, CoreRuneEffectController core)
    {
        (_wearer, _core) = (wearer, core);
        Listen(wearer.OnAttackBeforeHit, HandleAttackBeforeHit);
        Listen(wearer.OnAttackAfterHit, core.HandleAttackHit);
        Listen(wearer.OnKillTarget, HandleKill);
        Listen(wearer.OnEliteKilled, hit => Raise(EliteKill, hit));
        Listen(wearer.OnDamageTaken, HandleDamageTaken);
        Listen(wearer.OnBlock, hit => Raise(Block, hit));
        Listen(wearer.OnDodged, hit => Raise(Dodge, hit));
        Listen(wearer.OnHealthReachesZero, hit => Raise(HealthReachesZero, hit));
        Listen(wearer.OnHeal, amount => core.Notify(new(Heal, wearer) { Amount = amount }));
        Listen(wearer.OnManaGenerated, amount => core.Notify(new(ManaGenerated, wearer) { Amount = amount }));
        Listen(wearer.OnStartMoving, StartMoving);
        Listen(wearer.OnStartStanding, StopMoving);
        Listen(wearer.OnDash, Dash);
        Listen(wearer.OnWarped, Warp);
        Listen<Ability>(wearer.OnDoAbility, core.HandleAbilityUsed);
        // A plain C# event and not an EventList, so Dispose has to take it off by name.
        wearer.OnNativeAbilityExecuted += core.HandleNativeAbilityUsed;
    }

    public void Dispose()
    {
        _stopListening?.Invoke();
        _wearer.OnNativeAbilityExecuted -= _core.HandleNativeAbilityUsed;
    }

    private void Listen<T>(EventList<T> moment, Action<T> listener)
    {
        moment.Add(listener);
        _stopListening += () => moment.Remove(listener);
    }

    private void Listen(EventList moment, CoreRuneRuntimeTrigger trigger)
    {
        Action listener = () => _core.Notify(new(trigger, _wearer.Target));
        moment.Add(listener);
        _stopListening += () => moment.Remove(listener);
    }

    private void Raise(CoreRuneRuntimeTrigger trigger, AttackMessage hit) => _core.Notify(new(trigger, hit.defender, hit));

    /// <summary>
    /// Only a Fire hit looks for Frost. With 3 stacks the context carries StackCount 3 and the tag
    /// Frost, as a rule that consumes all stacks needs; otherwise it carries 0 and the attack's
    /// key.
    /// </summary>
    private void HandleAttackBeforeHit(AttackMessage hit)
    {
        var frost = hit.elementalType == ElementalType.Fire ? hit.defender?.GetStatusStackCount("Frost") ?? 0 : 0;
        _core.Notify(new(AttackBeforeHit, hit.defender, hit) { StackCount = frost, Tag = frost > 0 ? "Frost" : hit.attackData?.Key });
    }

    private void HandleDamageTaken(AttackMessage hit)
    {
        // Takes the damage off the current health itself: 200 of 1000 health and 50 damage give
        // 0.15, while 300 damage is clamped to 0. Max keeps a maximum of zero out of the division.
        var healthLeft = (_wearer.GetCurrentHealth() - hit.damage) / (float)Math.Max(1, _wearer.GetMaxHealth());
        _core.Notify(new(DamageTaken, hit.defender, hit) { TargetHealthRatio = Math.Clamp(healthLeft, 0f, 1f) });
    }

    private void HandleKill(AttackMessage hit)
    {
        // The cast cuts off fractions, so 0.9 percent heals nothing. Healing comes before Raise,
        // so kill effects run after it.
        if (!_wearer.IsDead && (int)_wearer.GetStat("KillRecoverHpPercent").GetFinalValueFloat() is var percent and > 0)
            _wearer.RecoverHealth(CoreEffects.PercentOf(_wearer.GetMaxHealth(), percent));
        Raise(Kill, hit);
    }
}
