/*
 * Runs an embedded server in this process and checks over HTTP what the database and account
 * clients get back from it. Accounts and database share one store, a handler joins them, and Line
 * supplies the HTTP client and address for all requests. Tests mostly write through `_open`, a
 * node anyone may read and write, and compare what they read afterwards. SendAsync bypasses the
 * database client with plain requests, to act as a rival writer, to handle tags and to send
 * malformed input.
 */
using System.Text;
using System.Text.Json.Nodes;
using Velmoor.Services.Accounts;
using Velmoor.Services.Accounts.Server;
using Velmoor.Services.Database;
using Velmoor.Services.Database.Server;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests.Database;

/// <summary>What every end of the database protocol must do, through the game's own client.</summary>
public sealed class ContractTests : IDisposable
{
    private const string Rules = """
        { "rules": {
          "open": { ".read": true, ".write": true, "ranked": { ".indexOn": ["Score"] } },
          "users": { ".read": true, ".write": true }
        } }
        """;

    private readonly EmbeddedStore _store = new();
    private readonly EmbeddedDatabase _embedded;
    private readonly Line _line;
    private readonly RealtimeDatabase _database;
    private readonly DatabaseReference _open;

    public ContractTests()
    {
        _embedded = new EmbeddedDatabase(_store, new Tokens(null), TimeProvider.System, Rules);
        var accounts = new EmbeddedAccounts(_store, TimeProvider.System) { PasswordRounds = 10 };
        _line = new Line(new EmbeddedHandler(TimeProvider.System, accounts, _embedded));
        _database = new RealtimeDatabase(_line.Http, _line.Address, new Tokens(null), TimeProvider.System);
        _open = _database.Root().Child("open");
    }

    /// <summary>
    /// Goes in the reverse of the order of construction: requests stop before the database that
    /// answers them, and the store they all rest on closes last.
    /// </summary>
    public void Dispose()
    {
        _line.Dispose();
        _embedded.Dispose();
        _store.Dispose();
    }

    /// <summary>
    /// Each row is written raw and read back as text. Whole-number keys read as an array if enough
    /// places are filled: 0 and 3 fill two of four and give nulls between, but 0 and 9 fill two of
    /// ten and stay an object. Empty objects, empty arrays and nulls leave no trace, so x, y and z
    /// vanish. The largest long keeps its digits, and a number beyond a double's range comes back
    /// as the text -Infinity.
    /// </summary>
    [Theory]
    [InlineData("""{"0":"a","3":"d","x":{},"y":[],"z":null}""", """["a",null,null,"d"]""")]
    [InlineData("""{"1":{"a":1}}""", """[null,{"a":1}]""")]
    [InlineData("""{"0":1,"9":2}""", """{"0":1,"9":2}""")]
    [InlineData("{}", "null")]
    [InlineData("\"\"", "\"\"")]
    [InlineData("9223372036854775807", "9223372036854775807")]
    [InlineData("1e7", "10000000")]
    [InlineData("""{"a":0.1,"b":-1e999,"c":"\u0000 Ä \"","d":false}""", """{"a":0.1,"b":"-Infinity","c":"\u0000 Ä \"","d":false}""")]
    public async Task A_value_reads_as_the_contract_says(string written, string read)
    {
        await _open.Child("node").SetRawJsonAsync(written);

        Assert.Equal(read, (await _open.Child("node").ReadAsync()).RawJson);
    }

    [Fact]
    public async Task An_update_replaces_what_it_names_and_keeps_the_rest()
    {
        // The key text-2 begins like text and sorts before text/below, since a hyphen precedes a
        // slash. Finding descendants by prefix or range must not take it for a child of text.
        await _open.SetRawJsonAsync("""{"a":{"a":1,"b":{"old":1}},"c":3,"text":"x","text-2":"y"}""");

        await _open.UpdateAsync(new Dictionary<string, object?> { ["a/b"] = 1, ["c"] = null, ["text/below"] = true });
        // Names a/b twice, once through its parent, so the outcome would depend on order. The
        // refusal must leave nothing written: the read below still finds a/b at 1, not 2.
        var refusal = await Assert.ThrowsAsync<DatabaseException>(() =>
            _open.UpdateAsync(new Dictionary<string, object?> { ["a"] = 1, ["a/b"] = 2 }));

        Assert.Equal(DatabaseError.OperationFailed, refusal.Error);
        Assert.Equal("""{"a":{"a":1,"b":1},"text":{"below":true},"text-2":"y"}""", (await _open.ReadAsync()).RawJson);
        Assert.Equal("""{"below":true}""", (await _open.Child("text").ReadAsync()).RawJson);
    }

