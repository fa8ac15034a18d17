/*
 * Strikes nobody when cast: it arms a number of triggers and listens to the owner's
 * OnAttackAfterHit. A hit that passes the filters spends one trigger and starts a chain, which
 * goes from the struck foe to the nearest target in range and on from there, taking each target
 * once. The triggers and the attack ids seen so far outlast the cast, until the last trigger is
 * spent or the skill is cast again, deactivated or unequipped; all of these go through
 * DisarmNextAttackTriggers.
 */
using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Heroes.Skills.Strikes;

/// <summary>Arms its owner's next attacks: from whom each of them hits, lightning jumps on to further foes. A critical bolt forks.</summary>
public sealed class SkillController_ChainLightning : SkillController_CharacterActorBase
{
    [KeyOf(typeof(AttackData))] private const string AttackKey = "ChainLightning";
    private const float BoltSeconds = 0.4f;

    /// <summary>
    /// Attacks that have already spent a trigger since the last arming, so that one with several
    /// hits spends only one.
    /// </summary>
    private readonly HashSet<int> _processedAttackChains = [];
    private int _remainingAttackTriggers;

    /// <summary>A chain has found its first foe.</summary>
    public EventList OnChainBegun { get; } = new();

    public required Attack attack { get; init; }

    /// <summary>A <see cref="ChainLightningVFX"/>.</summary>
    public Template? boltTemplate { get; set; }

    /// <summary>Shown while it is armed.</summary>
    public SceneObject? armedVisual { get; set; }

    /// <summary>With the one who was struck.</summary>
    public int baseChainTargetCount { get; set; } = 5;

    public int nextAttackTriggerCount { get; set; } = 3;
    public float chainRange { get; set; } = 8f;
    public float upOffset { get; set; } = 0.5f;
    public int maxCriticalBranches { get; set; } = 3;
    public float mainLightningSize { get; set; } = 1.8f;
    public float criticalBranchLightningSize { get; set; } = 2.3f;
    public bool isArmed => _remainingAttackTriggers > 0;

    protected override void OnDeactivated()
    {
        DisarmNextAttackTriggers();
        base.OnDeactivated();
    }

    public static int ResolveNextAttackTriggerCount(int configuredCount) => Math.Max(1, configuredCount);

    /// <summary>
    /// MathF.Round takes halves to the even number: 5 with a bonus of 2.5 gives 7, with 3.5 it
    /// gives 9. A result of 1 is the struck foe alone, so no bolt follows.
    /// </summary>
    public static int ResolveHitCount(int baseHitCount, float equipmentBonus) => Math.Max(1, baseHitCount + (int)MathF.Round(equipmentBonus));

    /// <summary>
    /// The pattern also fails on a missing defender, which is why the handler may use it unchecked
    /// afterwards. Hits of the ChainLightning row start no chain, whatever the case of their key.
    /// </summary>
    public static bool CanTriggerNextAttack(AttackMessage hit) =>
        hit is { isDodge: false, defender: { IsDead: false, IsUntouchable: false, IsDashInvincible: false, IsDamageImmune: false } }
        && !AttackKey.Equals(hit.attackData?.Key, StringComparison.OrdinalIgnoreCase);

    public static bool CanCreateCriticalBranch(AttackMessage? hitResult, int criticalBranchesCreated, int maxCriticalBranches) =>
        hitResult is { isCritical: true, isDodge: false } && criticalBranchesCreated < maxCriticalBranches;

    public int GetConfiguredHitCount() => ResolveHitCount(baseChainTargetCount, owner.OwnStat("ChainLightningCount"));

    public override void StartSkill()
    {
        base.StartSkill();
        DoActionPointEvents();
        ArmNextAttackTriggers();
        EndSkill();
        attack.SetCombatMessageChainId(LatestCombatMessageChainId); // the end has cleared it, but the bolts belong to this cast
    }

    protected override void OnSkillUnequipping() => DisarmNextAttackTriggers();

    private void ArmNextAttackTriggers()
    {
        // Clears the old state first, so a new cast refills and does not add up: with 2 triggers
        // left and a count of 3 there are 3, not 5. It also keeps the handler from being added
        // twice.
        DisarmNextAttackTriggers();
        _remainingAttackTriggers = ResolveNextAttackTriggerCount(nextAttackTriggerCount);
        owner?.OnAttackAfterHit.Add(HandleOwnerAttackAfterHit);
        armedVisual?.Active = true;
    }

