using System.Diagnostics.CodeAnalysis;
using QV.Affixes;
using QV.BuffViews;
using QV.Buffs;
using QV.GameActors;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors.Grants;
using Velmoor.Game.Actors.Health;
using Velmoor.Game.Attacks;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Actors;

/// <summary>
/// Everything that takes part in a fight: heroes and foes, and the gear, skills and runes that act for a hero. It holds
/// their state and events, and is the door to their health, abilities, buffs and statuses.
/// </summary>
public class GameActor : GameActorBase, IBuffViewOwner, IOwnerSettable, IChildrenSettable
{
    private const int StaminaThatEndsExhaustion = 5;

    private readonly DamageImmunity _immunity = new();
    private readonly HashSet<string> _deathAbilitySnapshot = [];
    private readonly BuffGrants _buffs;
    private readonly BuffTicker _buffTicker;
    private readonly AbilityGrants _abilities;
    private int _attackScopedAbilityCount;
    private bool _unavailableNotificationSent;

    /// <summary>Once between two activations: at the death or the deactivation, whichever comes first.</summary>
    public EventList<GameActor> OnUnavailable { get; } = new();

    /// <summary>With the key of an ability or a buff that has just done its work.</summary>
    public event Action<string>? OnNativeAbilityExecuted;

    public event Action<Buff>? OnBuffAdded
    {
        add => Buffs.OnBuffAdded += value;
        remove => Buffs.OnBuffAdded -= value;
    }

    public event Action<Buff>? OnBuffRemoved
    {
        add => Buffs.OnBuffRemoved += value;
        remove => Buffs.OnBuffRemoved -= value;
    }

    // Buff views ask for these; our actors have no such moments.
    event Action? IBuffViewOwner.OnAboutToAttack { add { } remove { } }
    event Action? IBuffViewOwner.OnAboutToAttackCleared { add { } remove { } }
    event Action<bool>? IBuffViewOwner.OnVisibilityChanged { add { } remove { } }

    // Lifecycle
    public EventList OnGameActorInitialize { get; } = new();
    public EventList OnDestroyed { get; } = new();

    // As the attacker
    /// <summary>With the attacker and the defender.</summary>
    public EventList<GameActor, GameActor> OnBeforeAttackMessageCreated { get; } = new();

    public EventList<AttackMessage> OnAttackBeforeHit { get; } = new();
    public EventList<AttackMessage> OnAttackAfterHit { get; } = new();
    public EventList<AttackMessage> OnAttackPiercedTarget { get; } = new();
    public EventList<AttackMessage> OnKillTarget { get; } = new();
    public EventList<AttackMessage> OnEliteKilled { get; } = new();

    // As the defender
    public EventList<AttackMessage> OnDamageTaken { get; } = new();
    public EventList OnTakeDamage { get; } = new();
    public EventList<AttackMessage> OnShieldDamageTaken { get; } = new();
    public EventList<AttackMessage> OnBlock { get; } = new();
    public EventList<AttackMessage> OnDodged { get; } = new();

    /// <summary>Before the kill: a listener that heals saves the actor.</summary>
    public EventList<AttackMessage> OnHealthReachesZero { get; } = new();

    /// <summary>Abilities and buffs are gone by now. The record is null for a kill without a hit.</summary>
    public EventList<AttackMessage?> OnDeathEvent { get; } = new();

    public EventList<AttackMessage> OnKilledEvent { get; } = new();

    // Health, mana and stamina
    public EventList<int> OnHeal { get; } = new();
    public EventList<int> OnHealExcludeLifeLeech { get; } = new();

    /// <summary>What the latest heal offered beyond full health.</summary>
    public int HealSurplus { get; protected set; }

    /// <summary>Its number means something else for each kind of change: read the health itself.</summary>
    public EventList<int> OnHealthValueChanged { get; } = new();

    public EventList<int> OnManaGenerated { get; } = new();
    public EventList OnExhausted { get; } = new();

    // Movement
    /// <summary>When a dash ends.</summary>
    public EventList OnDash { get; } = new();