    [Fact]
    public async Task A_long_text_goes_with_its_place()
    {
        var (first, second) = (new string('ä', 400), new string('b', 10_000));
        await _open.SetValueAsync(new Dictionary<string, object> { ["a"] = first, ["b"] = first, ["c"] = "short" });
        await _open.UpdateAsync(new Dictionary<string, object?> { ["a"] = second, ["b"] = null, ["c"] = first });

        Assert.Equal(new Dictionary<string, object?> { ["a"] = second, ["c"] = first }, (await _open.ReadAsync()).Value);
        Assert.Equal(second, (await _open.Child("a").ReadAsync()).Value);
        await _open.SetValueAsync(null);
        // Looks past the protocol into the table itself, because a row left behind by a replaced
        // or removed text would show up in no read.
        Assert.Equal(0L, _store.Read(static store => store.Find("select count(*) from long_texts")));
    }

    [Fact]
    public async Task The_server_adds_and_tells_the_time()
    {
        await _open.SetRawJsonAsync("""{"number":7,"text":"old","many":9007199254740993,"most":9223372036854775807}""");

        // On a missing value or a text the increment counts from zero and gives 5. The number in
        // many is 2^53 + 1, which a double can't hold, so its exact sum needs whole-number
        // arithmetic. The largest long plus 5 would overflow, and a double is expected there
        // instead of a wrapped negative number.
        var five = ServerValue.Increment(5);
        await _open.UpdateAsync(new Dictionary<string, object?>
        {
            ["nothing"] = five,
            ["number"] = five,
            ["text"] = five,
            ["many"] = five,
            ["most"] = five,
            ["times"] = new[] { ServerValue.Timestamp, ServerValue.Timestamp },
        });

        var after = await _open.ReadAsync();
        Assert.Equal([5L, 12L, 5L, 9007199254740998L, 9.223372036854775807e18], ((string[])["nothing", "number", "text", "many", "most"]).Select(key => after.Child(key).Value));
        Assert.Equal(after.Child("times/0").Value, after.Child("times/1").Value);
        Assert.InRange((long)after.Child("times/0").Value!, DateTimeOffset.UtcNow.AddMinutes(-1).ToUnixTimeMilliseconds(), long.MaxValue);
        Assert.InRange(await _open.ReadServerTimeOffsetAsync(), TimeSpan.FromSeconds(-1), TimeSpan.FromSeconds(1));
    }

    [Fact]
    public async Task A_conditional_write_needs_the_current_tag()
    {
        // The tag null_etag matches only an empty node, so the second PUT meets the stored 1 and
        // gets 412. That refusal brings the current value and its tag, enough for the third PUT to
        // succeed without a separate read.
        var (first, _, _) = await SendAsync("PUT", "open/node", "1", "null_etag");
        var (second, value, tag) = await SendAsync("PUT", "open/node", "2", "null_etag");
        var (third, _, _) = await SendAsync("PUT", "open/node", "2", tag);

        Assert.Equal((200, 412, "1", 200), (first, second, value, third));
    }

    [Fact]
    public async Task A_transaction_runs_again_when_somebody_else_was_faster()
    {
        var node = _open.Child("node");
        await node.SetValueAsync(1);
        var seen = new List<object?>();

        // The first run sees 1, but 10 is stored before it returns, so its result of 2 must be
        // dropped. The second run sees 10 and commits 11.
        var committed = await node.TransactAsync(current =>
        {
            seen.Add(current.Value);
            // Only on the first run, or every attempt would be overtaken. It blocks because the
            // rival write has to be finished before the commit is tried.
            if (seen.Count == 1)
                SendAsync("PUT", "open/node", "10").Wait(TestContext.Current.CancellationToken);
            return Transaction.Commit((long)current.Value! + 1);
        });
        var aborted = await node.TransactAsync(_ => Transaction.Abort);

        Assert.Equal([1L, 10L], seen);
        Assert.Equal((true, false, 11L), (committed, aborted, (await node.ReadAsync()).Value));
    }

