using Microsoft.AspNetCore.Connections;

namespace Velmoor.Server;

internal sealed class Visitor(ConnectionContext line)
{
    private long _heardAt = Environment.TickCount64;

    /// <summary>Where it comes from. Each connection has its own.</summary>
    public string Name { get; } = $"{line.RemoteEndPoint}";

    /// <summary>Who uses it; null for a stranger.</summary>
    public string? Account { get; set; }

    /// <summary>They have lost a place a short time ago.</summary>
    public bool IsBack { get; set; }

    /// <summary>When the last request began. Whoever follows a node is silent.</summary>
    public long HeardAt => Volatile.Read(ref _heardAt);

    /// <summary>How long the answer is that waits in memory until they have taken all of it.</summary>
    public long AnswerBytes { get; set; }

    public void Hear() => Volatile.Write(ref _heardAt, Environment.TickCount64);

    public void SendAway() => line.Abort();
}
