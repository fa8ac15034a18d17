using QV.Attacks;
using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Hits;

namespace Velmoor.Game.Attacks;

public enum AttackCollider
{
    Sphere = 0,
    Box = 1,
}

/// <summary>Hits everybody in a ball or a box at once, each time it is fired with <see cref="InitAttack"/>.</summary>
public class AttackAOE : Attack
{
    private readonly List<GameActor> _defenders = new(16);
    private Func<GameActor, AttackMessage?>? _resolveHit;

    /// <summary>Also hits the attacker's own camp.</summary>
    public bool FriendlyFire { get; set; }

    public AttackCollider ColliderType { get; set; }
    public float SphereRadius { get; set; }
    public Vector3 BoxSize { get; set; } = Vector3.One;

    /// <summary>From the object to the center of the area, in the object's own axes.</summary>
    public Vector3 Offset { get; set; }

    public Vector3 Center => Slopes.Follow(Transform.Position, Transform.DirectionToWorld(Offset));

    /// <summary>Whom the last firing found.</summary>
    public IReadOnlyList<GameActor> Defenders => _defenders;

    public override void InitAttack()
    {
        base.InitAttack();
        _defenders.Clear();
        if (!Attacker.Exists())
        {
            Log.Info("Attacker is Null", this); // no mistake: a hero may be rebuilt while a shot of theirs is in the air
            return;
        }

        var area = new HitArea(ColliderType == AttackCollider.Box, Center, Transform.Rotation, BoxSize, SphereRadius);
        TargetQuery.Collect(area, FriendlyFire ? null : Attacker.CampID, _defenders, oncePerHurtBox: Attacker.IsHeroSkill());
        AttackManager.Instance?.SpawnGizmo(area);
        if (_defenders.Count == 0)
            return;

        AttackBatch.TryResolve(_defenders, beforeHit: null, eligible: null, _resolveHit ??= ResolveHit, afterHit: null, out var last);
        OnAttackHitEvent.Invoke();
        AttackInfoHitEvent.Invoke(last);
    }

    private AttackMessage? ResolveHit(GameActor defender) => AttackHit(Attacker, defender, Transform.Position, ContextBullet);
}
