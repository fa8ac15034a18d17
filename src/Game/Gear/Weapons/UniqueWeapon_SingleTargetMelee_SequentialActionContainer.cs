using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear.Weapons;

/// <summary>A weapon that plays the swings under its action container one after another, while its target lives.</summary>
public sealed class UniqueWeapon_SingleTargetMelee_SequentialActionContainer : UniqueWeapon_SingleTargetMelee
{
    private const int Idle = -1;

    private readonly Action _handOff;
    private List<StylizedAnimationState_CharacterActorBase> _swings = [];
    private int _currentAnimationIndex = Idle;

    /// <summary>For swings that do something of their own, by their number.</summary>
    public List<EventList?> damagePointEventsByAnimation { get; } = [];

    protected override StylizedAnimationState_CharacterActorBase? ActiveSwing => _swings.ElementAtOrDefault(_currentAnimationIndex);
    protected override IEnumerable<StylizedAnimationState_CharacterActorBase> Swings => _swings;

    private bool CanGoOn => Hero is { ActiveAndEnabled: true, isAttacking: true } hero && hero.Target.OrNull() is { IsDead: false };

    public UniqueWeapon_SingleTargetMelee_SequentialActionContainer() => _handOff = HandOff;

    public override void Equip(EquipmentSaveData save, EquipmentDataBase data, GameActor wearer)
    {
        base.Equip(save, data, wearer);
        _swings = actionContainer?.Object.FindAllInChildren<StylizedAnimationState_CharacterActorBase>(includeInactive: true) ?? [];
    }

    public override void Attack()
    {
        if (!CanStartAttack(Hero))
            return;

        CancelCall(_handOff);
        SelectSwing(0);
        base.Attack();
    }

    public override void ReleaseAttackState()
    {
        CancelCall(_handOff);
        SelectSwing(Idle);
        base.ReleaseAttackState();
    }

    protected override EventList GetDamagePointEvent() =>
        damagePointEventsByAnimation.ElementAtOrDefault(_currentAnimationIndex) ?? DamagePointEvents;

    protected override Attack? GetActiveAttack() => ActiveSwing?.FindInChildren<Attack>(includeInactive: true) ?? attack;

    protected override void EndSwing()
    {
        if (Hero is not { isAttacking: true })
            SelectSwing(Idle);
        else if (_currentAnimationIndex + 1 < _swings.Count && CanGoOn)
            CallAfter(0f, _handOff); // in the next frame
        else
            ReleaseAttackState();
    }

    protected override void ClearRuntimeCallbacks()
    {
        CancelCall(_handOff);
        base.ClearRuntimeCallbacks();
    }

    private void HandOff()
    {
        if (!CanGoOn)
        {
            ReleaseAttackState();
            return;
        }

        Hero!.SetActionFacingDirection(Hero.Target!.Transform.Position - Hero.Transform.Position); // either may have moved on
        SelectSwing(_currentAnimationIndex + 1);
        PlayAttackAnimationEvent(_swings[_currentAnimationIndex]);
    }

    /// <summary>A swing that was broken off still fades out, and its end must not be taken for that of the next.</summary>
    private void SelectSwing(int index)
    {
        if (ActiveSwing is { } swing)
            StopListeningTo(swing);
        _currentAnimationIndex = index;
    }
}
