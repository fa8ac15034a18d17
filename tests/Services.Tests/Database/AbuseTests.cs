/*
 * Sends requests that are too large, too deep, too many or never read to an embedded database, and
 * checks that it refuses them or still answers in time. Requests go through a Line to the handler,
 * so the tests see the status codes that a client would get. Publish puts larger fixtures in place
 * beforehand, without a player's token. WriteAsync writes below Mira's account and returns only
 * the status.
 */
using System.Net;
using System.Net.Http.Json;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Services.Accounts.Server;
using Velmoor.Services.Database;
using Velmoor.Services.Database.Server;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests.Database;

/// <summary>What a stranger can't do.</summary>
public sealed class AbuseTests : IDisposable
{
    private readonly EmbeddedStore _store = new();
    private readonly EmbeddedDatabase _database;
    private readonly EmbeddedHandler _services;

    public AbuseTests()
    {
        _database = new EmbeddedDatabase(_store, new Tokens(null), TimeProvider.System);
        _services = new EmbeddedHandler(TimeProvider.System, _database, new EmbeddedAccounts(_store, TimeProvider.System));
    }

    /// <summary>
    /// The database was built on the store, so it is disposed of first.
    /// </summary>
    public void Dispose()
    {
        _database.Dispose();
        _store.Dispose();
    }

    [Theory]
    [InlineData("FeatureFlags", HttpStatusCode.OK)] // games that run hear of a switch at once
    [InlineData("leaderboards/b/s/entries", HttpStatusCode.Unauthorized)] // each entry would be sent to all
    public async Task A_guest_may_follow_what_operators_publish(string node, HttpStatusCode status)
    {
        using var line = new Line(_services);
        using var request = new HttpRequestMessage(HttpMethod.Get, new Uri(line.Address, $"{node}.json"));
        request.Headers.Accept.ParseAdd("text/event-stream");
        // An event stream has no end to wait for. The call must return with the headers, or the
        // allowed case would hang.
        using var answer = await line.Http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, TestContext.Current.CancellationToken);