    public EventList OnWarped { get; } = new();
    public EventList OnStartMoving { get; } = new();
    public EventList OnStartStanding { get; } = new();
    public EventList OnGoldPickUp { get; } = new();

    // Abilities of the older form
    public EventList<Ability> OnDoAbility { get; } = new();

    /// <summary>With the first row of the key.</summary>
    public EventList<Ability> OnAbilityRemoved { get; } = new();

    /// <summary>Objects whose components get this actor's owner.</summary>
    public List<Transform> siblingActors { get; set; } = [];

    /// <summary>Objects whose first owner-settable component gets this actor.</summary>
    public List<Transform> childActors { get; set; } = [];

    /// <summary>Subclasses store it when they initialize.</summary>
    public int level { get; protected set; }

    /// <summary>Whom it acts for: the hero of a weapon, a skill, a pet.</summary>
    public GameActor? owner { get; protected set; }

    public int CampID { get; protected set; }
    public GameActor? Target { get; protected set; }
    public override CombatUnit? CombatUnit { get; protected set; }
    public override GameActorBase? RuntimeOwner => owner;
    public virtual List<AffixHandle> Equipped_AffixHandles { get; } = [];

    public override bool IsDead { get; protected set; }
    public bool isPaused { get; protected set; }
    public bool isAttacking { get; protected set; }
    public bool isCastingSkill { get; protected set; }
    public bool isRooted { get; protected set; }
    public bool isStanding { get; protected set; }
    public bool isMoving { get; protected set; }
    public bool IsDashing { get; protected set; }
    public bool IsDamageTakenRecently { get; protected set; }
    public bool IsLockRotation { get; protected set; }
    public bool IsElite { get; protected set; }

    // The hit rules heed some of these, but nothing in the game sets one: they stay false
    public bool IsUntouchable { get; protected set; }
    public bool IsDashInvincible { get; protected set; }
    public bool IsBlocking { get; protected set; }
    public bool IsParrying { get; protected set; }
    public bool IsPostureBroken { get; protected set; }
    public bool IsExhausted { get; protected set; }

    /// <summary>Not the status "Fear", which makes an actor run: ask <see cref="CharacterActor.IsAfraid"/>.</summary>
    public bool IsFeared { get; protected set; }

    /// <summary>Stunned by <see cref="SetStunState"/>, or held by a stun or freeze buff.</summary>
    public bool isStunned
    {
        get => ManualStunState || HasNativeControlBuff(freezeOnly: false);
        protected set => ManualStunState = value;
    }

    public bool IsDamageImmune => _immunity.IsActive;
    public IReadOnlyList<Buff> ActiveBuffs => Buffs.ActiveBuffs;

    /// <summary>By key, when the cooldowns of abilities end. They outlast the abilities, which gear grants anew at every change.</summary>
    internal Dictionary<string, float> AbilityReadyTimes { get; } = [];

    internal bool ManualStunState { get; private set; }
    internal BuffContainer Buffs => _buffs.Container;

    /// <summary>Its hits need an <see cref="AttackBuffScope"/> around them.</summary>
    internal bool HasAttackScopedAbilities => _attackScopedAbilityCount > 0;

    internal bool IsEliteOrBoss => IsElite || this is Boss;

    /// <summary>Its buffs and abilities stand still.</summary>
    internal bool IsTimeStopped => isPaused || TimeScale.Current <= 0f;

    public GameActor()
    {
        _buffs = new BuffGrants(this, HandleNativeBuffValuesChanged);
        _buffTicker = new BuffTicker(Buffs);
        _abilities = new AbilityGrants(this);
        Buffs.OnBuffAdded += HandleNativeBuffAdded;
        Buffs.OnBuffRemoved += HandleNativeBuffRemoved;
    }

    protected override void OnActivated()
    {
        _unavailableNotificationSent = false;
        GameActorContainer.Register(this);
    }

