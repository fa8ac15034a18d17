using System.Globalization;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Velmoor.Services.Embedded;

/// <summary>
/// A connection from another game, in as much of HTTP/1.1 as games need: one request after another, and streamed answers. The library's own
/// listener takes any number of connections, and ends the process once it may open no more files.
/// </summary>
internal sealed class VisitorConnection : IDisposable
{
    private const int MostHeaders = 64;

    private static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(2);
    private static readonly TimeSpan LongestDelivery = TimeSpan.FromSeconds(20);

    private readonly CancellationTokenSource _closing = new();
    private readonly NetworkStream _line;
    private readonly byte[] _read = new byte[16 << 10];
    private int _start, _end; // what was read and not used yet
    private long _heardAt = Environment.TickCount64;

    public VisitorConnection(Socket socket)
    {
        socket.NoDelay = true;
        Name = $"{socket.RemoteEndPoint}";
        _line = new NetworkStream(socket, ownsSocket: true);
    }

    /// <summary>Where it comes from. Each connection has its own.</summary>
    public string Name { get; }

    /// <summary>Who uses it; null for a stranger.</summary>
    public string? Account { get; set; }

    /// <summary>What the last request has brought.</summary>
    public byte[] Body { get; private set; } = [];

    /// <summary>A whole request has come, and isn't answered yet.</summary>
    public bool IsBusy { get; private set; }

    /// <summary>The connection closes after the present answer.</summary>
    public bool IsLeaving { get; private set; }

    public long HeardAt => Volatile.Read(ref _heardAt);

    public void Dispose()
    {
        _closing.Cancel();
        _line.Dispose();
    }

    /// <exception cref="IOException">The visitor has gone. Half a request counts for nothing.</exception>
    /// <exception cref="RefusedRequestException">It is none, or too large. The rest of it stays unread, so this connection is over.</exception>
    public async Task<HttpRequestMessage> ReadAsync(Uri server, int longestBody)
    {
        IsBusy = false;
        if ((await ReadLineAsync()).Split(' ') is not [var method, ['/', ..] target, "HTTP/1.1"] || !Uri.TryCreate(server, target, out var address))
            throw new RefusedRequestException(HttpStatusCode.BadRequest);

        var headers = new List<(string Name, string Value)>();
        while (await ReadLineAsync() is { Length: > 0 } header)
        {
            if (headers.Count == MostHeaders || header.Split(':', 2) is not [var name, var value])
                throw new RefusedRequestException(HttpStatusCode.BadRequest);
            headers.Add((name, value.Trim()));
        }

        IsLeaving = "close".Equals(Find("Connection"), StringComparison.OrdinalIgnoreCase);
        if (Find("Expect") is not null)
            await _line.WriteAsync("HTTP/1.1 100 Continue\r\n\r\n"u8.ToArray(), _closing.Token);
        Body = Find("Transfer-Encoding") is null ? await ReadBytesAsync(Find("Content-Length") ?? "0", NumberStyles.None, longestBody)
            : await ReadChunksAsync(longestBody);
        var request = new HttpRequestMessage(new HttpMethod(method), address) { Content = new ByteArrayContent(Body) };
        foreach (var (name, value) in headers)
        {
            if (!request.Headers.TryAddWithoutValidation(name, value))
                request.Content.Headers.TryAddWithoutValidation(name, value);
        }

        IsBusy = true;
        return request;

        string? Find(string name) => headers.Find(header => header.Name.Equals(name, StringComparison.OrdinalIgnoreCase)).Value;
    }

