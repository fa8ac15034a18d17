using Velmoor.Game.Abilities.Legacy;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities;

/// <summary>
/// One row of the older form at work: it waits for its trigger, tests its condition, runs its function, keeps stacks and
/// a timer, and ends on its end trigger. An ended one still listens, and begins again with the next execution.
/// </summary>
public sealed class Ability
{
    private readonly Trigger _startTrigger;
    private readonly Trigger _endTrigger;
    private readonly LegacyTriggers _triggers;
    private readonly LegacyFunctions _functions;
    private readonly LegacyStatEffect _statEffect;
    private readonly StatusVisual _visual = new();
    private readonly DuelistGrant _duel = new();
    private bool _conditionHeld;
    private bool _hasEnded;
    private bool _isDestroyed;

    /// <summary>At each execution, before the function runs.</summary>
    public event Action<Ability>? OnAbilityDoFunction;

    public event Action<Ability>? OnAbilityTicking;
    public event Action<Ability>? OnAbilityEnded;
    public event Action<Ability>? OnAbilityDestroyed;

    public AbilityData abilityData { get; }
    public GameActor? abilityGiver { get => field.OrNull(); private set; }
    public GameActor? abilityReceiver { get => field.OrNull(); private set; }

    /// <summary>Whom the function acts on.</summary>
    public GameActor? abilityTarget { get => field.OrNull(); internal set; }

    /// <summary>Whose events it listens to, in place of the receiver's.</summary>
    public GameActor? startConditionTarget { get => field.OrNull(); private set; }

    public AffixSave? AffixSave { get; private set; }

    /// <summary>Of the last trigger that came with a hit.</summary>
    public AttackMessage? cachedAttackMessage { get; internal set; }

    public int cachedFormulatedValue { get; internal set; }

    /// <summary>What it adds to its stat.</summary>
    public int abilityBuffValue => _statEffect.Value;

    public int stackCount => BuffState.StackCount;
    public float timeRemain => BuffState.RemainingDuration;

    /// <summary>What its timer last started with; 0 without one.</summary>
    public float FullDuration { get; private set; }

    public bool HasControlEffect => BuffState.HasControlEffect;

    internal KivAbilityBuffState BuffState { get; }
    internal LegacyCondition Condition { get; }

    /// <summary>Logs a step. Null unless the row asks for it, so that no text is built for the others.</summary>
    internal Action<string>? Trace => abilityData.IsDebug ? static text => Log.Info(text) : null;

    /// <summary>For these keys the timer is a rest between two executions.</summary>
    internal bool HasProcCooldown => abilityData.Key is "OnHit_IceBreakerBurst" or "OnHit_IgniteEmpowerProc";

    public Ability(AbilityData row)
    {
        abilityData = row;
        (_startTrigger, _endTrigger) = (row.GetStartTrigger(), row.GetEndTrigger());
        BuffState = new KivAbilityBuffState(row);
        Condition = new LegacyCondition(this);
        _triggers = new LegacyTriggers(this);
        _statEffect = new LegacyStatEffect(this);
        _functions = new LegacyFunctions(this, _statEffect);
    }

    public void Init(GameActor? giver, GameActor? receiver, AffixSave? affixSave)
    {
        BindTo(giver, receiver, affixSave);
        _triggers.Subscribe();
        RestartTimerIfTimed();
        if (_startTrigger is Trigger.OnConditionPass or Trigger.OnTick || Condition.NeedsFrames)
            JoinProcess();
        if (_startTrigger == Trigger.OnAbilityInit)
            DoAbility();
        Resume();
    }

    /// <summary>Somebody else grants it now. Stacks and timer stay.</summary>
    public void RebindGrantedSource(GameActor? giver, GameActor? receiver, AffixSave? affixSave)
    {
        _triggers.Unsubscribe();
        var (changesReceiver, hadStat, hadAnimation) = (receiver != abilityReceiver, _statEffect.IsActive, BuffState.HasAnimationEffect);
        if (changesReceiver)
            DropEffects();
        BindTo(giver, receiver, affixSave);
        if (changesReceiver && !_hasEnded)
            BuffState.BeginControlEffect(receiver);
        if (changesReceiver)
            Resume();
        if (hadStat)
            _statEffect.ApplyStatEffect();
        if (hadAnimation)
            _functions.ExecuteFunction(nameof(AbilityFunction.SetAnimSpeed), abilityData.AbilityFunctionValue);
        _triggers.Subscribe();
    }