    /// <summary>Begins a life. Subclasses call this first, and store the level themselves.</summary>
    public override void Initialize(int level)
    {
        _immunity.ClearSources();
        OnGameActorInitialize.Invoke();
        RemoveAllAbility();
        Buffs.Clear();
        _deathAbilitySnapshot.Clear();
        AbilityReadyTimes.Clear();
        IsDead = false;
    }

    protected override void OnFrameUpdate()
    {
        if (IsTimeStopped)
        {
            _abilities.Canonical.ResetCanonicalMovementProgress();
            return;
        }

        TickBuffs(Time.Delta);
        _abilities.Canonical.TickCanonicalAbilities();
    }

    protected override void OnDeactivated()
    {
        Buffs.Clear();
        GameActorContainer.UnRegister(this);
        NotifyBecameUnavailable();
    }

    protected override void OnTeardown()
    {
        _abilities.Canonical.ClearCanonicalAbilities();
        Buffs.Clear();
        if (this is IAffixEquipable wearer)
            IAffixEquipable.UnEquipAffixes(wearer);
        CombatUnitContainer.Remove(CombatUnit, this);
        OnDeathEvent.RemoveAllListeners();
        OnAttackBeforeHit.RemoveAllListeners();
        OnHealExcludeLifeLeech.RemoveAllListeners();
        OnHealthValueChanged.RemoveAllListeners();
        OnDestroyed.Invoke();
        OnDestroyed.RemoveAllListeners();
        OnWarped.RemoveAllListeners();
    }

    // Owner and target

    public virtual void SetOwner(GameActor? actor) => owner = actor;
    public void SetTarget(GameActor? actor) => Target = actor;

    /// <summary>Where to aim what lands after some seconds. Only foes look ahead.</summary>
    internal virtual Vector3 Foresee(Transform target, float seconds) => target.Position;

    public void SetSiblingActors()
    {
        foreach (var settable in siblingActors.SelectMany(sibling => sibling.Object.FindAll<IOwnerSettable>()))
            settable.SetOwner(owner);
    }

    public virtual void SetChildrenActors()
    {
        foreach (var child in childActors)
            child.Object.Find<IOwnerSettable>()?.SetOwner(this);
    }

    // Flags

    public void SetEliteStatus(bool isElite) => IsElite = isElite;
    public void SetPostureBreakState(bool isBroken) => IsPostureBroken = isBroken;
    public void SetPauseState(bool paused) => isPaused = paused;
    public void SetRoot(bool rooted) => isRooted = rooted;
    public void SetCastingState(bool casting) => isCastingSkill = casting;
    public void SetLockRotationState(bool locked) => IsLockRotation = locked;
    public override void SetToStun() => SetStunState(true);
    public override void ClearStun() => SetStunState(false);

    public void SetStunState(bool stunned)
    {
        ManualStunState = stunned;
        (this as CharacterActor)?.RefreshNativeStunAnimation(restore: false);
    }

    public virtual void SetAttackState(bool attacking)
    {
        isAttacking = attacking;
        if (!attacking)
            isRooted = false;
    }

    public void SetDashingState(bool dashing)
    {
        var hasEnded = IsDashing && !dashing;
        IsDashing = dashing;
        if (hasEnded)
            OnDash.Invoke();
    }

    public void ClearAllFlags()
    {
        IsDashing = false;
        IsDead = false;
        isRooted = false;
        IsUntouchable = false;
        IsParrying = false;
        IsDashInvincible = false;
        _immunity.Clear();
        IsExhausted = false;
        isPaused = false;
    }

    // Stats, health, mana and stamina

    public void CreateDummyCombatUnit() => CombatUnit = new CombatUnit();

    /// <summary>For an actor that has its stats. A tag that was never set gives a stat of 0.</summary>
    public Stat GetStat(string tag) =>
        (CombatUnit ?? throw new InvalidOperationException($"{Object.Name} has no stats yet: initialize it first")).GetStatByTag(tag);

    /// <summary>Far below 0 after a hard killing blow.</summary>
    public int GetCurrentHealth() => CombatUnit?.GetStatByTag("Health").GetFinalValueInt() ?? 0;

