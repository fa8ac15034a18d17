using QV.Bullets;
using QV.NormalizedTimeEvents;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>Turns one request to fire into waves of projectiles: where each begins, where it points, and when it flies.</summary>
public abstract class BulletLauncher : Component, INormalizedTimeAction, IEnemyAIActionSource, IOwnerSettable
{
    private readonly TargetPreview _preview = new();

    public event Action? BeforeLaunch;

    /// <summary>Each projectile, once it flies.</summary>
    public event Action<Bullet>? OnBulletLaunched;

    /// <summary>At the beginning of each wave.</summary>
    public EventList LaunchVisuals { get; } = new();

    public string AiActionId { get; set; } = "";
    public Template? BulletTemplate { get; set; }
    public BulletLauncherData? BulletLauncherData { get; set; }

    /// <summary>Its projectiles get no target.</summary>
    public bool ForceIgnoreTarget { get; set; }

    public int AdditionalFireCount { get; set; }
    public float AdditionalFireArc { get; set; }

    /// <summary>While it answers no, requests do nothing.</summary>
    public Func<bool>? LaunchCondition { get; set; }

    public string? ActionId => EnemyAIActionSources.GetActionId(this, AiActionId);
    public GameActor? Owner { get; private set; }
    public Enemy? EnemyOwner => Owner.FindShooter().Shooter as Enemy;
    public bool HasEnemyOwner => EnemyOwner is not null;
    public bool UsesOriginalPlayerSkillPattern => Owner.IsHeroSkill();
    public IReadOnlyList<FirePointSetting> TargetPreviewPoints => _preview.Points;

    /// <summary>It lays its shots out by itself, not by the basic pattern.</summary>
    public virtual bool UsesOriginalProjectilePattern => false;

    /// <summary>The center of the next launches, whatever the data says.</summary>
    protected Vector3? OverrideSpawnPosition { get; private set; }

    /// <summary>Its shots keep their direction instead of following their target.</summary>
    protected bool IsAimed => !UsesOriginalPlayerSkillPattern && BulletLauncherData is { AimMode: not KivBulletAimMode.Legacy };

    protected override void OnDeactivated() => CancelLaunch();

    public virtual void SetOwner(GameActor? actor) => Owner = actor;
    public void SetBullet(Template? template) => BulletTemplate = template;
    public void SetAdditionalFireCount(int count) => AdditionalFireCount = count;
    public void SetAdditionalFireArc(float arc) => AdditionalFireArc = arc;
    public void SetOverrideSpawnPosition(Vector3 position) => OverrideSpawnPosition = position;
    public void ClearOverrideSpawnPosition() => OverrideSpawnPosition = null;
    public bool IsFirePointTarget() => BulletLauncherData is { FirePointType: SpawnPointType.Target };

    public int GetBaseBulletCount() =>
        BulletLauncherData is not { } data ? 0 : UsesOriginalProjectilePattern ? data.BulletCount.Min : data.BasicPattern.Count;

    /// <summary>The request to fire.</summary>
    public virtual void Execute()
    {
        if (Owner.IsBarredFromAttacking() || LaunchCondition?.Invoke() == false)
            return;

        BeforeLaunch?.Invoke();
        Launch();
    }

    /// <summary>Fires without asking.</summary>
    public abstract void Launch();

    /// <summary>Projectiles that are in the air fly on.</summary>
    public void CancelLaunch()
    {
        StopAll();
        ClearTargetPreview();
        ClearOverrideSpawnPosition();
    }

    /// <summary>Lays the next launch out around a spot. False for a launcher whose shots do not begin at the target.</summary>
    public bool PrepareTargetPreview(Vector3 targetPosition)
    {
        ClearTargetPreview();
        if (UsesOriginalProjectilePattern || BulletLauncherData is not { FirePointType: SpawnPointType.Target } data)
            return false;

        for (var wave = 0; wave < Math.Max(1, data.LaunchCount); wave++)
            _preview.AddWave(targetPosition, BuildBasicFirePoints(data, targetPosition + data.Offset, ResolvePatternDirection()));
        return true;
    }

    public void MoveTargetPreview(Vector3 targetPosition) => _preview.MoveTo(targetPosition);
    public void ClearTargetPreview() => _preview.Clear();

