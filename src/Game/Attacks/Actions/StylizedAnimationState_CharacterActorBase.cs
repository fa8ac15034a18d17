using QV.NormalizedTimeEvents;
using QV.StylizedAnimation;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>
/// An action that is one state of an animator. Each play has its action point at most once, and its end point exactly once:
/// also when it is broken off, or pushed aside before it began.
/// </summary>
public class StylizedAnimationState_CharacterActorBase : StylizedAnimationState, IOwnerSettable, IEnemyAIActionSource
{
    private const float RestartTolerance = 0.0001f;

    private bool _endpointDispatched;
    private bool _evaluatingFrame;
    private bool _pendingEndpoint;
    private bool _nonLoopActionDispatched;
    private bool _isAskedFor;

    /// <summary>Each frame while the state plays.</summary>
    public event Action? OnAnticipationTimeElapseUpated;

    public string AiActionId { get; set; } = "";

    /// <summary>When set, playing pulls this trigger instead of blending into the state.</summary>
    public string AnimatorTrigger { get; set; } = "";

    public string? ActionId => EnemyAIActionSources.GetActionId(this, AiActionId);
    public GameActor? Owner { get; private set; }

    /// <summary>It has its timing, and an animator that knows its state.</summary>
    public bool CanPlay => AnimationData is not null && Animator.Exists() && Animator.HasState(StateName, Layer);

    /// <summary>How far the wind-up is, 0 to 1: what warnings fill by.</summary>
    public float AnticipationProgress =>
        AnimationData is { AnticipationDuration: > 0f and var seconds } ? MathF.Min(AnticipationTimeElapsed / seconds, 1f) : 1f;

    protected override bool ChronologicalTimeEvents => true;
    protected override bool MayGoOn => Owner is not CharacterActor { IsHeld: true };

    protected sealed override void OnFrameUpdate()
    {
        if (HasAnimatorRestarted())
            ResetState();

        _evaluatingFrame = true;
        try
        {
            base.OnFrameUpdate();
        }
        finally
        {
            _evaluatingFrame = false;
        }

        if (_pendingEndpoint || HasFailedToBegin())
            DispatchEndPoint();
        if (MayGoOn)
            UpdateAction();
        if (StateEntered)
            OnAnticipationTimeElapseUpated?.Invoke();
    }

    protected override void OnDeactivated()
    {
        _isAskedFor = false;
        base.OnDeactivated();
    }

    public virtual void SetOwner(GameActor? actor)
    {
        Owner = actor;
        base.SetOwner(actor);
    }

    /// <summary>Does nothing, and calls nobody, when it cannot play.</summary>
    public override void Play(float phaseSpeedMultiplier = 1f)
    {
        if (!CanPlay)
            return;

        if (AnimatorTrigger.Length > 0)
        {
            ResetState();
            Animator!.SetTrigger(AnimatorTrigger);
            return;
        }

        base.Play(phaseSpeedMultiplier);
        _isAskedFor = true;
    }

    public void CancelAnimationRequest()
    {
        if (AnimatorTrigger.Length > 0)
            Animator.OrNull()?.ResetTrigger(AnimatorTrigger);
    }

    /// <summary>After the actions that are there already. The same one is never added twice.</summary>
    public void AddEventAction(AnimationEventType type, Action action) => SetEventAction(type, action);

    public override void ResetState()
    {
        base.ResetState();
        _endpointDispatched = _pendingEndpoint = _nonLoopActionDispatched = false;
    }

    /// <summary>Where the target will be when the blow lands, as far as the owner can tell.</summary>
    /// <param name="flightSeconds">What a shot needs from the blow to the target.</param>
    internal Vector3 Foresee(Transform target, float flightSeconds = 0f) =>
        Owner.OrNull()?.Foresee(target, MathF.Max(AnimationData!.Warning - AnticipationTimeElapsed, 0f) + flightSeconds) ?? target.Position;

    /// <summary>Whether the animator is in this state, or blending into it.</summary>
    internal bool IsCurrentOrNext() =>
        Animator.Exists() && (Animator.CurrentState(Layer).IsName(StateName) || Animator.NextState(Layer).IsName(StateName));

    /// <summary>Each frame, also while it does not play, but never while its owner is held.</summary>
    protected virtual void UpdateAction() { }

    protected override Vector3 AimAt(Transform target) => Foresee(target);

    protected void SetCasting(bool isCasting) => (Owner.OrNull() as CharacterActor)?.SetCastingState(isCasting);

    protected override void DispatchTimelineEvent(AnimationTimelineEvent eventType)
    {
        if (eventType != AnimationTimelineEvent.EndPoint)
            base.DispatchTimelineEvent(eventType);
        else if (_evaluatingFrame && Animator.Exists() && Animator.CurrentState(Layer).IsName(StateName))
            _pendingEndpoint = true; // the handlers of this frame come first
        else
            DispatchEndPoint();
    }

    protected override void HandleStateExitEvent() => DispatchEndPoint();

    /// <summary>By the raw time, so that a long frame that jumps past the end still strikes.</summary>
    protected override void CheckActionPhase()
    {
        if (ActiveStateLoops)
        {
            base.CheckActionPhase();
        }
        else if (!_endpointDispatched && !_nonLoopActionDispatched && ReachedTime >= AnimationData!.ActionPoint)
        {
            _nonLoopActionDispatched = true;
            InvokeEventAction(AnimationEventType.ActionPoint);
        }
    }

    private void DispatchEndPoint()
    {
        _pendingEndpoint = false;
        if (_endpointDispatched)
            return;

        _endpointDispatched = true;
        base.DispatchTimelineEvent(AnimationTimelineEvent.EndPoint);
    }

    private bool HasAnimatorRestarted()
    {
        if (!StateEntered || !Animator.Exists())
            return false;

        var next = Animator.NextState(Layer);
        var state = next.IsName(StateName) ? next : Animator.CurrentState(Layer);
        return state.IsName(StateName) && NormalizedTime - state.NormalizedTime > RestartTolerance;
    }

    /// <summary>A stun or a death that is played in the same frame wins, and whoever waits for this action must not wait for ever.</summary>
    private bool HasFailedToBegin()
    {
        if (!_isAskedFor || Animator.OrNull()?.IsAboutToPlay(StateName, Layer) == true)
            return false;

        _isAskedFor = false;
        return !StateEntered;
    }
}
