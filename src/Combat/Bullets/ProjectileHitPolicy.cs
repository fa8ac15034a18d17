using Velmoor.Engine.Collisions;

namespace QV.Bullets;

/// <summary>What walls do to a projectile.</summary>
public enum ProjectileWallResponse
{
    Ignore = 0,
    End = 1,
}

/// <summary>Whom the present flight has hit.</summary>
public sealed class ProjectileHitPolicy<TTarget> where TTarget : class
{
    private readonly HashSet<TTarget> _targets = new(ReferenceEqualityComparer.Instance);

    public int HitCount { get; private set; }

    /// <summary>The last hit did not pierce.</summary>
    public bool ShouldEndOnHit { get; private set; }

    public void Reset()
    {
        _targets.Clear();
        HitCount = 0;
        ShouldEndOnHit = false;
    }

    /// <summary>True the first time that this flight asks for a target.</summary>
    public bool TryClaim(TTarget? target) => target.Exists() && _targets.Add(target);

    public void RecordHit(bool pierced)
    {
        ShouldEndOnHit = !pierced;
        HitCount++;
    }

    /// <param name="layers">A mask of the layers that count as walls.</param>
    public static bool ShouldEndOnWorldCollision(Collider? surface, ProjectileWallResponse response, int layers) =>
        response == ProjectileWallResponse.End && surface.Exists() && !surface.IsTrigger && (layers & (1 << surface.Object.Layer)) != 0;
}
