/*
 * Poisons through the skill's own OnAttackAfterHit, which it hears from activation to
 * deactivation, while the base class does the firing. A hit that passes HitRider.AppliesTo brings
 * one stack of the status.
 */
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>An arrow that poisons all it hits.</summary>
public sealed class SkillController_BulletLaunch_PoisonArrow : SkillController_BulletLaunch_StylizedAnimationBase
{
    [KeyOf(typeof(KivBuffData))] private const string Poison = "Poison";

    protected override void OnActivated()
    {
        base.OnActivated();
        OnAttackAfterHit.Add(ApplyPoisonOnHit);
    }

    protected override void OnDeactivated()
    {
        // Must name the same method as the Add in OnActivated, or the skill would go on listening
        // while it is off.
        OnAttackAfterHit.Remove(ApplyPoisonOnHit);
        base.OnDeactivated();
    }

    private void ApplyPoisonOnHit(AttackMessage hit)
    {
        if (HitRider.AppliesTo(hit, this, SkillData?.AttackData, Poison))
            HitRider.ApplyStatus(hit, Poison, stacks: 1);
    }
}
