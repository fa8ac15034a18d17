using QV.StylizedAnimation;
using Velmoor.Engine.Animation;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Weapons;
using Velmoor.Game.Heroes.Skills.Weaving;

namespace Velmoor.Game.Gear;

/// <summary>
/// The weapon in a hero's hand. It gives him the moves of its kind and plays his basic attack, at whose damage point its
/// template strikes or shoots. Only the animation sets the pace.
/// </summary>
public class UniqueWeapon : UniqueEquipment
{
    [KeyOf(typeof(KivAbilityData))] private const string DoubleSlam = "DoubleSlam";
    private const int BlowsPerDoubleSlam = 3;
    private const int LastHumanHeroId = 2;
    private const float LeastSpeed = 0.1f;

    private readonly Dictionary<AnimationEventType, Action> _phases;
    private readonly WeaponHolster _holster;
    private readonly StuckAttackWatch _stuckAttackWatch;
    private StylizedAnimationState_CharacterActorBase? _lastSwing;
    private int _doubleSlamAttackCount;

    public EventList DamagePointEvents { get; } = new();
    public EventList VISUALS_OnAnimationPlay { get; } = new();
    public EventList VISUALS_OnAnticipationExit { get; } = new();

    /// <summary>The swing of a weapon that has only one.</summary>
    public StylizedAnimationState_CharacterActorBase? stylizedAnimationEvent { get; set; }

    /// <summary>What all hits of the latest blow or shot share.</summary>
    public int ActiveBasicAttackChainId { get; private set; }

    internal HeroBase? Hero => owner.OrNull() as HeroBase;
    internal EquipmentType Kind => EquipmentData?.GetEquipmentType() ?? EquipmentType.None;

    protected virtual StylizedAnimationState_CharacterActorBase? ActiveSwing => stylizedAnimationEvent;
    protected virtual IEnumerable<StylizedAnimationState_CharacterActorBase> Swings => stylizedAnimationEvent is { } only ? [only] : [];

    public UniqueWeapon()
    {
        _phases = new()
        {
            [AnimationEventType.AnticipationExit] = AnticipationExit,
            [AnimationEventType.ActionPoint] = DamagePoint,
            [AnimationEventType.FollowThroughExit] = FollowThroughExit,
            [AnimationEventType.EndPoint] = EndSwing,
        };
        _holster = new WeaponHolster(this);
        _stuckAttackWatch = new StuckAttackWatch(this);
    }

    protected override void OnTeardown()
    {
        ClearRuntimeCallbacks();
        base.OnTeardown();
    }

    public static bool CanStartAttack(HeroBase? hero) => hero is { ActiveAndEnabled: true, IsDead: false, isAttacking: false };

    /// <summary>The animator controller of a hero who holds a kind of weapon.</summary>
    public static string MovesName(CharacterData? hero, EquipmentType kind) =>
        $"{(hero is { ID: >= 0 and <= LastHumanHeroId } ? "Human_" : "")}{kind}_AnimController";

    public override void SetOwner(GameActor? actor)
    {
        if (actor != owner)
            _doubleSlamAttackCount = 0;
        base.SetOwner(actor);
    }

    public override void Equip(EquipmentSaveData save, EquipmentDataBase data, GameActor wearer)
    {
        base.Equip(save, data, wearer);
        if (Hero is not { } hero)
            return;

        _holster.TakeInHand();
        hero.BindMainWeapon(this);
        hero.SetAnimatorRuntimeController(FindMoves(hero));
    }

    public override void UnEquip()
    {
        ClearRuntimeCallbacks();
        base.UnEquip();
    }

    /// <summary>Begins a swing, unless the hero is in the middle of one.</summary>
    public virtual void Attack()
    {
        if (!CanStartAttack(Hero))
            return;
        if (ActiveSwing is not { } swing)
        {
            Log.Warning($"UniqueWeapon: no StylizedAnimationState_CharacterActorBase assigned for '{Object.Name}'.");
            return;
        }

        Hero!.SetAttackState(true);
        Hero.SetLockRotationState(true);
        PlayAttackAnimationEvent(swing);
        VISUALS_OnAnimationPlay.Invoke();
    }

