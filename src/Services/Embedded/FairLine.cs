using System.Diagnostics;

namespace Velmoor.Services.Embedded;

/// <summary>
/// Gives turns to requests, first to whoever has used the least. A visitor who sends a thousand at once, or one that takes
/// long, waits for them alone: the others' requests go in between.
/// </summary>
/// <param name="places">How many have their turn at the same time.</param>
public sealed class FairLine(int places)
{
    private static readonly long LeastCost = Stopwatch.Frequency / 1000;

    private readonly Lock _gate = new();
    private readonly PriorityQueue<(TaskCompletionSource Turn, long Start), (long End, long Number)> _waiting = new();
    private readonly Dictionary<string, long> _used = []; // up to where on the line's own scale a visitor has had their share
    private long _reached, _number;
    private int _busy;

    /// <param name="bytes">What is to be worked on: a long request waits until short ones are through.</param>
    public async Task<T> TakeTurnAsync<T>(string visitor, int bytes, Func<Task<T>> work)
    {
        var cost = LeastCost * (1 + bytes / 1000);
        await WaitAsync(visitor, cost);
        var began = Stopwatch.GetTimestamp();
        try
        {
            return await work();
        }
        finally
        {
            Leave(visitor, Stopwatch.GetTimestamp() - began - cost);
        }
    }

    private Task WaitAsync(string visitor, long cost)
    {
        lock (_gate)
        {
            var start = Math.Max(_reached, _used.GetValueOrDefault(visitor));
            _used[visitor] = start + cost;
            if (_busy < places)
            {
                _busy++;
                return Task.CompletedTask;
            }

            var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            _waiting.Enqueue((turn, start), (start + cost, _number++));
            return turn.Task;
        }
    }

    private void Leave(string visitor, long costBeyond)
    {
        lock (_gate)
        {
            if (_used.TryGetValue(visitor, out var used))
                _used[visitor] = used + costBeyond;
            if (_waiting.TryDequeue(out var next, out _))
            {
                _reached = Math.Max(_reached, next.Start);
                next.Turn.SetResult();
            }
            else if (--_busy == 0)
            {
                _used.Clear(); // nobody has to wait, so nobody's share matters
                _reached = 0;
            }
        }
    }
}