    public override int GetMaxHealth() => CombatUnit?.GetStatByTag("MaxHealth").GetFinalValueInt() ?? 0;
    public float GetHealthRatio() => GetMaxHealth() is var max and >= 1 ? (float)GetCurrentHealth() / max : 0f;

    /// <param name="ratio">Percent.</param>
    public virtual void SetHealthByRatio(int ratio)
    {
        var max = GetMaxHealth();
        GetStat("Health").SetBaseValue((int)MathF.Ceiling(ratio / 100f * max));
        OnHealthValueChanged.Invoke(max);
    }

    public virtual void RecoverHealth(int amount)
    {
        var stat = GetStat("Health").AddToBaseValue(amount, float.MaxValue, float.MinValue);
        var (health, max) = (GetCurrentHealth(), GetMaxHealth());
        if (health > max)
            stat.SetBaseValue(max);
        OnHealthValueChanged.Invoke(health);
    }

    public virtual void RecoverMana(int amount)
    {
        var mana = GetStat("Mana").AddToBaseValue(amount, float.MaxValue, float.MinValue);
        var max = GetStat("MaxMana").GetFinalValueInt();
        if (mana.GetFinalValueInt() > max)
            mana.SetBaseValue(max);
    }

    /// <summary>Adds the amount, in spite of its name. It may be negative.</summary>
    public virtual void SetMana(int amount) =>
        GetStat("Mana").AddToBaseValue(amount, GetStat("MaxMana").GetFinalValueInt(), float.MinValue);

    public virtual void RecoverStamina(int amount) => SetStamina(amount);

    /// <inheritdoc cref="SetMana"/>
    public void SetStamina(int amount)
    {
        var stamina = GetStat("Stamina").AddToBaseValue(amount, GetStat("MaxStamina").GetFinalValueInt(), float.MinValue).GetFinalValueInt();
        if (!IsExhausted && stamina < 0)
        {
            IsExhausted = true;
            OnExhausted.Invoke();
        }
        else if (stamina >= StaminaThatEndsExhaustion)
        {
            IsExhausted = false;
        }
    }

    // Hits, death and revival

    public void SetDamageImmunity(float duration) => _immunity.Extend(duration);
    public void SetDamageImmunitySource(EngineObject? source, bool isImmune) => _immunity.SetSource(source, isImmune);

    public virtual void TakeHit(AttackMessage message) { }
    public virtual void Parry() { }
    public virtual void Dodge(AttackMessage message) => OnDodged.Invoke(message);
    public virtual void TakeShieldDamage(AttackMessage message) => OnShieldDamageTaken.Invoke(message);

    /// <summary>Only raises the events: characters lower their health themselves. Without a record it logs and does nothing.</summary>
    public virtual void TakeDamage(AttackMessage? message)
    {
        if (message is null)
        {
            Log.Warning("ATTACK INFO IS NULL", this);
            return;
        }

        CoreRuneEffectController.NotifyStatusDamage(message);
        OnDamageTaken.Invoke(message);
        OnTakeDamage.Invoke();
    }

    public override void ApplyEffectDamage(int amount, GameActorBase? sourceActor, object effect)
    {
        if (!IsDead && amount > 0 && !IsDamageImmune)
            TakeDamage(EffectDamage.CreateMessage(this, amount, sourceActor as GameActor, effect as Buff));
    }

    public virtual void GameActorHeathReachesZero(AttackMessage message)
    {
        OnHealthReachesZero.Invoke(message);
        if (GetCurrentHealth() < 1)
            KillGameActor(message);
    }

    public virtual void KillGameActor(AttackMessage? message)
    {
        if (IsDead)
            return;

        IsDead = true;
        TakeDeathSnapshot();
        RemoveAllAbility();
        Buffs.Clear();
        OnDeathEvent.Invoke(message);
        NotifyBecameUnavailable();
        KillCredit.Give(this, message);
    }

