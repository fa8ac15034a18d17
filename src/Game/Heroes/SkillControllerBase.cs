using QV.GameActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Skills.Weaving;
using Velmoor.Game.Levels;

using SkillRechargeMode = QV.Skills.SkillRechargeMode;
using SkillRuntime = QV.Skills.SkillRuntime;
using SkillRuntimeSnapshot = QV.Skills.SkillRuntimeSnapshot;

namespace Velmoor.Game.Heroes;

/// <summary>
/// One equipped skill in play. Its hero asks it every frame to cast: it starts, takes effect at its action point, where it
/// pays a charge, and ends. Charges come back one at a time, also during a cast.
/// </summary>
public class SkillControllerBase : GameActor, IActorSkill, IAffixEquipable
{
    private readonly SkillRuntime _runtime = new()
    {
        RechargeMode = SkillRechargeMode.OneAtATime,
        RechargeDuringCast = true,
        CarryRechargeOvershoot = true,
        RequireMissingChargeToTick = true,
        RestartMissingChargeTimer = true,
    };

    private SkillData? _skillData;

    public event Action<SkillControllerBase>? OnSkillStarted;

    /// <summary>Its charges, timer or casting have changed: every frame while it recharges.</summary>
    public event Action<SkillControllerBase>? OnSkillRefreshed;

    public event Action<SkillControllerBase>? OnSkillCooldownReduced;

    public EventList SkillStartEvents { get; } = new();
    public EventList ActionPointEvents { get; } = new();
    public EventList SkillEndEvents { get; } = new();

    /// <summary>The key of its row.</summary>
    public string sourceKey { get; set; } = "";

    public SkillData? SkillData =>
        _skillData ??= GameDataManager.IsInitialized ? GameDataManager.Instance.GetGameDataWithKey<SkillData>(sourceKey) : null;
    public SkillSaveData? SkillSave { get; private set; }
    public virtual string SkillKey => sourceKey;

    /// <summary>The best that its hero has, for he may have it from a slot and from his gear, and casts only one of them.</summary>
    public int Level => Math.Max(SkillSave!.Level, (owner.OrNull() as HeroBase)?.GetSkillLevel(SkillSave.ID) ?? 0);

    /// <summary>What all hits of the cast under way share; 0 between casts.</summary>
    public int ActiveCombatMessageChainId { get; private set; }

    /// <summary>That of the last cast, also after its end: late arrows and bounces still belong to it.</summary>
    public int LatestCombatMessageChainId { get; private set; }

    /// <summary>Whom its owner fights.</summary>
    public GameActor? OwnerTarget => owner.OrNull()?.Target.OrNull();

    public bool isCasting
    {
        get => _runtime.IsCasting;
        protected set => _runtime.IsCasting = value;
    }

    public virtual bool CanAutoCastWhileMoving => false;

    public Dictionary<string, GameActor> Equippped_Abilities { get; } = [];
    public List<StatModifier> Equipped_StatModifiers { get; } = [];

    /// <summary>With the limits of the row.</summary>
    protected SkillRuntime Runtime
    {
        get
        {
            _runtime.MaxCharges = GetMaxCharges();
            _runtime.Cooldown = SkillData?.GetCooldown() ?? 0;
            return _runtime;
        }
    }

    private List<Attack> Attacks => field ??= FindAllInChildren<Attack>(includeInactive: true);

    protected override void OnFrameUpdate()
    {
        base.OnFrameUpdate();
        var recoveryRate = owner.OrNull()?.CombatUnit?.GetStatByTag("CooldownRecoveryRate").GetFinalValueFloat() ?? 0f;
        if (AdvanceRecharge(Time.Delta * (1f + MathF.Max(0f, recoveryRate) / 100f)))
            OnSkillRefreshed?.Invoke(this);
    }

    protected override void OnTeardown()
    {
        UnEquipSkill();
        base.OnTeardown();
    }

    /// <summary>Whether hits of this actor follow the rules for a hero's skill.</summary>
    public static bool UsesOriginalPlayerCombat(GameActor? actor) => actor is SkillControllerBase { owner: not Enemy };

