using Velmoor.Engine.Areas;
using Velmoor.Engine.Collisions;

namespace QV.Bullets;

/// <summary>
/// A projectile that flies again and again: launch, steps, impacts, end and the way back to its pool. The game derives
/// its own, moves it in <see cref="ProcessBullet"/> and steps it with <see cref="Tick"/>.
/// </summary>
/// <remarks>
/// Whoever hears of a hit or an end may send the projectile off again before the call returns. Two counters keep late
/// callers from acting on the wrong life: the lease changes with every use by a renter, the flight with every launch.
/// To use one again: deactivate, <see cref="ResetForRent"/>, <see cref="SetOwner"/>,
/// <see cref="InitializeLaunchContext"/>, activate, <see cref="Launch"/>.
/// </remarks>
/// <typeparam name="TSelf">The derived type itself.</typeparam>
/// <typeparam name="TActor">Who shoots and who is hit.</typeparam>
public abstract class ProjectileBase<TSelf, TActor, TData> : Component
    where TSelf : ProjectileBase<TSelf, TActor, TData>
    where TActor : class
    where TData : class, IProjectileData
{
    private readonly ProjectileHitPolicy<TActor> _hitPolicy = new();
    private readonly List<Component> _behaviours = [];
    private IProjectileAttackBinding<TActor>? _attackBinding;
    private ProjectileVisuals? _visuals;
    private Action? _returnToPool;
    private Vector3 _spawnPosition;
    private float _timeAlive;
    private float _distanceTravelled;
    private float _launchedAt;
    private bool _isEnding;
    private TActor? _registeredOwner;
    private string _registeredKey = "";

    /// <summary>Once for each impact of a running flight. Forgotten with the flight.</summary>
    public event Action<TSelf, TActor>? OnBulletImpact;

    /// <summary>Once for each flight. Forgotten with the flight.</summary>
    public event Action<TSelf>? OnBulletEnd;

    /// <summary>The flight says that it is where it wanted to be. These listeners stay for all flights.</summary>
    public event Action<TSelf>? Arrived;

    public abstract TData? Data { get; }
    public TActor? Owner { get; private set; }
    public bool IsLaunched { get; private set; }
    public uint LeaseVersion { get; private set; }
    public uint FlightVersion { get; private set; }

    /// <summary>How long the step lasts that is being made.</summary>
    public float StepDeltaTime { get; private set; }

    public int HitCount => _hitPolicy.HitCount;
    public bool CanHit => IsLaunched && ActiveAndEnabled;

    /// <summary>Always: nothing but <see cref="Launch"/> makes it fly.</summary>
    public bool UsesExplicitLifecycle => true;

    /// <summary>The root of its visuals. May be its own transform.</summary>
    protected abstract Transform? Root { get; }

    /// <summary>Seconds between the end of a flight and the way back to the pool, for trails to fade.</summary>
    protected abstract float EndDelay { get; }

    protected abstract ProjectileWallResponse WallResponse { get; }

    /// <summary>A mask of the layers that count as walls.</summary>
    protected abstract int WallLayers { get; }

    protected virtual IReadOnlyList<ProjectileEndRule?>? EndRules => null;

    /// <summary>Off, the derived type looks for the end itself.</summary>
    protected virtual bool CheckEndConditionsAfterStep => true;

    protected Vector3 MoveDirection { get; set; } = Vector3.UnitZ;

    /// <summary>Where it is as on level ground. Whoever moves it by this keeps its height above every slope.</summary>
    protected Vector3 Place
    {
        get => Slopes.Level(Transform.Position);
        set => Transform.Position = Slopes.Raise(value);
    }

    private TSelf Self => (TSelf)this;

    protected override void OnCreated() => CacheComponents();

    protected override void OnDeactivated()
    {
        CacheComponents();
        _isEnding = true;
        LeaseVersion++;
        StopHits();
        CancelTemporaryWork();
        ForgetListeners();
    }

    protected override void OnTeardown() => UnregisterBullet();

    public virtual void SetOwner(TActor? actor) => Owner = actor;

    /// <summary>Prepares it for its next use. Its object must be inactive.</summary>
    public virtual void ResetForRent()
    {
        if (Object.ActiveInHierarchy)
            throw new InvalidOperationException("Reset a projectile while inactive.");

        CacheComponents();
        LeaseVersion++;
        CancelTemporaryWork();
        UnregisterBullet();
        Owner = null;
        _timeAlive = 0f;
        _distanceTravelled = 0f;
        IsLaunched = false;
        _isEnding = false;
        StepDeltaTime = 0f;
        _hitPolicy.Reset();
        MoveDirection = Vector3.UnitZ;
        _spawnPosition = Vector3.Zero;
        ForgetListeners();
        _attackBinding!.Reset();
        ResetGameComponents();
        _visuals!.Reset();
    }

    public void Launch(Vector3 startPosition, Vector3 direction)
    {
        if (_isEnding || IsLaunched || !ActiveAndEnabled)
            throw new InvalidOperationException("Prepare and activate the projectile before launch.");

        ValidateLaunch();
        UnregisterBullet();
        var position = ResolveLaunchPosition(startPosition);
        var aim = ResolveLaunchDirection(direction);
        FlightVersion++;
        MoveTo(position);
        _spawnPosition = Slopes.Level(position);
        MoveDirection = aim.LengthSquared() > 0f ? aim.Normalized() : Transform.Forward;
        _timeAlive = 0f;
        _launchedAt = Time.Now;
        _distanceTravelled = 0f;
        _hitPolicy.Reset();
        IsLaunched = true;
        FaceMoveDirection();
        InitializeFlight(_spawnPosition, MoveDirection);
        RegisterBullet();
        _visuals!.Launch();
        var lease = LeaseVersion;
        OnFlightPrepared();
        if (lease == LeaseVersion && CanHit)
            _attackBinding!.Launch();
    }

    /// <summary>Whether a reference from an earlier moment still means this use.</summary>
    public bool IsCurrentLease(uint version) => version == LeaseVersion && ActiveAndEnabled && !_isEnding;

    /// <summary>True the first time that this flight asks for a target.</summary>
    public bool TryClaimHit(TActor? target, uint version) => CanHit && version == LeaseVersion && _hitPolicy.TryClaim(target);

    public bool AddHitCountForLease(uint version, TActor target)
    {
        if (version != LeaseVersion || !CanHit)
            return false;
        AddHitCount(target);
        return true;
    }

    public void HandleWorldCollision(Collider? surface, uint version)
    {
        if (CanHit && version == LeaseVersion
            && ProjectileHitPolicy<TActor>.ShouldEndOnWorldCollision(surface, WallResponse, WallLayers))
            EndBullet();
    }

    /// <summary>Counts an impact and ends the flight if that was the last.</summary>
    public virtual void AddHitCount(TActor hitTarget)
    {
        if (RecordImpact(LeaseVersion, hitTarget, allowEnded: false) && CanHit)
            CheckEndConditions();
    }

    /// <summary>Ends the flight, once. What still glows may fade before the projectile goes back to its pool.</summary>
    public virtual void EndBullet()
    {
        if (!IsLaunched)
            return;

        _isEnding = true;
        StopHits();
        _visuals!.StopEmission();
        var lease = LeaseVersion;
        OnBulletEnd?.Invoke(Self);
        if (lease != LeaseVersion || !ActiveAndEnabled)
            return; // a listener has sent it off again or put it away

        _visuals.HideRoot();
        CallAfter(EndDelay, _returnToPool ??= ReturnToPool); // a reset or a deactivation cancels it
    }

    /// <summary>The first end that is reached counts: a rule, a hit, the time, the distance.</summary>
    public virtual void CheckEndConditions()
    {
        if (Data is not { } data || EvaluateEndRules(ProjectileEndPhase.Step))
            return;
        if ((data.EndOnHit && _hitPolicy.ShouldEndOnHit)
            || (data.EndOnLifetime && data.Lifetime > 0f && _timeAlive >= data.Lifetime)
            || (data.EndOnDistance && data.MaxDistance > 0f && _distanceTravelled >= data.MaxDistance))
            EndBullet();
    }

    protected abstract IProjectileAttackBinding<TActor> CreateAttackBinding();

    /// <summary>Resets what the derived type keeps for a flight.</summary>
    protected abstract void ResetGameComponents();

    protected abstract void RegisterSimulation();

    /// <summary>Also called when it was not registered.</summary>
    protected abstract void UnregisterSimulation();

    protected abstract void RegisterGameProjectile(TActor? owner, string key);
    protected abstract void UnregisterGameProjectile(TActor? owner, string key);
    protected abstract void ReturnToPool();

    /// <summary>Whether the present impact leaves the projectile flying.</summary>
    protected abstract bool RollPierceChance();

    protected virtual ProjectileVisuals CreateVisuals() => new(Transform, Root);

    /// <summary>May throw.</summary>
    protected virtual void ValidateLaunch() { }

    protected virtual Vector3 ResolveLaunchPosition(Vector3 position) => position;
    protected virtual Vector3 ResolveLaunchDirection(Vector3 direction) => direction;

    /// <param name="position">Its <see cref="Place"/>.</param>
    /// <param name="direction">That of the launch.</param>
    protected virtual void InitializeFlight(Vector3 position, Vector3 direction) { }

    protected virtual void OnFlightPrepared() { }

    /// <summary>Moves it by one step.</summary>
    protected virtual void ProcessBullet() { }

    protected virtual void OnStepCompleted() { }

    protected Vector3 GetCurrentPosition() => Transform.Position;
    protected void MoveTo(Vector3 newPosition) => Transform.Position = newPosition;
    protected void NotifyArrival() => Arrived?.Invoke(Self);

    protected void InitializeLaunchContext(TActor? actor, float? damageOverride = null, Vector3? targetPoint = null)
    {
        CacheComponents();
        _attackBinding!.AssignContext(actor, damageOverride, targetPoint);
    }

    /// <summary>Counts an impact that may come after the end of the flight, such as that of an explosion.</summary>
    protected bool AcknowledgeImpactForLease(uint version, TActor target) => RecordImpact(version, target, allowEnded: true);

    protected void Tick(float deltaTime)
    {
        if (!IsLaunched || Data is null)
            return;

        var flight = FlightVersion;
        StepDeltaTime = deltaTime;
        _timeAlive += deltaTime;
        var before = Place;
        ProcessBullet();
        if (!CanHit || flight != FlightVersion)
            return;

        _distanceTravelled += Vector3.Distance(before, Place);
        FaceMoveDirection();
        _visuals!.Update();
        OnStepCompleted();
        if (flight == FlightVersion && CanHit && CheckEndConditionsAfterStep)
            CheckEndConditions();
    }

    private void FaceMoveDirection()
    {
        if (Data is { FaceMoveDirection: true } && MoveDirection != Vector3.Zero)
            Transform.Forward = MoveDirection;
    }

    private void CacheComponents()
    {
        if (_attackBinding is not null)
            return;
        _attackBinding = CreateAttackBinding();
        _visuals = CreateVisuals();
        Object.FindAllInChildren(_behaviours, includeInactive: true);
    }

    private void CancelTemporaryWork()
    {
        foreach (var behaviour in _behaviours)
        {
            if (behaviour.Exists())
                behaviour.StopAll();
        }
    }

    private void ForgetListeners()
    {
        OnBulletImpact = null;
        OnBulletEnd = null;
    }

    private void StopHits()
    {
        IsLaunched = false;
        UnregisterBullet();
        _attackBinding!.Stop();
    }

    private void RegisterBullet()
    {
        RegisterSimulation();
        var key = Data?.Name ?? Object.Name.Replace("(Clone)", "").Trim();
        if (string.IsNullOrWhiteSpace(key))
            return;
        RegisterGameProjectile(Owner, key);
        (_registeredOwner, _registeredKey) = (Owner, key);
    }

    private void UnregisterBullet()
    {
        UnregisterSimulation();
        if (_registeredKey.Length == 0)
            return;
        UnregisterGameProjectile(_registeredOwner, _registeredKey);
        (_registeredOwner, _registeredKey) = (null, "");
    }

    private bool RecordImpact(uint version, TActor target, bool allowEnded)
    {
        if (!IsRecordable())
            return false;

        var flight = FlightVersion;
        var shouldEnd = false;
        if (IsLaunched)
        {
            OnBulletImpact?.Invoke(Self, target);
            if (version != LeaseVersion || flight != FlightVersion || !ActiveAndEnabled)
                return false;
            shouldEnd = IsLaunched && !RollPierceChance();
        }

        if (!IsRecordable() || flight != FlightVersion)
            return false;
        _hitPolicy.RecordHit(pierced: !shouldEnd);
        EvaluateEndRules(ProjectileEndPhase.Impact);
        return true;

        bool IsRecordable() => version == LeaseVersion && ActiveAndEnabled && (IsLaunched || (allowEnded && _isEnding));
    }

    /// <summary>Ends the flight by the first rule that holds; false when none does.</summary>
    private bool EvaluateEndRules(ProjectileEndPhase phase)
    {
        if (EndRules is not { } rules)
            return false;

        var place = Place;
        var distance = Vector3.Distance(_spawnPosition, place);
        for (var i = 0; i < rules.Count; i++)
        {
            if (rules[i] is not { } rule || rule.Phase != phase || !rule.Holds(Time.Now - _launchedAt, distance, place.Y, HitCount))
                continue;

            var (lease, flight) = (LeaseVersion, FlightVersion);
            rule.Completed?.Invoke();
            if (lease == LeaseVersion && flight == FlightVersion && ActiveAndEnabled)
                EndBullet();
            return true;
        }

        return false;
    }
}
