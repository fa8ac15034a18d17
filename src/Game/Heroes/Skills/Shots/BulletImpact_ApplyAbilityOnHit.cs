/*
 * While active, listens to the hits of its area attack and has HitRider put the status on each
 * defender who didn't dodge and still lives. Activation also hands the attack the bullet it
 * belongs to, and deactivation undoes both.
 */
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>Beside the area attack of a projectile: gives a status to all that the blast hits.</summary>
public sealed class BulletImpact_ApplyAbilityOnHit : Component
{
    public AttackAOE attack { get => field ??= Get<AttackAOE>(); init; }
    public string abilityKey { get; set; } = "Frost";
    public int stacksPerHit { get; set; } = 2;

    protected override void OnActivated()
    {
        attack.SetContextBullet(FindInParents<Bullet>());
        attack.AttackHitEvents.Add(ApplyConfiguredAbilityOnHit);
    }

    protected override void OnDeactivated()
    {
        attack.AttackHitEvents.Remove(ApplyConfiguredAbilityOnHit);
        attack.SetContextBullet(null);
    }

    private void ApplyConfiguredAbilityOnHit(AttackMessage hit)
    {
        // The pattern also turns away a hit without a defender, which ApplyStatus relies on. A
        // stacksPerHit below 1 still gives one stack.
        if (hit is { isDodge: false, defender.IsDead: false } && hit.attacker.Exists() && abilityKey.Length > 0)
            HitRider.ApplyStatus(hit, abilityKey, stacksPerHit);
    }
}
