/*
 * Runs a hero's frame, his hits, shield and mana, and the refreshes that swap his gear, rune,
 * skills and upgrades. Leg animation, worn pieces, set bonuses and skills are left to four helpers
 * made in the constructor, which get the hero himself. Refreshes follow one pattern: remember
 * health or cooldowns, take the old things off, put the new on, work out MATK again where stats
 * changed, then restore what was remembered. Initialize must come first, since most stats need the
 * CombatUnit, and OnFrameUpdate stops early without one.
 */
using QV.GameActors;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Actors.Control;
using Velmoor.Game.Actors.Loadout;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Skills.Weaving;

namespace Velmoor.Game.Actors;

/// <summary>A character with a loadout: it regenerates, has a shield that counts hits, fights on the run and rides.</summary>
public class HeroBase : CharacterActor
{
    public const string ANIMLAYER_RIDING_UPPER = "RidingUpper";
    public const string ANIMLAYER_RIDING_BOTTOM = "RidingBottom";
    public const string ANIMLAYER_WALKING_BOTTOM = "WalkingBottom";

    private const float RegenerationSeconds = 5f;
    private const float RecentSeconds = 4f;
    private const float DodgeSeconds = 0.12f;
    private const float DodgeMetres = 0.6f;

    private readonly LegLayers _legs;
    private readonly WornGear _gear;
    private readonly SetBonuses _sets;
    private readonly HeroSkills _skills;
    /// <summary>
    /// Restore writes both pairs together. While his health still equals the second, nothing has
    /// hurt or cured him since, and the first holds the truer figures.
    /// </summary>
    private (float Health, int Most) _wounds; // after the last blow or cure
    private (float Health, int Most) _woundsAsDressed; // what they have come to with his gear of now
    private List<StatModifier> _upgradeStatModifiers = [];
    private float _lastRegenerationTime;
    private float _damageTakenTime;
    private Tween? _dodge;

    public required SceneObject EquipmentContainer { get; init; }
    public required SceneObject SkillsContainer { get; init; }

    /// <summary>Grows with the stat "PickUpRadius"; at its own size it reaches a metre.</summary>
    public required Transform PickUpRadius { get; init; }

    public ParticleSystem? WalkSmoke { get; set; }
    public Vector3 RidingStatsBarOffset { get; set; } = new(0f, 7f, 0f);

    /// <summary>Seconds of running until he mounts.</summary>
    public float MountTimeRequirement { get; set; } = 1.5f;

    public bool isMounted { get; set; }

    /// <summary>Without one he neither attacks nor casts.</summary>
    public UniqueWeapon? uniqueWeapon { get => field.OrNull(); private set; }

    public IReadOnlyList<UniqueEquipment> UniqueEquipments => _gear.Pieces;
    public CoreRune? CoreRune { get => field.OrNull(); private set; }

    internal Recharges Recharges { get; set; } = new();

    internal StatsBarHero? HeroBar => ClonedStatsBar as StatsBarHero;

    public HeroBase()
    {
        _legs = new LegLayers(this);
        _gear = new WornGear(this);
        _sets = new SetBonuses(this);
        _skills = new HeroSkills(this);
    }

    protected override void OnFrameUpdate()
    {
        base.OnFrameUpdate();
        _legs.ReleaseWhenDue(Time.Now);
        WalkSmoke?.EmissionEnabled = isMoving && !isMounted;
        if (CombatUnit is null)
            return;

        // Stopped time holds back only the casting; regeneration and the two marks below still
        // run.
        if (!IsTimeStopped)
            CastSkill();
        RegenerateWhenDue();
        // A hit at second 10 counts as recent until just after second 14; each new hit starts the
        // 4 seconds again.
        if (Time.Now > _damageTakenTime + RecentSeconds)
            IsDamageTakenRecently = false;
        if (Time.Now > dashStartTime + dashInvincibleTime)
            IsDashInvincible = false;
    }

    protected override void OnDeactivated()
    {
        // Drops the attack, the root and the rotation lock together, so that he does not come back
        // still held by an attack that was cut short.
        ReleaseAttackState();
        _legs.SetWalking(false);
        base.OnDeactivated();
    }

    protected override void OnTeardown()
    {
        _sets.Clear();
        base.OnTeardown();
        _gear.TakeOff();
    }

