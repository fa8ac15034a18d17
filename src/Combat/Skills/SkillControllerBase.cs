/*
 * Keeps the state of a scene skill in one SkillRuntime and surrounds it with an owner, costs,
 * events and a data row. Each frame Tick advances first the cast, then the recharge timer, and a
 * timed cast that has run out goes to EndSkill. A cast passes from StartSkill through
 * DoActionPointEvents, which sets the cooldown, to EndSkill; none of these three checks or pays,
 * which is left to CanCastSkill and TryConsumeSkillResources. Limits and recharge mode come from
 * the row and the bonus casts, and the Runtime property writes them into the state, so calls that
 * depend on them go through it and not through the field.
 */
using QV.GameActors;
using QV.GameData;

namespace QV.Skills;

/// <summary>
/// A skill in the scene: it belongs to an actor, pays with its stamina and mana, and keeps its cast time, cooldown and
/// charges. Derived skills decide when it is cast and what it does.
/// </summary>
public abstract class SkillControllerBase : Component, IActorSkill
{
    private readonly SkillRuntime _runtime = new();
    private string _sourceKey = "";
    private SkillData? _skillData;
    /// <summary>
    /// Waives stamina and mana but not the charge, and holds until EndSkill or ResetSkill drops it.
    /// </summary>
    private bool _ignoresResourceCosts;
    private bool _ignoresCooldown;

    public event Action<SkillControllerBase>? OnSkillRefreshed;
    public event Action<SkillControllerBase>? OnSkillCooldownReduced;

    public EventList SkillStartEvents { get; } = new();
    public EventList ActionPointEvents { get; } = new();
    public EventList SkillEndEvents { get; } = new();

    /// <summary>The row; one that is known only by its key is looked up in the framework's own table.</summary>
    public SkillData? SkillData => _skillData ??= GameDataManager.Instance?.GetGameDataWithKey<SkillData>(_sourceKey);

    /// <summary>
    /// The key that was set wins; the row's own key serves only when that one is blank.
    /// </summary>
    public virtual string SkillKey => string.IsNullOrWhiteSpace(_sourceKey) ? SkillData?.Key ?? "" : _sourceKey;
    public GameActorBase? Owner { get; private set; }
    public GameActorBase? AimTarget { get; protected set; }
    public bool IsAiming { get; protected set; }
    public int ActionPointExecutionCount { get; private set; }

    public bool IsCasting => _runtime.IsCasting;
    public bool IsOnCooldown => CooldownRemaining > 0f;
    public float CastDurationRemaining => _runtime.CastRemaining;
    public float CooldownRemaining => _runtime.CooldownRemaining;
    public int BonusCastCount { get; private set; }
    public int MaxCastCount => Math.Max((SkillData?.CastCount ?? 0) + BonusCastCount, 0);
    /// <summary>
    /// Reading this may change state: the first read fills the charges. With no limit it is 0,
    /// which does not mean that no cast is left.
    /// </summary>
    public int CurrentCastCount => MaxCastCount == 0 ? 0 : FilledRuntime.Charges;

    public virtual bool IsExecutionActive => IsCasting;
    public virtual bool CanCastDuringCooldown => false;
    public virtual bool CastOnMouseUp => false;
    public virtual bool AutoCastOnMouseFree => true;
    /// <summary>
    /// A missing row also counts as needing a target.
    /// </summary>
    public virtual bool RequiresLiveTargetForInput => SkillData is not { CanCastWithoutTarget: true };

    protected virtual bool IsRuntimePaused => false;
    protected virtual string StaminaStatTag => "Stamina";
    protected virtual string ManaStatTag => "Mana";
    protected virtual string CooldownRecoveryStatTag => "CooldownReduction";

    private float FullCooldown => SkillData?.GetCooldown() ?? 0f;
    private bool RechargesCasts => MaxCastCount > 0 && SkillData is { RechagesCastCountCharges: true };

