/*
 * Enter takes a free lock at once or queues a turn and awaits it; disposing the Stay it returns
 * calls Leave, which completes the oldest turn still waiting. _isTaken stays true through that
 * handover, so a newcomer can't get in before the woken waiter.
 */
namespace Velmoor.Engine.Timing;

/// <summary>Lets one in at a time, in the order of asking: <c>using (await gate.Enter()) { ... }</c>.</summary>
public sealed class AsyncLock
{
    private readonly Queue<TaskCompletionSource> _waiting = new();
    private bool _isTaken;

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
            // False when that wait was cancelled, so the turn passes on.
            if (next.TrySetResult())
                return; // still taken: by the next one
        }

        _isTaken = false;
    }

    private sealed class Stay(AsyncLock gate) : IDisposable
    {
        private bool _hasLeft;

        public void Dispose()
        {
            // A second Dispose must not end someone else's stay.
            if (_hasLeft)
                return;
            _hasLeft = true;
            gate.Leave();
        }
    }
}
