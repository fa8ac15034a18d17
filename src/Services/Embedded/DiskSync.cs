namespace Velmoor.Services.Embedded;

/// <summary>
/// Makes changes outlive a power cut. That takes the disk a while, so whoever comes while it is busy waits for its next round, together with all others.
/// </summary>
public sealed class DiskSync(Action sync)
{
    private readonly SemaphoreSlim _disk = new(1);
    private long _changes, _synced;

    public void NoteChange() => Interlocked.Increment(ref _changes);

    /// <summary>Ends once the disk has all that was noted before the call.</summary>
    public async Task SyncAsync()
    {
        SameThread.FromHere();
        var own = Interlocked.Read(ref _changes);
        await _disk.WaitAsync();
        try
        {
            if (_synced >= own)
                return; // the round before has taken it along

            var all = Interlocked.Read(ref _changes);
            sync();
            _synced = all;
        }
        finally
        {
            _disk.Release();
        }
    }
}
