using QV.StylizedAnimation;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>Drives an action through a state: its character is casting from the entry to the end, and wired events run at their moments.</summary>
public class StylizedAnimationEffectListener : Component, IOwnerSettable, IAnimationCombatAction, IEnemyAIActionSource
{
    private readonly PendingCompletion _completion = new();
    private readonly StateSubscription _subscription = new();

    public string AiActionId { get; set; } = "";
    public StylizedAnimationState_CharacterActorBase? Animation { get; set; }
    public List<AnimationEventBinding> AnimationEventBindings { get; set; } = [];

    public string? ActionId => EnemyAIActionSources.GetActionId(this, AiActionId);
    public GameActor? Owner { get; private set; }
    public CharacterActor? CharacterActor => Owner.OrNull() as CharacterActor;

    protected override void OnActivated() => Bind();

    protected override void OnDeactivated()
    {
        if (Animation is { StateEntered: true })
            CharacterActor?.SetCastingState(false); // the end point will not reach this listener
        _subscription.SwitchTo(null);
        _completion.Cancel();
    }

    public virtual void SetOwner(GameActor? actor)
    {
        Owner = actor;
        Animation?.SetOwner(actor);
        Bind();
    }

    public virtual void RequestAnimation(Action? completed)
    {
        _completion.Set(completed);
        Play();
    }

    public virtual void CancelCompletion() => _completion.Cancel();

    /// <summary>An action that cannot play is over at once.</summary>
    public virtual void Play()
    {
        if (Animation is not { CanPlay: true })
        {
            ReleaseAction();
            return;
        }

        Bind();
        Animation.Play();
    }

    public virtual void ReleaseAction()
    {
        CharacterActor?.SetCastingState(false);
        _completion.Complete();
    }

    protected virtual void HandleStateEnterEvent() => CharacterActor?.SetCastingState(true);

    /// <summary>Not for an owner who is dead or retreating.</summary>
    protected virtual void HandleActionPointEvent() { }

    protected virtual void HandleEndPointEvent()
    {
        InvokeConfiguredAnimationEvent(AnimationEventType.EndPoint);
        ReleaseAction();
    }

    /// <summary>For another action to complete.</summary>
    protected Action? TakeCompletion() => _completion.Take();

    protected void InvokeConfiguredAnimationEvent(AnimationEventType type)
    {
        foreach (var binding in AnimationEventBindings)
        {
            if (binding.EventType == type)
                binding.OnEvent.Invoke();
        }
    }

    private void Bind()
    {
        if (!ActiveAndEnabled || _subscription.State == Animation)
            return;

        _subscription.SwitchTo(Animation);
        _subscription.Add(AnimationEventType.StateEnter, HandleStateEnterEvent);
        _subscription.Add(AnimationEventType.ActionPoint, DispatchActionPoint);
        _subscription.Add(AnimationEventType.EndPoint, HandleEndPointEvent);
        foreach (var binding in AnimationEventBindings)
        {
            if (binding.EventType is not (AnimationEventType.ActionPoint or AnimationEventType.EndPoint))
                _subscription.Add(binding.EventType, binding.OnEvent.Invoke);
        }
    }

    private void DispatchActionPoint()
    {
        if (Owner.IsBarredFromAttacking())
            return;

        HandleActionPointEvent();
        InvokeConfiguredAnimationEvent(AnimationEventType.ActionPoint);
    }
}
