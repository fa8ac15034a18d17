using QV.Bullets;

namespace Velmoor.Game.Attacks.Flights;

/// <summary>Names a kind of projectile, and switches the framework's own ends off: ours end by their end conditions.</summary>
public sealed record BulletData(string Name) : IProjectileData
{
    public bool FaceMoveDirection => false;
    public bool EndOnHit => false;
    public bool EndOnLifetime => false;
    public bool EndOnDistance => false;
    public float Lifetime => 0f;
    public float MaxDistance => 0f;
}
