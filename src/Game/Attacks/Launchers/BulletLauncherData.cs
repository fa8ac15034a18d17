using QV.Bullets;

namespace Velmoor.Game.Attacks.Launchers;

public enum KivBulletAimMode
{
    /// <summary>The direction that the kind of launcher chooses. Its shots may follow their target.</summary>
    Legacy = 0,

    OwnerForward = 1,
    OwnerTarget = 2,

    /// <summary>Along the world's z.</summary>
    None = 3,

    FirepointForward = 4,
}

public enum SpawnPointType
{
    /// <summary>The launcher itself.</summary>
    Firepoint = 0,

    Owner = 1,
    Target = 2,
    Vector3Zero = 3,

    /// <summary>The target of the owner's owner: that of the hero, for a skill.</summary>
    OwnerOwnerTarget = 4,
}

/// <summary>How the shots of a launch are laid out. Pairs of numbers are the smallest and the largest value.</summary>
public sealed record BulletLauncherData
{
    public KivBulletAimMode AimMode { get; init; }

    /// <summary>A foe's aimed launcher fires <see cref="BasicPattern"/> instead of its own fan.</summary>
    public bool UseAuthoredPatternForEnemies { get; init; }

    public SpawnPointType FirePointType { get; init; }

    /// <summary>How many waves.</summary>
    public int LaunchCount { get; init; } = 1;

    /// <summary>Seconds between two waves.</summary>
    public float LaunchInterval { get; init; }

    /// <summary>Shots in a wave.</summary>
    public (int Min, int Max) BulletCount { get; init; } = (1, 1);

    /// <summary>Seconds between two shots of a wave.</summary>
    public float FireInterval { get; init; } = 0.1f;

    public Vector3 Offset { get; init; }

    /// <summary>The ring around the center in which shots are scattered.</summary>
    public Vector2 SpawnPointRadiusOffset { get; init; }

    /// <summary>Degrees that a fan opens.</summary>
    public float ArcAngle { get; init; }

    /// <summary>Metres between the shots of a cone.</summary>
    public float DistanceGap { get; init; }

    /// <summary>Left out, it is derived from the other values when it is first read.</summary>
    public BulletLaunchPatternSettings BasicPattern
    {
        get => field ??= DerivePattern();
        init;
    }

    internal int RollBulletCount() => Dice.Range(BulletCount.Min, BulletCount.Max + 1);

    private BulletLaunchPatternSettings DerivePattern()
    {
        var count = Math.Max(1, Math.Max(BulletCount.Min, BulletCount.Max));
        var (minRadius, maxRadius) = (SpawnPointRadiusOffset.X, SpawnPointRadiusOffset.Y);
        if (minRadius > 0f || maxRadius > 0f)
            return new() { Kind = BulletLaunchPattern.Scatter, Count = count, MinRadius = minRadius, MaxRadius = maxRadius };
        if (ArcAngle > 180f)
            return new() { Kind = BulletLaunchPattern.Radial, Count = count };
        if (count == 1 && ArcAngle <= 0f)
            return new();

        var arc = MathF.Max(ArcAngle, 0f);
        var left = 90f - arc / 2f;
        return new() { Kind = BulletLaunchPattern.Fan, Count = count, MinArc = left, MaxArc = left + arc * (count - 1) / count };
    }
}
