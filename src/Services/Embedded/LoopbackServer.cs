using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using Velmoor.Services.Accounts.Server;
using Velmoor.Services.Database;
using Velmoor.Services.Database.Server;

namespace Velmoor.Services.Embedded;

/// <summary>
/// Opens the embedded services to other games on this machine. Anybody may come as a guest, so nobody gets to hold up the
/// others: connections and requests are bounded, and each visitor waits for their own.
/// </summary>
public sealed class LoopbackServer : IDisposable
{
    // An account that moves to a login is written in one piece. One who has walked the whole road has 8,000 values.
    private const int LongestBody = 2 << 20, MostValues = 40_000;

    private const int MostConnections = 200; // a game has two or three
    private const int MostStreams = 8; // a game follows its own session and the operators' switches
    private const string EventStream = "text/event-stream";

    private static readonly TimeSpan BeforeNextTry = TimeSpan.FromMilliseconds(100);
    private static readonly HttpRequestOptionsKey<bool> CameIn = new(nameof(CameIn));

    private readonly TcpListener _listener;
    private readonly List<VisitorConnection> _open = []; // also the lock
    private readonly EmbeddedHandler _handler;
    private readonly HttpMessageInvoker _services;
    private readonly FairLine _line = new(places: 1, isDisturbed: true); // the store takes one at a time anyway
    private readonly FairLine _longReads = new(places: 1); // of a board they take a part at a time, and others get at the store in between
    private readonly FairLine _passwords = new(places: Math.Max(1, Environment.ProcessorCount / 2)); // the rest is for everybody else
    private readonly ConcurrentDictionary<string, int> _streams = [];
    private readonly Action<string>? _report;
    private volatile bool _isClosed;

    /// <summary>What the other games take for their database and accounts.</summary>
    public Uri Address { get; }

    /// <param name="report">Hears of requests that failed by our own fault.</param>
    /// <exception cref="IOException">Somebody else uses the port.</exception>
    public LoopbackServer(EmbeddedHandler services, int port, Action<string>? report = null)
    {
        _report = report;
        _handler = services;
        _services = new HttpMessageInvoker(services, disposeHandler: false);
        Address = new Uri($"http://127.0.0.1:{port}/");
        _listener = new TcpListener(IPAddress.Loopback, port); // nobody outside this machine gets in
        try
        {
            _listener.Start();
        }
        catch (SocketException taken)
        {
            throw new IOException(taken.Message, taken);
        }

        _ = Task.Run(ListenAsync);
    }

    public void Dispose()
    {
        _isClosed = true;
        _listener.Dispose();
        VisitorConnection[] open;
        lock (_open)
            open = [.. _open];
        foreach (var visitor in open) // what waits for a visitor goes on inside, so no lock may be held
            visitor.Dispose();
    }

    /// <summary>Whether a request comes from a visitor, and not from a game on the store's own data folder.</summary>
    internal static bool IsFromVisitor(HttpRequestMessage request) => request.Options.TryGetValue(CameIn, out _);

    private async Task ListenAsync()
    {
        while (!_isClosed)
        {
            try
            {
                var visitor = new VisitorConnection(await _listener.AcceptSocketAsync());
                LetIn(visitor);
                _ = Task.Run(() => ServeAsync(visitor));
            }
            catch (Exception) when (_isClosed)
            {
                return;
            }
            catch (Exception fault)
            {
                if (fault is not (SocketException or IOException)) // the machine has no more of them just now, or the visitor has gone again
                    _report?.Invoke($"A visitor was not let in: {fault}");
                await TimeProvider.System.Delay(BeforeNextTry);
            }
        }
    }

    /// <summary>Where all places are taken, whoever holds most of them loses the one that has been silent the longest. Games come back by themselves.</summary>
    private void LetIn(VisitorConnection visitor)
    {
        VisitorConnection? leaves;
        lock (_open)
        {
            _open.Add(visitor);
            leaves = _isClosed ? visitor : _open.Count > MostConnections ? FindSilent() : null;
            if (leaves is not null)
                _open.Remove(leaves);
        }

        leaves?.Dispose();
    }

    private VisitorConnection FindSilent() => _open.GroupBy(static visitor => visitor.Account).MaxBy(static own => own.Count())!
        .MinBy(static visitor => (visitor.IsBusy, visitor.HeardAt))!;

    private async Task ServeAsync(VisitorConnection visitor)
    {
        try
        {
            await AnswerAllAsync(visitor);
        }
        catch (Exception line) when (line is HttpRequestException or IOException or ObjectDisposedException or OperationCanceledException)
        {
            // It breaks off, as a bad network would.
        }
        finally
        {
            lock (_open)
                _open.Remove(visitor);
            visitor.Dispose();
        }
    }