        Assert.Equal(status, answer.StatusCode);
    }

    /// <remarks>Comparing every name with every other would take minutes, with the store locked for everybody.</remarks>
    [Theory(Timeout = 60_000)]
    [InlineData("last", HttpStatusCode.RequestEntityTooLarge)]
    [InlineData("name7/below", HttpStatusCode.BadRequest)]
    public async Task An_update_with_very_many_names_holds_nobody_up(string lastName, HttpStatusCode status)
    {
        using var line = new Line(_services);
        // Both cases send 39,001 names. "name7/below" lies beneath "name7", which is in the same
        // update, and that conflict gets a status of its own. Finding it by comparing pairs would
        // take about 760 million comparisons.
        var names = Enumerable.Range(0, 39_000).Select(i => $"name{i}").Append(lastName);
        using var body = JsonContent.Create(names.ToDictionary(name => name, _ => 1));
        using var answer = await line.Http.PatchAsync(new Uri(line.Address, "x.json"), body, TestContext.Current.CancellationToken);

        Assert.Equal(status, answer.StatusCode);
    }

    /// <remarks>The rule for the one asks what is left of the others. To go through all of them for each name would take minutes.</remarks>
    [Fact(Timeout = 60_000)]
    public async Task An_update_that_deletes_very_many_values_beside_new_ones_holds_nobody_up()
    {
        const int values = 19_000;
        _database.Publish([
            new("users/mira/PlayerSave", "1"),
            new("users/mira/Session/Current", JsonSerializer.Serialize(Enumerable.Range(0, values).ToDictionary(i => $"old{i}", _ => 1))),
        ]);
        // A null in an update deletes the value at that path. With the new values this makes
        // 38,000 names in one update, half of them deletions under Current and half additions
        // under Writer.
        var update = Enumerable.Range(0, values).ToDictionary(i => $"Session/Current/old{i}", _ => (int?)null);
        for (var i = 0; i < values; i++)
            update[$"Session/Writer/new{i}"] = 1;
        using var line = new Line(_services);
        using var body = JsonContent.Create(update);
        using var answer = await line.Http.PatchAsync(new Uri(line.Address, "users/mira.json?auth=mira"), body, TestContext.Current.CancellationToken);

        Assert.Equal(HttpStatusCode.OK, answer.StatusCode);
    }

    [Fact]
    public async Task A_stream_that_nobody_reads_ends()
    {
        using var line = new Line(_services);
        var note = new RealtimeDatabase(line.Http, line.Address, new Tokens("mira"), TimeProvider.System).Root().Child("users/mira/Note");
        using var request = new HttpRequestMessage(HttpMethod.Get, $"{note.Url}.json?auth={await new Tokens("mira").GetAsync()}");
        request.Headers.Accept.ParseAdd("text/event-stream");
        using var stream = await line.Http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead);
        // Forty different notes of 50,000 characters make 2,000,000, and nobody reads the stream
        // meanwhile. Reading to the end returns at all only because the server has ended the
        // stream, and the length shows that this happened after roughly half of the notes.
        for (var i = 0; i < 40; i++)
            await note.SetValueAsync(new string((char)('0' + i), 50_000));

        Assert.InRange((await stream.Content.ReadAsByteArrayAsync()).Length, 1_000_000, 1_300_000);
    }

    [Fact]
    public async Task Who_asks_for_a_tag_can_not_make_others_wait()
    {
        _database.Publish([new("leaderboards/b", JsonSerializer.Serialize(Enumerable.Range(0, 2000)))]);
        using var line = new Line(_services);
        using var request = new HttpRequestMessage(HttpMethod.Delete, new Uri(line.Address, "leaderboards/b.json"));
        // The typed header would reject a tag without quotation marks, so it is added without
        // validation. The server has to answer that the request is bad.
        request.Headers.TryAddWithoutValidation("if-match", "x");
        using var answer = await line.Http.SendAsync(request, TestContext.Current.CancellationToken);

        Assert.Equal(HttpStatusCode.BadRequest, answer.StatusCode);
    }

    [Fact]
    public async Task An_account_is_full_one_day_and_has_room_again_for_less()
    {
        using var line = new Line(_services);
        // The "x" keeps the names from being plain numbers.
        var values = string.Join(',', Enumerable.Range(0, 39_000).Select(i => $"\"{i}x\":1"));

        // Five places hold 195,000 values, and a sixth would make 234,000. Once "b" is a single
        // number, "f" fits, with 195,001 in total. The last text repeats its names, so it carries
        // 78,000 values although only 39,000 names differ.
        foreach (var place in (string[])["a", "b", "c", "d", "e"])
            Assert.Equal(HttpStatusCode.OK, await WriteAsync(line, place, $"{{{values}}}"));
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, await WriteAsync(line, "f", $"{{{values}}}"));
        Assert.Equal(HttpStatusCode.OK, await WriteAsync(line, "b", "1"));
        Assert.Equal(HttpStatusCode.OK, await WriteAsync(line, "f", $"{{{values}}}"));
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, await WriteAsync(line, "g", $"{{{values},{values}}}"));
    }

    [Fact]
    public async Task An_account_with_too_much_text_still_takes_numbers()
    {
        // These are 130 texts of 65,000 characters, 8,450,000 together. After that the account
        // takes a number but not even a text of four letters.
        _database.Publish([new("users/mira/Letters", $"[{string.Join(',', Enumerable.Repeat($"\"{new string('x', 65_000)}\"", 130))}]")]);
        using var line = new Line(_services);

        Assert.Equal(HttpStatusCode.OK, await WriteAsync(line, "Coins", "1"));
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, await WriteAsync(line, "Name", "\"Mira\""));
    }

    [Fact]
    public async Task Names_without_end_are_neither_taken_nor_read()
    {
        using var line = new Line(_services);
        // Below(2) gives {"a":{"a":1}}. Here 60,000 values lie beneath 12 names each, their own
        // and eleven times "a", which makes 720,000 names to write out. The write is accepted, but
        // reading the whole account is refused. Fourteen levels are too deep even for a single
        // value.
        var values = string.Join(',', Enumerable.Range(0, 60_000).Select(i => $"\"{i}x\":{Below(11)}"));

        Assert.Equal(HttpStatusCode.BadRequest, await WriteAsync(line, "a", Below(14)));
        Assert.Equal(HttpStatusCode.OK, await WriteAsync(line, "a", $"{{{values}}}"));
        using var answer = await line.Http.GetAsync(new Uri(line.Address, "users/mira.json?auth=mira"), TestContext.Current.CancellationToken);
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, answer.StatusCode);

        static string Below(int names) => $"{string.Concat(Enumerable.Repeat("{\"a\":", names))}1{new string('}', names)}";
    }

    [Theory]
    [InlineData("entries.json")]
    [InlineData("entries.json?orderBy=\"RankKey\"&startAt=\"0\"&limitToFirst=32")]
    [InlineData("entries.json?orderBy=\"RankKey\"&startAt=\"0\"&limitToFirst=40")]
    public async Task A_board_that_is_read_in_parts_comes_whole(string address)
    {
        // There are 32 players, so a limit of 32 asks for exactly all of them and 40 for more than
        // there are. They share the RankKey "1", so the key alone can't tell where one part ends
        // and the next begins. The entry of "long" is far larger than the others.
        string[] players = [.. Enumerable.Range(0, 30).Select(i => $"p{i}"), "p3-b", "long"]; // "p3-b" lies before what is below "p3"
        var entries = players.ToDictionary(player => player, player => new { RankKey = "1", Hero = Enumerable.Range(0, player == "long" ? 5000 : 300) });
        var board = JsonSerializer.SerializeToNode(entries);
        _database.Publish([new("leaderboards/b/s/entries", $"{board}")]);
        using var line = new Line(_services);

        Assert.True(JsonNode.DeepEquals(board, JsonNode.Parse(await ReadAsync(address))));
        // "1 " sorts after "1", the key of all the entries, so nothing is left to return.
        Assert.Equal("{}", await ReadAsync("entries.json?orderBy=\"RankKey\"&startAt=\"1 \"&limitToFirst=32")); // behind the last part

        Task<string> ReadAsync(string address) =>
            line.Http.GetStringAsync(new Uri(line.Address, $"leaderboards/b/s/{address}"), TestContext.Current.CancellationToken);
    }

    private static async Task<HttpStatusCode> WriteAsync(Line line, string place, string json)
    {
        // The text is sent as it stands, so a test can send what a serializer would not write from
        // a dictionary, such as the same name twice.
        using var body = new StringContent(json);
        using var answer = await line.Http.PutAsync(new Uri(line.Address, $"users/mira/{place}.json?print=pretty&auth=mira"), body);
        return answer.StatusCode;
    }
}