    /// <summary>False when there is no data to lay the shots out by.</summary>
    public bool TryLaunchBasicPattern(Vector3 direction)
    {
        if (BulletLauncherData is not { } data)
            return false;

        var prepared = _preview.TakeWaves();
        if (Object.ActiveInHierarchy && BulletTemplate is not null)
            Start(BulletLaunchSequence.Waves(prepared?.Length ?? data.LaunchCount, 0f, data.LaunchInterval, LaunchWave));
        return true;

        IEnumerator<Wait> LaunchWave(int wave)
        {
            LaunchVisuals.Invoke();
            return FireBullet(data, prepared is null ? BuildBasicFirePoints(data, ResolveCenter(data), direction) : prepared[wave]);
        }
    }

    protected virtual Vector3 ResolvePatternDirection() => Transform.Forward;

    /// <summary>Where a weapon in motion is just now, if the shots begin there.</summary>
    protected virtual Vector3? ResolveMovingSpawnPosition() => null;

    protected virtual Vector3 ResolveAimDirection(Vector3 spawnPosition, Vector3 legacyDirection)
    {
        var mode = BulletLauncherData?.AimMode ?? KivBulletAimMode.Legacy;
        if (mode == KivBulletAimMode.Legacy)
            return legacyDirection;
        if (mode == KivBulletAimMode.FirepointForward)
            return Transform.Forward;

        var (shooter, target) = Owner.FindShooter();
        return BulletAimDirection.Resolve(
            (BulletAimMode)(mode - 1), spawnPosition, Transform.Forward, shooter?.Transform.Forward, target?.Transform.Position);
    }

    protected virtual List<FirePointSetting> BuildBasicFirePoints(BulletLauncherData data, Vector3 center, Vector3 direction)
    {
        var pattern = data.BasicPattern;
        return pattern.Build(
            center,
            ResolveAimDirection(center, direction),
            ignoreRotation: false,
            static (position, rotation) => new FirePointSetting(position, rotation),
            Math.Max(1, pattern.Count + AdditionalFireCount),
            AdditionalFireArc);
    }

    protected virtual void SpawnBullet(FirePointSetting point) => LaunchBullet(point, IsAimed);

    protected void LaunchBullet(FirePointSetting point, bool isAimed)
    {
        var bullet = PoolingSystem.LaunchBullet(BulletTemplate!, point.SpawnPosition, point.SpawnRotation, Owner, ForceIgnoreTarget, isAimed);
        if (bullet.IsActive)
            OnBulletLaunched?.Invoke(bullet);
    }

    /// <summary>Fires one wave.</summary>
    protected IEnumerator<Wait> FireBullet(BulletLauncherData data, IReadOnlyList<FirePointSetting> points)
    {
        if (UsesOriginalPlayerSkillPattern)
            return FireWithPauses(points, SpawnBullet, data.FireInterval);
        if (OverrideSpawnPosition is not null || ResolveMovingSpawnPosition() is not { } origin)
            return BulletLaunchSequence.Shots(points, SpawnBullet, data.FireInterval);

        return BulletLaunchSequence.Shots(points, SpawnWhereTheWeaponIs, data.FireInterval);

        void SpawnWhereTheWeaponIs(FirePointSetting point) =>
            SpawnBullet(point with { SpawnPosition = point.SpawnPosition + (ResolveMovingSpawnPosition() ?? origin) - origin });
    }

    /// <summary>Waits after every shot, also after the last, and for a frame at least.</summary>
    protected static IEnumerator<Wait> FireWithPauses(IReadOnlyList<FirePointSetting> points, Action<FirePointSetting> spawn, float seconds)
    {
        foreach (var point in points)
        {
            spawn(point);
            yield return Wait.Seconds(seconds);
            while (Time.Delta == 0f) // during an area change the rest of a fan would be fired into the next area
                yield return Wait.Frame;
        }
    }

    private Vector3 ResolveCenter(BulletLauncherData data)
    {
        if ((OverrideSpawnPosition ?? ResolveMovingSpawnPosition()) is { } given)
            return given;

        var owner = Owner.OrNull();
        return data.FirePointType switch
        {
            SpawnPointType.Owner => PositionOf(owner?.owner.OrNull() ?? owner) + data.Offset,
            SpawnPointType.Target => PositionOf(owner?.Target) + data.Offset,
            SpawnPointType.OwnerOwnerTarget => PositionOf(owner?.owner.OrNull()?.Target) + data.Offset,
            SpawnPointType.Vector3Zero => data.Offset,
            _ => Transform.Position + Transform.DirectionToWorld(data.Offset),
        };

        Vector3 PositionOf(GameActor? actor) => (actor.OrNull()?.Transform ?? Transform).Position;
    }
}
