using QV.Bullets;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Collisions;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Flights;
using Velmoor.Game.Attacks.Hits;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Attacks;

/// <summary>
/// A pooled projectile. The attacks on and below its object land the hits, its end conditions end it, and its subclasses
/// move it; a plain one lies where it was launched. Launch one with <see cref="PoolingSystem.LaunchBullet"/>.
/// </summary>
public class Bullet : ProjectileBase<Bullet, GameActor, BulletData>
{
    [KeyOf(typeof(SkillData))] private const string DeadeyeShot = "DeadeyeShot";
    [KeyOf(typeof(SkillData))] private const string FrostBall = "ForstBall";

    [ThreadStatic] private static ProjectileRegistry<GameActor, Bullet>? _registry;

    private readonly List<ProjectileEndRule> _endRules = [];
    private readonly Action<Bullet> _raiseEndEvents = static bullet => bullet.EndEvents.Invoke();
    private LaunchOptions _prepared;
    private Vector3? _pendingLaunchPosition;
    private SceneObject? _debugGizmo;

    public static ProjectileRegistry<GameActor, Bullet> Registry => _registry ??= new(bullet => bullet.CanHit, bullet => bullet.Data.Name);

    public EventList StartEvents { get; } = new();
    public EventList EndEvents { get; } = new();

    /// <summary>What is seen of it; hidden when the flight ends.</summary>
    public Transform? VisualRoot { get; set; }

    /// <summary>Metres a second.</summary>
    public float InitSpeed { get; set; } = 10f;

    /// <summary>Only falling projectiles use it.</summary>
    public float Acceleration { get; set; }

    /// <summary>Stays on its owner.</summary>
    public bool FollowOwner { get; set; }

    /// <summary>Every hit pierces, without a roll.</summary>
    public bool AllowPenetration { get; set; }

    /// <summary>The distance at which <see cref="EndCondition.AttackRange"/> ends it.</summary>
    public float AttackRange { get; set; }

    /// <summary>The box or ball that <see cref="SpawnDebugGizmo"/> shows.</summary>
    public Collider? HitBox { get; set; }

    public List<EndConditions> EndConditions { get; set; } = [];

    public override BulletData Data => field ??= new BulletData("KIVProjectile:" + (Object.Template?.Name ?? Object.Name));
    public Transform? Target { get; protected set; }
    public float Speed { get; protected set; }
    public string? CombatMessageGroupKey { get; private set; }
    public int CombatMessageChainId { get; private set; }
    public bool IsActive => CanHit;

    /// <summary>It keeps to the direction of its launch instead of following its target.</summary>
    public bool UseLaunchDirectionForTrajectory { get; private set; }

    /// <summary>These two skills go through everybody: their hits are not counted and roll no pierce.</summary>
    public bool UsesOriginalUncountedSkillHits => Owner.HeroSkillKey() is DeadeyeShot or FrostBall;

    /// <summary>The height above the ground at which <see cref="EndCondition.HitGround"/> ends it.</summary>
    protected internal float CastYposition { get; protected set; }

    protected float InitTime { get; private set; }

    /// <summary>Where its owner is, or was last seen, as on level ground.</summary>
    protected Vector3 OwnerPlace
    {
        get => field = Owner.OrNull() is { } owner ? Slopes.Level(owner.Transform.Position) : field;
        private set;
    }

    /// <summary>Where its target is, as on level ground.</summary>
    protected Vector3 TargetPlace => Slopes.Level(Target!.Position);

    protected virtual bool SimulatesInPhysicsStep => true;
    protected override Transform? Root => VisualRoot;
    protected override float EndDelay => 1f;
    protected override ProjectileWallResponse WallResponse => ProjectileWallResponse.Ignore;
    protected override int WallLayers => 0;
    protected override IReadOnlyList<ProjectileEndRule?> EndRules => _endRules;
    protected override bool CheckEndConditionsAfterStep => false;

    protected override void OnPhysicsStep()
    {
        LaunchIfPending();
        if (SimulatesInPhysicsStep && IsActive)
            Tick(Time.StepDelta);
    }

    protected override void OnFrameUpdate()
    {
        LaunchIfPending();
        if (FollowOwner && Owner.Exists())
            Place = OwnerPlace;
        Process();
        if (!SimulatesInPhysicsStep && IsActive)
            Tick(Time.Delta);
    }

    protected override void OnDeactivated()
    {
        _pendingLaunchPosition = null;
        base.OnDeactivated();
    }

    public void Init(GameActor? owner, Transform? target, Vector3 spawnPosition, bool useLaunchDirectionForTrajectory) =>
        Init(owner, target, spawnPosition, new LaunchOptions(useLaunchDirectionForTrajectory, Context: null));

    /// <summary>For a projectile whose hits belong to another hit's group and chain.</summary>
    public void Init(GameActor? owner, Transform? target, Vector3 spawnPosition, string? combatGroup, int combatChain) =>
        Init(owner, target, spawnPosition, new LaunchOptions(IsAimed: false, (combatGroup, combatChain)));