    /// <param name="ratio">Percent of its health.</param>
    public virtual void Revive(int ratio)
    {
        IsDead = false;
        _deathAbilitySnapshot.Clear();
        SetHealthByRatio(ratio);
    }

    /// <summary>Whether it died with an ability, buff or status of this key.</summary>
    public bool HadAbilityOnDeath(string key) => _deathAbilitySnapshot.Contains(key);

    /// <summary>The event of a trigger that comes with a hit record; null for all other triggers.</summary>
    public EventList<AttackMessage>? GetAttackMessageEvent(Trigger trigger) => trigger switch
    {
        Trigger.OnDamageTaken => OnDamageTaken,
        Trigger.OnAttackBeforeHit => OnAttackBeforeHit,
        Trigger.OnAttackAfterHit => OnAttackAfterHit,
        Trigger.OnEliteKilled => OnEliteKilled,
        Trigger.OnKillTarget => OnKillTarget,
        Trigger.OnDodged => OnDodged,
        Trigger.OnBlock => OnBlock,
        Trigger.OnDeath => OnDeathEvent!,
        Trigger.OnHealthReachesZero => OnHealthReachesZero,
        Trigger.OnAttackPiercedTarget => OnAttackPiercedTarget,
        _ => null,
    };

    // Abilities. A key names an ability of either form, or else a buff.

    /// <summary>The ability stays while a handle of its key lives. Null when nothing was granted.</summary>
    public IDisposable? GrantAbility(string key, GameActor? giver, GameActor? receiver, AffixSave? save = null) =>
        _abilities.Grant(key, new AbilityOrigin(giver, receiver, save));

    public IDisposable GrantAbility(KivAbilityData definition, GameActor? sourceActor, AffixSave? save = null) =>
        _abilities.Grant(definition, sourceActor, save);

    /// <summary>Grants without a handle: the ability stays until it is removed.</summary>
    public virtual void AddAbility(string key, GameActor? owner, GameActor? receiver, AffixSave? affixSave = null) =>
        _abilities.Add(key, new AbilityOrigin(owner, receiver, affixSave));

    /// <summary>Whatever handles are left do nothing any more.</summary>
    public virtual void RemoveAbility(string key) => _abilities.Remove(key);

    public bool HasAbility(string key) => _abilities.Has(key);
    public List<Ability>? GetNestedAbility(string key) => GetAbilityGroups().GetValueOrDefault(key);
    public IReadOnlyDictionary<string, List<Ability>> GetAbilityGroups() => _abilities.Legacy.Groups;

    /// <summary>How many different actors grant it this ability.</summary>
    public int CountCanonicalAbilitySources(string key) => _abilities.Canonical.CountSources(key);

    internal void NotifyNativeAbilityExecuted(string key) => OnNativeAbilityExecuted?.Invoke(key);
    internal void RetainAttackScopedAbility() => _attackScopedAbilityCount++;
    internal void ReleaseAttackScopedAbility() => _attackScopedAbilityCount = Math.Max(0, _attackScopedAbilityCount - 1);
    protected virtual void RemoveAllAbility() => _abilities.RemoveAll();

    // Buffs

    /// <summary>The buff lives by its own rules. Null when no further stack was made.</summary>
    public Buff? GrantBuff(string key, GameActor? sourceActor = null, string? sourceKey = null, AffixSave? save = null) =>
        _buffs.Grant(key, sourceActor, sourceKey, save);

    /// <summary>The buff stays no longer than the lease, unless something else holds it too.</summary>
    /// <param name="resolvedDefinitions">Rows that are worked out already.</param>
    public BuffGrantLease AcquireBuff(
        string key, GameActor? source, string? sourceKey, AffixSave? save = null, bool reportExecution = true,
        IReadOnlyList<KivBuffData>? resolvedDefinitions = null) =>
        _buffs.Acquire(new BuffGrantLease(this, key, source, sourceKey, save), source, reportExecution, resolvedDefinitions);

    /// <summary>Works the values of a running buff out anew for another source. False when the buff is gone.</summary>
    public bool RebindBuffValues(Buff? buff, GameActor? source, AffixSave? save) => _buffs.RebindValues(buff, source, save);

