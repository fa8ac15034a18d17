namespace Velmoor.Services;

/// <summary>Does one piece of work after another, in the order of the calls. Each carries a note of what it is about.</summary>
/// <param name="start">Chooses where the line works; in the call that adds to it when null.</param>
public sealed class WorkLine<TNote>(Action<Func<Task>>? start = null)
{
    private readonly Lock _gate = new();
    private readonly List<Work> _works = []; // the first is being done

    /// <returns>Ends as the work itself ends.</returns>
    public Task AddAsync(TNote note, Func<Task> act)
    {
        var work = new Work(note, act);
        lock (_gate)
        {
            _works.Add(work);
            if (_works.Count > 1)
                return work.End.Task; // its turn comes
        }

        if (start is null)
            _ = DoAllAsync(work);
        else
            start(() => DoAllAsync(work));
        return work.End.Task;
    }

    /// <summary>Offers something to the last work, unless that has begun already.</summary>
    /// <param name="join">Says whether the work of this note takes it.</param>
    public bool TryJoinLast(Func<TNote, bool> join)
    {
        lock (_gate)
            return _works.Count > 1 && join(_works[^1].Note);
    }

    /// <summary>Looks at the notes of all works that have not ended, in their order. None of them changes meanwhile.</summary>
    public T Look<T>(Func<IEnumerable<TNote>, T> look)
    {
        lock (_gate)
            return look(_works.Select(static work => work.Note));
    }

    /// <summary>Waits for the works so far that a question concerns, however they end.</summary>
    public async Task SettleAsync(Func<TNote, bool> concerns)
    {
        Work? last;
        lock (_gate)
            last = _works.FindLast(work => concerns(work.Note));
        if (last is not null)
            await Task.WhenAny(last.End.Task);
    }

    private async Task DoAllAsync(Work? work)
    {
        SameThread.FromHere();
        while (work is not null)
        {
            Exception? failure = null;
            try
            {
                await work.Act();
            }
            catch (Exception error)
            {
                failure = error; // belongs to whoever added the work
            }

            var done = work;
            lock (_gate)
            {
                _works.RemoveAt(0);
                work = _works.FirstOrDefault();
            }

            SameThread.Run(() => _ = failure is null ? done.End.TrySetResult() : done.End.TrySetException(failure));
        }
    }

    private sealed record Work(TNote Note, Func<Task> Act)
    {
        /// <summary>Whoever waits goes on inside the call that completes it.</summary>
        public TaskCompletionSource End { get; } = new(TaskCreationOptions.None);
    }
}