    /// <summary>The state, set up for the row as it is now.</summary>
    private SkillRuntime Runtime
    {
        get
        {
            _runtime.MaxCharges = MaxCastCount;
            _runtime.Cooldown = FullCooldown;
            _runtime.RechargeAfterEachCharge = RechargesCasts;
            // A row with 3 casts that recharge gets one back per timer, or all 3 if
            // RechargeCountToMax is set. Without a limit the timer gives back nothing.
            _runtime.RechargeMode = MaxCastCount == 0 ? SkillRechargeMode.TimerOnly
                : RechargesCasts && SkillData is { RechargeCountToMax: false } ? SkillRechargeMode.OneAtATime
                : SkillRechargeMode.RefillAll;
            return _runtime;
        }
    }

    private SkillRuntime FilledRuntime
    {
        get
        {
            var runtime = Runtime;
            runtime.EnsureCharges();
            return runtime;
        }
    }

    protected override void OnFrameUpdate()
    {
        // The pause stops cast and cooldown alike, but only here: a direct call of Tick still lets
        // time pass.
        if (!IsRuntimePaused)
            Tick(Time.Delta);
    }

    /// <summary>
    /// Otherwise the actor would keep a skill that is already torn down, so an override has to call
    /// this one.
    /// </summary>
    protected override void OnTeardown() => Owner?.UnregisterSkill(this);

    public virtual void SetOwner(GameActorBase? actor)
    {
        ClearInputAim();
        // The same owner skips only the unregistering; RegisterSkill runs again either way.
        if (Owner != actor)
            Owner?.UnregisterSkill(this);
        Owner = actor;
        Owner?.RegisterSkill(this);
    }

    public void SetSkillDataSourceKey(string? key) => ChangeSkill(key ?? "", null);
    public void SetSkillData(SkillData? row) => ChangeSkill(row?.Key ?? "", row);

    public void Tick(float deltaTime)
    {
        // The cast goes first because the cooldown stands still during it. In the tick that ends
        // the cast, the cooldown already moves.
        TickCast(deltaTime);
        TickCooldown(deltaTime);
    }

    public virtual void PlaySkill() { }
    public virtual void PrepareInputCast(Vector3 direction) { }

    public virtual void ResetSkill()
    {
        ClearInputAim();
        DropWaivers();
    }

    public virtual void HandleDeselected() => ClearInputAim();

    public virtual void StartSkill()
    {
        ClearInputAim();
        _runtime.IsCasting = true;
        _runtime.CastRemaining = SkillData?.GetCastDuration() ?? 0f;
        SkillStartEvents.Invoke();
        NotifySkillRefreshed();
    }

    /// <summary>The moment at which the skill does what it does. The cooldown begins here.</summary>
    public virtual void DoActionPointEvents()
    {
        // The timer is set here but does not run down until IsCasting is cleared, since the
        // recharge does not advance during a cast.
        _runtime.CooldownRemaining = FullCooldown;
        ActionPointExecutionCount++;
        ActionPointEvents.Invoke();
        NotifySkillRefreshed();
    }

    public virtual void EndSkill()
    {
        _runtime.IsCasting = false;
        _runtime.CastRemaining = 0f;
        // Dropped before the end events, so that a waiver armed by one of their handlers survives
        // for the next cast.
        DropWaivers();
        SkillEndEvents.Invoke();
        NotifySkillRefreshed();
    }

    public void CancelSkill()
    {
        if (IsCasting)
            EndSkill();
        // Runs even without a cast, to clear the aim and any armed waiver.
        ResetSkill();
    }

    /// <summary>False when there was nothing to cancel: no cast and no charge missing.</summary>
    public virtual bool CancelSkillAndForceCooldown()
    {
        // Without a limit both counts are 0, so only a running cast can be cancelled then.
        if (!IsCasting && CurrentCastCount >= MaxCastCount)
            return false;

        // A longer remaining cooldown is kept. It is set before EndSkill so that the end events
        // already see it.
        _runtime.CooldownRemaining = MathF.Max(CooldownRemaining, FullCooldown);
        if (IsCasting)
            EndSkill();
        else
            NotifySkillRefreshed();
        return true;
    }

    /// <summary>
    /// A running timer blocks the cast unless casts recharge and one is left, because it then only
    /// counts toward a missing charge.
    /// </summary>
    public virtual bool CanCastSkill() =>
        Owner.Exists() && SkillData is not null && !IsCasting
        && (_ignoresCooldown || !IsOnCooldown || (RechargesCasts && HasEnoughCastCountCharge()))
        && HasEnoughSkillResources();