    /// <summary>Null when the row's template is missing or has no controller on its root.</summary>
    public static Template? FindTemplate(SkillData skill) =>
        AssetManager.LoadAsset<Template>(skill.TemplatePath) is { } template && template.Sample.Find<SkillControllerBase>() is not null
            ? template
            : null;

    // Equipping

    public void EquipSkill(SkillSaveData save, GameActor caster) =>
        EquipSkill(save, GameDataManager.Instance.GetGameDataWithID<SkillData>(save.ID), caster);

    public void EquipSkill(SkillSaveData save, SkillData? row, GameActor caster)
    {
        if (owner is not null)
            UnEquipSkill();

        owner = caster;
        CampID = caster.CampID;
        CombatUnit = new CombatUnit();
        if (row is not null)
            (sourceKey, _skillData) = (row.Key, row);
        SetSiblingActors();
        SetChildrenActors();
        SkillSave = save;
        Runtime.ResetCharges();
        UpdateChargeFlags();

        if (SkillData is { } skill && !SkillAffixTable.Apply(skill, this, caster))
            IAffixEquipable.EquipAffix(AffixData.GetAffixDataWithFallback(skill.AffixKey, log: true), this, caster, this, affixSave: null);
        caster.OnStartMoving.Add(CheckMoveCancel);
        caster.RegisterSkill(this);
        OnSkillEquipped();
    }

    public void UnEquipSkill()
    {
        OnSkillUnequipping();
        if (isCasting)
            EndSkill();
        IAffixEquipable.UnEquipAffixes(this);
        owner?.OnStartMoving.Remove(CheckMoveCancel);
        owner?.UnregisterSkill(this);
        owner = null;
    }

    public void SetAttacksOwner(GameActor? actor)
    {
        foreach (var attack in Attacks)
            attack.SetOwner(actor);
    }

    // A cast

    public virtual void InitSkill()
    {
        if (CanCastSKill())
            StartSkill();
    }

    public virtual bool CanCastSKill()
    {
        if (LevelManager.Instance is not { IsReady: true } || isCasting)
            return false;
        if (SkillData is not { } skill)
        {
            Log.Error("SkillControllerBase: SkillData is null for " + Object.Name);
            return false;
        }

        if (owner.OrNull() is not { } caster || IsOnCooldown())
            return false;
        return caster.Target.OrNull() is { } target
            ? skill.ConditionCheck(HealthOf(caster), HealthOf(target))
            : !skill.RequireWeaponTarget && skill.ConditionCheck(HealthOf(caster), target: null);

        static (int Now, int Max) HealthOf(GameActor actor) => (actor.GetCurrentHealth(), actor.GetMaxHealth());
    }

    public virtual void StartSkill()
    {
        isCasting = true;
        LatestCombatMessageChainId = AttackCalculation_ProjectBase.GetNextCombatMessageChainId();
        SetChainId(LatestCombatMessageChainId);
        OnSkillStarted?.Invoke(this);
        SkillStartEvents.Invoke();
        OnSkillRefreshed?.Invoke(this);
    }

    /// <summary>The moment at which the skill takes effect.</summary>
    public virtual void DoActionPointEvents()
    {
        ConsumeCharge();
        SpellweaverRuntime.Of(owner)?.OnSkillCommitted(this);
        CoreRuneEffectController.NotifySkillUsed(owner, SkillKey);
        ActionPointEvents.Invoke();
        if (!string.IsNullOrWhiteSpace(SkillData?.ActiveAbility))
            owner.OrNull()?.AddAbility(SkillData.ActiveAbility, owner, owner);
    }

    public virtual void EndSkill()
    {
        if (!isCasting)
            return;

        SkillEndEvents.Invoke();
        isCasting = false;
        UpdateChargeFlags();
        SetChainId(0);
        OnSkillRefreshed?.Invoke(this);
    }

    public virtual bool ShouldCancelOnMove() => SkillData?.CanMoveCancel == true;

    public bool AllowsMovementWhileCasting() => isCasting && !ShouldCancelOnMove();

    // Charges

