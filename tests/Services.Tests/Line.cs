using System.Net;
using System.Net.Sockets;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests;

/// <summary>The way to the embedded services: inside the process, or over a port as from another running game.</summary>
internal sealed class Line : IDisposable
{
    private readonly LoopbackServer? _server;

    public Uri Address { get; }
    public HttpClient Http { get; }

    public Line(EmbeddedHandler services, bool overPort)
    {
        _server = overPort ? new LoopbackServer(services, FreePort()) : null;
        Address = _server?.Address ?? EmbeddedHandler.Address;
        Http = new HttpClient(overPort ? new SocketsHttpHandler() : services) { Timeout = Timeout.InfiniteTimeSpan };
    }

    public void Dispose()
    {
        Http.Dispose();
        _server?.Dispose();
    }

    public static int FreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }
}