    public override void Initialize(int level)
    {
        base.Initialize(level);
        SetStartingStats(CombatUnit!, CharacterData);
        // UnRegister before Register leaves one listener when Initialize runs again. The listener
        // is in place before the base value is set.
        GetStat("PickUpRadius").UnRegister(RefreshPickUpRadius).Register(RefreshPickUpRadius).SetBaseValue(0f);
        GetStat("Damage").UnRegister(RefreshStatsBar).Register(RefreshStatsBar);
        GetStat("Shield").UnRegister(RefreshShieldView).Register(RefreshShieldView);
        GetStat("MaxShield").UnRegister(RefreshShieldView).Register(RefreshShieldView);
        // These hooks do nothing here. They run before MATK is worked out, so that stats brought
        // by an override count in it.
        InvokeRefreshUniques();
        InvokeRefreshSkills();
        InvokeRefreshUpgrades();
        RefreshDerivedAttackStats();
        RefreshShieldView();
    }

    /// <summary>What every hero brings besides his health and speed.</summary>
    internal static void SetStartingStats(CombatUnit stats, CharacterData? row)
    {
        stats.GetStatByTag("Attack").SetBaseValue(10f);
        stats.GetStatByTag("MATK").SetBaseValue(MathF.Ceiling(GetBaseMagicAttackValue(row)));
        stats.GetStatByTag("CriticalChance").SetBaseValue(50f); // thousandths
    }

    public static Vector3 GetRandomDirection() => NavmeshUltility.RandomDirection();

    // Health, shield and mana

    public override void TakeDamage(AttackMessage? message)
    {
        if (IsDamageImmune)
            return;

        // Damage without a message still reaches the base, but does not count as a recent hit.
        if (message is not null)
            RememberHit();
        base.TakeDamage(message);
    }

    /// <summary>One point of the shield takes one hit, however hard.</summary>
    public override void TakeShieldDamage(AttackMessage message)
    {
        if (IsDamageImmune)
            return;

        RememberHit();
        SetShield(-1);
        base.TakeShieldDamage(message);
    }

    /// <summary>Only the body hops aside; he stays where he is.</summary>
    public override void Dodge(AttackMessage message)
    {
        base.Dodge(message);
        var body = animator.Transform;
        // Two hops at once would both write LocalPosition. The new one starts where the old one
        // stopped and still ends at zero, so the body does not drift; a full hop takes 0.24
        // seconds.
        _dodge?.Kill();
        _dodge = new Sequence().Append(HopTo(GetRandomDirection() * DodgeMetres).With(Ease.InQuad)).Append(HopTo(Vector3.Zero)).On(body);

        Tween HopTo(Vector3 place) => Tween.To(() => body.LocalPosition, at => body.LocalPosition = at, place, DodgeSeconds);
    }

    public override void RecoverHealth(int amount)
    {
        base.RecoverHealth(amount);
        RefreshStatsBar();
    }

    /// <summary>A living hero keeps at least 1.</summary>
    public void SetHealthToRatio(float ratio)
    {
        // With 250 at most, a ratio of 0.5 gives 125. A ratio of 0.001 comes to 0.25 and is
        // floored to 0, which the next line lifts to 1 for the living. A ratio of 0 stays 0.
        var health = MathF.Floor(Math.Max(1, GetMaxHealth()) * ratio);
        GetStat("Health").SetBaseValue(ratio > 0f && !IsDead ? MathF.Max(health, 1f) : health);
        RefreshStatsBar();
    }

    /// <summary>Adds to the shield or takes from it, in spite of its name.</summary>
    public void SetShield(int amount) => GetStat("Shield").AddToBaseValue(amount, GetStat("MaxShield").GetFinalValueInt(), float.MinValue);

    public void RestoreToFullShield() => GetStat("Shield").SetBaseValue(GetStat("MaxShield").GetFinalValueInt());

    public void RestoreToFullMana() => GetStat("Mana").SetBaseValue(GetStat("MaxMana").GetFinalValueInt());

    /// <summary>
    /// Without a CombatUnit this compares null with the cost, which is false even for a cost of 0.
    /// </summary>
    public bool HaveMana(int cost) => CombatUnit?.GetStatByTag("Mana").GetFinalValueInt() >= cost;

    // Attacks, running and riding

    public bool CanAttack() => !isAttacking && !IsExhausted && !isCastingSkill;

    public override void SetAttackState(bool attacking)
    {
        // Read before the base call changes it, because the legs need to know what the state was.
        var wasAttacking = isAttacking;
        base.SetAttackState(attacking);
        SpellweaverRuntime.Of(this)?.RefreshBasicSpeed();
        uniqueWeapon?.SetMountedVisualState(isMounted, attacking);
        _legs.FollowAttack(wasAttacking);
    }

    public void ReleaseAttackState()
    {
        SetAttackState(false);
        SetRoot(false);
        SetLockRotationState(false);
    }

    public override void StopMovement()
    {
        base.StopMovement();
        _legs.SetWalking(false);
    }

    public void SetWalkingBottomAnimation(bool enabled) => _legs.SetWalking(enabled);

    public void CancelWalkingBottomAnimationRelease() => _legs.CancelRelease();