    /// <summary>One execution, or one of each row of the key if the row says so.</summary>
    public void DoAbilityHandle()
    {
        if (!abilityData.DoAllFunctions)
        {
            DoAbility();
            return;
        }

        foreach (var member in abilityReceiver?.GetNestedAbility(abilityData.Key)?.ToArray() ?? [])
        {
            (member.abilityGiver, member.abilityReceiver, member.abilityTarget) = (abilityGiver, abilityReceiver, abilityTarget);
            member.DoAbility();
        }
    }

    /// <summary>One execution, whatever the condition says.</summary>
    public void DoAbility()
    {
        if (_isDestroyed || !AbilityChain.TryEnter(abilityData.Key))
            return;

        try
        {
            ExecuteOnce();
        }
        finally
        {
            AbilityChain.Leave();
        }
    }

    private void ExecuteOnce()
    {
        Trace?.Invoke($"{abilityData.ID} DO ABILITY");
        _hasEnded = false;
        _visual.Show(abilityData, abilityReceiver);
        FollowDuel();
        BuffState.BeginControlEffect(abilityReceiver);
        if (abilityData.MaxStack != 0)
            BuffState.SetStackCount(stackCount + 1);
        if (_startTrigger == Trigger.OnTick)
            JoinProcess();
        if (abilityData.RefreshTimerOnDoAbility || HasProcCooldown)
            RestartTimerIfTimed();
        abilityReceiver?.OnDoAbility.Invoke(this);
        OnAbilityDoFunction?.Invoke(this);
        _functions.ExecuteFunction(abilityData.AbilityFunction, abilityData.AbilityFunctionValue);
        if (_endTrigger == Trigger.OnDoAbility)
            EndAbility();
    }

    public void Process(float frameDeltaTime)
    {
        if (abilityReceiver is not { } receiver)
        {
            Trace?.Invoke($"abilityReceiver is null in Process for ability {abilityData.ID}. Destroying ability.");
            DestroyAbility();
            return;
        }

        if (Condition.IsDueThisFrame(receiver))
            DoAbility();
        if (_startTrigger is Trigger.OnConditionPass or Trigger.OnTick)
            ExecuteIfConditionHolds(receiver);
        if (_endTrigger == Trigger.OnConditionFail && !CheckConditionTrigger(receiver))
            EndAbility();
        if (!_hasEnded && _duel.IsHeld)
            FollowDuel();
        if (BuffState.TickDuration(frameDeltaTime) && _endTrigger == Trigger.OnDurationExpired)
            EndAbility();
        NotifyTicking();
    }

    /// <summary>Its own condition, or those of all rows of the key if the row says so.</summary>
    public bool CheckConditionTrigger(GameActor? checkTarget)
    {
        if (!abilityData.RequireAllConditions)
            return Condition.Passes(checkTarget);

        foreach (var member in abilityReceiver?.GetNestedAbility(abilityData.Key) ?? [])
        {
            if (!member.Condition.Passes(checkTarget))
                return false;
        }

        return true;
    }

    public void RefreshTimer()
    {
        JoinProcess();
        FullDuration = abilityData.GetDuration(abilityGiver);
        BuffState.SetDuration(FullDuration);
    }

    /// <summary>The way that counts for a condition of distance begins anew.</summary>
    public void Resume() => Condition.RestartDistance();

    public void EndAbility()
    {
        if (_hasEnded)
            return;

        Trace?.Invoke($"{abilityData.Key}{abilityData.ID} ENDED");
        _hasEnded = true;
        LetGo();
        BuffState.EndControlEffect();
        OnAbilityEnded?.Invoke(this);
        _functions.ExecuteFunction(abilityData.EndFunction, abilityData.EndFunctionValue);
        DropEffects();
        AbilityManager.Instance?.RemoveAbilityToProcess(this);
    }

