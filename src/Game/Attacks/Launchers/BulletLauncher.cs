using QV.Bullets;
using QV.NormalizedTimeEvents;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>Turns one request to fire into waves of projectiles: where each begins, where it points, and when it flies.</summary>
public abstract class BulletLauncher : Component, INormalizedTimeAction, IEnemyAIActionSource, IOwnerSettable
{
    private readonly TargetPreview _preview = new();
    private readonly List<Volley> _volleys = [];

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
    protected internal Vector3? OverrideSpawnPosition { get; private set; }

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
        foreach (var volley in _volleys)
            volley.Cancel();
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
            BuildBasicFirePoints(data, targetPosition + data.Offset, ResolvePatternDirection(), _preview.AddWave(targetPosition));
        return true;
    }

    public void MoveTargetPreview(Vector3 targetPosition) => _preview.MoveTo(targetPosition);
    public void ClearTargetPreview() => _preview.Clear();

    /// <summary>False when there is no data to lay the shots out by.</summary>
    public bool TryLaunchBasicPattern(Vector3 direction)
    {
        if (BulletLauncherData is not { } data)
            return false;

        if (Object.ActiveInHierarchy && BulletTemplate is not null)
            GetIdleVolley<BasicVolley>().Fire(data, direction, _preview);
        else
            ClearTargetPreview();
        return true;
    }

    protected virtual Vector3 ResolvePatternDirection() => Transform.Forward;

    /// <summary>Where a weapon in motion is just now, if the shots begin there.</summary>
    protected internal virtual bool TryResolveMovingSpawnPosition(out Vector3 position)
    {
        position = default;
        return false;
    }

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

    /// <summary>Adds the shots of one wave to a list.</summary>
    protected internal virtual void BuildBasicFirePoints(BulletLauncherData data, Vector3 center, Vector3 direction, List<FirePointSetting> shots)
    {
        var pattern = data.BasicPattern;
        pattern.Build(
            center,
            ResolveAimDirection(center, direction),
            ignoreRotation: false,
            static (position, rotation) => new FirePointSetting(position, rotation),
            Math.Max(1, pattern.Count + AdditionalFireCount),
            AdditionalFireArc,
            shots);
    }

    protected internal virtual void SpawnBullet(FirePointSetting point) => LaunchBullet(point, IsAimed);

    protected void LaunchBullet(FirePointSetting point, bool isAimed)
    {
        var bullet = PoolingSystem.LaunchBullet(BulletTemplate!, point.SpawnPosition, point.SpawnRotation, Owner, ForceIgnoreTarget, isAimed);
        if (bullet.IsActive)
            OnBulletLaunched?.Invoke(bullet);
    }

    private protected T GetIdleVolley<T>() where T : Volley, new()
    {
        foreach (var volley in _volleys)
        {
            if (volley is T { IsIdle: true } idle)
                return idle;
        }

        var added = new T { Launcher = this };
        _volleys.Add(added);
        return added;
    }
}