    public void SetRidingAnimation(bool riding)
    {
        ApplyStatsBarOffset(riding ? RidingStatsBarOffset : StatsBarOffset);
        uniqueWeapon?.SetMountedVisualState(riding, isAttacking);
        _legs.SetRiding(riding);
    }

    public override void WarpTo(Vector3 destination)
    {
        // Off during the jump and on again a frame later, so that the smoke does not play across
        // the distance warped.
        WalkSmoke?.Stop();
        base.WarpTo(destination);
        Start(RestartWalkSmoke());
    }

    // Loadout

    public virtual void InvokeRefreshUpgrades() { }
    public virtual void InvokeRefreshUniques() { }
    public virtual void InvokeRefreshSkills() { }

    public float GetBaseMagicAttackValue() => GetBaseMagicAttackValue(CharacterData);

    public void RefreshDerivedAttackStats()
    {
        if (CombatUnit is not null)
            SetMagicAttack(CombatUnit, GetBaseMagicAttackValue());
    }

    /// <summary>Raises a hero's own magic by what he wears.</summary>
    internal static void SetMagicAttack(CombatUnit stats, float own)
    {
        // MATK is stored as a base value and does not follow these two stats by itself, so this
        // must run again after they change. The hero's own value comes in as an argument and not
        // from MATK, or each call would build on the last.
        var (spells, weapon) = (stats.GetStatByTag("SpellDamage").GetFinalValueFloat(), stats.GetStatByTag("MagicWeaponDamage").GetFinalValueFloat());
        stats.GetStatByTag("MATK").SetBaseValue(MathF.Ceiling(GameValue.CalculateMagicAttack(spells, weapon, own)));
    }

    public virtual void RefreshUpgrades(IEnumerable<UpgradeSaveData> records)
    {
        // Made before the modifiers go, since it reads health and maximum at once, and taking them
        // off may change both.
        var health = new HealthShare(this);
        foreach (var modifier in _upgradeStatModifiers)
            modifier.RemoveFromCombatUnit();
        // Keeps the new modifiers, as they are what the next refresh has to take off.
        _upgradeStatModifiers = UpgradeRules.Attach(records, CombatUnit);
        RefreshDerivedAttackStats();
        health.Restore();
    }

    /// <summary>Takes all pieces off and puts these on. His wounds and the cooldowns of their skills stay.</summary>
    public virtual void RefreshUniques(IReadOnlyList<UniqueEquipmentSaveData> records)
    {
        // Both are read while the old pieces are still on; afterwards their skills and the old
        // maximum health are gone.
        var (skills, health) = (Recharges.Remember(this), new HealthShare(this));
        StopMovement();
        ReleaseAttackState();
        uniqueWeapon = null;
        _gear.TakeOff();
        _sets.Clear();

        _gear.PutOn(records);
        _sets.Apply(records);
        // Comes after the new pieces are on, so that their skills are there to take the remembered
        // cooldowns.
        Recharges.Restore(this, kept: skills);
        RefreshDerivedAttackStats();
        // Last, because the ratio must be applied to the maximum that the new pieces and sets
        // give.
        health.Restore();
    }

    /// <param name="record">Null to wear none.</param>
    public void RefreshCoreRune(CoreRuneSaveData? record)
    {
        // Nothing worn and nothing to wear: no stat can change, so health is left alone.
        if (record is null && CoreRune is null)
            return;

        var health = new HealthShare(this);
        CoreRune?.UnEquip();
        CoreRune = null;
        // The old rune is off by now. If the feature is disabled or the record cannot be equipped,
        // he ends up with none.
        if (CoreRuneFeature.IsEnabled && record?.IsEquippable() == true)
        {
            CoreRune = EquipmentContainer.AddChild("CoreRune_" + record.KEY, new CoreRune());
            CoreRune.Equip(record, this);
        }

        RefreshDerivedAttackStats();
        health.Restore();
    }

    public void BindMainWeapon(UniqueWeapon weapon)
    {
        uniqueWeapon = weapon;
        // The weapon was not there for earlier changes of state, so it is told the present one.
        weapon.SetMountedVisualState(isMounted, isAttacking);
    }

    public void UnbindMainWeapon(UniqueWeapon weapon)
    {
        // When a new weapon was bound before the old one lets go, the new one stays.
        if (uniqueWeapon == weapon)
            uniqueWeapon = null;
    }

    // Skills

    public virtual void RefreshSkills(IEnumerable<SkillSaveData> records)
    {
        // Refresh may replace the controllers, and their cooldowns with them, so these are
        // remembered first and put back after.
        var skills = Recharges.Remember(this);
        _skills.Refresh(records);
        Recharges.Restore(this, kept: skills);
    }

