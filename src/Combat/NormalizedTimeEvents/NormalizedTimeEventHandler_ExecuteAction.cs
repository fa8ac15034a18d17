namespace QV.NormalizedTimeEvents;

/// <summary>Sets an action off, such as a launcher's shot.</summary>
public sealed class NormalizedTimeEventHandler_ExecuteAction : NormalizedTimeEventHandlerBase
{
    private Component? _action;

    /// <summary>A component that is an <see cref="INormalizedTimeAction"/>.</summary>
    public Component? Action
    {
        get => _action;
        set => _action = !value.Exists() || value is INormalizedTimeAction
            ? value
            : throw new ArgumentException("Action must implement INormalizedTimeAction.", nameof(value));
    }

    protected override void HandleNormalizedTimeReached()
    {
        if (_action is INormalizedTimeAction action && _action.ActiveAndEnabled)
            action.Execute();
    }
}
