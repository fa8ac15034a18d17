using Microsoft.AspNetCore.Connections;

namespace Velmoor.Server;

internal sealed class Visitor(ConnectionContext line)
{
    private long _heardAt = Environment.TickCount64;
    private bool _isWaiting;

    /// <summary>Where it comes from. Each connection has its own.</summary>
    public string Name { get; } = $"{line.RemoteEndPoint}";

    /// <summary>Who uses it; null for a stranger.</summary>
    public string? Account { get; set; }

    /// <summary>When the last request began, or was answered. Who waits for us isn't silent, but whoever follows a node is.</summary>
    public long HeardAt => _isWaiting ? Environment.TickCount64 : Volatile.Read(ref _heardAt);

    /// <summary>How long the answer is that waits in memory until they have taken all of it.</summary>
    public long AnswerBytes { get; set; }

    public void Hear() => Volatile.Write(ref _heardAt, Environment.TickCount64);

    public async Task<T> WaitAsync<T>(Task<T> answer)
    {
        _isWaiting = true;
        try
        {
            return await answer;
        }
        finally
        {
            _isWaiting = false;
            Hear();
        }
    }

    public void SendAway() => line.Abort();
}
