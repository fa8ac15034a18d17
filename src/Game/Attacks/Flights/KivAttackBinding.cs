/*
 * Prepares the attacks and damage volumes beneath one projectile for each flight. Reset drops the
 * context of the last flight and turns the volumes on, AssignContext hands out the owner and the
 * new context, and Stop turns the volumes off but leaves the context as it is.
 */
using QV.Bullets;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Flights;

/// <summary>Ties the attacks that a projectile carries to its present flight.</summary>
internal sealed class KivAttackBinding(Bullet bullet) : IProjectileAttackBinding<GameActor>
{
    /// <summary>
    /// Gathered once, when the binding is made: a component added beneath the projectile later is
    /// not reached.
    /// </summary>
    private readonly List<IOwnerSettable> _ownerSettables = bullet.FindAllInChildren<IOwnerSettable>(includeInactive: true);
    private readonly List<Attack> _attacks = bullet.FindAllInChildren<Attack>(includeInactive: true);
    private readonly List<AttackDamageOverTime> _volumes = bullet.FindAllInChildren<AttackDamageOverTime>(includeInactive: true);

    public void Reset()
    {
        SetContext(null);
        SetVolumesActive(true);
    }

    public void AssignContext(GameActor? owner, float? damage, Vector3? target)
    {
        foreach (var settable in _ownerSettables)
            settable.SetOwner(owner);
        SetContext(bullet);
    }

    public void Launch() { }
    public void Stop() => SetVolumesActive(false);

    private void SetContext(Bullet? carrier)
    {
        foreach (var attack in _attacks)
        {
            attack.SetContextBullet(carrier);
            // Without a carrier the id goes back to 0, so no attack keeps the chain of an earlier
            // flight.
            attack.SetCombatMessageChainId(carrier?.CombatMessageChainId ?? 0);
        }
    }

    private void SetVolumesActive(bool isActive)
    {
        foreach (var volume in _volumes)
            volume.SetActive(isActive);
    }
}
