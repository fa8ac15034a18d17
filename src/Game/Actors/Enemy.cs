using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.Actors.Foes;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Actors;

/// <summary>A foe: it grows with its level, flinches, sleeps far from the hero, gives up a chase and announces its death.</summary>
public class Enemy : CharacterActor
{
    private const int Camp = 1;
    private const float AlertSeconds = 0.8f;
    private const float CriticalChanceAgainstRunes = 100f; // a tenth of its hits

    private readonly Dormancy _dormancy;
    private readonly Retreat _retreat;
    private readonly Fright _fright;
    private readonly Foresight _foresight;
    private List<IEnemyBehavior> _behaviors = [];
    private float _lastStaggerTime;
    private bool _isStatsBarRevealed;

    /// <summary>After its own death event, which pays the rewards.</summary>
    [field: ThreadStatic]
    public static event Action<Enemy>? OnEnemyKilled;

    /// <summary>It has noticed the hero.</summary>
    [field: ThreadStatic]
    public static event Action<Enemy>? OnEnemyAlerted;

    /// <summary>Just before it takes damage above 0.</summary>
    [field: ThreadStatic]
    public static event Action<Enemy>? OnEnemyHit;

    public required SceneObject TargetRing { get; init; }

    /// <summary>Shows over its bar when it notices the hero.</summary>
    public Template? AlertIndicator { get; set; }

    public float TakeDamageReactCooldown { get; set; } = 0.25f;
    public float PerformanceSleepDistance { get; set; } = 42f;
    public float PerformanceWakeDistance { get; set; } = 34f;
    public float PerformanceDormancyCheckInterval { get; set; } = 0.25f;

    public bool CanDropItems { get; private set; } = true;
    public bool MustDropItems { get; private set; }
    public bool CanDropGold { get; private set; } = true;
    public bool GivesExperience { get; private set; } = true;
    public bool ShowGoldInStatsBar { get; private set; } = true;

    public EnemyCombatRules? CombatRules { get; private set; }
    public Vector3 SpawnOrigin { get; private set; }
    public bool IsRetreating { get; private set; }

    /// <summary>It is after the hero, and not on its way home. One who has fallen counts until he is gone.</summary>
    public virtual bool IsHunting => isAlerted && !IsRetreating;

    public bool IsPerformanceDormant => _dormancy.IsDormant;

    /// <summary>Until then it only stands there, so that the hero can see who has come.</summary>
    internal float ActsFrom { get; set; }

    /// <summary>It may follow its script.</summary>
    public bool CanRunEnemyBehavior => !IsDead && !IsHeld && !IsRetreating && !IsPerformanceDormant;

    /// <summary>Null outside any area.</summary>
    internal static GameMode? AreaMode => LevelManager.Instance is { CurrentAreaData: not null } level ? level.CurrentGameMode : null;

    /// <summary>It stands or walks: no attack, stagger or stun is playing.</summary>
    internal bool IsInDefaultState => animator.CurrentState().IsName(ANIMSTATENAME_DEFAULT);

    /// <summary>The hero has run away.</summary>
    internal bool HasLostTarget => CombatRules is { } rules && Target.Exists()
        && EnemyCombatRules.Outside(Transform.Position, Target.Transform.Position, rules.TargetLeash);

    protected virtual bool HasStatsBar => !IsDead && !IsPerformanceDormant;

    private bool CanStepAside => _behaviors.Count > 0 && this is not Boss && !IsPerformanceDormant && !isStunned && !isRooted && !isPaused
        && Agent.Speed > 0f && IsInDefaultState;

    public Enemy()
    {
        _dormancy = new Dormancy(this);
        _retreat = new Retreat(this);
        _fright = new Fright(this);
        _foresight = new Foresight(this);
    }

    protected override void OnFrameUpdate()
    {
        if (CombatUnit is null)
            return;

        RefreshCombatTarget();
        _dormancy.CheckWhenDue();
        Agent.MakesRoom = CanStepAside;
        if (IsPerformanceDormant)
        {
            TickBuffs(Time.Delta);
            return;
        }

        base.OnFrameUpdate();
        _foresight.Watch();
        RefreshBehaviors();
        _retreat.Update();
        if (_behaviors.Count > 0)
            _fright.Update();
    }

    /// <summary>Sets it up for one spawn. Throws when its script is broken.</summary>
    public override void Initialize(int level)
    {
        _retreat.StopRecovery();
        _isStatsBarRevealed = this is Boss;
        (CanDropItems, MustDropItems, CanDropGold, GivesExperience, ShowGoldInStatsBar) = (true, false, true, true, true);
        base.Initialize(level);

        if (CoreRuneFeature.IsEnabled) // runes bring resistance to critical hits
            GetStat("CriticalChance").SetBaseValue(CriticalChanceAgainstRunes);
        MustDropItems = CharacterData!.IsBoss == EnemyType.Boss;
        (CombatRules, isAlerted, IsRetreating, SpawnOrigin) = (null, false, false, Transform.Position);
        _dormancy.Reset();
        _lastStaggerTime = float.NegativeInfinity;
        SetEnemyAttack();
        CampID = Camp;
        SetEliteStatus(false); // in its last life it may have been an elite, or called by another foe
        SetOwner(null);
        foreach (var part in FindAllInChildren<IOwnerSettable>(includeInactive: true).Where(part => part != this))
            part.SetOwner(this);
        Agent.Enabled = true;
        SetTargetRing(false);
        ShowStatsBar();
        SetViewToDefault();
        Find<MissionMarker>()?.Refresh();
        InitializeBehaviors(); // last, so that a foe with a broken script is whole in all else
    }

