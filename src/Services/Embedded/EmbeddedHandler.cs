using System.Diagnostics;
using System.Net;
using Velmoor.Services.Database.Server;

namespace Velmoor.Services.Embedded;

/// <summary>
/// Answers the clients' HTTP requests inside the process. Without delays an answer is there when the call returns, so
/// that a game with a stepped clock stays on one thread.
/// </summary>
public sealed class EmbeddedHandler(TimeProvider time, params IEmbeddedService[] services) : HttpMessageHandler
{
    /// <summary>What clients use as base address when no hosted project is set.</summary>
    public static readonly Uri Address = new("http://embedded/");

    /// <summary>Set on a request that comes from another program, and not from a game on the store's own data folder.</summary>
    public static readonly HttpRequestOptionsKey<bool> IsFromVisitor = new(nameof(IsFromVisitor));

    private static readonly HttpRequestOptionsKey<long> TicksInStore = new(nameof(TicksInStore));

    /// <summary>Measures delays: the clock of the game at the other end, where it is not the server's.</summary>
    public TimeProvider? LineTime { get; init; }

    /// <summary>Set where frames are drawn: disk work then stays off the game's thread.</summary>
    public bool WorksInBackground { get; init; }

    /// <summary>What goes wrong on the way. Nothing, unless a test says so.</summary>
    public Faults Faults { get; init; } = new();

    /// <inheritdoc cref="EmbeddedStore.SyncAsync"/>
    internal Func<Task>? Sync { get; init; }

    /// <summary>The account that a request to the database is sent for; null without a sign-in.</summary>
    public string? FindSender(Uri address) =>
        DatabaseRequest.TokenOf(address) is { } token
            ? services.OfType<ITokenReader>().FirstOrDefault()?.Read(token).Uid
            : null;

    /// <inheritdoc cref="EmbeddedDatabase.Measure"/>
    public int Measure(HttpRequestMessage request, byte[] body) => Clock(request, () =>
    {
        try
        {
            return services.OfType<EmbeddedDatabase>().Sum(database => database.Measure(request, body));
        }
        catch (Exception disk) when (EmbeddedStore.IsDiskTrouble(disk))
        {
            return 0; // the request will meet it too, and be answered
        }
    });

    /// <summary>Whether others get at the store while a request is answered.</summary>
    public static bool ComesInParts(HttpRequestMessage request) => request.Method == HttpMethod.Get
        && DatabaseRequest.IsOne(request.RequestUri!.AbsolutePath)
        && EmbeddedDatabase.ComesInParts(DatabaseRequest.PathOf(request.RequestUri));

    /// <summary>For how long a request has kept others from the store, in ticks of <see cref="Stopwatch"/>.</summary>
    public static long ReadClock(HttpRequestMessage request) => request.Options.TryGetValue(TicksInStore, out var ticks) ? ticks : 0;

    /// <summary>Hands over an answer once what it says outlives a power cut.</summary>
    public async Task<HttpResponseMessage> KeepAsync(HttpResponseMessage answer)
    {
        try
        {
            if (Sync is not null)
                await Sync();
            return answer;
        }
        catch (Exception disk) when (EmbeddedStore.IsDiskTrouble(disk))
        {
            answer.Dispose();
            return Excuse(disk);
        }
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken stop)
    {
        SameThread.FromHere();
        var body = request.Content is null ? [] : await request.Content.ReadAsByteArrayAsync(stop);
        await (LineTime ?? time).Delay(Faults.DelayOf(request), stop);
        if (Faults.IsOffline)
            throw new HttpRequestException(HttpRequestError.ConnectionError, "Offline.");

        var answer = Faults.RefusesNext() ? new HttpResponseMessage(Faults.Refusal!.Value)
            : WorksInBackground ? await Task.Run(() => Clock(request, () => Answer(request, body)), stop)
            : Clock(request, () => Answer(request, body));
        Faults.TookEffect?.Invoke(request);
        if (Faults.LosesAnswers)
            throw new HttpRequestException(HttpRequestError.ResponseEnded, "The connection was lost.");

        answer.RequestMessage = request;
        answer.Headers.Date ??= time.GetUtcNow();
        return answer;
    }

    private static T Clock<T>(HttpRequestMessage request, Func<T> work)
    {
        var before = EmbeddedStore.TicksInStores;
        var result = work();
        request.Options.Set(TicksInStore, ReadClock(request) + EmbeddedStore.TicksInStores - before);
        return result;
    }

    private HttpResponseMessage Answer(HttpRequestMessage request, byte[] body)
    {
        var path = request.RequestUri!.AbsolutePath;
        foreach (var service in services)
        {
            if (!service.Answers(path))
                continue;
            try
            {
                return service.Answer(request, body);
            }
            catch (Exception disk) when (EmbeddedStore.IsDiskTrouble(disk))
            {
                return Excuse(disk);
            }
        }

        return new HttpResponseMessage(HttpStatusCode.NotFound);
    }

    /// <summary>Clients keep what they have and ask again.</summary>
    private static HttpResponseMessage Excuse(Exception disk) =>
        new(EmbeddedStore.IsFull(disk) ? HttpStatusCode.InsufficientStorage : HttpStatusCode.ServiceUnavailable);
}
