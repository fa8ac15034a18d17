using Velmoor.Services.Accounts.Server;
using Velmoor.Services.Database.Server;
using Velmoor.Services.Embedded;

namespace Velmoor.Server;

/// <summary>Lets requests wait for the services in lines, so that none has to wait for work that it doesn't need.</summary>
internal sealed class Turns(EmbeddedHandler services)
{
    private readonly HttpMessageInvoker _services = new(services, disposeHandler: false);
    private readonly FairLine _line = new(places: 1, isDisturbed: true); // the store takes one at a time anyway
    private readonly FairLine _longReads = new(places: 1); // of a board they take a part at a time, and others get at the store in between
    private readonly FairLine _signIns = new(HashesAtATime), _newLogins = new(HashesAtATime); // anybody can make a thousand logins

    /// <summary>In each of both lines. At least half of the machine is for everybody else.</summary>
    private static int HashesAtATime => Math.Max(1, Environment.ProcessorCount / 4);

    public async Task<HttpResponseMessage> AnswerAsync(string visitor, HttpRequestMessage request, byte[] body, CancellationToken gone)
    {
        if (request.Method == HttpMethod.Get)
            return await ReadAsync($"{visitor} reads", request, gone); // under another name, for a save must not wait because its player has read much
        var line = !EmbeddedAccounts.NeedsPasswordHash(request.RequestUri!, body) ? _line
            : EmbeddedAccounts.IsSignIn(request.RequestUri!) ? _signIns
            : _newLogins;
        return await services.KeepAsync(await line.TakeTurnAsync(visitor, body.Length, () => SendAsync(request), gone));
    }

    /// <summary>How much there is to read shows when the turn comes. If it is more than was waited for, the request waits again, for as much.</summary>
    private async Task<HttpResponseMessage> ReadAsync(string visitor, HttpRequestMessage request, CancellationToken gone)
    {
        const int leastValues = 1000;
        for (var values = 0; values < EmbeddedDatabase.TooManyToWaitFor;)
        {
            var most = values + leastValues;
            var answer = await _line.TakeTurnAsync(visitor, values, async () =>
            {
                values = services.Measure(request.RequestUri!);
                return values <= most ? await SendAsync(request) : null;
            }, gone);
            if (answer is not null)
                return answer;
        }

        return await _longReads.TakeTurnAsync(visitor, 0, () => SendAsync(request), gone);
    }

    private Task<HttpResponseMessage> SendAsync(HttpRequestMessage request) => _services.SendAsync(request, CancellationToken.None);
}
