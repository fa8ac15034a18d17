using QV.Affixes;
using QV.Buffs;
using QV.CharacterActors;
using QV.CharacterViews;
using QV.GameActors;
using QV.NormalizedTimeEvents;
using QV.StylizedAnimation;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Actors.Movement;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Actors.Views;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Feel;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Actors;

/// <summary>An actor with a body: it has a row, walks the ground, is hurt and healed, and carries a bar.</summary>
public class CharacterActor : GameActor, IStylizedAnimationActor, ICharacterActorHost, IAffixEquipable
{
    public const string ANIMSTATENAME_ATTACK = "Attack";
    public const string ANIMSTATENAME_DEFAULT = "Default";
    public const string ANIMSTATE_MOVEMENT = "MovementState";
    public const string ANIMSTATE_TAKEDAMAGE = "TakeDamage";
    public const string ANIMSTATENAME_DEATH = "Death";
    public const string ANIMSTATENAME_STUN = "Stun";
    public const string ANIMSTATENAME_INVENTORYVIEW = "InventoryView";

    public static readonly int anim_x = AnimatorParameter.HashOf("x");
    public static readonly int anim_y = AnimatorParameter.HashOf("y");

    private readonly CharacterAnimation _animation;
    private bool _hasForgottenAction;
    private CharacterData? _characterData;
    private Template? _nextStatsBarPrefab;

    /// <summary>Asks those around it to join the fight.</summary>
    public EventList<GameActor> OnAlerted { get; } = new();

    /// <summary>The key of its row.</summary>
    public string SourceKey
    {
        get;
        set
        {
            if (!string.IsNullOrWhiteSpace(value) && value != field)
                (field, _characterData) = (value, null);
        }
    } = "Default";

    public CharacterData? CharacterData => _characterData ??= FindRow();

    public required NavAgent Agent { get; init; }
    public required Animator animator { get; init; }
    public required CharacterView View { get; init; }
    public required HurtBox HurtBox { get; init; }

    /// <summary>The top of all that is seen of it.</summary>
    public required Transform Root { get; init; }

    /// <summary>Holds its attacks and turns with their aim.</summary>
    public required Transform ActionContainer { get; init; }

    public Template? StatsBarPrefab { get; set; }
    public Vector3 StatsBarOffset { get; set; }
    public StatsBarBase? ClonedStatsBar { get => field.OrNull(); protected set; }

    /// <summary>How long after <see cref="dashStartTime"/> a hero loses <see cref="GameActor.IsDashInvincible"/>.</summary>
    public float dashInvincibleTime { get; set; } = 0.3f;

    /// <summary>Whoever makes a dash invincible sets it. The usual dashes are not.</summary>
    public float dashStartTime { get; protected set; }

    public KivCharacterMotor Motor { get; }
    public bool isAlerted { get; set; }
    public Vector3 dragDirection { get; set; }
    public bool HasActionFacingDirection => Facing.Direction is not null;

    /// <summary>
    /// Stunned, in ice or afraid. Nothing that it does may take effect meanwhile: ice keeps it for later, the run of a dash
    /// and the rest of a volley or spin included; the others make the actor forget it, though a skill is paid for.
    /// </summary>
    public bool IsHeld => !IsDead && (isStunned || IsFrozen || IsAfraid);

    /// <summary>The blow that kills may freeze, too, and the fall goes on.</summary>
    internal bool IsFrozen => !IsDead && (HasNativeControlBuff(freezeOnly: true) || HasLegacyFreezeControl());

    /// <summary>It can only run: it neither attacks nor casts.</summary>
    internal bool IsAfraid => HasStatus("Fear");

    public Dictionary<string, GameActor> Equippped_Abilities { get; } = [];
    public List<StatModifier> Equipped_StatModifiers { get; } = [];

    Animator IStylizedAnimationActor.AnimationAnimator => animator;
    IAnimationSpeedTarget IStylizedAnimationActor.AnimationPresentation => View;
    Transform IStylizedAnimationActor.ActorTransform => Transform;
    Transform? IStylizedAnimationActor.TargetTransform => Target.OrNull()?.Transform;

