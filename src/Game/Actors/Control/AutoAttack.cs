using Velmoor.Game.Actors.Movement;

namespace Velmoor.Game.Actors.Control;

/// <summary>Picks the hero's target and swings at it. Standing, he stays with one; running, he takes the nearest between two blows.</summary>
internal sealed class AutoAttack(HeroPlayer hero, UpperBodyTwist twist)
{
    /// <summary>Null without a weapon.</summary>
    public float? Range => hero.uniqueWeapon?.EquipmentData?.GetAttackRange();

    public void ChooseTarget()
    {
        var target = hero.Target.OrNull();
        if (target is null || target.IsDead || !IsInRange(target) || (hero.isMoving && !hero.isAttacking))
            target = hero.isAttacking ? null : FindNearest();
        Aim(target);
    }

    public void Aim(GameActor? target)
    {
        if (target == hero.Target)
            return;

        (hero.Target.OrNull() as Enemy)?.SetTargetRing(false);
        hero.SetTarget(target);
        (target as Enemy)?.SetTargetRing(true);
    }

    /// <param name="movement">Zero while he stands.</param>
    public void TryAttackCurrentTarget(Vector3 movement)
    {
        twist.Clear();
        if (!hero.isAttacking) // here, because the blow that begins now holds him to its target
            ChooseTarget();
        if (hero.Target.OrNull() is { } target)
        {
            var toTarget = target.Transform.Position - hero.Transform.Position;
            var isAimed = hero.TryGetActionFacingDirection(out var aim) && hero.isAttacking;
            if (movement != Vector3.Zero)
                twist.Look(movement, isAimed ? aim : toTarget);
            else
                hero.LookDirection(isAimed ? aim : toTarget, KivCharacterMotor.AtOnce);

            if (IsInRange(target) && !hero.IsDashing && !hero.isCastingSkill && !hero.IsAfraid)
            {
                if (!isAimed)
                    hero.SetActionFacingDirection(toTarget);
                hero.uniqueWeapon!.Attack();
                return;
            }
        }

        if (!hero.isAttacking || hero.uniqueWeapon is null) // a blow that has begun goes on
            hero.ReleaseAttackState();
    }

    private CharacterActor? FindNearest() =>
        Range is { } range ? GameActorContainer.GetClosestCharacterActor(hero.Transform.Position, range, hero) : null;

    private bool IsInRange(GameActor target) => target is CharacterActor { ActiveAndEnabled: true } character
        && GameActorContainer.GetDistanceToTargetEdge(hero.Transform.Position, character) <= Range;
}
