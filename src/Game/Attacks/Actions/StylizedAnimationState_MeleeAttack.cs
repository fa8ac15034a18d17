using QV.StylizedAnimation;
using Velmoor.Game.Attacks.Telegraphs;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>A close blow: the ground shows where during the wind-up, and the area attack lands there at the action point.</summary>
public class StylizedAnimationState_MeleeAttack : StylizedAnimationState_CharacterActorBase, IAnimationCombatAction
{
    private readonly PendingCompletion _completion = new();
    private StylizedAnimationState_MeleeAttack? _waitingForCompletionState;

    public AttackAOE? Attack { get; set; }
    public DynamicAttackIndicataor_Sphere? AttackIndicator { get; set; }

    /// <summary>A blow that the animator plays next. A request then lasts until that one ends.</summary>
    public StylizedAnimationState_MeleeAttack? CompletionState { get; set; }

    protected override void OnDeactivated()
    {
        CancelCompletion();
        base.OnDeactivated();
        SetCasting(false);
        HideWarning();
    }

    public override void SetOwner(Actors.GameActor? actor)
    {
        base.SetOwner(actor);
        Attack?.SetOwner(actor);
    }

    public void RequestAnimation(Action? completed)
    {
        CancelCompletion();
        _completion.Set(completed);
        if (CompletionState is { ActiveAndEnabled: true } next && next != this && next.Animator == Animator && next.Layer == Layer)
        {
            _waitingForCompletionState = next;
            next.AddEventAction(AnimationEventType.EndPoint, ReleaseAction);
        }

        Play();
    }

    public void CancelCompletion()
    {
        CancelAnimationRequest();
        _completion.Cancel();
        StopWaitingForCompletionState();
    }

    public override void Play(float phaseSpeedMultiplier = 1f)
    {
        if (CanPlay && Owner.OrNull() is not { IsDead: true })
            base.Play(phaseSpeedMultiplier);
        else
            ReleaseAction();
    }

    public void ReleaseAction()
    {
        StopWaitingForCompletionState();
        SetCasting(false);
        _completion.Complete();
    }

    protected override void UpdateAction()
    {
        if (StateEntered)
            AttackIndicator?.SetFill(AnticipationProgress);
    }

    protected override void HandleStateEnterEvent()
    {
        if (Owner.OrNull() is { IsDead: true })
            return;

        SetCasting(true);
        if (AttackIndicator is null || Attack is null)
            return;

        AttackIndicator.Transform.Place(Attack.Center, Attack.Transform.Rotation);
        AttackIndicator.Object.Active = true;
        AttackIndicator.SetFill(0f);
    }

    protected override void HandleActionPointEvent()
    {
        if (!Owner.IsBarredFromAttacking())
            Attack?.InitAttack();
        HideWarning();
    }

    protected override void HandleEndPointEvent()
    {
        if (_waitingForCompletionState is null || !StateEntered) // a play that never began leads to no other
            ReleaseAction();
    }

    protected override void HandleStateExitEvent()
    {
        HideWarning();
        var awaited = _waitingForCompletionState; // read first: the end point may complete one request and begin the next
        base.HandleStateExitEvent();
        if (awaited is not null && !awaited.IsCurrentOrNext())
            ReleaseAction();
    }

    private void HideWarning() => AttackIndicator?.Object.Active = false;

    private void StopWaitingForCompletionState()
    {
        _waitingForCompletionState?.RemoveEventAction(AnimationEventType.EndPoint, ReleaseAction);
        _waitingForCompletionState = null;
    }
}