    Transform? ICharacterActorHost.FacingRoot => null;
    Transform? ICharacterActorHost.Target => Target.OrNull()?.Transform;
    CharacterViewBase ICharacterActorHost.View => View;
    float ICharacterActorHost.BaseMovementSpeed => CharacterData?.MovementSpeed ?? 100;
    Animator ICharacterActorHost.Animator => animator;
    bool ICharacterActorHost.IsPaused => isPaused;
    bool ICharacterActorHost.IsStunned => isStunned;
    bool ICharacterActorHost.IsRooted => isRooted;
    bool ICharacterActorHost.IsRotationLocked => IsLockRotation;
    bool ICharacterActorHost.IsDashing { get => IsDashing; set => IsDashing = value; }
    bool ICharacterActorHost.IsJumping { get; set; }
    bool ICharacterActorHost.IsMoving { get => isMoving; set => isMoving = value; }
    bool ICharacterActorHost.IsStanding { get => isStanding; set => isStanding = value; }
    bool ICharacterActorHost.IsAttackLocked { get => isAttacking; set => isAttacking = value; }
    ICharacterMotionDriver ICharacterActorHost.MotionDriver => KivCharacterMotionDriver.Instance;

    private ActionFacing Facing => field ??= new ActionFacing(ActionContainer);

    public CharacterActor()
    {
        Motor = new KivCharacterMotor(this);
        _animation = new CharacterAnimation(this);
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        ClonedStatsBar?.Follower?.SetPosition();
        SetStatsBarObjectActive(true);
    }

    protected override void OnFrameUpdate()
    {
        base.OnFrameUpdate();
        _animation.EndPauseWhenDue();
        ForgetActionWhenDue();
        if (IsFrozen)
            Motor.PauseDash();
        else
            Motor.ResumeDash();
        Motor.ApplyExternalForceOnAgent();
    }

    /// <summary>Dashes, jumps and tweens take it straight to where it lands, while its agent is off. Its feet stay on the ground.</summary>
    protected override void OnLateFrameUpdate()
    {
        if (!Agent.Enabled && Slopes.AreHere)
            Transform.Position = Slopes.OnGround(Transform.Position);
    }

    protected override void OnDeactivated()
    {
        KillDash();
        ClearAllExternalForces();
        ClearActionFacingDirection();
        base.OnDeactivated();
        SetStatsBarObjectActive(false);
    }

    protected override void OnTeardown()
    {
        base.OnTeardown();
        ClonedStatsBar?.Object.Destroy();
    }

    /// <summary>Begins a life. One that comes back from the pool keeps its stats but for its health.</summary>
    public override void Initialize(int level)
    {
        var row = CharacterData
            ?? throw new InvalidOperationException($"{Object.Name} can't be set up without the character row \"{SourceKey}\"");
        base.Initialize(level);
        IAffixEquipable.UnEquipAffixes(this);
        StopMovement();
        this.level = level;
        CombatUnit ??= CreateStats(row);
        SetHealth();
        SetHealthByRatio(100);
        ApplyBaseAffixes(row);
        CombatUnitContainer.Register(CombatUnit, this);
        SpawnStatsBar();
        ClearAllExternalForces();
        CombatFeelReceiver.EnsurePresent(this);
    }

    public void SetSourceKey(string key) => SourceKey = key;

    public NavAgent GetAgent() => Agent;

    public float GetNavmeshAgentRadius() => Agent.Radius;

    public HurtBox GetHurtBox() => HurtBox;

    public Transform GetActionContainer() => ActionContainer;

    public CharacterView GetCharacterView() => View;

    public virtual void SetToAlert(bool invokeOthers)
    {
        if (isAlerted)
            return;

        isAlerted = true;
        if (invokeOthers)
            OnAlerted.Invoke(this);
        Agent.Enabled = true;
    }

    public override void SetAttackState(bool attacking) => isAttacking = attacking;

    public void SetUntouchable(bool isUntouchable) => IsUntouchable = isUntouchable;

