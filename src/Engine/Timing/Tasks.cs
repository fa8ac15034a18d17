namespace Velmoor.Engine.Timing;

/// <summary>What game code does with tasks beyond awaiting them.</summary>
public static class Tasks
{
    /// <summary>Gives up after some real seconds with a <see cref="TimeoutException"/>. The task itself goes on; its late failure is logged.</summary>
    public static async Task Within(this Task task, float seconds, string what)
    {
        using var enough = new CancellationTokenSource();
        if (task.IsCompleted || await Task.WhenAny(task, Time.RealDelay(seconds, enough.Token)) == task)
        {
            enough.Cancel();
            await task;
            return;
        }

        ReportLate(task, what).Forget();
        throw new TimeoutException($"{what}: no answer within {seconds:0.###} s");
    }

    /// <inheritdoc cref="Within(Task, float, string)"/>
    public static async Task<T> Within<T>(this Task<T> task, float seconds, string what)
    {
        await ((Task)task).Within(seconds, what);
        return await task;
    }

    /// <summary>Ends a call that nobody awaits: a failure goes to the log.</summary>
    public static async void Forget(this Task task)
    {
        try
        {
            await task;
        }
        catch (OperationCanceledException)
        {
            // whoever cancelled it knows
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    }

    private static async Task ReportLate(Task task, string what)
    {
        try
        {
            await task;
        }
        catch (Exception exception)
        {
            Log.Warning($"{what}: failed after it had been given up: {exception.Message}");
        }
    }
}

/// <summary>Lets one in at a time, in the order of asking: <c>using (await gate.Enter()) { ... }</c>.</summary>
public sealed class Gate
{
    private readonly Queue<TaskCompletionSource> _waiting = new();
    private bool _isTaken;

    public bool IsTaken => _isTaken;

    public async Task<IDisposable> Enter(CancellationToken cancellation = default)
    {
        cancellation.ThrowIfCancellationRequested();
        if (_isTaken)
        {
            var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            _waiting.Enqueue(turn);
            using (cancellation.Register(() => turn.TrySetCanceled(cancellation)))
                await turn.Task;
        }

        _isTaken = true;
        return new Stay(this);
    }

    private void Leave()
    {
        while (_waiting.TryDequeue(out var next))
        {
            if (next.TrySetResult())
                return; // still taken: by the next one
        }

        _isTaken = false;
    }

    private sealed class Stay(Gate gate) : IDisposable
    {
        private bool _hasLeft;

        public void Dispose()
        {
            if (_hasLeft)
                return;
            _hasLeft = true;
            gate.Leave();
        }
    }
}
