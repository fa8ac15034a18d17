using System.Net;

namespace Velmoor.Services.Embedded;

/// <summary>Opens the embedded services to other games on this machine.</summary>
public sealed class LoopbackServer : IDisposable
{
    private readonly HttpListener _listener = new();
    private readonly HttpMessageInvoker _services;
    private readonly Action<string>? _report;

    /// <summary>What the other games take for their database and accounts.</summary>
    public Uri Address { get; }

    /// <param name="report">Hears of requests that failed by our own fault.</param>
    /// <exception cref="HttpListenerException">Somebody else uses the port.</exception>
    public LoopbackServer(EmbeddedHandler services, int port, Action<string>? report = null)
    {
        _report = report;
        _services = new HttpMessageInvoker(services, disposeHandler: false);
        Address = new Uri($"http://127.0.0.1:{port}/");
        _listener.Prefixes.Add(Address.AbsoluteUri); // nobody outside this machine gets in
        _listener.Prefixes.Add($"http://localhost:{port}/");
        _listener.Start();
        _ = Task.Run(ListenAsync);
    }

    public void Dispose() => _listener.Close();

    private async Task ListenAsync()
    {
        while (_listener.IsListening)
        {
            HttpListenerContext visitor;
            try
            {
                visitor = await _listener.GetContextAsync();
            }
            catch (Exception) when (!_listener.IsListening)
            {
                return; // closed while waiting
            }

            _ = Task.Run(() => ServeAsync(visitor));
        }
    }

    private async Task ServeAsync(HttpListenerContext visitor)
    {
        try
        {
            using var request = await ReadAsync(visitor.Request);
            using var answer = await _services.SendAsync(request, CancellationToken.None);
            await WriteAsync(answer, visitor.Response);
            visitor.Response.Close();
        }
        catch (Exception line) when (line is HttpRequestException or HttpListenerException or IOException or ObjectDisposedException)
        {
            visitor.Response.Abort(); // as a broken line would look
        }
        catch (Exception fault)
        {
            _report?.Invoke($"{visitor.Request.HttpMethod} {visitor.Request.Url?.AbsolutePath}: {fault}");
            visitor.Response.StatusCode = (int)HttpStatusCode.InternalServerError;
            visitor.Response.Close();
        }
    }

    private async Task<HttpRequestMessage> ReadAsync(HttpListenerRequest request)
    {
        var body = new MemoryStream();
        await request.InputStream.CopyToAsync(body);
        var message = new HttpRequestMessage(new HttpMethod(request.HttpMethod), new Uri(Address, request.RawUrl))
        {
            Content = new ByteArrayContent(body.ToArray()),
        };
        foreach (var name in request.Headers.AllKeys.OfType<string>())
        {
            if (!message.Headers.TryAddWithoutValidation(name, request.Headers[name]))
                message.Content.Headers.TryAddWithoutValidation(name, request.Headers[name]);
        }

        return message;
    }

    private static async Task WriteAsync(HttpResponseMessage answer, HttpListenerResponse response)
    {
        response.StatusCode = (int)answer.StatusCode;
        foreach (var (name, values) in answer.Headers.Concat(answer.Content.Headers).Where(header => header.Key != "Content-Length"))
            response.Headers[name] = string.Join(", ", values);

        if (answer.Content.Headers.ContentLength is { } length)
            response.ContentLength64 = length;
        else
            response.SendChunked = true; // a stream: every event leaves at once
        await answer.Content.CopyToAsync(response.OutputStream);
    }
}
