using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Abilities.Givers;

/// <summary>Lets an attack grant an ability, a buff or a status with each hit. The attacker is the giver.</summary>
public abstract class AttackAbilityHandler : Component
{
    public required string sourceKey { get; set; }
    public required Attack attack { get; set; }

    protected void Give(AttackMessage message, GameActor? receiver) => receiver.OrNull()?.AddAbility(sourceKey, message.attacker, receiver);
    protected void GiveToDefender(AttackMessage message) => Give(message, message.defender);
}

/// <summary>To the attacker, before the damage is dealt.</summary>
public sealed class GiveAbilityToAttacker_OnAttack : AttackAbilityHandler
{
    protected override void OnActivated() => attack.Attack_OnAttackBeforeHit.Add(GiveToAttacker);
    protected override void OnDeactivated() => attack.Attack_OnAttackBeforeHit.Remove(GiveToAttacker);

    private void GiveToAttacker(AttackMessage message) => Give(message, message.attacker);
}

/// <summary>To the defender, before the damage is dealt. It goes on while it is switched off.</summary>
public sealed class GiveAbilityToDefender_OnAttackBeforeHit : AttackAbilityHandler
{
    protected override void OnCreated() => attack.Attack_OnAttackBeforeHit.Add(GiveToDefender); // an attack may hit in its first frame
    protected override void OnTeardown() => attack.Attack_OnAttackBeforeHit.Remove(GiveToDefender);
}

/// <summary>To the defender, after a hit that was not dodged.</summary>
public sealed class GiveAbilityToDefender_OnAttackHit : AttackAbilityHandler
{
    protected override void OnActivated() => attack.AttackHitEvents.Add(GiveToDefender);
    protected override void OnDeactivated() => attack.AttackHitEvents.Remove(GiveToDefender);
}
