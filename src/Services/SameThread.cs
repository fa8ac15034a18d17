namespace Velmoor.Services;

/// <summary>
/// Keeps the services on the thread that drives them. A game with a stepped clock has no time for other threads, yet
/// a thread with a synchronization context sends what was awaited without it to the pool.
/// </summary>
public static class SameThread
{
    /// <summary>
    /// The first line of an async method that is called from outside: what it awaits then goes on inside the call
    /// that completes it. The caller's own context comes back by itself when the method returns.
    /// </summary>
    public static void FromHere() => SynchronizationContext.SetSynchronizationContext(null);

    /// <summary>Completes something others wait for; they go on inside this call.</summary>
    public static void Run(Action complete)
    {
        var context = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(null);
        try
        {
            complete();
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(context);
        }
    }

    /// <summary>Waits by the clock that was handed in, and goes on inside the step that reaches the moment.</summary>
    public static async Task Delay(this TimeProvider time, TimeSpan span, CancellationToken stop = default)
    {
        FromHere();
        if (span <= TimeSpan.Zero)
            return;

        var done = new TaskCompletionSource(TaskCreationOptions.None); // those who wait go on inside the step
        await using var timer = time.CreateTimer(_ => Run(() => done.TrySetResult()), null, span, Timeout.InfiniteTimeSpan);
        await using var stopping = stop.Register(() => Run(() => done.TrySetCanceled(stop)));
        await done.Task;
    }
}
