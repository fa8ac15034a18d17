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

    /// <summary>Lies below the ports that the system gives to visitors, one of whom could take it before the server does.</summary>
    public static int FreePort()
    {
        while (true)
        {
            var port = Random.Shared.Next(20_000, 32_000);
            try
            {
                using var listener = new TcpListener(IPAddress.Loopback, port);
                listener.Start();
                return port;
            }
            catch (SocketException)
            {
                // taken: try another
            }
        }
    }
}
