namespace QV.NormalizedTimeEvents;

/// <summary>Calls whatever its designer has wired.</summary>
public sealed class NormalizedTimeEventHandler_DesignerEvent : NormalizedTimeEventHandlerBase
{
    private bool _isInvoked;

    public EventList Events { get; } = new();

    /// <summary>Not again before the state is entered anew, however often it loops.</summary>
    public bool OncePerState { get; set; }

    protected override void OnActivated()
    {
        _isInvoked = false;
        base.OnActivated();
        _isInvoked = false; // firing because it came into play does not count
    }

    protected override void HandleNormalizedTimeReached()
    {
        if (OncePerState && _isInvoked)
            return;
        _isInvoked = true;
        Events.Invoke();
    }

    internal override void NotifyStateEntered()
    {
        base.NotifyStateEntered();
        _isInvoked = false;
    }
}
