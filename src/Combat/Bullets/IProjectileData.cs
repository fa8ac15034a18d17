namespace QV.Bullets;

/// <summary>What the designer says about a projectile's flight.</summary>
public interface IProjectileData
{
    /// <summary>The key under which flying projectiles are registered.</summary>
    string Name { get; }

    /// <summary>It looks where it flies.</summary>
    bool FaceMoveDirection { get; }

    /// <summary>It ends on the first target that it does not pierce.</summary>
    bool EndOnHit { get; }

    bool EndOnLifetime { get; }
    bool EndOnDistance { get; }

    /// <summary>Seconds; 0 sets no limit.</summary>
    float Lifetime { get; }

    /// <summary>Metres; 0 sets no limit.</summary>
    float MaxDistance { get; }
}
