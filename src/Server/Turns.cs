using Velmoor.Services.Accounts.Server;
using Velmoor.Services.Database.Server;
using Velmoor.Services.Embedded;

namespace Velmoor.Server;

/// <summary>Lets requests wait for the services in lines, so that none has to wait for work that it doesn't need.</summary>
internal sealed class Turns(EmbeddedHandler services)
{
    private readonly HttpMessageInvoker _services = new(services, disposeHandler: false);
    private readonly FairLine _line = new(places: 1); // the store takes one at a time anyway
    private readonly FairLine _longWork = new(places: 1); // the first of it waits in the line, so there is never more than one among the short ones
    private readonly FairLine _longBoards = new(places: 1); // beside the line, which gets at the store between two parts
    private readonly FairLine _signIns = new(HashesAtATime), _newLogins = new(HashesAtATime); // anybody can make a thousand logins

    /// <summary>In each of both lines. At least half of the machine is for everybody else.</summary>
    private static int HashesAtATime => Math.Max(1, Environment.ProcessorCount / 4);

    /// <param name="isKnown">By a sign-in. Everybody else has a new name with each connection.</param>
    public async Task<HttpResponseMessage> AnswerAsync(string visitor, bool isKnown, HttpRequestMessage request, byte[] body, CancellationToken gone)
    {
        if (request.Method == HttpMethod.Get)
            return await TakeTurnAsync($"{visitor} reads", isKnown, request, body, gone); // under another name, for a save must not wait because its player has read much

        var answer = EmbeddedAccounts.NeedsPasswordHash(request.RequestUri!, body)
            ? await (EmbeddedAccounts.IsSignIn(request.RequestUri!) ? _signIns : _newLogins).TakeTurnAsync(visitor, 0, () => SendAsync(request), gone)
            : await TakeTurnAsync(visitor, isKnown, request, body, gone);
        return await services.KeepAsync(answer);
    }

    /// <summary>How much there is to do shows when the turn comes. If it is more than was waited for, the request waits again, for as much.</summary>
    private async Task<HttpResponseMessage> TakeTurnAsync(string visitor, bool isKnown, HttpRequestMessage request, byte[] body, CancellationToken gone)
    {
        const int leastValues = 1000;
        var values = EmbeddedDatabase.CountValues(body);
        while (values < EmbeddedDatabase.TooManyToWaitFor)
        {
            var most = values + leastValues;
            var answer = await _line.TakeTurnAsync(visitor, values, async () =>
            {
                values = services.Measure(request, body);
                return values <= most ? await SendAsync(request) : null;
            }, gone, ReadClock);
            if (answer is not null)
                return answer;
        }

        return EmbeddedHandler.ComesInParts(request)
            ? await _longBoards.TakeTurnAsync(isKnown ? visitor : "strangers", 0, () => SendAsync(request), gone)
            : await _longWork.TakeTurnAsync(visitor, 0, () => _line.TakeTurnAsync(visitor, values, () => SendAsync(request), gone, ReadClock), gone, ReadClock);

        long ReadClock() => EmbeddedHandler.ReadClock(request);
    }

    private Task<HttpResponseMessage> SendAsync(HttpRequestMessage request) => _services.SendAsync(request, CancellationToken.None);
}