    private async Task AnswerAllAsync(VisitorConnection visitor)
    {
        try
        {
            do
            {
                using var request = await visitor.ReadAsync(Address, LongestBody);
                await AnswerAsync(visitor, request);
            }
            while (!visitor.IsLeaving);
        }
        catch (RefusedRequestException refused)
        {
            await visitor.RefuseAsync(refused.Status);
        }
    }

    private async Task AnswerAsync(VisitorConnection visitor, HttpRequestMessage request)
    {
        var address = request.RequestUri!;
        var body = visitor.Body;
        request.Options.Set(CameIn, true);
        if (request.Headers.Contains("Origin") || request.Headers.Host is not { } host || !(host == Address.Authority || host == $"localhost:{Address.Port}"))
        {
            await RefuseAsync(visitor, HttpStatusCode.Forbidden); // a web page, which could make accounts or lock a login
        }
        else if (body.AsSpan().Count((byte)',') >= MostValues) // one stands between any two values
        {
            await RefuseAsync(visitor, HttpStatusCode.RequestEntityTooLarge);
        }
        else
        {
            var account = _handler.FindSender(address);
            visitor.Account = account ?? visitor.Account;
            if (!request.Headers.Accept.Any(type => type.MediaType == EventStream))
                await AnswerAsync(visitor, account ?? visitor.Name, request, body);
            else if (DatabaseRequest.IsOne(address.AbsolutePath) && MayBeFollowed(DatabaseRequest.PathOf(address), account))
                await StreamAsync(visitor, account ?? visitor.Name, request);
            else
                await RefuseAsync(visitor, HttpStatusCode.Unauthorized);
        }
    }

    /// <summary>Each change is sent to everybody who follows the node. So nobody may follow what other players can write.</summary>
    private static bool MayBeFollowed(string node, string? account) =>
        (account is not null && DataPath.Covers($"users/{account}", node)) || OperatorNodes.Names.Any(published => DataPath.Covers(published, node));

    private static async Task RefuseAsync(VisitorConnection visitor, HttpStatusCode status)
    {
        using var answer = new HttpResponseMessage(status);
        await visitor.WriteAsync(answer);
    }

    private async Task AnswerAsync(VisitorConnection visitor, string name, HttpRequestMessage request, byte[] body)
    {
        HttpResponseMessage answer;
        try
        {
            var line = EmbeddedAccounts.NeedsPasswordHash(request.RequestUri!, body) ? _passwords : _line;
            answer = request.Method == HttpMethod.Get
                ? await ReadAsync($"{name} reads", request) // under another name, for a save must not wait because its player has read much
                : await line.TakeTurnAsync(name, body.Length, () => _services.SendAsync(request, CancellationToken.None));
        }
        catch (Exception fault) when (fault is not HttpRequestException)
        {
            _report?.Invoke($"{request.Method} {request.RequestUri!.AbsolutePath}: {fault}");
            answer = new HttpResponseMessage(HttpStatusCode.InternalServerError);
        }

        using (answer)
            await visitor.WriteAsync(answer);
    }

    /// <summary>How much there is to read shows when the turn comes. If it is more than was waited for, the request waits again, for as much.</summary>
    private async Task<HttpResponseMessage> ReadAsync(string name, HttpRequestMessage request)
    {
        const int leastValues = 1000;
        for (var values = 0; values < EmbeddedDatabase.TooManyToWaitFor;)
        {
            var most = values + leastValues;
            var answer = await _line.TakeTurnAsync(name, values, async () =>
            {
                values = _handler.Measure(request.RequestUri!);
                return values <= most ? await _services.SendAsync(request, CancellationToken.None) : null;
            });
            if (answer is not null)
                return answer;
        }

        return await _longReads.TakeTurnAsync(name, 0, () => _services.SendAsync(request, CancellationToken.None));
    }

    private async Task StreamAsync(VisitorConnection visitor, string name, HttpRequestMessage request)
    {
        try
        {
            if (_streams.AddOrUpdate(name, 1, (_, open) => open + 1) > MostStreams)
                await RefuseAsync(visitor, HttpStatusCode.ServiceUnavailable);
            else
                await AnswerAsync(visitor, name, request, []);
        }
        finally
        {
            if (_streams.AddOrUpdate(name, 0, (_, open) => open - 1) == 0)
                _streams.TryRemove(new(name, 0));
        }
    }
}
