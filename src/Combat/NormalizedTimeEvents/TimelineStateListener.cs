using Velmoor.Engine.Animation;

namespace QV.NormalizedTimeEvents;

/// <summary>
/// Follows one state of an animator. It tells when the state is entered, has been played once and is left, and lets the
/// handlers on its object and below it fire at their points of the animation.
/// </summary>
/// <remarks>
/// Actions and handlers may add and remove each other while they run. When one resets the listener, this frame is over
/// for it: what would have followed belongs to the old play.
/// </remarks>
public class TimelineStateListener : Component
{
    protected const float Rounding = 0.00002f; // frames that add up to a point may fall short of it by a few millionths

    private readonly Dictionary<AnimationTimelineEvent, Action> _actions = [];
    private readonly List<NormalizedTimeEventHandlerBase> _handlers = [];
    private Animator? _animator;
    private bool _isEndPointReached;

    public Animator? Animator
    {
        get => _animator;
        init => _animator = value;
    }

    public virtual string StateName { get; set; } = "";
    public virtual int Layer { get; set; }

    /// <summary>Writes each event that somebody acts on into the log.</summary>
    public bool ShowDebugMessages { get; set; }

    /// <summary>From the first frame of the blend into the state to the last one of the blend out of it.</summary>
    public bool StateEntered { get; private set; }

    /// <summary>As of the latest frame; it grows beyond 1.</summary>
    public float NormalizedTime { get; private set; }

    /// <summary>Whatever is due at a point of the animation compares the point with this.</summary>
    protected float ReachedTime => NormalizedTime + Rounding;

    public bool ActiveStateLoops { get; private set; }

    /// <summary>The animator blends into another state, which now sets the pace.</summary>
    protected bool IsFadingOut { get; private set; }

    /// <summary>How often a looping state has begun anew. Any other state is played once, however long it stays.</summary>
    protected int Loop => ActiveStateLoops ? (int)MathF.Max(ReachedTime, 0f) : 0;

    /// <summary>How far the present loop is.</summary>
    protected float LoopTime => ReachedTime - Loop;

    protected virtual bool HasStateConfiguration => !string.IsNullOrWhiteSpace(StateName);

    /// <summary>While it may not, nothing happens at any point of the animation. The state can still be entered and left.</summary>
    protected virtual bool MayGoOn => true;

    /// <summary>Handlers that are reached in the same frame fire in the order of their times.</summary>
    protected virtual bool ChronologicalTimeEvents => false;

    protected override void OnActivated()
    {
        _handlers.Clear();
        Object.FindAllInChildren(_handlers, includeInactive: true);
        for (var i = _handlers.Count - 1; i >= 0; i--)
        {
            if (_handlers[i].FindInParents<TimelineStateListener>(includeInactive: true) == this)
                _handlers[i].ResetTrigger();
            else
                _handlers.RemoveAt(i);
        }
    }

    protected override void OnDeactivated() => ResetTrackingState();

    protected override void OnFrameUpdate()
    {
        if (!_animator.Exists() || !HasStateConfiguration || Layer < 0 || Layer >= _animator.LayerCount)
            return;
        if (_animator.IsAboutToPlay(StateName, Layer))
            return; // the time that the animator tells is still that of the old play

        var current = _animator.CurrentState(Layer);
        var next = _animator.NextState(Layer); // nameless outside a transition
        var isNext = next.IsName(StateName);
        IsFadingOut = !isNext && _animator.IsInTransition(Layer);
        var state = isNext ? next : current;
        NormalizedTime = state.NormalizedTime;
        ActiveStateLoops = state.Loops;
        if (isNext || current.IsName(StateName))
        {
            if (!StateEntered)
            {
                StateEntered = true;
                DispatchTimelineEvent(AnimationTimelineEvent.StateEnter);
            }

            if (StateEntered && MayGoOn)
                TickState(state);
            if (StateEntered && MayGoOn)
                EvaluateHandlers();
        }
        else if (StateEntered)
        {
            DispatchTimelineEvent(AnimationTimelineEvent.StateExit);
            ResetTrackingState();
        }
    }

    public void BindAnimator(Animator? animator)
    {
        if (animator == _animator)
            return;
        ResetTrackingState();
        _animator = animator;
    }