    public int GetMaxCharges() => SkillData?.GetMaxCharges() ?? 1;
    public int GetCurrentCharges() => _runtime.Charges;
    public bool IsRecharging() => _runtime.Charges < GetMaxCharges();
    public bool IsOnCooldown() => _runtime.Charges < 1;

    /// <summary>Seconds until the next charge.</summary>
    public float GetCooldownRemaining() => _runtime.CooldownRemaining;

    /// <summary>How far the next charge has come, from 0 to 1.</summary>
    public float GetCooldownRatio() =>
        Runtime.Cooldown is var cooldown and > 0f ? Math.Clamp((cooldown - _runtime.CooldownRemaining) / cooldown, 0f, 1f) : 1f;

    /// <summary>A timer that runs already is not started anew.</summary>
    public void ConsumeCharge()
    {
        Runtime.ConsumeCharge(requireAvailable: false);
        UpdateChargeFlags();
    }

    /// <summary>Lengthens a running recharge, or shortens it with a minus.</summary>
    public void ChangeElasedCooldown(float seconds)
    {
        if (!IsRecharging())
            return;

        if (seconds < 0f)
        {
            AdvanceRecharge(-seconds);
            OnSkillCooldownReduced?.Invoke(this);
        }
        else
        {
            _runtime.CooldownRemaining += seconds;
        }

        OnSkillRefreshed?.Invoke(this);
    }

    public SkillRuntimeSnapshot CaptureRuntimeState() => Runtime.Capture();

    /// <summary>Takes over the charges and timer of the controller that it replaces, but never its cast.</summary>
    public void RestoreRuntimeState(SkillRuntimeSnapshot snapshot) => Restore(snapshot, restoreCasting: false);

    /// <summary>The time since then counts towards the recharge.</summary>
    public void RestoreRuntimeState(SkillRuntimeSnapshot snapshot, float takenAt)
    {
        RestoreRuntimeState(snapshot);
        if (Time.Now > takenAt)
            ChangeElasedCooldown(takenAt - Time.Now);
    }

    /// <summary>With time remaining, one charge is missing.</summary>
    public void RestoreCooldownState(float remaining) => RestoreCooldownState(remaining, GetMaxCharges() - (remaining > 0f ? 1 : 0));

    public void RestoreCooldownState(float remaining, int charges) =>
        Restore(Runtime.Capture() with { ChargesInitialized = true, CooldownRemaining = remaining, Charges = charges }, restoreCasting: true);

    protected virtual void OnSkillEquipped() { }
    protected virtual void OnSkillUnequipping() { }

    protected int GetSkillValue() => SkillData!.GetSkillValue(Level, CombatUnit, owner?.CombatUnit);

    /// <summary>By the player's own record of the skill, not by the one that was equipped.</summary>
    protected int GetOwnedSpecialValue() => SkillData!.GetSpecialValue(SkillSaveData.Find(SkillData.ID)?.Level ?? 0);

    /// <summary>Without a target the launcher keeps what it had.</summary>
    protected void AimAtOwnerTarget(BulletLauncher launcher)
    {
        if (OwnerTarget is not { } target)
            return;

        SetTarget(target);
        launcher.SetOwner(this);
    }

    private void CheckMoveCancel()
    {
        if (isCasting && ShouldCancelOnMove())
            EndSkill();
    }

    private void SetChainId(int chainId)
    {
        ActiveCombatMessageChainId = chainId;
        foreach (var attack in Attacks)
            attack.SetCombatMessageChainId(chainId);
    }

    private bool AdvanceRecharge(float seconds)
    {
        if (SkillData is null)
            return false;
        var hasAdvanced = Runtime.AdvanceRecharge(seconds);
        UpdateChargeFlags();
        return hasAdvanced;
    }

    private void Restore(SkillRuntimeSnapshot snapshot, bool restoreCasting)
    {
        Runtime.Restore(snapshot, restoreCasting);
        OnSkillRefreshed?.Invoke(this);
    }

    /// <summary>No timer runs while the charges are full.</summary>
    private void UpdateChargeFlags()
    {
        _runtime.Charges = Math.Clamp(_runtime.Charges, 0, GetMaxCharges());
        if (!IsRecharging())
            _runtime.CooldownRemaining = 0f;
    }
}