    /// <summary>Takes it out of play without a death.</summary>
    public void ForceDestroy() => PoolingSystem.Instance.ReturnObjectToPool(Object, 0f, childOfPoolingSystem: true);

    // Health

    public override void TakeHit(AttackMessage message)
    {
        if (!IsDamageImmune && Knockback.Of(message, this) is { } push)
            AddExternalNavmeshForce(push);
    }

    public override void TakeDamage(AttackMessage? message)
    {
        if (IsDamageImmune)
            return;

        base.TakeDamage(message);
        if (message is null)
            return;

        AddHealth(-(float)message.damage);
        if (GetCurrentHealth() <= 0)
            GameActorHeathReachesZero(message);
        RefreshStatsBar();
        OnHealthValueChanged.Invoke(message.damage);
    }

    /// <summary>The events tell the amount that was offered, and <see cref="GameActor.HealSurplus"/> how much of it was too much.</summary>
    public void Heal(int amount, bool isLifeLeech = false)
    {
        var before = GetCurrentHealth();
        if (before >= GetMaxHealth())
            return;

        GetStat("Health").AddToBaseValue(amount, max: GetMaxHealth(), min: 0f);
        HealSurplus = amount - (GetCurrentHealth() - before);
        RefreshStatsBar();
        OnHeal.Invoke(amount);
        if (!isLifeLeech)
            OnHealExcludeLifeLeech.Invoke(amount);
        OnHealthValueChanged.Invoke(amount);
    }

    /// <summary>Takes health and its maximum from the row.</summary>
    public virtual void SetHealth() => SetFullHealth(CharacterData!.Health);

    /// <summary>Adds to the health, in spite of its name: without bounds and without a death.</summary>
    public virtual void SetHealth(int amount)
    {
        AddHealth(amount);
        RefreshStatsBar();
        OnHealthValueChanged.Invoke(amount);
    }

    public override void SetHealthByRatio(int ratio)
    {
        base.SetHealthByRatio(ratio);
        RefreshStatsBar();
    }

    public float GetHealthRemainRatio()
    {
        if (CombatUnit is null)
            Log.Warning("COMBAT UNIT IS NULL ON: " + Object.Name);
        return GetHealthRatio();
    }

    // Stats bar

    public virtual void SpawnStatsBar()
    {
        var template = _nextStatsBarPrefab ?? StatsBarPrefab;
        _nextStatsBarPrefab = null;
        if (ClonedStatsBar is { } old && old.Object.Template != template)
        {
            old.Object.Active = false;
            old.Object.Destroy();
        }

        if (ClonedStatsBar is null && template is not null)
            ClonedStatsBar = StatsBarBase.Create(template, this);
        if (!Object.ActiveInHierarchy)
            SetStatsBarObjectActive(false);
        ClonedStatsBar?.Init(this);
        RefreshStatsBar();
    }

    public virtual void RefreshStatsBar() => ClonedStatsBar?.SetView();

    public void SetStatsBarObjectActive(bool active) => ClonedStatsBar?.Object.Active = active;

    /// <summary>Moves the bar for a while; <see cref="StatsBarOffset"/> stays.</summary>
    public void ApplyStatsBarOffset(Vector3 offset) => ClonedStatsBar?.Follower?.SetOffset(offset);

    public void SetStatsBarPrefabForNextInitialization(Template? template) => _nextStatsBarPrefab = template;

    // Movement

    public static float GetMovementSpeed(CombatUnit? stats) => KivCharacterMotor.ResolveSpeed(stats);

    public virtual void MoveAgent(Vector3 dragVector, float movementMultiplier, bool lookForward = false) =>
        Motor.MoveAgent(dragVector, movementMultiplier, lookForward);

    public void MoveInDirection(Vector3 direction, float movementMultiplier, bool lookForward) =>
        Motor.MoveInDirection(direction, movementMultiplier, lookForward);

    public void Strafe(Vector3 direction, float movementMultiplier) => Motor.Strafe(direction, movementMultiplier);

