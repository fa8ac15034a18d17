using System.Net;
using System.Net.Mime;
using System.Text.Json;

namespace Velmoor.Services.Database;

/// <summary>Sends requests to one database, as often as it takes.</summary>
internal sealed class DatabaseConnection(HttpClient http, string address, IIdTokens tokens, TimeProvider time, Action onWriteRefused)
{
    public static readonly TimeSpan ReadTimeLimit = TimeSpan.FromSeconds(60); // whoever asked has long given up

    private const int MostServerErrors = 5;
    private const long LongestAnswer = 256 << 20; // of any database; what goes on and on is none

    private static readonly TimeSpan AnswerLimit = TimeSpan.FromSeconds(60);
    private static readonly TimeSpan FreshTokenAge = TimeSpan.FromMinutes(30);

    private readonly ServerClock _serverClock = new();
    private TaskCompletionSource? _contact; // for those who can't wait to hear from the server again
    private TaskCompletionSource? _retry; // for all who wait between two attempts

    /// <summary>Writes keep the order of their calls. Their notes are the paths.</summary>
    public WorkLine<string> Writes { get; } = new();

    public TimeProvider Time => time;

    public string Address(string path) =>
        path.Length == 0 ? address : $"{address}/{string.Join('/', path.Split('/').Select(Uri.EscapeDataString))}";

    /// <exception cref="DatabaseException">The server refused, or the network was away for too long.</exception>
    public async Task<DatabaseAnswer> ExchangeAsync(DatabaseCall call)
    {
        var started = time.GetTimestamp();
        var delay = new RetryDelay(time);
        string? refusedToken = null;
        (long Stamp, DateTimeOffset Clock) renewed = (0, DateTimeOffset.MinValue);
        for (var attempt = 1; ; attempt++)
        {
            call.GivenUp.ThrowIfCancellationRequested();
            DatabaseException trouble;
            var wasSent = true;
            try
            {
                var token = await tokens.GetAsync(refusedToken);
                var answer = await SendAsync(call, token);
                if (answer.IsFromDatabase)
                    HearServer();
                if (answer.Status is < HttpStatusCode.BadRequest or HttpStatusCode.PreconditionFailed && answer.IsFromDatabase)
                    return answer;

                trouble = Refusal(answer);
                if (trouble.Error == DatabaseError.PermissionDenied && call.Method != HttpMethod.Get)
                    onWriteRefused();
                if (trouble.Error is DatabaseError.ExpiredToken or DatabaseError.InvalidToken && token is not null
                    && IsLongPast(renewed.Stamp, renewed.Clock))
                {
                    // A fresh token that is refused too is final. But a call can outlive that one as well.
                    (refusedToken, renewed) = (token, (time.GetTimestamp(), time.GetUtcNow()));
                    continue;
                }

                if (answer.Status is >= HttpStatusCode.BadRequest and < HttpStatusCode.InternalServerError
                    || (answer.Status == HttpStatusCode.InternalServerError && attempt == MostServerErrors))
                    throw trouble;
            }
            catch (Exception network) when (network is HttpRequestException or IOException or OperationCanceledException)
            {
                wasSent = network is not HttpRequestException
                {
                    HttpRequestError: HttpRequestError.ConnectionError or HttpRequestError.NameResolutionError
                        or HttpRequestError.SecureConnectionError or HttpRequestError.ProxyTunnelError,
                };
                trouble = new DatabaseException(
                    wasSent ? DatabaseError.Disconnected : DatabaseError.NetworkError, "The database can't be reached.", network);
            }

            if ((wasSent && !call.MayRepeat) || time.GetElapsedTime(started) + delay.Next > call.TimeLimit)
                throw trouble;
            var retry = Next(ref _retry);
            if (await Task.WhenAny(delay.WaitAsync(call.GivenUp), retry, trouble.InnerException is null ? retry : Next(ref _contact)) == retry)
                delay.Reset();
        }
    }

    /// <summary>The network is back, wherever that was noticed: nobody waits any longer than needed.</summary>
    public void HearServer() => Raise(ref _contact);

    /// <summary>Cuts the delay of all who wait for their next attempt.</summary>
    public void RetryNow() => Raise(ref _retry);

    /// <summary>Opens the stream of a node's changes. Whoever reads it disposes of it.</summary>
    public async Task<HttpResponseMessage> OpenStreamAsync(string path, CancellationToken stop)
    {
        var token = await tokens.GetAsync();
        var answer = await OpenStreamAsync(path, token, stop);
        if (answer.StatusCode != HttpStatusCode.Unauthorized || token is null)
            return answer;

        answer.Dispose(); // refused for good, or the token has run out: the reason is not told here
        return await OpenStreamAsync(path, await tokens.GetAsync(refused: token), stop);
    }