    public virtual void ReleaseAttackState()
    {
        _stuckAttackWatch.Stop();
        StopListeningFor(AnimationEventType.EndPoint);
        Hero?.SetLockRotationState(false);
        Hero?.SetAttackState(false);
    }

    public void SetMountedVisualState(bool mounted, bool attacking) => _holster.Show(mounted, attacking);

    /// <summary>Holds the hero still for a moment. For the events of a weapon's template; none of ours uses it.</summary>
    public void FreezeAnimation() => Hero?.AnimationPause();

    protected void PlayAttackAnimationEvent(StylizedAnimationState_CharacterActorBase swing)
    {
        foreach (var (phase, handler) in _phases)
            swing.SetEventAction(phase, handler);

        var due = Time.RecentOrNow(_lastSwing?.EndedAt ?? Time.Now);
        var speed = EquipmentData is { } row ? MathF.Max(GameValue.GetBlowSpeed(row), LeastSpeed) : 1f;
        Hero!.View.SetAttackAnimSpeedMultiplier(speed);
        swing.Play(speed);
        swing.CatchUp(Time.Now - due);
        _lastSwing = swing;
        _stuckAttackWatch.Start(swing);
    }

    protected virtual EventList GetDamagePointEvent() => DamagePointEvents;

    protected virtual void AnticipationExit()
    {
        VISUALS_OnAnticipationExit.Invoke();
        StopListeningFor(AnimationEventType.AnticipationExit);
    }

    protected virtual void DamagePoint()
    {
        ActiveBasicAttackChainId = AttackCalculation_ProjectBase.GetNextCombatMessageChainId();
        SpellweaverRuntime.Of(owner)?.OnBasicAttackCommitted(this);
        _doubleSlamAttackCount = HasDoubleSlam() ? _doubleSlamAttackCount + 1 : 0;
        var isDouble = _doubleSlamAttackCount == BlowsPerDoubleSlam;
        _doubleSlamAttackCount %= BlowsPerDoubleSlam;

        var (blow, striker) = (GetDamagePointEvent(), owner);
        blow.Invoke();
        if (isDouble && this.Exists() && owner == striker && HasDoubleSlam()) // the first blow may have changed anything
            blow.Invoke();
        StopListeningFor(AnimationEventType.ActionPoint);
    }

    protected virtual void FollowThroughExit()
    {
        if (Hero is { isAttacking: true } hero) // nobody would unlock a hero whose attack was broken off
            hero.SetLockRotationState(true);
        StopListeningFor(AnimationEventType.FollowThroughExit);
    }

    protected virtual void EndSwing() => ReleaseAttackState();

    protected void StopListeningTo(StylizedAnimationState_CharacterActorBase swing)
    {
        foreach (var (phase, handler) in _phases)
            swing.RemoveEventAction(phase, handler);
    }

    protected virtual void ClearRuntimeCallbacks()
    {
        _doubleSlamAttackCount = 0;
        _stuckAttackWatch.Stop();
        foreach (var swing in Swings)
            StopListeningTo(swing);
        DamagePointEvents.RemoveAllListeners();

        if (Hero is { } hero && hero.uniqueWeapon == this) // by the teardown he may be swinging the next one
        {
            hero.ReleaseAttackState();
            hero.UnbindMainWeapon(this);
        }

        _holster.CancelDelay();
    }

    private void StopListeningFor(AnimationEventType phase) => ActiveSwing?.RemoveEventAction(phase, _phases[phase]);

    private bool HasDoubleSlam() => Kind == EquipmentType.Hammer && owner.OrNull()?.HasAbility(DoubleSlam) == true;

    private AnimatorController? FindMoves(HeroBase hero)
    {
        var name = MovesName(hero.CharacterData, Kind);
        if (AnimatorController.Find(name) is { } own)
            return own;

        var fallback = Kind == EquipmentType.Sword ? AnimatorController.Find(MovesName(hero.CharacterData, EquipmentType.Hammer)) : null;
        Log.Warning(fallback is null
            ? $"UniqueWeapon: missing animator controller '{name}' for character '{hero.CharacterData?.Key}' and weapon '{Kind}'."
            : $"UniqueWeapon: sword animator '{name}' missing, fallback to '{fallback.Name}'.");
        return fallback;
    }
}
