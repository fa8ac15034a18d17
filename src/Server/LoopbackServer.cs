using System.Buffers;
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;
using Velmoor.Services.Embedded;
using BadHttpRequestException = Microsoft.AspNetCore.Http.BadHttpRequestException;

namespace Velmoor.Server;

/// <summary>
/// Opens the embedded services to games on this machine. Anybody may come as a guest, so nobody gets to hold up the
/// others: connections and requests are bounded, and each visitor waits for their own.
/// </summary>
public sealed class LoopbackServer : IDisposable, IHttpApplication<HttpContext>
{
    // An account that moves to a login is written in one piece. One who has walked the whole road has 8,000 values.
    private const int LongestBody = 2 << 20, MostValues = 40_000;

    private const int MostStreams = 8; // a game follows its own session and the operators' switches

    private const int BytesOfPart = 64 << 10;

    private static readonly TimeSpan MostTimeToDiscard = TimeSpan.FromSeconds(5), MostTimeToTakePart = TimeSpan.FromSeconds(20);

    private readonly KestrelServer _server;
    private readonly Visitors _visitors = new();
    private readonly EmbeddedHandler _services;
    private readonly Turns _turns;
    private readonly ConcurrentDictionary<string, int> _streams = [];
    private readonly SemaphoreSlim _discards = new(1);
    private readonly Action<string>? _report;

    /// <summary>What the other games take for their database and accounts.</summary>
    public Uri Address { get; }

    /// <param name="port">0 takes a free one.</param>
    /// <param name="report">Hears of requests that failed by our own fault.</param>
    /// <exception cref="IOException">The port belongs to somebody else.</exception>
    public LoopbackServer(EmbeddedHandler services, int port, Action<string>? report = null)
    {
        _report = report;
        _services = services;
        _turns = new Turns(services);

        var options = new KestrelServerOptions { AddServerHeader = false };
        options.Limits.MaxRequestBodySize = null; // ReadBodyAsync sees to it
        options.Limits.MinResponseDataRate = new MinDataRate(bytesPerSecond: int.MaxValue, gracePeriod: MostTimeToTakePart); // what nobody takes stays in memory
        options.Listen(IPAddress.Loopback, port, door => // nobody outside this machine gets in
        {
            door.Protocols = HttpProtocols.Http1;
            door.Use(next => line => _visitors.LetInAsync(line, next));
        });
        var lobby = new SocketTransportOptions { Backlog = 4096 }; // who finds it full tries again after a whole second
        var sockets = new SocketTransportFactory(Options.Create(lobby), NullLoggerFactory.Instance);
        _server = new KestrelServer(Options.Create(options), sockets, NullLoggerFactory.Instance);
        try
        {
            _server.StartAsync(this, CancellationToken.None).GetAwaiter().GetResult();
        }
        catch (SocketException refusal)
        {
            throw new IOException(refusal.Message, refusal);
        }

        Address = new Uri(_server.Features.GetRequiredFeature<IServerAddressesFeature>().Addresses.Single());
    }

    public void Dispose() => _server.Dispose();

    HttpContext IHttpApplication<HttpContext>.CreateContext(IFeatureCollection features) => new DefaultHttpContext(features);

    void IHttpApplication<HttpContext>.DisposeContext(HttpContext context, Exception? exception)
    {
    }

    async Task IHttpApplication<HttpContext>.ProcessRequestAsync(HttpContext context)
    {
        var visitor = context.Features.GetRequiredFeature<Visitor>();
        visitor.Hear();
        if (!IsFromGame(context.Request))
            Refuse(context, HttpStatusCode.Forbidden);
        else if (!Uri.TryCreate(EmbeddedHandler.Address, context.Features.GetRequiredFeature<IHttpRequestFeature>().RawTarget, out var address))
            Refuse(context, HttpStatusCode.BadRequest);
        else
            await ReadAndAnswerAsync(visitor, address, context);
    }

    private async Task ReadAndAnswerAsync(Visitor visitor, Uri address, HttpContext context)
    {
        try
        {
            if (await ReadBodyAsync(context) is { } body)
                await AnswerAsync(visitor, address, body, context);
            else
                await RefuseTooMuchAsync(context);
        }
        catch (BadHttpRequestException broken)
        {
            Refuse(context, (HttpStatusCode)broken.StatusCode);
        }
    }

