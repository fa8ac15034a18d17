/*
 * Turns an aim mode into a direction of length 1, taking the first candidate that has a length:
 * the target if asked for, the owner's forward, the launcher's forward, then the world's z.
 */
namespace QV.Bullets;

public enum BulletAimMode
{
    OwnerForward = 0,

    /// <summary>Toward the target, level with the ground. Without one as <see cref="OwnerForward"/>.</summary>
    OwnerTarget = 1,

    /// <summary>Along the world's z.</summary>
    None = 2,
}

public static class BulletAimDirection
{
    public static Vector3 Resolve(
        BulletAimMode mode, Vector3 spawnPosition, Vector3 launcherForward, Vector3? ownerForward, Vector3? targetPosition)
    {
        switch (mode)
        {
            case BulletAimMode.None:
                return Vector3.UnitZ;
            // A target straight above the spawn point leaves no level direction, so this case
            // fails and the next one takes over.
            case BulletAimMode.OwnerTarget when targetPosition is { } target && PointsSomewhere((target - spawnPosition).Flat()):
                return (target - spawnPosition).Flat().Normalized();
            case BulletAimMode.OwnerTarget or BulletAimMode.OwnerForward:
                if (ownerForward is { } forward && PointsSomewhere(forward))
                    return forward.Normalized();
                return PointsSomewhere(launcherForward) ? launcherForward.Normalized() : Vector3.UnitZ;
            default:
                throw new ArgumentOutOfRangeException(nameof(mode));
        }
    }

    /// <summary>
    /// Guards each Normalized call, since a vector of length 0 has no direction to keep.
    /// </summary>
    private static bool PointsSomewhere(Vector3 direction) => direction.LengthSquared() > float.Epsilon;
}
