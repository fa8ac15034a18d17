using Velmoor.Game.Attacks;

namespace Velmoor.Game.Gear.Weapons;

/// <summary>A weapon that goes for its hero's target. A swing without one does nothing at all.</summary>
public class UniqueWeapon_SingleTargetMelee : UniqueWeapon
{
    /// <summary>Null for a weapon that shoots.</summary>
    public Attack? attack { get; set; }

    protected virtual Attack? GetActiveAttack() => attack;

    protected override void DamagePoint()
    {
        if (owner.OrNull()?.Target.OrNull() is not { } target)
            return;
        GetActiveAttack()?.SetDefender(target);
        if (Hero is { isAttacking: true } hero)
            hero.SetActionFacingDirection(target.Transform.Position - hero.Transform.Position); // who runs is past where he aimed
        base.DamagePoint();
    }
}
