using System.Collections.Concurrent;
using System.Net;
using Velmoor.Services.Accounts.Server;

namespace Velmoor.Services.Embedded;

/// <summary>
/// Opens the embedded services to other games on this machine. Anybody may come as a guest, so nobody gets to hold up the
/// others: a request is bounded, and each visitor waits for their own.
/// </summary>
public sealed class LoopbackServer : IDisposable
{
    // An account that moves to a login is written in one piece. One who has walked the whole road has 8,000 values.
    private const int LongestBody = 4 << 20, MostValues = 100_000;

    private const int MostStreams = 8;
    private const string EventStream = "text/event-stream";

    private static readonly HttpRequestOptionsKey<bool> CameIn = new(nameof(CameIn));

    private readonly HttpListener _listener = new();
    private readonly EmbeddedHandler _handler;
    private readonly HttpMessageInvoker _services;
    private readonly FairLine _line = new(places: 1); // the store takes one at a time anyway
    private readonly FairLine _passwords = new(places: Math.Max(1, Environment.ProcessorCount / 2)); // the rest is for everybody else
    private readonly ConcurrentDictionary<string, int> _streams = [];
    private readonly Action<string>? _report;

    /// <summary>What the other games take for their database and accounts.</summary>
    public Uri Address { get; }

    /// <param name="report">Hears of requests that failed by our own fault.</param>
    /// <exception cref="HttpListenerException">Somebody else uses the port.</exception>
    public LoopbackServer(EmbeddedHandler services, int port, Action<string>? report = null)
    {
        _report = report;
        _handler = services;
        _services = new HttpMessageInvoker(services, disposeHandler: false);
        Address = new Uri($"http://127.0.0.1:{port}/");
        _listener.Prefixes.Add(Address.AbsoluteUri); // nobody outside this machine gets in
        _listener.Prefixes.Add($"http://localhost:{port}/");
        _listener.Start();
        _ = Task.Run(ListenAsync);
    }

    public void Dispose() => _listener.Close();

    /// <summary>Whether a request comes from a visitor, and not from a game on the store's own data folder.</summary>
    internal static bool IsFromVisitor(HttpRequestMessage request) => request.Options.TryGetValue(CameIn, out _);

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
            await AnswerAsync(visitor);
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

    private async Task AnswerAsync(HttpListenerContext visitor)
    {
        var request = visitor.Request;
        if (request.Headers["Origin"] is not null) // a web page, which could make accounts or lock a login
        {
            visitor.Response.StatusCode = (int)HttpStatusCode.Forbidden;
        }
        else if (!Uri.TryCreate(Address, request.RawUrl, out var address))
        {
            visitor.Response.StatusCode = (int)HttpStatusCode.BadRequest;
        }
        else if (await ReadBodyAsync(request) is not { } body)
        {
            visitor.Response.StatusCode = (int)HttpStatusCode.RequestEntityTooLarge;
            visitor.Response.KeepAlive = false; // the rest of it stays unread
        }
        else
        {
            // One who isn't signed in is known by the connection.
            var name = _handler.FindSender(address) ?? $"{request.RemoteEndPoint}";
            using var message = MakeMessage(request, address, body);
            if (message.Headers.Accept.Any(type => type.MediaType == EventStream))
                await StreamAsync(name, message, visitor.Response);
            else
                await AnswerAsync(name, message, body, visitor.Response);
        }
    }

    private async Task AnswerAsync(string visitor, HttpRequestMessage message, byte[] body, HttpListenerResponse response)
    {
        var line = EmbeddedAccounts.NeedsPasswordHash(message.RequestUri!, body) ? _passwords : _line;
        using var answer = await line.TakeTurnAsync(visitor, body.Length, () => _services.SendAsync(message, CancellationToken.None));
        await WriteAsync(answer, response);
    }

    private async Task StreamAsync(string visitor, HttpRequestMessage message, HttpListenerResponse response)
    {
        try
        {
            if (_streams.AddOrUpdate(visitor, 1, (_, open) => open + 1) > MostStreams)
                response.StatusCode = (int)HttpStatusCode.ServiceUnavailable;
            else
                await AnswerAsync(visitor, message, [], response);
        }
        finally
        {
            if (_streams.AddOrUpdate(visitor, 0, (_, open) => open - 1) == 0)
                _streams.TryRemove(new(visitor, 0));
        }
    }

    private static HttpRequestMessage MakeMessage(HttpListenerRequest request, Uri address, byte[] body)
    {
        var message = new HttpRequestMessage(new HttpMethod(request.HttpMethod), address) { Content = new ByteArrayContent(body) };
        message.Options.Set(CameIn, true);
        foreach (var name in request.Headers.AllKeys.OfType<string>())
        {
            if (!message.Headers.TryAddWithoutValidation(name, request.Headers[name]))
                message.Content.Headers.TryAddWithoutValidation(name, request.Headers[name]);
        }

        return message;
    }

    /// <summary>Null when it is too long, or holds too much.</summary>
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

        // A comma stands between any two values.
        return body.GetBuffer().AsSpan(0, (int)body.Length).Count((byte)',') < MostValues ? body.ToArray() : null;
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