    public void DestroyAbility()
    {
        Trace?.Invoke($"{abilityData.Key}{abilityData.ID} IS DESTROYED");
        _isDestroyed = true;
        LetGo();
        OnAbilityDestroyed?.Invoke(this);
        OnAbilityDestroyed = null;
        DropEffects();
        _triggers.Unsubscribe();
        AbilityManager.Instance?.RemoveAbilityToProcess(this);
    }

    internal void NotifyTicking() => OnAbilityTicking?.Invoke(this);

    /// <summary>For the trace.</summary>
    internal static string NameOf(GameActor? actor) => actor?.Object.Name ?? "null";

    /// <summary>Whom a cell means. Attacker and defender are known only at a hit; there, "Equipment" means nobody.</summary>
    internal GameActor? ResolveTarget(string cell, (GameActor? Attacker, GameActor? Defender)? hit = null)
    {
        switch (AbilityData.GetGameActorType(cell))
        {
            case GameActorTarget.Equipment when hit is null:
            case GameActorTarget.Self or GameActorTarget.AbilityGiver:
                return abilityGiver;
            case GameActorTarget.EquipmentOwner or GameActorTarget.AbilityReceiver:
                return abilityReceiver;
            case GameActorTarget.Attacker:
                return hit?.Attacker;
            case GameActorTarget.Defender:
                return hit?.Defender;
            default:
                Trace?.Invoke(cell.Length == 0
                    ? $"TargetType is null or empty for ability {abilityData.ID}"
                    : hit is null
                        ? $"Unknown target type: {cell} for ability {abilityData.ID}"
                        : $"Unknown attack defender target type: {cell} for ability {abilityData.ID}");
                return null;
        }
    }

    private void BindTo(GameActor? giver, GameActor? receiver, AffixSave? affixSave)
    {
        (abilityGiver, abilityReceiver, AffixSave) = (giver, receiver, affixSave);
        if (AbilityData.GetGameActorType(abilityData.AbilityTarget) is not (GameActorTarget.Attacker or GameActorTarget.Defender))
            abilityTarget = ResolveTarget(abilityData.AbilityTarget);
        startConditionTarget = ResolveTarget(abilityData.StartConditionTarget);
        cachedFormulatedValue = AbilityManager.GetAbilityValue(abilityData, abilityTarget, affixSave);
    }

    /// <summary>A row that ticks acts when its condition begins to hold, unless it refreshes its timer: then in every frame.</summary>
    private static bool ShouldExecuteOnTick(bool conditionPass, bool conditionAlreadyTriggered, bool refreshTimerOnDoAbility) =>
        conditionPass && (!conditionAlreadyTriggered || refreshTimerOnDoAbility);

    private void ExecuteIfConditionHolds(GameActor receiver)
    {
        var heldBefore = _conditionHeld && _startTrigger == Trigger.OnTick;
        _conditionHeld = CheckConditionTrigger(receiver);
        if (ShouldExecuteOnTick(_conditionHeld, heldBefore, abilityData.RefreshTimerOnDoAbility))
            DoAbility();
    }

    private void RestartTimerIfTimed()
    {
        if (abilityData.GetDuration(abilityGiver) > 0f)
            RefreshTimer();
    }

    private void JoinProcess() => AbilityManager.Instance?.AddAbilityToProcess(this);

    private void FollowDuel()
    {
        if (abilityData.Key == "Duelist")
            _duel.MoveTo(Condition.CountCheckGameActors.FirstOrDefault());
    }

    private void LetGo()
    {
        _duel.MoveTo(null);
        _visual.Hide();
        BuffState.SetStackCount(1); // not 0: the next execution makes two
    }

    private void DropEffects()
    {
        BuffState.EndControlEffect();
        _statEffect.RemoveStatEffect();
        BuffState.RemoveAnimationEffect();
    }
}