    public bool CanCastSkillIgnoringCooldown()
    {
        // The flag is borrowed so that overrides of CanCastSkill are asked too. Putting the old
        // value back keeps an armed bypass, even if the check throws.
        var before = _ignoresCooldown;
        _ignoresCooldown = true;
        try
        {
            return CanCastSkill();
        }
        finally
        {
            _ignoresCooldown = before;
        }
    }

    /// <summary>The next cast costs neither stamina nor mana.</summary>
    public void ArmFreeResourceCast() => _ignoresResourceCosts = true;

    /// <summary>The next cast need not wait for the cooldown.</summary>
    public void ArmCooldownBypassCast() => _ignoresCooldown = true;

    public virtual bool CanQueueAttackResources(int attackIndex) => HasEnoughSkillResources();
    public virtual bool TryConsumeAttackResources(int attackIndex) => TryConsumeSkillResources();

    /// <summary>More or fewer casts in a row than the row gives. The bonus never falls below 0.</summary>
    public void AddBonusCastCount(int amount)
    {
        if (amount == 0)
            return;

        BonusCastCount = Math.Max(0, BonusCastCount + amount);
        // Charges not yet filled are left alone, as the first fill uses the new maximum. With 1 of
        // 2 left, a bonus of 1 gives 2 of 3; taking it away leaves 2 of 2.
        if (_runtime.ChargesInitialized)
            _runtime.Charges = Math.Min(_runtime.Charges + Math.Max(amount, 0), MaxCastCount);
        NotifySkillRefreshed();
    }

    /// <summary>Lengthens the running cooldown or, with a negative amount, shortens it.</summary>
    public void ChangeElapsedCooldown(float amount)
    {
        _runtime.CooldownRemaining = MathF.Max(0f, CooldownRemaining + amount);
        // Reaching 0 here must give back charges as a timer that runs out does. With one at a time
        // and more still missing, the timer starts again at the full cooldown.
        if (!IsOnCooldown)
            Runtime.CompleteCooldown();
        NotifyCooldownReduced();
        NotifySkillRefreshed();
    }

    /// <summary>
    /// Filled first, so that a skill never used is not captured with 0 charges.
    /// </summary>
    public SkillRuntimeSnapshot CaptureRuntimeState() => FilledRuntime.Capture();

    public void RestoreRuntimeState(SkillRuntimeSnapshot state, bool restoreCasting)
    {
        // Goes through Runtime so that charges are clamped to the present maximum: 3 saved charges
        // become 2 if only 2 are allowed now. No start or end events run.
        Runtime.Restore(state, restoreCasting);
        NotifySkillRefreshed();
    }

    public float GetCooldownRemaining() => CooldownRemaining;

    /// <summary>How much of the cooldown is over, 0 to 1.</summary>
    public float GetCooldownRatio() => ShareDone(CooldownRemaining, FullCooldown);

    public float GetCastDurationRatio() => ShareDone(CastDurationRemaining, SkillData?.GetCastDuration() ?? 0f);

    protected virtual void OnManaConsumed() { }
    protected virtual void NotifySkillRefreshed() => OnSkillRefreshed?.Invoke(this);
    protected virtual void NotifyCooldownReduced() => OnSkillCooldownReduced?.Invoke(this);

    /// <summary>Casts it at once if it can be cast.</summary>
    protected bool TryStartSkillLifecycle()
    {
        // Only checks the costs; nothing is paid here. The cast stays open afterwards, until its
        // time runs out or EndSkill is called.
        if (!CanCastSkill())
            return false;
        StartSkill();
        DoActionPointEvents();
        return true;
    }

    protected void ClearInputAim()
    {
        AimTarget = null;
        IsAiming = false;
    }

    /// <summary>Any stamina at all will do: the last cast may overdraw it.</summary>
    protected bool HasEnoughAttackStamina() => CanPay(SkillData?.StaminaCost, StaminaStatTag, atLeast: 1);

