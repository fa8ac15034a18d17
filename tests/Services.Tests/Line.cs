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
        _server = overPort ? ServeOnFreePort(services) : null;
        Address = _server?.Address ?? EmbeddedHandler.Address;
        Http = new HttpClient(overPort ? new SocketsHttpHandler() : services) { Timeout = Timeout.InfiniteTimeSpan };
    }

    public void Dispose()
    {
        Http.Dispose();
        _server?.Dispose();
    }

    /// <summary>Tries ports below those that the system gives to visitors. One that was only seen to be free may be taken a moment later.</summary>
    public static LoopbackServer ServeOnFreePort(EmbeddedHandler services)
    {
        for (var attempt = 1; ; attempt++)
        {
            try
            {
                return new LoopbackServer(services, Random.Shared.Next(20_000, 32_000));
            }
            catch (IOException) when (attempt < 20)
            {
                // taken: try another
            }
        }
    }
}
