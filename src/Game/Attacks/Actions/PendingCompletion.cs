namespace Velmoor.Game.Attacks.Actions;

/// <summary>The callback of a requested action.</summary>
public sealed class PendingCompletion
{
    private Action? _completed;

    /// <summary>One that was pending is dropped, not called.</summary>
    public void Set(Action? completed) => _completed = completed;

    public void Cancel() => _completed = null;

    public void Complete()
    {
        var completed = _completed;
        _completed = null; // before the call, which may make the next request
        completed?.Invoke();
    }
}