    /// <summary>Begins a flight in the direction in which it faces. Without an owner it goes back to the pool.</summary>
    public virtual void Init(GameActor? owner, Transform? target, Vector3 spawnPosition)
    {
        var options = _prepared;
        _prepared = default;
        if (!owner.Exists())
        {
            ReturnToPool();
            return;
        }

        Object.Active = false;
        ResetForRent();
        SetOwner(owner);
        UseLaunchDirectionForTrajectory = options.IsAimed;
        var (group, chain) = options.Context ?? GetCombatContext(owner);
        SetCombatMessageGroupKey(group);
        SetCombatMessageChainId(chain);
        InitTime = Time.Now;
        Target = target;
        OwnerPlace = Slopes.Level(owner.Transform.Position);
        CastYposition = OwnerPlace.Y;
        Speed = InitSpeed;
        InitializeLaunchContext(owner, damageOverride: null, target?.Position);
        _pendingLaunchPosition = spawnPosition;
        Object.Active = true;
        LaunchIfPending();
    }

    public void SetCombatMessageGroupKey(string? key) => CombatMessageGroupKey = string.IsNullOrWhiteSpace(key) ? null : key;
    public void SetCombatMessageChainId(int id) => CombatMessageChainId = Math.Max(0, id);

    /// <summary>Ends the flight unless the hit pierces. Templates wire it to their attack's hit event.</summary>
    public void RollPierceChance(AttackMessage attackMessage)
    {
        if (UsesOriginalUncountedSkillHits)
            return;

        var chance = AllowPenetration ? 100f : Owner.CombinedStat("PierceChance");
        if (chance <= 0f || (chance < 100f && Dice.Value >= chance / 100f))
        {
            EndBullet();
            return;
        }

        OnPiercedTarget();
        Owner.OrNull()?.OnAttackPiercedTarget.Invoke(attackMessage);
    }

    /// <summary>Counts an impact, also one that has just ended the flight; not one of an earlier use.</summary>
    public void AddTriggerCountForLease(uint leaseVersion) => AcknowledgeImpactForLease(leaseVersion, null!);

    public void AddTriggerCount() => AddTriggerCountForLease(LeaseVersion);

    /// <summary>Infinity when no end condition limits it.</summary>
    public float GetTravelDistanceLimit()
    {
        var limit = float.PositiveInfinity;
        foreach (var end in EndConditions)
        {
            if (end.EndCondition == EndCondition.DistanceTraveled)
                limit = MathF.Min(limit, end.Value);
        }

        return limit;
    }

    /// <summary>It changes sides and goes for whoever shot it.</summary>
    public virtual void OnParried(GameActor? parrier)
    {
        if (parrier.Exists() && Owner.Exists())
            Init(parrier, Owner.Transform, Transform.Position);
    }

    /// <summary>From now on it carries the footprint of its hit box with it.</summary>
    public void SpawnDebugGizmo(Color color)
    {
        if (HitBox is null || _debugGizmo is not null)
            return;

        var (size, radius) = ((HitBox as BoxCollider)?.Size ?? Vector3.Zero, (HitBox as SphereCollider)?.Radius ?? 0f);
        _debugGizmo = new HitArea(HitBox is BoxCollider, Transform.Position, Transform.Rotation, size, radius).DrawFootprint(color);
        _debugGizmo.SetParent(Object, keepWorldPlacement: true);
    }

    protected virtual void OnPiercedTarget() { }

    /// <summary>Once a frame, however many physics steps it has.</summary>
    protected virtual void Process()
    {
        if (IsActive)
            CheckEndConditions();
    }

    protected void MoveForward(float metres) => Place += Transform.Forward * metres;

    protected override void OnFlightPrepared()
    {
        _endRules.Clear();
        foreach (var end in EndConditions)
        {
            if (end.GetRule(this) is { } rule)
                _endRules.Add(rule);
        }

        StartEvents.Invoke();
    }

    protected override void ResetGameComponents()
    {
        _endRules.Clear();
        _pendingLaunchPosition = null;
        UseLaunchDirectionForTrajectory = false;
        Target = null;
        CombatMessageGroupKey = null;
        CombatMessageChainId = 0;
    }

    protected override IProjectileAttackBinding<GameActor> CreateAttackBinding() => new KivAttackBinding(this);
    protected override void RegisterSimulation() { }
    protected override void UnregisterSimulation() { }
    protected override void RegisterGameProjectile(GameActor? owner, string key) => Registry.Register(owner, key, this);
    protected override void UnregisterGameProjectile(GameActor? owner, string key) => Registry.Unregister(owner, key, this);
    protected override void ReturnToPool() => PoolingSystem.Instance.ReturnObjectToPool(Object, 0f, childOfPoolingSystem: true);

    /// <summary>The framework never ends a flight for an impact: the roll of the template's hit event does.</summary>
    protected override bool RollPierceChance() => true;

    private static (string? Group, int Chain) GetCombatContext(GameActor owner) => owner switch
    {
        UniqueWeapon weapon => (null, weapon.ActiveBasicAttackChainId),
        SkillControllerBase skill => (skill.SkillKey, skill.LatestCombatMessageChainId),
        _ => (null, 0),
    };

    private void Init(GameActor? owner, Transform? target, Vector3 spawnPosition, LaunchOptions options)
    {
        _prepared = options;
        Init(owner, target, spawnPosition);
    }

    private void LaunchIfPending()
    {
        if (_pendingLaunchPosition is not { } position || !ActiveAndEnabled)
            return;

        _pendingLaunchPosition = null;
        OnBulletEnd += _raiseEndEvents;
        Launch(position, Transform.Forward);
    }

    private readonly record struct LaunchOptions(bool IsAimed, (string? Group, int Chain)? Context);
}
