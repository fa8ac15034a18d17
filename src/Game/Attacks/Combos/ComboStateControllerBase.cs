using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Attacks.Combos;

/// <summary>Lets gestures act on the hero's action state on the same object, during a part of its animation.</summary>
public class ComboStateControllerBase : Component, IOwnerSettable, IControllable
{
    private StylizedAnimationState_CharacterActorBase? _state;
    private HeroPlayer? _hero;

    /// <summary>From x to y, both included.</summary>
    public Vector2 NormalizedTimeRange { get; set; }

    /// <summary>The hero, while the state is in the range.</summary>
    protected HeroPlayer? HeroInWindow =>
        _state?.NormalizedTime is { } time && time >= NormalizedTimeRange.X && time <= NormalizedTimeRange.Y ? _hero.OrNull() : null;

    protected override void OnCreated() => _state = Find<StylizedAnimationState_CharacterActorBase>();

    public virtual void SetOwner(GameActor? actor) => _hero = actor as HeroPlayer;
    public virtual void DragEnd(Vector3 direction) { }
    public virtual void Dragging(Vector3 direction) { }
    public virtual void DragStart(Vector3 direction) { }
    public virtual void HoldStart() { }
    public virtual void Holding() { }
    public virtual void MouseDown(float time) { }
    public virtual void MouseFree() { }
    public virtual void MouseStill() { }
    public virtual void MouseUp() { }
    public virtual void Swipe(Vector3 way) { }
    public virtual void Tap() { }
}

/// <summary>A drag breaks the action off.</summary>
public sealed class DragToAttackCancel : ComboStateControllerBase
{
    public override void Dragging(Vector3 direction)
    {
        if (HeroInWindow is not { } hero)
            return;

        hero.animator.Play(CharacterActor.ANIMSTATENAME_DEFAULT);
        hero.View.SetAbsoluteAnimationSpeed(1f);
    }
}

/// <summary>A drag turns the hero at once.</summary>
public sealed class DragToRotate : ComboStateControllerBase
{
    public override void Dragging(Vector3 direction) => HeroInWindow?.LookDirection(direction, 1f);
}
