namespace Velmoor.Game.Attacks.Actions;

/// <summary>The callback of a requested action.</summary>
public sealed class PendingCompletion
{
    private Action? _completed;

    /// <summary>One that was pending is dropped, not called.</summary>
    public void Set(Action? completed) => _completed = completed;

    public void Cancel() => _completed = null;

    /// <summary>It is taken before it is called, because the call may make the next request.</summary>
    public void Complete() => Take()?.Invoke();

    public Action? Take()
    {
        var completed = _completed;
        _completed = null;
        return completed;
    }
}
