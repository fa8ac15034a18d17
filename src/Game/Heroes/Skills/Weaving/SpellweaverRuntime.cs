/*
 * Links the staff's blows, the song and the hero's other skills. Abilities acquire grants, and the
 * strongest of a kind sets its numbers. A committed blow may start the song; its damage then sets
 * the charge and may shorten cooldowns, while damage from any of his attacks may heal. The next
 * damage skill spends the charge, storing a factor under its chain id, which DamageMultiplier
 * looks up when its hits land. The frame update keeps the blow speed in step and drops old
 * factors.
 */
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Heroes.Skills.Weaving;

/// <summary>
/// Ties a hero's staff to his skills, by the features that abilities grant him: a blow charges the next skill, damage heals,
/// and while the song plays blows come faster and shorten cooldowns.
/// </summary>
public sealed class SpellweaverRuntime : Component
{
    [KeyOf(typeof(SkillData))] public const string SongKey = "WeavingSong";

    private const int RememberedBasics = 256;

    private readonly List<Grant> _grants = [];
    /// <summary>
    /// Chain ids of blows that were already counted, oldest first.
    /// </summary>
    private readonly Queue<int> _checkedBasics = new();
    private readonly CastBonuses _castBonuses = new();
    private SkillController_WeavingSong? _song;
    private AnimationSpeedModifier? _basicSpeed;
    private float _nextCooldownProc;
    private float _nextHeal;

    public required HeroBase Hero { get; init; }

    /// <summary>A blow has landed since the last bonus was spent.</summary>
    public bool HasCharge { get; private set; }

    public bool HasStaff => Hero.uniqueWeapon?.Kind == EquipmentType.Staff;
    public bool SongActive => _song is { HasActiveSong: true };

    protected override void OnFrameUpdate()
    {
        if (Hero.IsDead)
            Silence();
        // Attacking, the weapon and the song can change between frames, so the speed is checked
        // again each time.
        RefreshBasicSpeed();
        _castBonuses.ForgetOld();
    }

    protected override void OnDeactivated()
    {
        // The song must be cancelled first; RefreshBasicSpeed then finds none and takes the
        // modifier off the hero.
        Silence();
        RefreshBasicSpeed();
        _castBonuses.Clear();
        _checkedBasics.Clear();
    }

    public static SpellweaverRuntime GetOrCreate(HeroBase hero) => Of(hero) ?? hero.Object.Add(new SpellweaverRuntime { Hero = hero });

    /// <summary>Null for all but a hero who has had the song or one of its features.</summary>
    public static SpellweaverRuntime? Of(GameActor? actor) => (actor.OrNull() as HeroBase)?.Find<SpellweaverRuntime>();

    /// <summary>
    /// A missing, blank or "Default" attack key means the skill does no damage of its own, so it
    /// must not use up the charge.
    /// </summary>
    public static bool IsDamageSkill(SkillControllerBase skill) =>
        skill.SkillData?.AttackData is var key && !string.IsNullOrWhiteSpace(key) && key != "Default";

    /// <summary>The factor on the base damage of a hit.</summary>
    public static float DamageMultiplier(GameActor attacker, int chain) =>
        attacker is SkillControllerBase ? Of(attacker.owner)?.GetCastMultiplier(chain) ?? 1f : 1f;

    public static void DamageDealt(AttackMessage hit) => Of(hit.attacker?.owner)?.OnDamageDealt(hit);

    /// <summary>Of several grants of one kind the strongest counts.</summary>
    public IDisposable Acquire(SpellweaverFeature kind, float value, float secondary, float interval)
    {
        var grant = new Grant(this, kind, value, secondary, interval);
        _grants.Add(grant);
        return grant;
    }

    public void BindSong(SkillController_WeavingSong song) => _song = song;

    public void UnbindSong(SkillController_WeavingSong song)
    {
        // A song that was bound later stays when an earlier one is unequipped.
        if (_song == song)
            _song = null;
        RefreshBasicSpeed();
    }

    public float GetCastMultiplier(int chain) => _castBonuses.Of(chain);

    public void OnBasicAttackCommitted(UniqueWeapon weapon) => _song?.TryTriggerFromBasicAttack(weapon);

    /// <summary>Spends the charge on all hits of this cast.</summary>
    public void OnSkillCommitted(SkillControllerBase skill)
    {
        // The chain id has to be valid, because it is the only link between this cast and its
        // later hits.
        if (Hero.IsDead || skill.owner != Hero || !HasStaff || !HasCharge || !IsDamageSkill(skill) || skill.ActiveCombatMessageChainId < 1)
            return;
        if (FindStrongest(SpellweaverFeature.Charge) is not { } charge)
            return;

        // During the song an Empower grant replaces the Charge grant, even a stronger one; without
        // it the Charge value counts. A value of 50 stores the factor 1.5.
        var bonus = SongActive ? FindStrongest(SpellweaverFeature.Empower) ?? charge : charge;
        HasCharge = false;
        _castBonuses.Store(skill.ActiveCombatMessageChainId, 1f + bonus.Value / 100f);
    }