    /// <summary>After a stream of events the connection always closes.</summary>
    public async Task WriteAsync(HttpResponseMessage answer)
    {
        var length = answer.Content.Headers.ContentLength;
        var head = new StringBuilder($"HTTP/1.1 {(int)answer.StatusCode} {answer.ReasonPhrase}\r\n");
        foreach (var (name, values) in answer.Headers.Concat(answer.Content.Headers).Where(header => header.Key != "Content-Length"))
            head.Append($"{name}: {string.Join(", ", values)}\r\n");
        if (IsLeaving || length is null)
            head.Append("Connection: close\r\n");
        if (answer.StatusCode is not (HttpStatusCode.NoContent or HttpStatusCode.NotModified))
            head.Append(length is null ? "Transfer-Encoding: chunked\r\n" : $"Content-Length: {length}\r\n");

        _closing.CancelAfter(LongestDelivery); // what nobody takes would stay in memory
        await _line.WriteAsync(Encoding.Latin1.GetBytes($"{head}\r\n"), _closing.Token);
        if (length is not null)
            await answer.Content.CopyToAsync(_line, _closing.Token);
        _closing.CancelAfter(Timeout.InfiniteTimeSpan);
        if (length is not null)
            return;

        _ = CloseWithVisitorAsync();
        await using var events = await answer.Content.ReadAsStreamAsync(_closing.Token);
        var chunk = new byte[4 << 10];
        int count;
        do
        {
            count = await events.ReadAsync(chunk, _closing.Token);
            await _line.WriteAsync((byte[])[.. Encoding.ASCII.GetBytes($"{count:X}\r\n"), .. chunk.AsSpan(0, count), .. "\r\n"u8], _closing.Token);
        }
        while (count > 0);
        Dispose();
    }

    /// <summary>Whoever follows a node sends nothing more. Without a look at the line, one who has gone would be noticed at the next event only.</summary>
    private async Task CloseWithVisitorAsync()
    {
        try
        {
            await _line.ReadAtLeastAsync(_read, minimumBytes: 1, throwOnEndOfStream: false, _closing.Token);
        }
        catch (Exception line) when (line is IOException or ObjectDisposedException or OperationCanceledException)
        {
            // It is over already.
        }

        Dispose();
    }

    /// <summary>Answers a request that was not read to its end. Whoever still sends would miss an answer on a line that is closed at once.</summary>
    public async Task RefuseAsync(HttpStatusCode status)
    {
        using var answer = new HttpResponseMessage(status);
        IsLeaving = true;
        await WriteAsync(answer);
        _line.Socket.Shutdown(SocketShutdown.Send);
        _closing.CancelAfter(LongestFarewell);
        while (await _line.ReadAsync(_read, _closing.Token) > 0)
        {
        }
    }

    private async Task<byte[]> ReadChunksAsync(int longest)
    {
        var body = new MemoryStream();
        while (true)
        {
            var size = await ReadLineAsync();
            var chunk = await ReadBytesAsync(size.Split(';')[0].Trim(), NumberStyles.AllowHexSpecifier, longest - (int)body.Length);
            await ReadLineAsync();
            if (chunk.Length == 0)
                return body.ToArray();
            body.Write(chunk);
        }
    }

    private async Task<byte[]> ReadBytesAsync(string length, NumberStyles style, int longest)
    {
        if (!long.TryParse(length, style, CultureInfo.InvariantCulture, out var count) || count < 0)
            throw new RefusedRequestException(HttpStatusCode.BadRequest);
        if (count > longest)
            throw new RefusedRequestException(HttpStatusCode.RequestEntityTooLarge);

        var bytes = new byte[count];
        var known = Math.Min(bytes.Length, _end - _start);
        _read.AsSpan(_start, known).CopyTo(bytes);
        _start += known;
        await _line.ReadExactlyAsync(bytes.AsMemory(known), _closing.Token);
        return bytes;
    }

    private async Task<string> ReadLineAsync()
    {
        int length;
        while ((length = _read.AsSpan(_start, _end - _start).IndexOf("\r\n"u8)) < 0)
        {
            _read.AsSpan(_start, _end - _start).CopyTo(_read);
            (_start, _end) = (0, _end - _start);
            if (_end == _read.Length)
                throw new RefusedRequestException(HttpStatusCode.RequestHeaderFieldsTooLarge);
            var count = await _line.ReadAsync(_read.AsMemory(_end), _closing.Token);
            if (count == 0)
                throw new EndOfStreamException();
            _end += count;
            Volatile.Write(ref _heardAt, Environment.TickCount64);
        }

        var line = Encoding.Latin1.GetString(_read, _start, length);
        _start += length + 2;
        return line;
    }
}

/// <summary>Ends a connection with this answer.</summary>
internal sealed class RefusedRequestException(HttpStatusCode status) : Exception($"{status}")
{
    public HttpStatusCode Status => status;
}