    /// <summary>For spawners. A foe with a broken script or row stands idle and can be killed, so its wave or mission still ends.</summary>
    public void InitializeOrStandIdle(int level)
    {
        try
        {
            Initialize(level);
        }
        catch (Exception failure) // scripts and rows can be broken in many ways
        {
            Log.Error($"The foe {SourceKey} stands idle: {failure.Message}", this);
        }
    }

    /// <summary>Null when the row names no foe's template, or when that can't be built, which is logged.</summary>
    public static Template? FindTemplate(CharacterData row)
    {
        try
        {
            return Template.Find(row.PrefabPath) is { } template && template.Sample.Find<Enemy>() is not null ? template : null;
        }
        catch (Exception failure) // it is made from several content files
        {
            Log.Error($"The foe {row.Key} is left out: {failure.Message}");
            return null;
        }
    }

    public static bool ShouldRevealStatsBar(bool isBoss, bool alreadyRevealed, int incomingDamage) =>
        isBoss || alreadyRevealed || incomingDamage > 0;

    public static bool ShouldShowMissionTargetIndicator(
        string? enemyKey, MissionObjective missionObjective, string? missionTargetDataId, bool objectiveReached, bool isDead) =>
        missionObjective == MissionObjective.DefeatSpecificEnemy && !objectiveReached && !isDead
        && !string.IsNullOrWhiteSpace(enemyKey) && enemyKey == missionTargetDataId;

    public override void SetHealth() => SetFullHealth(ScaleByLevel(CharacterData!.Health));

    public void SetEnemyAttack()
    {
        GetStat("Attack").SetBaseValue(ScaleByLevel(CharacterData!.Attack));
        GetStat("MATK").SetBaseValue(ScaleByLevel(CharacterData.MATK));
    }

    public int GetGoldEarn()
    {
        var gold = int.CreateSaturating(CharacterData!.BioMass * (1L + level));
        return EnemyRewardBalanceSettings.Instance.GetGoldAmount(gold, CharacterData.IsBoss);
    }

    public void SetDropItems(bool canDrop) => CanDropItems = canDrop;
    public void SetMustDropItems(bool mustDrop) => MustDropItems = mustDrop;
    public void SetDropGold(bool canDrop) => CanDropGold = canDrop;
    public void SetTargetRing(bool isShown) => TargetRing.Active = isShown;
    public void SetSpawnOrigin(Vector3 point) => SpawnOrigin = point;
    public void SetRetreatState(bool isRetreating) => IsRetreating = isRetreating;
    public void SetPerformanceDormant(bool isDormant) => _dormancy.Set(isDormant);
    public void ConfigureCombatRules(EnemyCombatRules? rules) => CombatRules = rules;

    /// <summary>For one that has paid before: its death brings nothing.</summary>
    public void WithholdRewards()
    {
        CanDropGold = CanDropItems = GivesExperience = false;
        SetStatsBarGoldVisible(false);
    }

    public void SetStatsBarGoldVisible(bool isVisible)
    {
        ShowGoldInStatsBar = isVisible;
        ShowStatsBar();
    }

    public void RegisterEnemyBehavior(IEnemyBehavior behavior)
    {
        if (!_behaviors.Contains(behavior))
            _behaviors.Add(behavior);
    }

    public bool CanReceiveCombatDamage() => !IsDead;
    public bool CanEmitAttack(Component? emitter = null) => !IsDead && !IsRetreating;

    /// <summary>Another name for <see cref="CanRunEnemyBehavior"/>.</summary>
    public bool CanEnemyBehaviorsRun() => CanRunEnemyBehavior;

    public bool IsTargetInCastRange(float range) =>
        range >= 0f && Target.OrNull() is { IsDead: false } target && CanEmitAttack()
        && !EnemyCombatRules.Outside(Transform.Position, target.Transform.Position, range);

    public bool IsOutsideCombatRange() =>
        HasLostTarget || (CombatRules is { } rules && EnemyCombatRules.OutsideSpawnRange(SpawnOrigin, Transform.Position, rules.SpawnLeash));

    public virtual void OnParried(GameActor parrying) => parrying.Parry();

