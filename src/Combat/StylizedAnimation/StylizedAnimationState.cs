using QV.NormalizedTimeEvents;
using Velmoor.Engine.Animation;

namespace QV.StylizedAnimation;

/// <summary>
/// Plays an action in phases: a slowed anticipation, the point at which the action takes effect, a slowed
/// follow-through and the end. Meanwhile the actor turns to its target.
/// </summary>
public class StylizedAnimationState : AnimationStateListener
{
    private const float MinTargetDistance = 0.01f; // metres

    private float _phaseSpeed = 1f;
    private Phase _anticipation;
    private Phase _followThrough;
    private float _followThroughTimeElapsed;
    private int? _actionPointLoop;
    private bool _isPlaying;

    private enum Phase
    {
        NotStarted,
        Running,
        Finished,
    }

    public StylizedAnimationInfo? AnimationData { get; set; }

    /// <summary>Follows the state and layer set here instead of those of the data.</summary>
    public bool UsesAnimatorStateBinding { get; set; }

    /// <summary>Raised after the actions that are set for the same event.</summary>
    public EventList OnStateEnter { get; } = new();

    /// <inheritdoc cref="OnStateEnter"/>
    public EventList OnStateExit { get; } = new();

    public override string StateName
    {
        get => Timing is { } data ? data.StateName : base.StateName;
        set => base.StateName = value;
    }

    public override int Layer
    {
        get => Timing is { } data ? data.Layer : base.Layer;
        set => base.Layer = value;
    }

    /// <summary>How long the anticipation has lasted, in seconds at the actor's own speed.</summary>
    public float AnticipationTimeElapsed { get; private set; }

    public bool HasReachedEndPoint { get; private set; }

    public bool HasTargetRotationRange => AnimationData is { RotationPeriod: var period } && period.X < period.Y;

    /// <summary>The actor turns to its target just now.</summary>
    public bool IsTargetRotationActive =>
        StateEntered && AnimationData is { RotationPeriod: var period } && period.X <= LoopTime && LoopTime < period.Y;

    private StylizedAnimationInfo? Timing => UsesAnimatorStateBinding ? null : AnimationData;

    protected override void OnDeactivated()
    {
        try
        {
            if (_isPlaying)
                DispatchTimelineEvent(AnimationTimelineEvent.StateExit);
        }
        finally
        {
            base.OnDeactivated();
        }
    }

    protected override void OnLateFrameUpdate()
    {
        if (!IsTargetRotationActive || !Actor.Exists() || Actor.TargetTransform.OrNull() is not { } target)
            return;
        var direction = (target.Position - Actor.ActorTransform.Position).Flat();
        if (direction.Length() > MinTargetDistance)
            Actor.LookDirection(direction, AnimationData!.TargetLookRotationSpeed);
    }

    /// <summary>Blends into the animation.</summary>
    /// <param name="phaseSpeedMultiplier">Shortens the phases, or with less than 1 stretches them.</param>
    public virtual void Play(float phaseSpeedMultiplier = 1f)
    {
        if (!float.IsFinite(phaseSpeedMultiplier) || phaseSpeedMultiplier <= 0f)
            throw new ArgumentOutOfRangeException(nameof(phaseSpeedMultiplier), phaseSpeedMultiplier, "It must be a finite number above 0");
        if (!Animator.Exists() || !HasStateConfiguration || Layer < 0 || Layer >= Animator.LayerCount)
            throw new InvalidOperationException("Bind an Animator and a valid state/layer before playing a stylized track.");

        ResetState();
        _phaseSpeed = phaseSpeedMultiplier;
        var data = AnimationData ?? new StylizedAnimationInfo();
        Animator.CrossFade(StateName, data.TransitionDuration, Layer, data.StartOffset);
    }

    public override void ResetState()
    {
        _isPlaying = false;
        base.ResetState();
        SetSpeed(1f);
        AnticipationTimeElapsed = _followThroughTimeElapsed = 0f;
        _anticipation = _followThrough = Phase.NotStarted;
        _actionPointLoop = null;
        HasReachedEndPoint = false;
    }

    protected override void DispatchTimelineEvent(AnimationTimelineEvent eventType)
    {
        if (eventType == AnimationTimelineEvent.StateEnter)
            _isPlaying = true;
        else if (eventType == AnimationTimelineEvent.StateExit)
            _isPlaying = false;

        base.DispatchTimelineEvent(eventType);
        if (eventType == AnimationTimelineEvent.StateEnter)
            OnStateEnter.Invoke();
        else if (eventType == AnimationTimelineEvent.StateExit)
            OnStateExit.Invoke();
    }

