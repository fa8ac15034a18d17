namespace Velmoor.Engine.Timing;

/// <summary>What game code does with tasks beyond awaiting them.</summary>
public static class Tasks
{
    /// <summary>Gives up after some real seconds with a <see cref="TimeoutException"/>. The task itself goes on; its late failure is logged.</summary>
    /// <param name="message">The exception's text, in place of one that names <paramref name="what"/>.</param>
    /// <param name="onLateFailure">Hears of that failure in place of the log.</param>
    public static async Task Within(this Task task, float seconds, string what, string? message = null, Action<Exception>? onLateFailure = null)
    {
        if (await task.EndsWithin(seconds))
        {
            await task;
            return;
        }

        ReportLate(task, what, onLateFailure).Forget();
        throw new TimeoutException(message ?? $"{what}: no answer within {seconds:0.###} s");
    }

    /// <inheritdoc cref="Within(Task, float, string, string?, Action{Exception}?)"/>
    public static async Task<T> Within<T>(this Task<T> task, float seconds, string what, string? message = null)
    {
        await ((Task)task).Within(seconds, what, message);
        return await task;
    }

    /// <summary>Waits for a task for some real seconds at most. It goes on all the same.</summary>
    /// <returns>Whether it has ended, well or not.</returns>
    public static async Task<bool> EndsWithin(this Task task, float seconds)
    {
        using var enough = new CancellationTokenSource();
        var hasEnded = task.IsCompleted || await Task.WhenAny(task, Time.RealDelay(seconds, enough.Token)) == task;
        enough.Cancel();
        return hasEnded;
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

    private static async Task ReportLate(Task task, string what, Action<Exception>? onLateFailure)
    {
        try
        {
            await task;
        }
        catch (Exception exception)
        {
            if (onLateFailure is not null)
                onLateFailure(exception);
            else
                Log.Warning($"{what}: failed after it had been given up: {exception.Message}");
        }
    }
}