    /// <summary>Call it each frame of the walk: it turns the body and moves the legs.</summary>
    public void MoveAgentWithDestionation(Vector3 destination, float movementMultiplier) =>
        Motor.MoveAgentWithDestionation(destination, movementMultiplier);

    public virtual void StopMovement() => Motor.StopMovement(clearAttackState: true);

    public void StopMovementPreservingAttackState() => Motor.StopMovement(clearAttackState: false);

    public void StopAgent() => Motor.StopAgent();

    public virtual void WarpTo(Vector3 destination)
    {
        Object.Active = true;
        KillDash();
        if (!Agent.Warp(destination))
            Transform.Position = destination; // the ground may come later
        StopMovement();
        OnWarped.Invoke();
    }

    public void AddExternalNavmeshForce(ExternalForce force) => Motor.AddExternalNavmeshForce(force);

    public void RemoveExternamlNavmeshForce(ExternalForce force) => Motor.RemoveExternamlNavmeshForce(force);

    public void ClearAllExternalForces() => Motor.ClearAllExternalForces();

    /// <summary>Dashes. One who is off the ground can't, and never calls back: ask <c>Agent.IsOnMesh</c> first.</summary>
    public void HandleTweenMovement(
        Vector3 direction, Vector3 destination, float duration, Ease ease, bool accountForEmptySpace, Action? completed) =>
        Motor.MoveDash(direction, destination, duration, (int)ease, accountForEmptySpace, completed);

    public void ResumeDash() => Motor.ResumeDash();

    public void KillDash() => Motor.KillDash();

    public Vector3 GetDashPoint(Vector3 direction, float distance, NavAgent agent) => Motor.GetDashPoint(direction, distance, agent);

    /// <param name="speed">1 turns at once, 10 within a few frames.</param>
    public virtual void LookDirection(Vector3 direction, float speed) => Motor.LookDirection(direction, speed);

    /// <summary>Turns even while the rotation is locked.</summary>
    public void LookMovementDirection(Vector3 direction, float speed) => Motor.LookMovementDirection(direction, speed);

    void ICharacterActorHost.NotifyMoving() => OnStartMoving.Invoke();

    void ICharacterActorHost.NotifyStanding() => OnStartStanding.Invoke();

    void ICharacterActorHost.NotifyWarped() => OnWarped.Invoke();

    void ICharacterActorHost.SetWalkSmokeActive(bool active) { }

    // Animation and view

    public float GetModifiedAnimationSpeed() => _animation.Speed;

    public void AddAnimationSpeedMultiplier(AnimationSpeedModifier modifier) => _animation.Add(modifier);

    public void RemoveAnimationSpeedMultiplier(AnimationSpeedModifier modifier) => _animation.Remove(modifier);

    public void BindBuffAnimationPresentation(Buff buff) => _animation.Bind(buff);

    public void ReleaseBuffAnimationPresentation(Buff buff) => _animation.Release(buff);

    public void RefreshNativeBuffAnimationPresentation() => _animation.Refresh();

    /// <summary>Ice may have come or gone.</summary>
    internal void RefreshStillness() => _animation.ShowStillness();

    public void BeginNativeStunAnimation() => _animation.BeginStunPose();

    /// <param name="restore">Takes the pose again if the stun goes on.</param>
    public void RefreshNativeStunAnimation(bool restore) => _animation.RefreshStunPose(restore);

    /// <summary>Holds the body still for a moment.</summary>
    public virtual void AnimationPause() => _animation.Pause();

    public void SetAnimatorRuntimeController(AnimatorController? controller)
    {
        if (controller is null)
            return;

        animator.Controller = controller;
        animator.Rebind();
        animator.Play(ANIMSTATENAME_DEFAULT);
        animator.Advance(0f);
        View.RefreshAnimationSpeeds();
        RefreshNativeStunAnimation(restore: true);
    }

    public void SetColor(MaterialProperty property, Color color) => View.SetPropertyOfAll(property, color);

    public void SetViewToDefault() => View.ClearRendererPropertyBlocks();

