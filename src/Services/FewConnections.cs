namespace Velmoor.Services;

/// <summary>
/// The way to a database that another program opens on this machine. It has few places for all who play on it, so a game takes one
/// for each node that it follows and one for its requests, and only in a hurry a second, lest a save waits for a long list.
/// </summary>
internal sealed class FewConnections : HttpMessageHandler
{
    private readonly HttpMessageInvoker _requests = new(new SocketsHttpHandler
    {
        MaxConnectionsPerServer = 2,
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(5),
    });
    private readonly HttpMessageInvoker _streams = new(new SocketsHttpHandler
    {
        PooledConnectionIdleTimeout = TimeSpan.Zero, // a busy machine can open one too many
    });

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken stop) =>
        (request.Headers.Accept.Count > 0 ? _streams : _requests).SendAsync(request, stop);

    protected override void Dispose(bool disposing)
    {
        _requests.Dispose();
        _streams.Dispose();
        base.Dispose(disposing);
    }
}
