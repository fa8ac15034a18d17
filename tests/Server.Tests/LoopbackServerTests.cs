using System.Net;
using System.Net.Http.Json;
using System.Net.Sockets;
using System.Text;
using System.Text.Json.Nodes;
using Velmoor.Services.Accounts.Server;
using Velmoor.Services.Database.Server;
using Velmoor.Services.Embedded;
using Velmoor.Services.Tests.Database;

namespace Velmoor.Server.Tests;

/// <summary>What the port makes of what strangers send.</summary>
public sealed class LoopbackServerTests : IDisposable
{
    private readonly EmbeddedStore _store = new();
    private readonly EmbeddedDatabase _database;
    private readonly Line _line;

    public LoopbackServerTests()
    {
        _database = new EmbeddedDatabase(_store, new Tokens(null), TimeProvider.System);
        _line = new Line(new EmbeddedHandler(TimeProvider.System, _database, new EmbeddedAccounts(_store, TimeProvider.System)));
    }

    public void Dispose()
    {
        _line.Dispose();
        _database.Dispose();
        _store.Dispose();
    }

    [Theory]
    [InlineData("GET /ServerStatus.json", "Host: localhost", 200)]
    [InlineData("GET /ServerStatus.json", "Host: page.example", 403)] // which a page has made lead here
    [InlineData("GET /ServerStatus.json", "Host: localhost\r\nOrigin: http://page.example", 403)]
    [InlineData("PUT /x.json", "Host: localhost\r\nExpect: 100-continue\r\nContent-Length: 300000000", 413)]
    [InlineData("PUT /x.json", "Host: localhost\r\nTransfer-Encoding: chunked\r\n\r\nmuch", 400)]
    [InlineData("GET /leaderboards.json?orderBy=%22%5Cud800%22", "Host: localhost", 400)]
    [InlineData("GET /leaderboards/b/s/entries.json", "Host: localhost", 401)] // a sign-in tells who has used how much
    [InlineData("GET /leaderboards/b/s/entries.json?auth=mira", "Host: localhost", 200)]
    [InlineData("GET //[/.json", "Host: localhost", 400)]
    [InlineData("GET /v1/accounts:signUp", "Host: localhost", 405)] // among those who read, hashing a password would hold everybody up
    public async Task A_bad_request_is_refused(string request, string headers, int status)
    {
        using var visitor = await SendAsync($"{request} HTTP/1.1\r\n{headers}\r\n\r\n");

        Assert.StartsWith($"HTTP/1.1 {status}", await new StreamReader(visitor.GetStream()).ReadLineAsync());
    }

    [Theory]
    [InlineData("DELETE /users/mira/Note.json?auth=mira", "")] // "if-match" might have followed
    [InlineData("PUT /users/mira/Note.json?auth=mira", "Transfer-Encoding: chunked\r\n\r\n1\r\n2\r\n")]
    public async Task Half_a_request_changes_nothing(string request, string rest)
    {
        _database.Publish([new("users/mira/Note", "1")]);
        using var visitor = await SendAsync($"{request} HTTP/1.1\r\nHost: localhost\r\n{rest}");
        var answer = new StreamReader(visitor.GetStream());
        visitor.Client.Shutdown(SocketShutdown.Send);

        var reading = answer.ReadToEndAsync(TestContext.Current.CancellationToken);
        await Task.WhenAny(reading); // on a busy machine the server may cut the line before it has answered
        Assert.DoesNotContain("200", reading.IsCompletedSuccessfully ? await reading : "");
        Assert.Equal("1", await ReadAsync("users/mira/Note.json?auth=mira"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Who_sends_too_much_hears_of_it(bool isLengthUnknown)
    {
        using var request = new HttpRequestMessage(HttpMethod.Put, new Uri(_line.Address, "x.json")) { Content = new ByteArrayContent(new byte[12 << 20]) };
        request.Headers.TransferEncodingChunked = isLengthUnknown;
        using var answer = await _line.Http.SendAsync(request, TestContext.Current.CancellationToken);

        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, answer.StatusCode);
    }

    [Theory]
    [InlineData("")]
    [InlineData("GET /ServerStatus.json HTTP/1.1\r\nHost: localhost\r\nAccept: text/event-stream\r\n\r\n")] // then it only listens
    public async Task Who_only_holds_the_line_makes_room_for_others(string request)
    {
        var idle = new List<TcpClient>();
        while (idle.Count < 250)
        {
            idle.Add(await SendAsync(request));
            if (request.Length > 0)
                Assert.StartsWith("HTTP/1.1 200", await new StreamReader(idle[^1].GetStream()).ReadLineAsync()); // from now on it is silent
        }

        _line.Http.DefaultRequestHeaders.ConnectionClose = true; // each of these is a newcomer
        for (var newcomer = 0; newcomer < 60; newcomer++)
            Assert.Equal("null", await ReadAsync("ServerStatus.json"));
        var sentAway = await Task.WhenAny(idle.Select(static visitor => new StreamReader(visitor.GetStream()).ReadToEndAsync(TestContext.Current.CancellationToken)));
        await Assert.ThrowsAsync<IOException>(() => sentAway);
        idle.ForEach(static visitor => visitor.Dispose());
    }

    [Fact]
    public async Task Who_comes_back_again_and_again_takes_few_places_from_others()
    {
        const int friends = 20;
        var (tokens, visitors) = (new List<string>(), new List<TcpClient>());
        while (tokens.Count < 250)
        {
            using var account = await _line.Http.PostAsJsonAsync(new Uri(_line.Address, "v1/accounts:signUp"), new { });
            tokens.Add($"{JsonNode.Parse(await account.Content.ReadAsStringAsync())!["idToken"]}");
        }

        await ComeAsync(tokens.Skip(friends));
        await ComeAsync(tokens.Skip(friends));
        var listeners = await ComeAsync(tokens.Take(friends), "Accept: text/event-stream\r\n");
        await ComeAsync(tokens.Skip(friends));
        _database.Publish([new("ServerStatus", "7")]);
        var haveHeard = await Task.WhenAll(listeners.ConvertAll(HearsNewsAsync));

        Assert.InRange(haveHeard.Count(static hasHeard => hasHeard), friends / 2, friends);
        visitors.ForEach(static visitor => visitor.Dispose());

        async Task<List<StreamReader>> ComeAsync(IEnumerable<string> guests, string header = "")
        {
            var answers = new List<StreamReader>();
            foreach (var token in guests)
            {
                visitors.Add(await SendAsync($"GET /ServerStatus.json?auth={token} HTTP/1.1\r\nHost: localhost\r\n{header}\r\n"));
                answers.Add(new StreamReader(visitors[^1].GetStream()));
                Assert.StartsWith("HTTP/1.1 200", await answers[^1].ReadLineAsync());
            }

            return answers;
        }

        static async Task<bool> HearsNewsAsync(StreamReader answer)
        {
            try
            {
                while (await answer.ReadLineAsync(TestContext.Current.CancellationToken) is { } line)
                {
                    if (line.Contains("\"data\":7"))
                        return true;
                }
            }
            catch (IOException)
            {
                // sent away
            }

            return false;
        }
    }

    private async Task<TcpClient> SendAsync(string text)
    {
        var visitor = new TcpClient(_line.Address.Host, _line.Address.Port);
        await visitor.GetStream().WriteAsync(Encoding.ASCII.GetBytes(text));
        return visitor;
    }

    private Task<string> ReadAsync(string path) => _line.Http.GetStringAsync(new Uri(_line.Address, path), TestContext.Current.CancellationToken);
}