    /// <summary>The song hurries only his blows, not his run or his skills.</summary>
    public void RefreshBasicSpeed()
    {
        // Null means no modifier. A song of 25 percent asks for 125, but only during an attack
        // with the staff.
        float? wanted = Hero.isAttacking && HasStaff && _song is { HasActiveSong: true, ActiveAttackSpeed: > 0f }
            ? 100f + _song.ActiveAttackSpeed
            : null;
        // Leaves an unchanged modifier in place, so it is not removed and added again each frame.
        // Two nulls are equal as well.
        if (wanted == _basicSpeed?.value)
            return;

        if (_basicSpeed is not null)
            Hero.RemoveAnimationSpeedMultiplier(_basicSpeed);
        _basicSpeed = wanted is { } percent ? new AnimationSpeedModifier { value = percent } : null;
        if (_basicSpeed is not null)
            Hero.AddAnimationSpeedMultiplier(_basicSpeed);
    }

    /// <summary>
    /// Gives null when no grant of this kind is held. Among equal values the one acquired first
    /// wins.
    /// </summary>
    private Grant? FindStrongest(SpellweaverFeature kind)
    {
        Grant? strongest = null;
        foreach (var grant in _grants)
        {
            if (grant.Kind == kind && (strongest is null || grant.Value > strongest.Value))
                strongest = grant;
        }

        return strongest;
    }

    private void Remove(Grant grant)
    {
        _grants.Remove(grant);
        // A charge is lost with the last grant that allows it.
        HasCharge &= FindStrongest(SpellweaverFeature.Charge) is not null;
    }

    /// <summary>
    /// Factors already stored are kept, so hits still under way after his death keep their bonus;
    /// only OnDeactivated clears them.
    /// </summary>
    private void Silence()
    {
        HasCharge = false;
        _song?.CancelSong();
    }

    private void OnDamageDealt(AttackMessage hit)
    {
        if (Hero.IsDead || hit.damage < 1 || hit.isDodge)
            return;

        // Comes before the check for a blow, because damage from skills heals too.
        HealWhenDue();
        if (!IsBasicHit(hit))
            return;

        HasCharge |= FindStrongest(SpellweaverFeature.Charge) is not null;
        // A blow with several hits may set the charge on each, but only its first hit may roll.
        // That hit uses up the chain even when no song plays.
        if (TryCountBasic(hit.combatMessageChainId))
            RollCooldownProc();
    }

    private bool IsBasicHit(AttackMessage hit) =>
        HasStaff && hit.attacker == Hero.uniqueWeapon && !hit.UsesDamageOverTimeCombatMessage()
        && hit is { isCoreRuneProc: false, attackData: not null, combatMessageChainId: >= 1 };

    private void HealWhenDue()
    {
        if (Time.Now < _nextHeal || FindStrongest(SpellweaverFeature.HealOnDamage) is not { } heal)
            return;

        _nextHeal = Time.RecentOrNow(_nextHeal) + heal.Interval;
        // A value of 2 with 850 maximum health heals 17. Exact halves round to the even number, so
        // 2.5 becomes 2.
        Hero.Heal((int)MathF.Round(heal.Value * Hero.GetMaxHealth() / 100f));
    }

    /// <summary>A blow counts once, however many it hits.</summary>
    private bool TryCountBasic(int chain)
    {
        if (_checkedBasics.Contains(chain))
            return false;

        _checkedBasics.Enqueue(chain);
        // Bounds the memory; a chain that has dropped out would count again if it still hit.
        if (_checkedBasics.Count > RememberedBasics)
            _checkedBasics.Dequeue();
        return true;
    }

    private void RollCooldownProc()
    {
        if (!SongActive || Time.Now < _nextCooldownProc || FindStrongest(SpellweaverFeature.CooldownOnBasic) is not { } proc)
            return;
        // A value of 30 needs a roll below 0.3. A failed roll returns before the interval is set,
        // so the next blow may try again.
        if (Dice.Value >= proc.Value / 100f)
            return;

        _nextCooldownProc = Time.Now + proc.Interval;
        Hero.ReduceOtherSkillCooldowns(proc.Secondary, SongKey);
    }

    /// <param name="value">Percent: of damage, of his maximum health, or the chance.</param>
    /// <param name="secondary">Seconds taken off cooldowns.</param>
    /// <param name="interval">Seconds until it may happen again.</param>
    private sealed class Grant(SpellweaverRuntime runtime, SpellweaverFeature kind, float value, float secondary, float interval) : IDisposable
    {
        public SpellweaverFeature Kind => kind;
        public float Value => value;
        public float Secondary => secondary;
        public float Interval => interval;

        /// <summary>
        /// Disposing twice does no harm, since removing a grant that is no longer listed changes
        /// nothing.
        /// </summary>
        public void Dispose() => runtime.Remove(this);
    }
}