    /// <summary>Turns it against the hero, also on its way home. One that was led too far away goes home first.</summary>
    public override void SetToAlert(bool invokeOthers)
    {
        RefreshCombatTarget();
        if (IsDead)
            return;

        _retreat.StopRecovery();
        if (!IsOutsideCombatRange())
            _retreat.End();
        _dormancy.Set(false);
        if (isAlerted)
            return;

        _foresight.Forget();
        if (ClonedStatsBar is { } bar)
            AlertIndicator?.Instantiate(bar.Object).DestroyAfter(AlertSeconds);
        base.SetToAlert(invokeOthers);
        ShowStatsBar();
        OnEnemyAlerted?.Invoke(this);
    }

    public override void TakeDamage(AttackMessage? message)
    {
        if (message is null || IsDamageImmune || IsDead)
            return;

        if (message.damage > 0)
            OnEnemyHit?.Invoke(this);
        _isStatsBarRevealed = ShouldRevealStatsBar(this is Boss, _isStatsBarRevealed, message.damage);
        _dormancy.Set(false);
        ShowStatsBar();
        base.TakeDamage(message);
        if (IsDead || (message.isDamageOverTime && IsOutsideCombatRange())) // or each dose of poison would turn it round on its way home
            return;

        SetToAlert(invokeOthers: true);
        _retreat.End();
        if (message.attackData is not null)
            TryStagger();
    }

    public override void KillGameActor(AttackMessage? message)
    {
        if (IsDead)
            return;

        if (TutorialSaveData.TryClaimFirstEnemyDefeat() && CanDropItems && CharacterData!.GetRawItemDropList().Count > 0)
            MustDropItems = true;
        base.KillGameActor(message);
        MainMissionSaveData.CheckSpecificEnemyKilled(CharacterData);
        OnEnemyKilled?.Invoke(this);

        RefreshBehaviors();
        ShowStatsBar();
        SetTargetRing(false);
        Find<MissionMarker>()?.Refresh();
        CancelActions();
        KillDash(); // its end would switch the agent on again
        Agent.Enabled = false;
    }

    /// <summary>Its behaviours run exactly while it may act. In ice they wait: whoever is switched off begins anew.</summary>
    internal void RefreshBehaviors()
    {
        var mayRun = CanRunEnemyBehavior || IsFrozen;
        for (var i = 0; i < _behaviors.Count; i++)
            _behaviors[i].Enabled = mayRun;
    }

    /// <summary>As it came: its script has counted nothing yet, and a boss is in his first phase.</summary>
    internal void BeginAnew()
    {
        _behaviors.ForEach(behavior => behavior.InitializeBehavior(this));
        FindAllInChildren<ChangeOfLook>(includeInactive: true).ForEach(look => look.SetOwner(this));
    }

    internal override Vector3 Foresee(Transform target, float seconds) =>
        Target is HeroPlayer hero && hero.Transform == target ? _foresight.PlaceOf(hero, seconds) : target.Position;

    internal override void ForgetAction()
    {
        CancelActions();
        base.ForgetAction();
    }

    internal void CancelActions()
    {
        foreach (var behavior in _behaviors)
            behavior.CancelExecution();
        foreach (var launcher in FindAllInChildren<BulletLauncher>(includeInactive: true))
            launcher.CancelLaunch();
        foreach (var dash in FindAllInChildren<StylizedAnimationState_DashAttack>(includeInactive: true))
            dash.CancelDash();
    }

    /// <summary>The bar stays empty until the first wound, but is there to carry the alert.</summary>
    internal void ShowStatsBar()
    {
        if (ClonedStatsBar is not { } bar)
            return;

        (bar as StatsBar_Enemy)?.SetGoldEarnText(GetGoldEarn());
        bar.SetVisibility(_isStatsBarRevealed && !IsDead);
        bar.Object.Active = Object.ActiveInHierarchy && HasStatsBar;
    }

    private float ScaleByLevel(int value) => MathF.Ceiling(((level - 1) * 0.6f + 1f) * value);

    private void InitializeBehaviors()
    {
        _behaviors = FindAllInChildren<IEnemyBehavior>(includeInactive: true);
        foreach (var behavior in _behaviors.ToArray())
        {
            behavior.InitializeBehavior(this);
            behavior.Enabled = true;
        }

        if (_behaviors.Count > 0 && CombatRules is null)
            throw new InvalidOperationException(Object.Name + ": enemy TXT must declare CombatRules first in Root.");
    }

    private void RefreshCombatTarget()
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is { IsDead: false } hero)
            Target = hero;
        else if (Target.OrNull() is not { IsDead: false })
            Target = null;
    }

    private void TryStagger()
    {
        var resistance = CharacterData!.StaggerResistance / 100f;
        if (isStunned || Dice.Value <= resistance || Dice.Value <= resistance) // both of two rolls must beat the resistance
            return;
        if (Time.Now < _lastStaggerTime + TakeDamageReactCooldown || !IsInDefaultState)
            return;

        _lastStaggerTime = Time.Now;
        animator.Play(ANIMSTATE_TAKEDAMAGE);
        StopAgent();
    }
}