    public async Task<TimeSpan> ReadServerTimeOffsetAsync()
    {
        SameThread.FromHere();
        if (_serverClock.Offset is { } known)
            return known;

        try
        {
            await ExchangeAsync(new DatabaseCall(HttpMethod.Get, "ServerStatus") { TimeLimit = ReadTimeLimit });
        }
        catch (DatabaseException) when (_serverClock.Offset is not null)
        {
            // Refused, but the refusal told the time.
        }

        return _serverClock.Offset ?? throw new DatabaseException(DatabaseError.OperationFailed, "The server does not tell the time.");
    }

    /// <summary>Stamps may stand still while the device sleeps, and its clock may be turned back by just that time.</summary>
    private bool IsLongPast(long stamp, DateTimeOffset clock) =>
        time.GetElapsedTime(stamp) >= FreshTokenAge || (time.GetUtcNow() - clock).Duration() >= FreshTokenAge;

    private static void Raise(ref TaskCompletionSource? signal)
    {
        if (Interlocked.Exchange(ref signal, null) is { } waiting)
            SameThread.Run(waiting.SetResult);
    }

    private static Task Next(ref TaskCompletionSource? signal)
    {
        var first = new TaskCompletionSource(TaskCreationOptions.None); // they go on inside the call
        return (Interlocked.CompareExchange(ref signal, first, null) ?? first).Task;
    }

    private string Node(string path, string options, string? token)
    {
        var query = token is null ? options : $"{options}&auth={Uri.EscapeDataString(token)}";
        return $"{Address(path)}{(path.Length == 0 ? "/" : "")}.json?{query.TrimStart('&')}";
    }

    private async Task<HttpResponseMessage> OpenStreamAsync(string path, string? token, CancellationToken stop)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, Node(path, "", token));
        request.Headers.Accept.ParseAdd("text/event-stream");
        return await http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, stop);
    }

    private async Task<DatabaseAnswer> SendAsync(DatabaseCall call, string? token)
    {
        using var request = new HttpRequestMessage(call.Method, Node(call.Path, call.Options, token));
        if (call.Body is not null)
            request.Content = new ByteArrayContent(call.Body);
        if (call.WantsTag)
            request.Headers.Add("X-Firebase-ETag", "true");
        if (call.NeedsTag is not null)
            request.Headers.TryAddWithoutValidation("if-match", call.NeedsTag);

        using var limit = new CancellationTokenSource(AnswerLimit, time); // or it would hold up what is written next
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(call.GivenUp, limit.Token);
        return await ReadAnswerAsync(request, stop.Token);
    }

    private async Task<DatabaseAnswer> ReadAnswerAsync(HttpRequestMessage request, CancellationToken stop)
    {
        var sent = time.GetUtcNow();
        using var answer = await http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, stop);
        var isFromDatabase = answer.StatusCode == HttpStatusCode.NoContent || answer.Content.Headers.ContentType?.MediaType == MediaTypeNames.Application.Json;
        if (isFromDatabase && answer.Headers.Date is { } serverTime)
            _serverClock.Hear(serverTime, sent, time.GetUtcNow());
        var tag = answer.Headers.TryGetValues("ETag", out var tags) ? tags.First() : null;
        await answer.Content.LoadIntoBufferAsync(LongestAnswer, stop);
        return new DatabaseAnswer(answer.StatusCode, await answer.Content.ReadAsByteArrayAsync(stop), tag) { IsFromDatabase = isFromDatabase };
    }

    private static DatabaseException Refusal(DatabaseAnswer answer)
    {
        var text = ErrorText(answer.Body);
        return new DatabaseException(answer.Status switch
        {
            HttpStatusCode.Unauthorized when text == "Permission denied" => DatabaseError.PermissionDenied,
            HttpStatusCode.Unauthorized when text.Contains("expired") => DatabaseError.ExpiredToken,
            HttpStatusCode.Unauthorized => DatabaseError.InvalidToken,
            HttpStatusCode.ServiceUnavailable or HttpStatusCode.InsufficientStorage or < HttpStatusCode.BadRequest => DatabaseError.Unavailable,
            _ => DatabaseError.OperationFailed,
        }, $"{text} ({(int)answer.Status})")
        {
            IsFinal = answer.Status is >= HttpStatusCode.BadRequest and < HttpStatusCode.InternalServerError,
            IsTooLarge = answer.Status == HttpStatusCode.RequestEntityTooLarge,
        };
    }

    private static string ErrorText(byte[] body)
    {
        try
        {
            return DataJson.Parse(body)?.At("error")?.Leaf as string ?? "No reason given";
        }
        catch (JsonException)
        {
            return "No reason given"; // a page of some proxy in between
        }
    }
}
