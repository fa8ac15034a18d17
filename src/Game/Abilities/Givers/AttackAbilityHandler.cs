using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Abilities.Givers;

/// <summary>Lets an attack grant an ability, a buff or a status with each hit. The attacker is the giver.</summary>
public abstract class AttackAbilityHandler : Component
{
    public required string sourceKey { get; set; }
    public required Attack attack { get; set; }

    protected abstract EventList<AttackMessage> Moment { get; }
    protected virtual bool IsGiving => ActiveAndEnabled;

    protected override void OnCreated() => Moment.Add(Give); // once, and not for each flight of a projectile
    protected override void OnTeardown() => Moment.Remove(Give);

    protected virtual GameActor? ReceiverOf(AttackMessage hit) => hit.defender;

    private void Give(AttackMessage hit)
    {
        if (IsGiving && ReceiverOf(hit).OrNull() is { } receiver)
            receiver.AddAbility(sourceKey, hit.attacker, receiver);
    }
}

/// <summary>To the attacker, before the damage is dealt.</summary>
public sealed class GiveAbilityToAttacker_OnAttack : AttackAbilityHandler
{
    protected override EventList<AttackMessage> Moment => attack.Attack_OnAttackBeforeHit;

    protected override GameActor? ReceiverOf(AttackMessage hit) => hit.attacker;
}

/// <summary>To the defender, before the damage is dealt. It goes on while it is switched off.</summary>
public sealed class GiveAbilityToDefender_OnAttackBeforeHit : AttackAbilityHandler
{
    protected override EventList<AttackMessage> Moment => attack.Attack_OnAttackBeforeHit;
    protected override bool IsGiving => true;
}

/// <summary>To the defender, after a hit that was not dodged.</summary>
public sealed class GiveAbilityToDefender_OnAttackHit : AttackAbilityHandler
{
    protected override EventList<AttackMessage> Moment => attack.AttackHitEvents;
}
