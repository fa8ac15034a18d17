using System.Net.Sockets;
using System.Text;
using Velmoor.Services.Database;
using Velmoor.Services.Database.Server;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests.Database;

/// <summary>What a stranger at the open port can't do.</summary>
public sealed class AbuseTests : IDisposable
{
    private readonly EmbeddedStore _store = new();
    private readonly EmbeddedHandler _services;

    public AbuseTests() => _services = new EmbeddedHandler(TimeProvider.System, new EmbeddedDatabase(_store, new Tokens(null), TimeProvider.System));

    public void Dispose() => _store.Dispose();

    [Theory]
    [InlineData("GET /ServerStatus.json", "", 200)]
    [InlineData("GET /ServerStatus.json", "Origin: http://page.example\r\n", 403)]
    [InlineData("PUT /x.json", "Content-Length: 300000000\r\n", 413)]
    [InlineData("GET /leaderboards.json?orderBy=%22%5Cud800%22", "", 400)]
    [InlineData("GET //[/.json", "", 400)]
    public async Task A_bad_request_is_refused(string request, string header, int status)
    {
        using var line = new Line(_services, overPort: true);
        using var visitor = new TcpClient(line.Address.Host, line.Address.Port);
        await visitor.GetStream().WriteAsync(Encoding.ASCII.GetBytes($"{request} HTTP/1.1\r\nHost: {line.Address.Authority}\r\n{header}\r\n"));

        Assert.StartsWith($"HTTP/1.1 {status}", await new StreamReader(visitor.GetStream()).ReadLineAsync());
    }

    [Fact]
    public async Task A_stream_that_nobody_reads_ends()
    {
        using var line = new Line(_services, overPort: false);
        var note = new RealtimeDatabase(line.Http, line.Address, new Tokens("mira"), TimeProvider.System).Root().Child("users/mira/Note");
        using var request = new HttpRequestMessage(HttpMethod.Get, $"{note.Url}.json?auth={await new Tokens("mira").GetAsync()}");
        request.Headers.Accept.ParseAdd("text/event-stream");
        using var stream = await line.Http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead);
        for (var i = 0; i < 20; i++)
            await note.SetValueAsync(new string((char)('a' + i), 200_000));

        Assert.InRange((await stream.Content.ReadAsByteArrayAsync()).Length, 1_000_000, 1_300_000);
    }
}
