namespace QV.Bullets;

public enum BulletSpawnOrigin
{
    Launcher = 0,
    Owner = 1,
    Target = 2,
}

public static class BulletSpawnPosition
{
    /// <summary>Where a shot begins. Without an owner or a target, it begins at the launcher.</summary>
    public static Vector3 Resolve(BulletSpawnOrigin origin, Vector3 launcherPosition, Vector3? ownerPosition, Vector3? targetPosition) =>
        origin switch
        {
            BulletSpawnOrigin.Launcher => launcherPosition,
            BulletSpawnOrigin.Owner => ownerPosition ?? launcherPosition,
            BulletSpawnOrigin.Target => targetPosition ?? launcherPosition,
            _ => throw new ArgumentOutOfRangeException(nameof(origin)),
        };
}
