using Microsoft.Extensions.Time.Testing;

namespace Velmoor.Services.Tests;

/// <summary>The thread of a headless game: it steps its clock and runs by itself whatever comes back to it.</summary>
internal sealed class GameThread : SynchronizationContext, IDisposable
{
    private readonly Queue<(SendOrPostCallback Callback, object? State)> _posted = [];
    private readonly SynchronizationContext? _before = Current;

    public FakeTimeProvider Clock { get; } = new(new DateTimeOffset(2027, 3, 1, 12, 0, 0, TimeSpan.Zero));

    public GameThread() => SetSynchronizationContext(this);

    public override void Post(SendOrPostCallback callback, object? state)
    {
        lock (_posted)
            _posted.Enqueue((callback, state));
    }

    /// <summary>Steps the clock until the task is done. No real time passes, so a task that needs another thread fails here.</summary>
    public T Await<T>(Task<T> task, float withinSeconds = 60f)
    {
        Await((Task)task, withinSeconds);
        return task.Result;
    }

    public void Await(Task task, float withinSeconds = 60f)
    {
        var end = Clock.GetUtcNow().AddSeconds(withinSeconds);
        while (!task.IsCompleted && Clock.GetUtcNow() < end)
            Run(0.05f);
        Assert.True(task.IsCompleted, $"Not done after {withinSeconds} seconds of game time");
        task.GetAwaiter().GetResult();
    }

    public void Run(float seconds)
    {
        SetSynchronizationContext(null); // as the game's clock does when it rings
        Clock.Advance(TimeSpan.FromSeconds(seconds));
        SetSynchronizationContext(this);
        while (Next() is { Callback: { } callback, State: var state })
            callback(state);
    }

    public void Dispose() => SetSynchronizationContext(_before);

    private (SendOrPostCallback? Callback, object? State) Next()
    {
        lock (_posted)
            return _posted.TryDequeue(out var next) ? next : default;
    }
}
