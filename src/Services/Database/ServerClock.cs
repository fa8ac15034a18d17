namespace Velmoor.Services.Database;

/// <summary>
/// How far the server's clock is from the device's. Answers tell the server's time in whole seconds; each narrows down
/// what is possible.
/// </summary>
internal sealed class ServerClock
{
    private readonly Lock _gate = new();
    private TimeSpan _least = TimeSpan.MinValue, _most = TimeSpan.MaxValue;

    /// <summary>Null before the first answer; zero as long as the clocks may agree.</summary>
    public TimeSpan? Offset
    {
        get
        {
            lock (_gate)
            {
                if (_most == TimeSpan.MaxValue)
                    return null;
                return _least <= TimeSpan.Zero && _most >= TimeSpan.Zero ? TimeSpan.Zero : (_least + _most) / 2;
            }
        }
    }

    public void Hear(DateTimeOffset serverTime, DateTimeOffset sent, DateTimeOffset received)
    {
        var least = serverTime - received;
        var most = serverTime.AddSeconds(1) - sent;
        lock (_gate)
        {
            if (least > _most || most < _least) // somebody has set a clock
                (_least, _most) = (least, most);
            else
                (_least, _most) = (least > _least ? least : _least, most < _most ? most : _most);
        }
    }
}
