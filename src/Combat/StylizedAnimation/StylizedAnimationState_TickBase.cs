namespace QV.StylizedAnimation;

/// <summary>An action that also takes effect again and again while it lasts, such as a whirl.</summary>
public class StylizedAnimationState_TickBase : StylizedAnimationState
{
    private int _tickedRound;
    private float? _lastTick;

    /// <summary>Seconds from one tick to the next.</summary>
    public float ActionPointInterval { get; set; } = 0.5f;

    /// <summary>At once when a round comes into the action's range, then after each interval.</summary>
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

        if (Round != _tickedRound)
            _lastTick = null;
        _tickedRound = Round;

        var range = AnimationData!.ActionRange;
        if (RoundTime < range.X || RoundTime > range.Y || Time.Now <= _lastTick + ActionPointInterval)
            return;
        _lastTick = Time.Now;
        TickEvent.Invoke();
    }
}
