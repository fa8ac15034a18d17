namespace Velmoor.Engine.Timing;

/// <summary>
/// The way back to the game for other threads and for everything awaited: one queue, emptied once a frame, also while
/// the game is paused.
/// </summary>
public sealed class MainThreadQueue : SynchronizationContext
{
    private static readonly AsyncLocal<MainThreadQueue?> Nearest = new();

    private readonly Lock _lock = new();
    private List<Action> _waiting = [];
    private List<Action> _running = [];

    /// <summary>Runs an action on the thread of the game that started the calling work, in its next frame.</summary>
    public static void Post(Action action)
    {
        if (Nearest.Value is not { } queue)
            throw new InvalidOperationException("This work was not started by a running game");
        queue.Add(action);
    }

    public override void Post(SendOrPostCallback callback, object? state) => Add(() => callback(state));

    public override void Send(SendOrPostCallback callback, object? state)
    {
        if (Current != this)
            throw new NotSupportedException("Other threads don't wait for the game");
        callback(state);
    }

    public override SynchronizationContext CreateCopy() => this;

    internal static bool TryPost(Action action)
    {
        if (Nearest.Value is not { } queue)
            return false;
        queue.Add(action);
        return true;
    }

    internal void Open()
    {
        SetSynchronizationContext(this);
        Nearest.Value = this;
    }

    internal static void Close()
    {
        SetSynchronizationContext(null);
        Nearest.Value = null;
    }

    /// <summary>Runs what had been posted by now. One failing action does not keep the others.</summary>
    internal void Run()
    {
        lock (_lock)
            (_running, _waiting) = (_waiting, _running);

        foreach (var action in _running)
        {
            try
            {
                action();
            }
            catch (Exception exception)
            {
                Log.Exception(exception);
            }
        }

        _running.Clear();
    }

    private void Add(Action action)
    {
        lock (_lock)
            _waiting.Add(action);
    }
}
