using System.Diagnostics;

namespace Velmoor.Server;

/// <summary>
/// Gives turns to requests, first to whoever has used the least. A visitor who sends a thousand at once, or one that takes
/// long, waits for them alone: the others' requests go in between.
/// </summary>
/// <param name="places">How many have their turn at the same time.</param>
public sealed class FairLine(int places)
{
    private const int RequestsBetweenSweeps = 10_000;
    private const int LeastSize = 250; // what any request takes, beside its own values
    private const double Remember = 0.995; // of the sizes and times so far, at each turn

    private readonly Lock _gate = new();
    private readonly PriorityQueue<TaskCompletionSource, (long End, long Number)> _waiting = new();
    private readonly Dictionary<string, long> _used = []; // up to where on the line's own scale a visitor has had their share
    private long _reached; // up to where everybody would have had it, if all had used as much: newcomers begin here
    private long _number;
    private int _busy;
    private double _recentSize = 100_000, _recentTime = Stopwatch.Frequency; // of the last turns; before the first, what they take on a slow machine

    /// <param name="size">The values that are to be worked on: a long request waits until short ones are through.</param>
    /// <param name="gone">Whoever leaves gives up their turn. Work that has begun goes on.</param>
    /// <param name="clock">
    /// What the work is charged by afterwards, in ticks of <see cref="Stopwatch"/>; the time, unless others disturb it. Who had to pay for that
    /// would wait a hundred times as long in a full line.
    /// </param>
    public async Task<T> TakeTurnAsync<T>(string visitor, int size, Func<Task<T>> work, CancellationToken gone = default, Func<long>? clock = null)
    {
        clock ??= Stopwatch.GetTimestamp;
        size += LeastSize;
        var (turn, cost) = Enter(visitor, size);
        await using (gone.Register(() => GiveUp(turn, visitor, cost)))
            await turn.Task;

        var began = clock();
        try
        {
            return await work();
        }
        finally
        {
            Leave(visitor, size, cost, clock() - began);
        }
    }

    private (TaskCompletionSource Turn, long Cost) Enter(string visitor, int size)
    {
        var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (_gate)
        {
            if (++_number % RequestsBetweenSweeps == 0)
                ForgetPast();

            var cost = UsualCost(size);
            var end = Math.Max(_reached, _used.GetValueOrDefault(visitor)) + cost;
            _used[visitor] = end;
            if (_busy < places)
            {
                _busy++;
                turn.SetResult();
            }
            else
            {
                _waiting.Enqueue(turn, (end, _number));
            }

            return (turn, cost);
        }
    }

    private void GiveUp(TaskCompletionSource turn, string visitor, long cost)
    {
        lock (_gate)
        {
            if (!_waiting.Remove(turn, out _, out _))
                return; // it has come
            Charge(visitor, -cost);
        }

        turn.SetCanceled();
    }

    private void Leave(string visitor, int size, long cost, long used)
    {
        lock (_gate)
        {
            // On a busy machine a short turn takes long by accident, now and then. In a full line, who paid for that would wait a hundred times as long:
            // so nobody pays more than is usual for the size.
            var charge = Math.Min(used, UsualCost(size));
            (_recentSize, _recentTime) = (Remember * _recentSize + size, Remember * _recentTime + used);
            Charge(visitor, charge - cost);
            _reached += charge / (_waiting.Count + 1);
            if (_waiting.TryDequeue(out var next, out _))
            {
                next.SetResult();
            }
            else if (--_busy == 0)
            {
                _used.Clear(); // nobody has to wait, so nobody's share matters
                _reached = 0;
            }
        }
    }

    private long UsualCost(int size) => (long)(size * _recentTime / _recentSize);

    private void Charge(string visitor, long more)
    {
        if (_used.TryGetValue(visitor, out var end))
            _used[visitor] = end + more;
    }

    /// <summary>Visitors without a sign-in have a new name with each connection.</summary>
    private void ForgetPast()
    {
        foreach (var (visitor, end) in _used)
        {
            if (end <= _reached)
                _used.Remove(visitor);
        }
    }
}