    private static void Refuse(HttpContext context, HttpStatusCode status) => context.Response.StatusCode = (int)status;

    /// <summary>A web page could make accounts, or lock a login.</summary>
    private static bool IsFromGame(HttpRequest request) => request.Headers.Origin.Count == 0 && request.Host.Host is "127.0.0.1" or "localhost";

    /// <returns>Null where it is too large.</returns>
    private static async Task<byte[]?> ReadBodyAsync(HttpContext context)
    {
        if (context.Request.ContentLength > LongestBody)
            return null;

        var reader = context.Request.BodyReader;
        var read = (await reader.ReadAtLeastAsync(LongestBody + 1, context.RequestAborted)).Buffer;
        var body = read.Length > LongestBody ? null : read.ToArray();
        reader.AdvanceTo(read.End);
        return body.AsSpan().Count((byte)',') < MostValues ? body : null; // one stands between any two values
    }

    /// <summary>Only who has sent everything hears the answer. So it is read to its end, but of one at a time: that of a hundred would keep the whole machine busy.</summary>
    private async Task RefuseTooMuchAsync(HttpContext context)
    {
        Refuse(context, HttpStatusCode.RequestEntityTooLarge);
        if (context.Request.Headers.Expect.Count > 0)
            return; // they have asked first, and sent nothing yet

        await _discards.WaitAsync(context.RequestAborted);
        try
        {
            using var end = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted);
            end.CancelAfter(MostTimeToDiscard);
            await context.Request.Body.CopyToAsync(Stream.Null, end.Token);
        }
        catch (OperationCanceledException)
        {
            context.Abort();
        }
        finally
        {
            _discards.Release();
        }
    }

    private async Task AnswerAsync(Visitor visitor, Uri address, byte[] body, HttpContext context)
    {
        using var request = new HttpRequestMessage(new HttpMethod(context.Request.Method), address) { Content = new ByteArrayContent(body) };
        foreach (var (name, values) in context.Request.Headers)
            request.Headers.TryAddWithoutValidation(name, (IEnumerable<string?>)values);
        request.Options.Set(EmbeddedHandler.IsFromVisitor, true);

        var account = _services.FindSender(address);
        _visitors.Recognize(visitor, account);
        var sender = account ?? visitor.Name;
        try
        {
            using var answer = await visitor.WaitAsync(_turns.AnswerAsync(sender, isKnown: account is not null, request, body, context.RequestAborted));
            if (answer.Content.Headers.ContentLength is null)
                await StreamAsync(sender, answer, context);
            else
                await _visitors.HandOverAsync(visitor, answer.Content.Headers.ContentLength.Value, () => WriteAsync(answer, context));
        }
        catch (Exception fault) when (!context.RequestAborted.IsCancellationRequested)
        {
            _report?.Invoke($"{request.Method} {address.AbsolutePath}: {fault}");
            throw; // which answers with a 500
        }
    }

    private async Task StreamAsync(string sender, HttpResponseMessage answer, HttpContext context)
    {
        try
        {
            if (_streams.AddOrUpdate(sender, 1, static (_, open) => open + 1) > MostStreams)
                Refuse(context, HttpStatusCode.ServiceUnavailable);
            else
                await WriteAsync(answer, context);
        }
        finally
        {
            if (_streams.AddOrUpdate(sender, 0, static (_, open) => open - 1) == 0)
                _streams.TryRemove(new(sender, 0));
        }
    }

    /// <summary>Writes part by part, for each has its own time: whoever reads slowly, but steadily, gets all of it.</summary>
    private static async Task WriteAsync(HttpResponseMessage answer, HttpContext context)
    {
        context.Response.StatusCode = (int)answer.StatusCode;
        foreach (var (name, values) in answer.Headers.Concat(answer.Content.Headers))
            context.Response.Headers[name] = values.ToArray();

        var part = ArrayPool<byte>.Shared.Rent(BytesOfPart);
        try
        {
            await using var content = await answer.Content.ReadAsStreamAsync(context.RequestAborted);
            while (await content.ReadAsync(part, context.RequestAborted) is > 0 and var length)
                await context.Response.Body.WriteAsync(part.AsMemory(0, length), context.RequestAborted);
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(part);
        }
    }
}