    /// <summary>Calls an action at each such event, after those that are there already. The same one is never called twice.</summary>
    public void SetTimelineEventAction(AnimationTimelineEvent eventType, Action? action)
    {
        if (eventType == AnimationTimelineEvent.None)
            return;
        if (action is null)
        {
            ClearTimelineEventAction(eventType);
            return;
        }

        RemoveTimelineEventAction(eventType, action);
        _actions[eventType] = _actions.GetValueOrDefault(eventType) + action;
    }

    public void RemoveTimelineEventAction(AnimationTimelineEvent eventType, Action? action)
    {
        if (!_actions.TryGetValue(eventType, out var actions))
            return;
        if (actions - action is { } left)
            _actions[eventType] = left;
        else
            _actions.Remove(eventType);
    }

    public void ClearTimelineEventAction(AnimationTimelineEvent eventType) => _actions.Remove(eventType);

    /// <summary>Forgets the present play. Handlers that were still waiting for their time may fire because it was broken off.</summary>
    public virtual void ResetState()
    {
        var isAborted = StateEntered && !_isEndPointReached;
        StateEntered = false;
        for (var i = _handlers.Count - 1; i >= 0; i--)
        {
            if (i < _handlers.Count && _handlers[i].Exists())
                _handlers[i].NotifyStateEnded(isAborted);
        }

        NormalizedTime = 0f;
        ActiveStateLoops = false;
        _isEndPointReached = false;
        _handlers.RemoveAll(static handler => !handler.Exists());
        foreach (var handler in _handlers)
            handler.ResetTrigger();
    }

    internal void RegisterNormalizedTimeEventHandler(NormalizedTimeEventHandlerBase handler)
    {
        if (_handlers.Contains(handler))
            return;
        _handlers.Add(handler);
        if (StateEntered && !_isEndPointReached && handler.ActiveAndEnabled)
            handler.NotifyStateEntered();
    }

    internal void UnregisterNormalizedTimeEventHandler(NormalizedTimeEventHandlerBase handler) => _handlers.Remove(handler);

    protected virtual void ResetTrackingState() => ResetState();
    protected virtual void HandleStateEnterEvent() { }
    protected virtual void HandleStateExitEvent() { }

    protected virtual void DispatchTimelineEvent(AnimationTimelineEvent eventType)
    {
        if (eventType == AnimationTimelineEvent.StateEnter)
        {
            foreach (var handler in _handlers)
            {
                if (handler.ActiveAndEnabled)
                    handler.NotifyStateEntered();
            }
        }
        else if (eventType == AnimationTimelineEvent.EndPoint)
        {
            _isEndPointReached = true;
            foreach (var handler in _handlers)
                handler.NotifyStateEnded(isAborted: false);
        }

        HandleEvent(eventType);
        if (!_actions.TryGetValue(eventType, out var actions))
            return;
        if (ShowDebugMessages)
            Log.Info($"Invoking {eventType}", this);
        actions();
    }

    /// <summary>Calls the virtual hook of an event, before the actions that are set for it.</summary>
    protected virtual void HandleEvent(AnimationTimelineEvent eventType)
    {
        if (eventType == AnimationTimelineEvent.StateEnter)
            HandleStateEnterEvent();
        else if (eventType == AnimationTimelineEvent.StateExit)
            HandleStateExitEvent();
    }

    /// <summary>Each frame while the state is current.</summary>
    protected virtual void TickState(AnimatorStateInfo state)
    {
        if (!_isEndPointReached && ReachedTime >= 1f)
            DispatchTimelineEvent(AnimationTimelineEvent.EndPoint);
    }

    private void EvaluateHandlers()
    {
        if (ChronologicalTimeEvents)
            SortHandlers();
        for (var i = _handlers.Count - 1; i >= 0 && StateEntered; i--)
        {
            if (i < _handlers.Count && _handlers[i].ActiveAndEnabled)
                _handlers[i].Evaluate(Loop, LoopTime);
        }
    }

    /// <summary>The latest first, because they are asked from the end of the list. Nearly always they are in order already.</summary>
    private void SortHandlers()
    {
        for (var i = 1; i < _handlers.Count; i++)
        {
            var handler = _handlers[i];
            var at = i;
            for (; at > 0 && _handlers[at - 1].NormalizedTime < handler.NormalizedTime; at--)
                _handlers[at] = _handlers[at - 1];
            _handlers[at] = handler;
        }
    }
}
