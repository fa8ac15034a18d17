namespace Velmoor.Services;

/// <summary>
/// The way to a database that another program opens on this machine. It has few places for all who play on it, so a game takes two
/// for its requests, which wait for each other no longer than they would there, and one for each node that it follows.
/// </summary>
internal sealed class FewConnections : HttpMessageHandler
{
    private readonly HttpMessageInvoker _requests = new(new SocketsHttpHandler { MaxConnectionsPerServer = 2 });
    private readonly HttpMessageInvoker _streams = new(new SocketsHttpHandler());

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken stop) =>
        (request.Headers.Accept.Count > 0 ? _streams : _requests).SendAsync(request, stop);

    protected override void Dispose(bool disposing)
    {
        _requests.Dispose();
        _streams.Dispose();
        base.Dispose(disposing);
    }
}
