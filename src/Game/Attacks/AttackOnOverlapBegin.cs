using Velmoor.Engine.Collisions;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Hits;

namespace Velmoor.Game.Attacks;

/// <summary>Hits whoever its trigger touches, each once for a swing or a flight.</summary>
public class AttackOnOverlapBegin : Attack
{
    private readonly HashSet<GameActor> _defenders = [];

    /// <summary>The projectile that carries it, if any.</summary>
    protected Bullet? CachedBullet { get; private set; }

    protected override void OnActivated()
    {
        _defenders.Clear();
        CachedBullet ??= FindInParents<Bullet>();
    }

    protected override void OnOverlapBegin(Collider other)
    {
        if (CachedBullet is { IsActive: false } || !Attacker.Exists())
            return;
        if (TargetQuery.TargetOf(other, Attacker.CampID) is not { } defender || !TryRegisterDefender(defender))
            return;

        base.InitAttack();
        DoAttackHit(defender);
    }

    protected virtual void DoAttackHit(GameActor defender)
    {
        var lease = CachedBullet?.LeaseVersion ?? 0; // before the event: a listener may put the projectile away
        OnAttackHitEvent.Invoke();
        if (CachedBullet?.IsCurrentLease(lease) == false)
            return;

        var counted = CachedBullet is { UsesOriginalUncountedSkillHits: false } ? CachedBullet : null;
        AttackHit(Attacker, defender, Transform.Position, counted);
        counted?.AddTriggerCountForLease(lease);
    }

    private bool TryRegisterDefender(GameActor defender) => WaveVictims?.TryAdd(defender, Time.Now) != false
        && (CachedBullet is { UsesOriginalUncountedSkillHits: false } bullet
            ? bullet.TryClaimHit(defender, bullet.LeaseVersion)
            : _defenders.Add(defender));
}
