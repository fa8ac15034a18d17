using Velmoor.Game.Actors;
using Velmoor.Game.Data;

namespace Velmoor.Game.Gear.Companions;

/// <summary>A pet that goes for the foe nearest to the leader. Its hits count as his, and set off his abilities.</summary>
public abstract class Pet_AttackBase : Pet
{
    private const float HuntingDistance = 8f; // along the ground, from the leader
    private const float LeastSecondsBetweenAttacks = 0.1f;

    private float _nextAttackTime;

    /// <summary>The share of its hero's attack with which it hits.</summary>
    public float ownerAttackMultiplier { get; set; } = 0.25f;

    /// <summary>The better of its hero's two attacks: he raises only the one that his weapon needs.</summary>
    protected virtual float OwnerAttack => MathF.Max(owner.OwnStat("Attack"), owner.OwnStat("MATK"));

    protected override void Accompany(HeroPlayer leader)
    {
        if (isAttacking && Time.Now >= _nextAttackTime)
            SetAttackState(false);
        if (TryHandlePriorityAction(leader))
        {
            Target = null;
            return;
        }

        Target = GameActorContainer.GetClosestCharacterActorWithinNavmeshPath(leader.Transform.Position, HuntingDistance, leader);
        if (Target is not CharacterActor foe)
            base.Accompany(leader);
        else if (GameActorContainer.GetDistanceToTargetEdge(Transform.Position, foe) <= EquipmentData?.GetAttackRange())
            Attack(foe);
        else
            WalkTo(foe.Transform.Position);
    }

    /// <summary>True when it has done something that leaves no time for a fight in this frame.</summary>
    protected virtual bool TryHandlePriorityAction(HeroPlayer leader) => false;

    /// <summary>Its attack animation has just begun.</summary>
    protected abstract void Strike(CharacterActor foe);

    private void Attack(CharacterActor foe)
    {
        StandFacing(foe.Transform.Position);
        if (isAttacking)
            return;

        var cooldown = EquipmentData!.GetEquipmentCooldown() / MathF.Max(GameValue.AttackSpeed(CombatUnit!), float.Epsilon);
        _nextAttackTime = Time.RecentOrNow(_nextAttackTime) + MathF.Max(LeastSecondsBetweenAttacks, cooldown);
        GetStat("Attack").SetBaseValue(MathF.Max(1f, MathF.Ceiling(OwnerAttack * ownerAttackMultiplier)));
        SetAttackState(true);
        animator.Play(CharacterActor.ANIMSTATENAME_ATTACK);
        Strike(foe);
    }
}
