namespace Velmoor.Services.Database;

/// <summary>Sends writes one after another, in the order of the calls.</summary>
internal sealed class WriteQueue
{
    private readonly Lock _gate = new();
    private readonly Queue<Write> _waiting = [];

    /// <returns>Ends as the write itself ends.</returns>
    public Task AddAsync(string path, Func<Task> send)
    {
        var write = new Write(path, send);
        lock (_gate)
        {
            _waiting.Enqueue(write);
            if (_waiting.Count > 1)
                return write.End.Task; // its turn comes
        }

        _ = SendAllAsync(write);
        return write.End.Task;
    }

    /// <summary>Waits for the writes so far that touch a path, however they end.</summary>
    public async Task SettleAsync(string path)
    {
        Write? last;
        lock (_gate)
            last = _waiting.LastOrDefault(write => DataPath.Overlap(write.Path, path));
        if (last != null)
            await Task.WhenAny(last.End.Task);
    }

    private async Task SendAllAsync(Write? write)
    {
        SameThread.FromHere();
        while (write != null)
        {
            Exception? failure = null;
            try
            {
                await write.Send();
            }
            catch (Exception error)
            {
                failure = error; // belongs to whoever asked for the write
            }

            var done = write;
            lock (_gate)
            {
                _waiting.Dequeue();
                _waiting.TryPeek(out write);
            }

            SameThread.Run(() => _ = failure == null ? done.End.TrySetResult() : done.End.TrySetException(failure));
        }
    }

    private sealed record Write(string Path, Func<Task> Send)
    {
        /// <summary>Whoever waits goes on inside the call that completes it.</summary>
        public TaskCompletionSource End { get; } = new(TaskCreationOptions.None);
    }
}
