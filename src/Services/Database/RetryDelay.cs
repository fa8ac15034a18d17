namespace Velmoor.Services.Database;

/// <summary>The waits between attempts: a second, then twice as long each time, up to a minute.</summary>
internal sealed class RetryDelay(TimeProvider time)
{
    private static readonly TimeSpan First = TimeSpan.FromSeconds(1), Longest = TimeSpan.FromSeconds(60);

    public TimeSpan Next { get; private set; } = First;

    public async Task WaitAsync(CancellationToken stop = default)
    {
        var now = Next;
        Next = Next * 2 < Longest ? Next * 2 : Longest;
        await time.Delay(now, stop);
    }

    public void Reset() => Next = First;
}
