namespace QV.NormalizedTimeEvents;

/// <summary>Does something at one point of an animation: of the state that the nearest listener above it follows.</summary>
public abstract class NormalizedTimeEventHandlerBase : Component
{
    private const int None = -1;

    private TimelineStateListener? _owner;
    private int _triggeredLoop = None;
    private bool _isStateActive;

    /// <summary>The point in each loop, 0 to 1.</summary>
    public float NormalizedTime { get; set; } = 0.5f;

    /// <summary>Fires also when it comes into play.</summary>
    public bool TriggerOnEnable { get; set; }

    /// <summary>Fires also when the animation is broken off before its end.</summary>
    public bool TriggerOnAbort { get; set; }

    protected override void OnActivated()
    {
        JoinNearestListener();
        if (TriggerOnEnable)
            HandleNormalizedTimeReached();
    }

    protected override void OnDeactivated() => LeaveOwner();

    protected override void OnParentChanged() => JoinNearestListener();

    protected abstract void HandleNormalizedTimeReached();

    internal virtual void NotifyStateEntered()
    {
        if (_isStateActive)
            return;
        _isStateActive = true;
        ResetTrigger();
    }

    internal void NotifyStateEnded(bool isAborted)
    {
        if (!_isStateActive)
            return;
        _isStateActive = false;
        if (isAborted && TriggerOnAbort)
            HandleNormalizedTimeReached();
    }

    internal void ResetTrigger() => _triggeredLoop = None;

    /// <summary>Fires once in each loop, in the first frame that has reached its time.</summary>
    internal void Evaluate(int loop, float time)
    {
        if (loop == _triggeredLoop || MathF.Min(time, 1f) < NormalizedTime)
            return;
        _triggeredLoop = loop;
        HandleNormalizedTimeReached();
    }

    private void JoinNearestListener()
    {
        var nearest = FindInParents<TimelineStateListener>(includeInactive: true);
        if (nearest == _owner)
            return;
        LeaveOwner();
        _owner = nearest;
        nearest?.RegisterNormalizedTimeEventHandler(this);
        ResetTrigger();
    }

    private void LeaveOwner()
    {
        NotifyStateEnded(isAborted: true);
        _owner?.UnregisterNormalizedTimeEventHandler(this);
        _owner = null;
    }
}
