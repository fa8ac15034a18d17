namespace QV.Bullets;

/// <summary>The way from a projectile to the game's attacks. Each projectile has its own.</summary>
public interface IProjectileAttackBinding<in TActor>
{
    /// <summary>Forgets the flight before.</summary>
    void Reset();

    /// <param name="damage">Instead of what the attack would do.</param>
    /// <param name="target">A point that the shot is meant for.</param>
    void AssignContext(TActor? owner, float? damage, Vector3? target);

    void Launch();

    /// <summary>From now on nothing may be hit.</summary>
    void Stop();
}
