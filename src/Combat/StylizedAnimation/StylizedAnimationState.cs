using QV.NormalizedTimeEvents;
using Velmoor.Engine.Animation;

namespace QV.StylizedAnimation;

/// <summary>
/// Plays an action in phases: a slowed anticipation, the point at which the action takes effect, a slowed
/// follow-through and the end. Meanwhile the actor turns to its target.
/// </summary>
/// <remarks>
/// An action takes as long at any frame rate: a frame in which a phase begins or ends plays at the mean of both speeds, and
/// whoever plays the next action right after <see cref="EndedAt"/> lets it <see cref="CatchUp"/>.
/// </remarks>
public class StylizedAnimationState : AnimationStateListener
{
    private const float MinTargetDistance = 0.01f; // metres

    private readonly ActionPace _pace = new();
    private float _phaseSpeed = 1f;
    private float _rate; // normalized time that passes in a second of phase time, unless it is slowed
    private float _lateSeconds;
    private float _endedAt = float.NegativeInfinity;
    private Phase _anticipation;
    private Phase _followThrough;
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
    public float AnticipationTimeElapsed => _pace.Anticipation;

    public bool HasReachedEndPoint { get; private set; }

    /// <summary>The moment of game time, between two frames, at which the latest play reached its end point.</summary>
    public virtual float EndedAt => _endedAt;

    public bool HasTargetRotationRange => AnimationData is { RotationPeriod: var period } && period.X < period.Y;

    /// <summary>The actor turns to its target just now.</summary>
    public bool IsTargetRotationActive =>
        StateEntered && AnimationData is { RotationPeriod: var period } && period.X <= LoopTime && LoopTime < period.Y;

    private float PhaseScale => GetPhaseTimeScale() * _phaseSpeed;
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
        if (!IsTargetRotationActive || !MayGoOn || !Actor.Exists() || Actor.TargetTransform.OrNull() is not { } target)
            return;
        var direction = (AimAt(target) - Actor.ActorTransform.Position).Flat();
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
        SetSpeed(1f);
        _phaseSpeed = phaseSpeedMultiplier;
        var data = AnimationData ?? new StylizedAnimationInfo();
        Animator.CrossFade(StateName, data.TransitionDuration, Layer, data.StartOffset);
    }

    /// <summary>Tells the play that was just asked for how long ago it was due. It makes up for that in its first frame.</summary>
    public void CatchUp(float lateSeconds) => _lateSeconds = lateSeconds;

    public override void ResetState()
    {
        _isPlaying = false;
        base.ResetState();
        if (!HasReachedEndPoint) // there it gave the speed back, and the next action may be slow already
            SetSpeed(1f);
        _pace.Reset();
        _lateSeconds = 0f;
        _anticipation = _followThrough = Phase.NotStarted;
        _actionPointLoop = null;
        HasReachedEndPoint = false;
    }

    /// <summary>What the actor turns to.</summary>
    protected virtual Vector3 AimAt(Transform target) => target.Position;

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
        {
            CheckPhase(ref _anticipation, AnimationEventType.AnticipationEnter, data.AnticipationPoint,
                isOver: _pace.Anticipation >= data.AnticipationDuration);
        }

        if (StateEntered && data.FollowThroughDuration > 0f)
        {
            CheckPhase(ref _followThrough, AnimationEventType.FollowThroughEnter, data.FollowThroughPoint,
                isOver: _pace.FollowThrough >= data.FollowThroughDuration);
        }

        if (StateEntered && !HasReachedEndPoint && ReachedTime >= data.LastPoint)
            ReachEndPoint();
        if (StateEntered)
            PassFrame(data, state);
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

    /// <param name="entry">The event of its beginning; that of its end has the next number.</param>
    private void CheckPhase(ref Phase phase, AnimationEventType entry, float point, bool isOver)
    {
        if (phase == Phase.NotStarted && ReachedTime >= point)
        {
            phase = Phase.Running;
            InvokeEventAction(entry);
        }

        if (phase == Phase.Running && isOver)
        {
            phase = Phase.Finished;
            InvokeEventAction(entry + 1);
        }
    }

    private void ReachEndPoint()
    {
        HasReachedEndPoint = true;
        _endedAt = Time.Now - Time.Delta - _pace.PastEnd / PhaseScale; // the animator tells where it was a frame ago
        InvokeEventAction(AnimationEventType.EndPoint);
        SetSpeed(1f);
    }

    /// <summary>Gives the animation the speed that brings it to where it should be after this frame.</summary>
    private void PassFrame(StylizedAnimationInfo data, AnimatorStateInfo state)
    {
        var seconds = Time.Delta * PhaseScale;
        if (seconds <= 0f)
            return;

        var presentSpeed = SpeedTarget.OrNull()?.AbsoluteAnimationSpeed ?? 1f;
        if (presentSpeed > 0f)
            _rate = Animator!.SpeedOf(state) * Time.Delta / (presentSpeed * seconds);
        var share = 1f + _lateSeconds / Time.Delta;
        _lateSeconds = 0f;
        var speed = share * _pace.Pass(data, state.NormalizedTime, _rate, share * seconds);
        if (!HasReachedEndPoint && !IsFadingOut)
            SetSpeed(speed);
    }

    private void SetSpeed(float speed) => SpeedTarget.OrNull()?.SetAbsoluteAnimationSpeed(speed);
}