    [Button]
    public void FadeOutMaterials() => View.FadeOutRendererMaterials(3f);

    public void SetVisibility(bool isVisible)
    {
        View.SetRenderersVisible(isVisible);
        SetStatsBarObjectActive(isVisible);
    }

    public void SetModelLayer(int layer) => Motor.SetModelLayer(layer);

    public void SetActionFacingDirection(Vector3 direction) => Facing.Set(direction);

    public void RefreshActionFacingDirection() => Facing.Refresh();

    public void ClearActionFacingDirection() => Facing.Clear();

    public bool TryGetActionFacingDirection(out Vector3 direction)
    {
        direction = Facing.Direction ?? Vector3.Zero;
        return HasActionFacingDirection;
    }

    protected override void HandleNativeBuffAdded(Buff buff)
    {
        base.HandleNativeBuffAdded(buff);
        _animation.Bind(buff);
    }

    protected override void HandleNativeBuffValuesChanged(Buff buff)
    {
        base.HandleNativeBuffValuesChanged(buff);
        _animation.Bind(buff);
    }

    protected override void HandleNativeBuffRemoved(Buff buff)
    {
        _animation.Release(buff);
        base.HandleNativeBuffRemoved(buff);
    }

    /// <summary>Breaks off whatever it does.</summary>
    internal virtual void ForgetAction()
    {
        KillDash();
        SetCastingState(false);
        StopMovement();
        if (!_animation.IsInStunPose)
            animator.Play(ANIMSTATENAME_DEFAULT);
    }

    protected void RenewBaseAffixes()
    {
        IAffixEquipable.UnEquipAffixes(this);
        ApplyBaseAffixes(CharacterData!);
    }

    protected void SetFullHealth(float health)
    {
        GetStat("Health").SetBaseValue(health);
        GetStat("MaxHealth").SetBaseValue(health);
    }

    private void ForgetActionWhenDue()
    {
        var mustForget = IsHeld && !IsFrozen;
        if (mustForget && !_hasForgottenAction)
            ForgetAction();
        _hasForgottenAction = mustForget;
    }

    private void AddHealth(float amount) => GetStat("Health").AddToBaseValue(amount, float.MaxValue, float.MinValue);

    private CharacterData? FindRow()
    {
        if (!GameDataManager.IsInitialized)
            return null;

        var row = GameDataManager.Instance.GetGameDataWithKey<CharacterData>(SourceKey);
        if (row is null)
            Log.Error("MISSING CHARACTER DATA OF: " + SourceKey);
        return row;
    }

    private CombatUnit CreateStats(CharacterData row)
    {
        var stats = new CombatUnit();
        stats.AddStat("Attack", 0f).Register(RefreshStatsBar);
        stats.AddStat("MATK", row.MATK).Register(RefreshStatsBar);
        stats.AddStat("MaxHealth", 0f).Register(RefreshStatsBar);
        stats.AddStat("MovementSpeed", row.MovementSpeed);
        return stats;
    }

    /// <summary>A row has either innate abilities or base affixes; with both, the abilities count.</summary>
    private void ApplyBaseAffixes(CharacterData row)
    {
        if (row.GetInnateAbilities() is { Count: > 0 } abilities)
        {
            GrantInnateAbilities(abilities);
            return;
        }

        foreach (var key in row.GetBaseAffixList())
            IAffixEquipable.EquipAffix(AffixData.GetAffixDataWithFallback(key, log: true), this, this, this, null);
    }

    private void GrantInnateAbilities(List<string> keys)
    {
        var handle = new AffixHandle();
        Equipped_AffixHandles.Add(handle);
        try
        {
            foreach (var key in keys)
            {
                if (GrantAbility(key, this, this, null) is { } grant)
                    handle.Track(grant.Dispose);
                if (handle.IsDisposed)
                    throw new OperationCanceledException("Character was released during innate grants.");
            }
        }
        catch
        {
            handle.Dispose();
            Equipped_AffixHandles.Remove(handle);
            throw;
        }
    }
}
