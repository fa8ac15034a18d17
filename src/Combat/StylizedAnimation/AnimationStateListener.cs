using QV.GameActors;
using QV.NormalizedTimeEvents;

namespace QV.StylizedAnimation;

/// <summary>Follows a state of the animator of one actor.</summary>
public class AnimationStateListener : TimelineStateListener
{
    protected IStylizedAnimationActor? Actor { get; private set; }

    /// <summary>What the phases of the animation slow down.</summary>
    protected IAnimationSpeedTarget? SpeedTarget { get; private set; }

    /// <summary>An actor that does not play stylized animations unbinds the listener.</summary>
    public virtual void SetOwner(GameActorBase? actor) => BindActor(actor as IStylizedAnimationActor);

    public void BindActor(IStylizedAnimationActor? actor)
    {
        ResetState();
        Actor = actor;
        SpeedTarget = actor?.AnimationPresentation;
        BindAnimator(actor?.AnimationAnimator);
    }

    /// <inheritdoc cref="TimelineStateListener.SetTimelineEventAction"/>
    public void SetEventAction(AnimationEventType type, Action? action) => SetTimelineEventAction((AnimationTimelineEvent)type, action);

    public void RemoveEventAction(AnimationEventType type, Action? action) => RemoveTimelineEventAction((AnimationTimelineEvent)type, action);
    public void ClearEventAction(AnimationEventType type) => ClearTimelineEventAction((AnimationTimelineEvent)type);

    public virtual void InvokeEventAction(AnimationEventType type) => DispatchTimelineEvent((AnimationTimelineEvent)type);
}
