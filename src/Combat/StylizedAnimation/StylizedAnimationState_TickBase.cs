namespace QV.StylizedAnimation;

/// <summary>An action that also takes effect again and again while it lasts, such as a whirl.</summary>
public class StylizedAnimationState_TickBase : StylizedAnimationState
{
    private int _tickedLoop;
    private float? _lastTick;

    /// <summary>Seconds from one tick to the next.</summary>
    public float ActionPointInterval { get; set; } = 0.5f;

    /// <summary>At once when a loop comes into the action's range, then after each interval.</summary>
    public EventList TickEvent { get; } = new();

    public override void ResetState()
    {
        base.ResetState();
        _lastTick = null;
    }

    protected override void CheckActionPhase()
    {
        base.CheckActionPhase();
        if (!StateEntered)
            return;

        if (Loop != _tickedLoop)
            _lastTick = null;
        _tickedLoop = Loop;

        var range = AnimationData!.ActionRange;
        if (LoopTime < range.X || LoopTime > range.Y || Time.Now <= _lastTick + ActionPointInterval)
            return;
        _lastTick = Time.RecentOrNow(_lastTick + ActionPointInterval ?? Time.Now);
        TickEvent.Invoke();
    }
}