    [Fact]
    public async Task Children_are_found_by_their_values()
    {
        var ranked = _open.Child("ranked");
        await ranked.SetRawJsonAsync("""{"none":{"x":1},"yes":{"Score":true},"three":{"Score":3},"twenty":{"Score":20},"text":{"Score":"x"}}""");

        // Values rank as missing, false, true, numbers, then text, and ranges and limits follow
        // that ranking. From 3 upwards that finds 3, 20 and "x". The matches then come back in key
        // order, so text stands before three although its value ranks last.
        Assert.Equal(["text", "three", "twenty"], await FindAsync(ranked, new("Score") { StartAt = 3 }));
        Assert.Equal(["text"], await FindAsync(ranked, new("Score") { LimitToLast = 1 }));
        Assert.Equal(["three", "yes"], await FindAsync(ranked, new("Score") { StartAt = false, LimitToFirst = 2 }));
        Assert.Equal(["twenty"], await FindAsync(ranked, new("Score") { EqualTo = 20 }));
        Assert.Equal(["none", "yes"], await FindAsync(ranked, new("Score") { EndAt = true }));
        var refusal = await Assert.ThrowsAsync<DatabaseException>(() => _open.ReadAsync(new("Score") { LimitToFirst = 1 }));
        Assert.Contains(".indexOn", refusal.Message);
    }

    [Fact]
    public async Task Keys_have_one_order()
    {
        string[] order = ["-1", "01", "2", "10", "2147483648", "B", "a"];
        // Written in reverse, so that insertion order can't pass for the right one. Numeric keys
        // go by value, 2 before 10, and B comes before a. Each limit must cut the same sequence
        // that a plain read gives.
        await _open.SetRawJsonAsync(new JsonObject(order.Reverse().Select(key => KeyValuePair.Create(key, (JsonNode?)key))).ToJsonString());

        Assert.Equal(order, (await _open.ReadAsync()).Children.Select(child => child.Key));
        for (var first = 1; first <= order.Length; first++)
            Assert.Equal(order[..first], await FindAsync(_open, new("$key") { LimitToFirst = first }));
    }

    [Fact]
    public async Task A_listener_sees_every_change()
    {
        // Each notice carries the whole value of node, whether the write was below it or on its
        // parent. Awaiting one notice before the next write keeps two changes from merging.
        var heard = System.Threading.Channels.Channel.CreateUnbounded<string>();
        const string home = "users/mira"; // of what players can write nothing else can be followed
        var node = new RealtimeDatabase(_line.Http, _line.Address, new Tokens("mira"), TimeProvider.System).Root().Child($"{home}/node");
        await node.SetRawJsonAsync("""{"a":1}""");
        using var listening = node.Listen(now => heard.Writer.TryWrite(now.RawJson));
        Assert.Equal("""{"a":1}""", await heard.Reader.ReadAsync(TestContext.Current.CancellationToken));

        await SendAsync("PUT", $"{home}/node/b/c", "2");
        Assert.Equal("""{"a":1,"b":{"c":2}}""", await heard.Reader.ReadAsync(TestContext.Current.CancellationToken));
        await SendAsync("PATCH", home, """{"node/a":null,"other":1}""");
        Assert.Equal("""{"b":{"c":2}}""", await heard.Reader.ReadAsync(TestContext.Current.CancellationToken));
        // Must cause no notice. If it did, that notice would be in the channel ahead of the
        // deletion's, and the next read would get it instead of null.
        await SendAsync("PUT", $"{home}/other", "2"); // elsewhere
        await SendAsync("DELETE", home);
        Assert.Equal("null", await heard.Reader.ReadAsync(TestContext.Current.CancellationToken));
    }

