/*
 * Settles what follows when Ignite or Frost lands on an actor and a plain grant is not enough.
 * Both rules grant the status through TryAddAbility, count its stacks on the target, and at a
 * threshold take it off and start what comes next. Ignite can end in TriggerCombustion, which
 * damages the living actors in a sphere and may light some of them. No state is kept here: stacks
 * are read from the target after the grant.
 */
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Grants;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;

namespace Velmoor.Game.Abilities;

/// <summary>What happens when statuses meet: fire bursts on a frozen foe, and at its fullest leaps over to others.</summary>
public static class StatusEffectRuleProcessor
{
    public const int IgniteMaxStacks = 5;
    public const float CombustionRadius = 3f;
    public const int CombustionSpreadTargetCount = 3;
    public const float CombustionBurstDamageMultiplier = 3.2f;
    public const float FreezeIgniteBurstRadius = 2f;
    public const float FreezeIgniteBurstDamageMultiplier = 1.5f;
    public const string CombustionFxPath = "DeathExplosion";

    private const int FrostStacksThatFreeze = 3;
    private const int IgniteStacksOfRuneCombustion = 4;
    private const float CombustionFxSeconds = 2f;

    /// <summary>True when a rule has dealt with the status.</summary>
    public static bool TryApplySpecialRule(GameActor? target, string key, GameActor? owner, GameActor? receiver, AttackMessage? triggeringAttack) =>
        target.Exists() && key == "Ignite" && ApplyIgniteRule(target, owner, receiver, triggeringAttack);

    /// <summary>
    /// Returns true on every path, even when Ignite could not be granted, so the result says that
    /// the rule ran and not that a stack was added.
    /// </summary>
    public static bool ApplyIgniteRule(GameActor target, GameActor? owner, GameActor? receiver, AttackMessage? triggeringAttack)
    {
        // Both answers are taken before the grant, so the ice burst depends on the target being
        // frozen when the fire arrives.
        var burstsIce = target.HasStatus("Freeze") && HasFreezeToIgniteAffix(owner);
        var combusts = HasIgniteCombustionAffix(owner);
        if (!TryAddAbility(target, "Ignite", owner, receiver))
            return true;

        if (burstsIce)
        {
            target.RemoveStatus("Freeze");
            // A spread count of 0 lights nobody. The Ignite just granted stays on the target and
            // is counted below.
            TriggerCombustion(target, owner, FreezeIgniteBurstRadius, 0, FreezeIgniteBurstDamageMultiplier);
        }

        var stacks = GetStackCount(target, "Ignite");
        var rune = CoreRuneEffectController.FindForSource(owner);
        rune?.NotifyIgniteApplied(target, stacks, triggeringAttack);
        // With this rune the fourth stack ends Ignite and returns, so the affix's combustion at
        // five is not reached in this call, even if the owner has both.
        if (rune?.ActiveCoreKey == CoreKeys.FireCombustion && stacks >= IgniteStacksOfRuneCombustion)
        {
            target.RemoveStatus("Ignite");
            rune.ResetTrackedStatus("Ignite", target);
            return true;
        }

        if (combusts && stacks >= IgniteMaxStacks)
        {
            target.RemoveStatus("Ignite");
            TriggerCombustion(target, owner, CombustionRadius, CombustionSpreadTargetCount, CombustionBurstDamageMultiplier);
        }

        return true;
    }

    /// <summary>Frost that turns into a freeze. Plain frost doesn't: only who calls this gets it.</summary>
    public static bool ApplyFrostRule(GameActor target, GameActor? owner, GameActor? receiver)
    {
        // Frost comes off before Freeze is granted, so later Frost counts from zero again.
        if (TryAddAbility(target, "Frost", owner, receiver) && GetStackCount(target, "Frost") >= FrostStacksThatFreeze)
        {
            target.RemoveStatus("Frost");
            TryAddAbility(target, "Freeze", owner, receiver);
        }

        return true;
    }

    /// <summary>Grants a status without any rule: as a buff, or else as an ability. False when it is neither.</summary>
    public static bool TryAddAbility(GameActor target, string key, GameActor? owner, GameActor? receiver)
    {
        // The buff form wins where there is one. The receiver matters to the ability form alone.
        if (target.TryGrantNativeStatus(key, owner))
            return true;
        if (!AbilityManager.HasAbilityKey(key))
            return false;

        target.AddAbility(key, owner, receiver);
        return true;
    }

    /// <summary>
    /// Nested abilities give their highest count, not their sum, and buff stacks are added:
    /// abilities at 2 and 3 with 1 buff stack give 4.
    /// </summary>
    public static int GetStackCount(GameActor? target, string key) => target.Exists()
        ? (target.GetNestedAbility(key)?.Max(ability => ability.stackCount) ?? 0) + StatusBuffs.CountStacks(target.ActiveBuffs, key)
        : 0;

    public static bool HasFreezeToIgniteAffix(GameActor? source) => HasAffix(source, "FreezeToIgniteAffix");
    public static bool HasIgniteCombustionAffix(GameActor? source) => HasAffix(source, "IgniteCombustionAffix");

    public static void TriggerCombustion(GameActor? primaryTarget, GameActor? owner, float radius, int spreadTargetCount, float burstDamageMultiplier)
    {
        if (!primaryTarget.Exists() || primaryTarget.IsDead || CombatRows.Find<AttackData>("Ignite") is not { } row)
            return;

        var attacker = owner.OrNull() ?? primaryTarget;
        var point = primaryTarget.Transform.Position;
        List<GameActor> caught = [.. Attack.SphereCastAttackHit(attacker, point, radius)];
        PlayCombustionFx(point);
        // The target must be hit even if the sphere missed it.
        if (!caught.Contains(primaryTarget))
            caught.Insert(0, primaryTarget);

        var setOnFire = 0;
        // The filter runs as the loop reaches each actor, so it sees what earlier hits have done.
        foreach (var actor in caught.Where(AbilityAreaEffects.IsAlive))
        {
            if (Attack.CreateAttackMessage(attacker, actor, row, point) is { } burst)
            {
                burst.attackPoint = point;
                burst.isCritical = false;
                // Rounds up and deals at least 1: 7 damage at 1.5 is 10.5 and becomes 11.
                burst.damage = Math.Max(1, (int)MathF.Ceiling(burst.damage * burstDamageMultiplier));
                actor.TakeDamage(burst);
            }

            // Only survivors other than the target use up the spread. With a count of 3 and five
            // such actors, the first three are lit and two just take damage.
            if (actor == primaryTarget || actor.IsDead || setOnFire == spreadTargetCount)
                continue;
            setOnFire++;
            actor.ApplyStatusEffect("Ignite", attacker, actor);
        }
    }

    public static void PlayCombustionFx(Vector3 position) => AbilityAreaEffects.PlayFx(CombustionFxPath, position, CombustionFxSeconds);

    /// <summary>
    /// Looks one step up as well: the source's owner may hold the affix, but not the owner's owner.
    /// </summary>
    private static bool HasAffix(GameActor? source, string key) =>
        source.Exists() && (source.HasAbility(key) || source.owner.OrNull()?.HasAbility(key) == true);
}
