namespace Velmoor.Services.Embedded;

/// <summary>
/// Opens the embedded services with the first request, so that a start waits for no disk. Where that fails, clients see
/// a network that is down, and their next request tries again.
/// </summary>
internal sealed class LateHandler(Func<EmbeddedHandler> open, bool worksInBackground) : HttpMessageHandler
{
    private readonly Lock _gate = new();
    private HttpMessageInvoker? _services;

    public async Task OpenAsync()
    {
        SameThread.FromHere();
        if (_services is not null)
            return;
        if (worksInBackground)
            await Task.Run(Open);
        else
            Open();
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken stop)
    {
        SameThread.FromHere();
        await OpenAsync();
        return await _services!.SendAsync(request, stop);
    }

    protected override void Dispose(bool disposing)
    {
        _services?.Dispose();
        base.Dispose(disposing);
    }

    private void Open()
    {
        lock (_gate)
            _services ??= new HttpMessageInvoker(open());
    }
}