    private void DisarmNextAttackTriggers()
    {
        owner?.OnAttackAfterHit.Remove(HandleOwnerAttackAfterHit);
        _remainingAttackTriggers = 0;
        _processedAttackChains.Clear();
        armedVisual.OrNull()?.Active = false;
    }

    /// <summary>
    /// Counts what the owner does himself and what is done by something he owns, but not this
    /// skill's own hits.
    /// </summary>
    private bool IsOwnedAttack(AttackMessage hit) => hit.attacker != this && (hit.attacker == owner || hit.attacker?.owner == owner);

    private bool IsValidTarget(GameActor? target) => SkillController_Thunderclap.HasValidEnemyTarget(owner, target);

    private Vector3 GetLightningPoint(GameActor actor) => actor.Transform.Position + Vector3.UnitY * upOffset;

    private void HandleOwnerAttackAfterHit(AttackMessage hit)
    {
        if (!isArmed || !IsOwnedAttack(hit) || !CanTriggerNextAttack(hit))
            return;
        // Comes after the other checks, so a dodged hit does not use up the id for a later hit of
        // the same attack. Ids below 1 are not remembered, and each such hit spends a trigger.
        if (hit.combatMessageChainId >= 1 && !_processedAttackChains.Add(hit.combatMessageChainId))
            return;

        if (--_remainingAttackTriggers == 0) // before the chain, whose hits may bring us back here
            DisarmNextAttackTriggers();
        // The trigger is spent by now, even if no further foe is near enough.
        CastChainLightningFromSource(hit.defender!);
    }

    private void CastChainLightningFromSource(GameActor source)
    {
        if (!IsValidTarget(source) || characterActor?.CharacterData is not { } row)
            return;

        // FindAll makes a new list, from which targets can be taken freely. The struck foe is left
        // out, so the chain cannot come back to him.
        var possibleTargets = GameActorContainer.GetTaggedTargets(row, GameActorContainer.AllGameActors).FindAll(actor => actor != source);
        var (point, hits, forks) = (GetLightningPoint(source), GetConfiguredHitCount(), 0);
        // Begins at 1 because the struck foe counts: a hit count of 5 allows four main bolts.
        // Forks come on top, so with three of them up to seven further foes are hit.
        for (var hit = 1; hit < hits && TakeClosestTarget(possibleTargets, point) is { } next; hit++)
        {
            if (hit == 1)
                OnChainBegun.Invoke();

            var from = point;
            point = GetLightningPoint(next);
            var message = Strike(from, next, mainLightningSize);
            // The target is looked for last, since finding it also takes it off the list. The fork
            // starts at the foe just hit, and the main chain goes on from that foe too, not from
            // the end of the fork. A critical hit by the fork itself makes no further one.
            if (CanCreateCriticalBranch(message, forks, maxCriticalBranches) && TakeClosestTarget(possibleTargets, point) is { } fork)
            {
                Strike(point, fork, criticalBranchLightningSize);
                forks++;
            }
        }
    }

    /// <summary>Takes it off the list. Of two that are equally near, the later.</summary>
    private GameActor? TakeClosestTarget(List<GameActor> possibleTargets, Vector3 point)
    {
        GameActor? closest = null;
        // Starts at the full range, so a foe at exactly that distance still counts.
        var least = chainRange;
        foreach (var candidate in possibleTargets)
        {
            if (IsValidTarget(candidate) && Slopes.Distance(point, GetLightningPoint(candidate)) is var distance && distance <= least)
                (closest, least) = (candidate, distance);
        }

        if (closest is not null)
            possibleTargets.Remove(closest);
        return closest;
    }

    private AttackMessage? Strike(Vector3 from, GameActor target, float size)
    {
        var point = GetLightningPoint(target);
        // Only the look depends on the template; the hit below lands without it.
        if (boltTemplate is not null)
        {
            var bolt = PoolingSystem.PlayEffect(boltTemplate, from, BoltSeconds).Get<ChainLightningVFX>();
            bolt.SetPosition(from, point);
            bolt.SetLightningSize(size);
        }

        return attack.AttackHit(this, target, point);
    }
}