    protected bool HasEnoughMana() => CanPay(SkillData?.ManaCost, ManaStatTag, atLeast: SkillData?.ManaCost ?? 0);
    protected bool HasEnoughCastCountCharge() => MaxCastCount == 0 || CurrentCastCount > 0;
    protected bool HasEnoughSkillResources() => HasEnoughAttackStamina() && HasEnoughMana() && HasEnoughCastCountCharge();

    /// <summary>Pays a cast with stamina, mana and a charge, or with nothing when one of them is missing.</summary>
    protected bool TryConsumeSkillResources()
    {
        // Everything is checked before anything is taken, so a missing charge cannot cost stamina
        // or mana.
        if (!Owner.Exists() || !HasEnoughSkillResources())
            return false;

        if (!_ignoresResourceCosts && Owner.CombatUnit is { } stats && SkillData is { } row)
        {
            if (row.StaminaCost > 0)
                stats.GetStatByTag(StaminaStatTag).AddToBaseValue(-row.StaminaCost, float.MaxValue, float.MinValue);
            if (row.ManaCost > 0)
            {
                stats.GetStatByTag(ManaStatTag).AddToBaseValue(-row.ManaCost, int.MaxValue, 0f);
                OnManaConsumed();
            }
        }

        return TryConsumeCastCountChargeOnly();
    }

    protected bool TryConsumeCastCountChargeOnly()
    {
        // Also spends a charge under a resource waiver. If casts recharge, this starts a timer
        // that stands and leaves a running one alone; otherwise only the last charge starts it.
        var isPaid = Runtime.ConsumeCharge(requireAvailable: true);
        if (isPaid && MaxCastCount > 0)
            NotifySkillRefreshed();
        return isPaid;
    }

    /// <summary>
    /// With 2 of 8 seconds left, 0.75 is done. A length of 0 counts as done, which also avoids
    /// dividing by it.
    /// </summary>
    private static float ShareDone(float remaining, float full) => full <= 0f ? 1f : (full - remaining) / full;

    /// <summary>
    /// A cost of 30 stamina passes with 1 left, while 30 mana needs all 30. A price of 0 needs no
    /// stats; a missing row or missing stats fail unless costs are waived.
    /// </summary>
    private bool CanPay(int? cost, string statTag, int atLeast) =>
        _ignoresResourceCosts
        || (Owner.Exists() && cost is { } price && (price <= 0 || Owner.CombatUnit?.GetStatByTag(statTag).GetFinalValueInt() >= atLeast));

    private void DropWaivers()
    {
        _ignoresResourceCosts = false;
        _ignoresCooldown = false;
    }

    /// <summary>Registers anew, since the actor finds its skills by key.</summary>
    private void ChangeSkill(string key, SkillData? row)
    {
        // Must come before the key changes, or the actor would look for the skill under the new
        // key.
        Owner?.UnregisterSkill(this);
        _sourceKey = key;
        _skillData = row;
        // The next use fills the charges to the new row's maximum. A running cast, the cooldown
        // and the bonus casts carry over.
        _runtime.ChargesInitialized = false;
        _runtime.Charges = 0;
        Owner?.RegisterSkill(this);
    }

    private void TickCast(float deltaTime)
    {
        // A cast without a duration is left to run until somebody calls EndSkill.
        if (!IsCasting || SkillData is { CastDuration: <= 0 })
            return;
        // The end comes one tick after the time reaches 0: 0.5 seconds at 0.3 a tick goes to 0.2,
        // then 0, then EndSkill.
        if (Runtime.AdvanceCast(deltaTime, hasTimedCast: true))
            EndSkill();
        else
            NotifySkillRefreshed();
    }

    private void TickCooldown(float deltaTime)
    {
        // A stat of 25 makes time pass 1.25 times as fast, so 8 seconds take 6.4. A negative stat
        // does not slow it.
        if (Owner.OrNull()?.CombatUnit is { } stats)
            deltaTime *= 1f + Math.Max(0, stats.GetStatByTag(CooldownRecoveryStatTag).GetFinalValueInt()) / 100f;
        if (Runtime.AdvanceRecharge(deltaTime))
            NotifySkillRefreshed();
    }
}
