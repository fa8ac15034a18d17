using Velmoor.Services.Embedded;

namespace Velmoor.Server.Tests;

/// <summary>The way to embedded services over a port, as from a game that runs elsewhere.</summary>
internal sealed class Line(EmbeddedHandler services) : IDisposable
{
    private readonly LoopbackServer _server = new(services, port: 0);

    public Uri Address => _server.Address;
    public HttpClient Http { get; } = new() { Timeout = Timeout.InfiniteTimeSpan };

    public void Dispose()
    {
        Http.Dispose();
        _server.Dispose();
    }
}
