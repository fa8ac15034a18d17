namespace Velmoor.Services.Database;

/// <summary>The waits between attempts: a second, then twice as long each time, up to a minute.</summary>
internal sealed class RetryDelay(TimeProvider time)
{
    private static readonly TimeSpan _first = TimeSpan.FromSeconds(1), _longest = TimeSpan.FromSeconds(60);

    public TimeSpan Next { get; private set; } = _first;

    public async Task WaitAsync(CancellationToken stop = default)
    {
        var now = Next;
        Next = Next * 2 < _longest ? Next * 2 : _longest;
        await time.Delay(now, stop);
    }

    public void Reset() => Next = _first;
}
