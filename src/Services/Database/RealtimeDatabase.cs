namespace Velmoor.Services.Database;

/// <summary>Speaks the hosted database's public protocol, to a hosted project or to the embedded one.</summary>
/// <param name="http">Leads to either end. Without a time-out of its own: waits follow the game's clock.</param>
/// <param name="address">The game's own database.</param>
public sealed class RealtimeDatabase(HttpClient http, Uri address, IIdTokens tokens, TimeProvider time) : IRealtimeDatabase
{
    private readonly Dictionary<string, DatabaseConnection> _connections = [];

    /// <summary>The access rules have refused a write of any kind. It comes on any thread.</summary>
    public event Action? OnWriteRefused;

    public DatabaseReference Root(string? url = null)
    {
        var home = (string.IsNullOrWhiteSpace(url) ? address.AbsoluteUri : url).Trim().TrimEnd('/');
        lock (_connections)
        {
            if (!_connections.TryGetValue(home, out var connection))
                _connections[home] = connection = new DatabaseConnection(http, home, tokens, time, () => OnWriteRefused?.Invoke());
            return new DatabaseReference(connection, "");
        }
    }

    public async Task<PublicAnswer> ReadPublicAsync(string url, TimeSpan limit)
    {
        SameThread.FromHere();
        using var request = new HttpRequestMessage(HttpMethod.Get, url);
        request.Headers.CacheControl = new() { NoCache = true };
        using var stop = new CancellationTokenSource(limit, time);
        try
        {
            using var answer = await http.SendAsync(request, stop.Token);
            var body = await answer.Content.ReadAsStringAsync(stop.Token);
            return new PublicAnswer((int)answer.StatusCode, body, answer.IsSuccessStatusCode ? null : answer.ReasonPhrase ?? "Refused");
        }
        catch (OperationCanceledException)
        {
            return PublicAnswer.TimedOut;
        }
        catch (HttpRequestException network)
        {
            return new PublicAnswer(0, "", network.Message);
        }
    }
}