    public void AddEquipmentSkill(SkillControllerBase controller) => _skills.AddOfGear(controller);

    public void RemoveEquipmentSkill(SkillControllerBase controller) => _skills.RemoveOfGear(controller);

    /// <summary>A new list of all that he can cast, each skill once.</summary>
    public List<SkillControllerBase> AvailableSkillControllers() => _skills.ListAvailable([]);

    public SkillControllerBase? GetSkillControllerBySkillID(int id) => _skills.Find(id);

    internal int GetSkillLevel(int id) => _skills.GetLevel(id);

    internal override void ForgetAction()
    {
        _skills.EndCasts();
        uniqueWeapon?.ReleaseAttackState();
        base.ForgetAction();
    }

    public virtual void CastSkill()
    {
        // He starts no cast during another, while held, or without a weapon that has its data.
        if (!isCastingSkill && !IsHeld && uniqueWeapon?.EquipmentData is { } weapon)
            _skills.CastAll(weapon);
    }

    public bool HasMovementCastingSkillActive() => AvailableSkillControllers().Exists(skill => skill.AllowsMovementWhileCasting());

    /// <summary>Takes a second off one of those that are recharging.</summary>
    public void ReduceSkillCooldown()
    {
        // The pattern asks for at least one, so Dice.Pick does not get an empty list.
        if (AvailableSkillControllers().FindAll(skill => skill.IsRecharging()) is { Count: > 0 } recharging)
            Dice.Pick(recharging).ChangeElasedCooldown(-1f);
    }

    public void ReduceOtherSkillCooldowns(float seconds, string? excludedKey)
    {
        foreach (var skill in AvailableSkillControllers())
        {
            // The amount is negated because a negative change shortens the wait; zero or less from
            // the caller does nothing.
            if (seconds > 0f && skill.Exists() && skill.SkillKey != excludedKey && skill.IsRecharging())
                skill.ChangeElasedCooldown(-seconds);
        }
    }

    /// <summary>
    /// A missing row, or one with MATK of 0 or less, falls back to the common base value.
    /// </summary>
    internal static float GetBaseMagicAttackValue(CharacterData? row) => row is { MATK: > 0 } ? row.MATK : GameValue.BaseMagicAttack;

    private void RememberHit() => (_damageTakenTime, IsDamageTakenRecently) = (Time.Now, true);

    private void RegenerateWhenDue()
    {
        var due = _lastRegenerationTime + RegenerationSeconds;
        if (Time.Now <= due)
            return;

        // Moves on even when there is nothing to heal, so a recovery stat gained later waits for
        // the next round.
        _lastRegenerationTime = Time.RecentOrNow(due);
        // The two stats are added before rounding up: 1.2 and 0.5 make 1.7 and heal 2, where
        // rounding each would heal 3.
        var amount = this.OwnStat("HealthRecovery") + this.OwnStat("HealthGeneration");
        if (amount > 0f)
            Heal((int)MathF.Ceiling(amount));
    }

    /// <summary>
    /// The stat counts from zero, so 0.5 gives a scale of 1.5.
    /// </summary>
    private void RefreshPickUpRadius() => PickUpRadius.LocalScale = new Vector3(this.OwnStat("PickUpRadius") + 1f);

    private void RefreshShieldView() => HeroBar?.SetShieldView();

    private IEnumerator<Wait> RestartWalkSmoke()
    {
        yield return Wait.Frame;
        WalkSmoke?.Play();
    }

    /// <summary>How wounded he is before a refresh. That goes back to the last blow or cure, or the rounding of each change would add up.</summary>
    private readonly struct HealthShare(HeroBase hero)
    {
        /// <summary>
        /// Say he has 33 of 100 and new gear raises the most to 150: he gets 49, and (49, 150) is
        /// kept as dressed. If the gear comes off with no blow between, this takes (33, 100) again
        /// and he is back at 33. Reckoning from 49 of 150 would leave him 32.
        /// </summary>
        private readonly (float Health, int Most) _wounds = Read(hero) == hero._woundsAsDressed ? hero._wounds : Read(hero);

        public void Restore()
        {
            // With the same maximum the old figure goes back unrounded. A remembered maximum below
            // 1 gives a ratio of 0 instead of a division by zero.
            if (hero.GetMaxHealth() != _wounds.Most)
                hero.SetHealthToRatio(_wounds.Most < 1 ? 0f : _wounds.Health / _wounds.Most);
            else
                hero.GetStat("Health").SetBaseValue(_wounds.Health);
            (hero._wounds, hero._woundsAsDressed) = (_wounds, Read(hero));
            hero.RefreshStatsBar();
        }

        private static (float Health, int Most) Read(HeroBase hero) => (hero.GetStat("Health").GetBaseValue(), hero.GetMaxHealth());
    }
}
