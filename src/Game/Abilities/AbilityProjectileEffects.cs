using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Abilities;

/// <summary>Projectiles that abilities let loose.</summary>
public static class AbilityProjectileEffects
{
    /// <summary>Starts one above the target. Its damage numbers join those of the hit that set it off.</summary>
    public static Bullet? Spawn(GameActor? owner, GameActor? target, Template template, float height, AttackMessage? origin)
    {
        if (!owner.Exists() || !target.Exists())
            return null;

        var pool = PoolingSystem.Instance;
        var bullet = pool.GetInactiveObjectFromPool(template, childOfPoolingSystem: true).Find<Bullet>()
            ?? throw new InvalidOperationException($"The ability projectile template has no Bullet component: {template.Name}");
        var position = target.Transform.Position + Vector3.UnitY * height;
        bullet.Object.SetParent(pool.Object);
        bullet.Transform.Place(position, Quaternion.Identity);
        bullet.Init(owner, target.Transform, position, AbilityAreaEffects.GroupKeyOf(origin), origin?.combatMessageChainId ?? 0);
        return bullet;
    }
}