    protected override void HandleEvent(AnimationTimelineEvent eventType)
    {
        switch ((AnimationEventType)eventType)
        {
            case AnimationEventType.AnticipationEnter:
                HandleAnticipationEnterEvent();
                break;
            case AnimationEventType.AnticipationExit:
                HandleAnticipationExitEvent();
                break;
            case AnimationEventType.ActionPoint:
                HandleActionPointEvent();
                break;
            case AnimationEventType.FollowThroughEnter:
                HandleFollowThroughEnterEvent();
                break;
            case AnimationEventType.FollowThroughExit:
                HandleFollowThroughExitEvent();
                break;
            case AnimationEventType.EndPoint:
                HandleEndPointEvent();
                break;
            default:
                base.HandleEvent(eventType);
                break;
        }
    }

    protected override void TickState(AnimatorStateInfo state)
    {
        if (AnimationData is not { } data)
        {
            base.TickState(state);
            return;
        }

        CheckActionPhase();
        if (StateEntered)
            CheckAnticipation(data);
        if (StateEntered)
            CheckFollowThrough(data);
        if (!StateEntered || HasReachedEndPoint || state.NormalizedTime < MathF.Min(data.EndPoint, 1f))
            return;
        HasReachedEndPoint = true;
        InvokeEventAction(AnimationEventType.EndPoint);
        SetSpeed(1f);
    }

    /// <summary>Lets the action take effect, once in each loop.</summary>
    protected virtual void CheckActionPhase()
    {
        if (_actionPointLoop == Loop || LoopTime < AnimationData!.ActionPoint)
            return;
        _actionPointLoop = Loop;
        InvokeEventAction(AnimationEventType.ActionPoint);
    }

    /// <summary>How fast phases pass, compared with the clock.</summary>
    protected virtual float GetPhaseTimeScale() => SpeedTarget.OrNull()?.AnimSpeedMultiplier ?? 1f;

    protected virtual void HandleAnticipationEnterEvent() { }
    protected virtual void HandleAnticipationExitEvent() { }
    protected virtual void HandleActionPointEvent() { }
    protected virtual void HandleFollowThroughEnterEvent() { }
    protected virtual void HandleFollowThroughExitEvent() { }
    protected virtual void HandleEndPointEvent() { }

    private void CheckAnticipation(StylizedAnimationInfo data)
    {
        if (_anticipation == Phase.NotStarted && NormalizedTime >= data.AnticipationPoint)
            SetPhase(ref _anticipation, Phase.Running, AnimationEventType.AnticipationEnter);
        else if (_anticipation == Phase.Running)
            AnticipationTimeElapsed += PhaseDelta();

        if (_anticipation == Phase.Running && AnticipationTimeElapsed >= data.AnticipationDuration)
            SetPhase(ref _anticipation, Phase.Finished, AnimationEventType.AnticipationExit);
    }

    /// <summary>It ends in the frame after its time is up, so that the last slow frame is seen.</summary>
    private void CheckFollowThrough(StylizedAnimationInfo data)
    {
        if (data.FollowThroughDuration <= 0f)
            return;
        if (_followThrough == Phase.NotStarted && NormalizedTime >= data.FollowThroughPoint)
            SetPhase(ref _followThrough, Phase.Running, AnimationEventType.FollowThroughEnter);
        else if (_followThrough == Phase.Running && _followThroughTimeElapsed <= data.FollowThroughDuration)
            _followThroughTimeElapsed += PhaseDelta();
        else if (_followThrough == Phase.Running)
            SetPhase(ref _followThrough, Phase.Finished, AnimationEventType.FollowThroughExit);
    }

    private void SetPhase(ref Phase phase, Phase to, AnimationEventType type)
    {
        phase = to;
        InvokeEventAction(type);
        var isSlow = _anticipation == Phase.Running || _followThrough == Phase.Running;
        SetSpeed(isSlow ? AnimationData!.SlowAmount : 1f);
    }

    private float PhaseDelta() => Time.Delta * GetPhaseTimeScale() * _phaseSpeed;

    private void SetSpeed(float speed) => SpeedTarget.OrNull()?.SetAbsoluteAnimationSpeed(speed);
}