    public bool HasBuff(string key) => Buffs.HasBuff(key);
    public int CountBuffStacks(string key) => Buffs.CountStacks(key);
    public bool RemoveBuffInstance(Buff? buff) => Buffs.RemoveInstance(buff);
    public void ClearBuffs() => Buffs.Clear();

    /// <summary>Removes the newest stacks first, and returns how many.</summary>
    /// <param name="sourceKey">Only those that were granted with it.</param>
    public int RemoveBuff(string key, string? sourceKey = null, int maximum = int.MaxValue) => Buffs.Remove(key, sourceKey, maximum);

    public void TickBuffs(float deltaTime)
    {
        if (!IsTimeStopped)
            _buffTicker.Tick(deltaTime);
    }

    protected virtual void HandleNativeBuffAdded(Buff buff) { }
    protected virtual void HandleNativeBuffRemoved(Buff buff) { }
    protected virtual void HandleNativeBuffValuesChanged(Buff buff) { }

    // Statuses. One may be held as a buff or as an ability.

    public static bool IsStandardStatusKey([NotNullWhen(true)] string? key) => key is not null && BuffTable.Statuses.Contains(key);

    public bool HasStatus(string? key) => !string.IsNullOrWhiteSpace(key) && (HasAbility(key) || StatusBuffs.Any(ActiveBuffs, key));

    public int GetStatusStackCount(string? key) => string.IsNullOrWhiteSpace(key)
        ? 0
        : (GetNestedAbility(key) is [var first, ..] ? first.stackCount : 0) + StatusBuffs.CountStacks(ActiveBuffs, key);

    /// <param name="owner">Who causes it.</param>
    public virtual void ApplyStatusEffect(string key, GameActor? owner, GameActor? receiver, AttackMessage? triggeringAttack = null)
    {
        if (StatusEffectRuleProcessor.TryApplySpecialRule(this, key, owner, receiver, triggeringAttack)
            || !StatusEffectRuleProcessor.TryAddAbility(this, key, owner, receiver))
            return;

        CoreRuneEffectController.FindForSource(owner)?.NotifyStatusApplied(key, this, GetStatusStackCount(key), triggeringAttack);
    }

    public void RemoveStatus(string? key)
    {
        if (string.IsNullOrWhiteSpace(key))
            return;

        var buffs = ActiveBuffs.Where(buff => StatusBuffs.Matches(buff, key)).ToList();
        RemoveAbility(key);
        foreach (var buff in buffs)
            Buffs.RemoveInstance(buff);
    }

    /// <summary>Grants the status as a buff. False when no buff row has the key.</summary>
    internal bool TryGrantNativeStatus(string key, GameActor? source)
    {
        if (CombatRows.Find<KivBuffData>(key) is null)
            return false;

        GrantBuff(key, source, key);
        return true;
    }

    /// <summary>Whether a buff stuns or freezes it. Elites and bosses shrug off a stun, but not a freeze.</summary>
    internal bool HasNativeControlBuff(bool freezeOnly) =>
        StatusBuffs.AnyOfType(ActiveBuffs, "Freeze") || (!freezeOnly && !IsEliteOrBoss && StatusBuffs.AnyOfType(ActiveBuffs, "Stun"));

    /// <summary>Whether an ability of the older form freezes it.</summary>
    internal bool HasLegacyFreezeControl() => GetNestedAbility("Freeze")?.Exists(static ability => ability.HasControlEffect) == true;

    private void TakeDeathSnapshot()
    {
        _deathAbilitySnapshot.Clear();
        _deathAbilitySnapshot.UnionWith(_abilities.Keys);
        _deathAbilitySnapshot.UnionWith(StatusBuffs.KeysOf(ActiveBuffs));
    }

    private void NotifyBecameUnavailable()
    {
        if (_unavailableNotificationSent)
            return;

        _unavailableNotificationSent = true;
        OnUnavailable.Invoke(this);
    }
}
