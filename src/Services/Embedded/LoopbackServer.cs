using System.Net;

namespace Velmoor.Services.Embedded;

/// <summary>Opens the embedded services to other games on this machine.</summary>
public sealed class LoopbackServer : IDisposable
{
    private const int LongestBody = 16 << 20;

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
            using var answer = await AnswerAsync(visitor.Request);
            if (answer.StatusCode == HttpStatusCode.RequestEntityTooLarge)
                visitor.Response.KeepAlive = false; // the rest of the body stays unread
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

    private async Task<HttpResponseMessage> AnswerAsync(HttpListenerRequest request)
    {
        if (request.Headers["Origin"] is not null) // a web page, which could make accounts or lock a login
            return new HttpResponseMessage(HttpStatusCode.Forbidden);
        if (!Uri.TryCreate(Address, request.RawUrl, out var address))
            return new HttpResponseMessage(HttpStatusCode.BadRequest);
        if (await ReadBodyAsync(request) is not { } body)
            return new HttpResponseMessage(HttpStatusCode.RequestEntityTooLarge);

        using var message = new HttpRequestMessage(new HttpMethod(request.HttpMethod), address) { Content = new ByteArrayContent(body) };
        foreach (var name in request.Headers.AllKeys.OfType<string>())
        {
            if (!message.Headers.TryAddWithoutValidation(name, request.Headers[name]))
                message.Content.Headers.TryAddWithoutValidation(name, request.Headers[name]);
        }

        return await _services.SendAsync(message, CancellationToken.None);
    }

    /// <summary>Null when it is too long.</summary>
    private static async Task<byte[]?> ReadBodyAsync(HttpListenerRequest request)
    {
        if (request.ContentLength64 > LongestBody)
            return null;

        var body = new MemoryStream();
        var buffer = new byte[16 << 10];
        while (await request.InputStream.ReadAsync(buffer) is > 0 and var count)
        {
            if (body.Length + count > LongestBody)
                return null;
            body.Write(buffer, 0, count);
        }

        return body.ToArray();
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