    [Fact]
    public async Task Names_may_hold_any_letter()
    {
        // A raw body with a dot in a key is refused, as another test here shows, so the client has
        // to send such names in a different form and restore them on reading. Surplus slashes in a
        // path drop out.
        const string name = "50% off. $[a]#";
        await _open.Child($"//{name}/").SetValueAsync("x");
        await _open.UpdateAsync(new Dictionary<string, object?> { [$"{name}2/deep"] = "y" });

        Assert.Equal([name, $"{name}2"], (await _open.ReadAsync()).Children.Select(child => child.Key));
        Assert.Equal("x", (await _open.Child(name).ReadAsync()).Value);
        Assert.Equal("y", (await _open.ReadAsync()).Child($"{name}2/deep").Value);
    }

    [Theory]
    [InlineData("PUT", "open", "{broken", "couldn't parse JSON")]
    [InlineData("PUT", "open", "1 2", "couldn't parse JSON")]
    [InlineData("PUT", "open", "", "No data supplied.")]
    [InlineData("PUT", "open", """{"a.b":1}""", "can't contain")]
    [InlineData("PUT", "open", """{"a":{".sv":"unknown"}}""", "unknown server value")]
    [InlineData("PATCH", "open", "[1]", "couldn't parse JSON object")]
    [InlineData("GET", ".info/serverTimeOffset", null, "can't contain")]
    [InlineData("GET", "open", null, "orderBy must be defined", "limitToFirst=1")]
    [InlineData("GET", "open", null, "positive integer", "orderBy=\"$key\"&limitToFirst=0")]
    public async Task Nonsense_is_refused_with_a_reason(string method, string path, string? body, string reason, string options = "")
    {
        var (status, text, _) = await SendAsync(method, path, body, options: options);

        Assert.Equal(400, status);
        Assert.Contains(reason, (string)JsonNode.Parse(text)!["error"]!);
    }

    [Fact]
    public async Task An_account_has_one_id_from_guest_to_deletion()
    {
        var (phone, tablet) = (NewDevice(), NewDevice());
        var guest = await phone.SignInAsGuestAsync();
        var linked = await phone.SignUpAsync("mira@mill.example", "blue door");
        var refusal = await Assert.ThrowsAsync<AccountException>(() => tablet.SignInAsync("mira@mill.example", "red door"));
        var signedIn = await tablet.SignInAsync("mira@mill.example", "blue door");
        Assert.Equal((guest.Id, guest.Id, AccountError.WrongPassword), (linked.Id, signedIn.Id, refusal.Error));

        // Hands back the client's current token as a refused one, so that it must obtain another.
        // That works while the account exists and has to end in null once the tablet has deleted
        // it.
        Assert.NotNull(await phone.GetAsync(refused: await phone.GetAsync()));
        await tablet.DeleteAsync();
        Assert.Null(await phone.GetAsync(refused: await phone.GetAsync()));

        AccountClient NewDevice() => new(
            _line.Http, new AccountAddresses(_line.Address, _line.Address, "", IsHosted: false), TimeProvider.System, sessionFile: null, _ => { });
    }

    private static async Task<string[]> FindAsync(DatabaseReference node, DatabaseQuery query) =>
        [.. (await node.ReadAsync(query)).Children.Select(child => child.Key)];

    /// <summary>Another program that speaks the protocol.</summary>
    private async Task<(int Status, string Body, string? Tag)> SendAsync(
        string method, string path, string? body = null, string? tag = null, string options = "")
    {
        using var request = new HttpRequestMessage(new HttpMethod(method), $"{_line.Address}{path}.json?{options}");
        if (body is not null)
            request.Content = new StringContent(body, Encoding.UTF8);
        // Skips validation because null_etag lacks the quotes that the checked header requires.
        // The answer's ETag is likewise read as raw text, so it can be sent back unchanged.
        if (tag is not null)
            request.Headers.TryAddWithoutValidation("if-match", tag);
        using var answer = await _line.Http.SendAsync(request);
        return ((int)answer.StatusCode, await answer.Content.ReadAsStringAsync(), answer.Headers.TryGetValues("ETag", out var tags) ? tags.First() : null);
    }
}
