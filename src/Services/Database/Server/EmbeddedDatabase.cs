using System.Net;
using System.Net.Http.Headers;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Velmoor.Services.Database.Server.Rules;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Database.Server;

/// <summary>The realtime database, answered inside the process and under the same rules as a hosted one.</summary>
public sealed class EmbeddedDatabase : IEmbeddedService, IDisposable
{
    /// <summary>Values that take more than ten milliseconds. An account that has walked the whole road has 8,000.</summary>
    public const int TooManyToWaitFor = 10_000;

    private const int BytesOfValue = 100; // of long texts, that much takes as long as a value

    private const string NoTag = "null_etag";
    private const string NoMatch = "{}";

    /// <summary>Each change reads all of a node again for those who follow it, and for <c>if-match</c>. So that must be little.</summary>
    private static readonly DataSize MostAtEachChange = new(1000, 64 << 10);

    private static readonly Lazy<AccessRules> OwnRules = new(ReadOwnRules);
    private static readonly MediaTypeHeaderValue JsonType = new("application/json", "utf-8");
    private static readonly CacheControlHeaderValue NoCache = new() { NoCache = true };

    private readonly EmbeddedStore _store;
    private readonly ITokenReader _tokens;
    private readonly TimeProvider _time;
    private readonly AccessRules _rules;
    private readonly EventFeeds _feeds;
    private readonly AccountSizes _sizes;
    private readonly SharedWrites _sharedWrites;
    private readonly SharedReads _sharedReads;

    /// <param name="rules">The text of another rules file than the game's own.</param>
    public EmbeddedDatabase(EmbeddedStore store, ITokenReader tokens, TimeProvider time, string? rules = null)
    {
        _store = store;
        _tokens = tokens;
        _time = time;
        _rules = rules is null ? OwnRules.Value : AccessRules.Parse(rules);
        _sizes = new AccountSizes(time);
        _sharedWrites = new SharedWrites(time);
        _sharedReads = new SharedReads(store);
        _feeds = new EventFeeds(time, request => store.Read(data => Load(request, new StoredData(data))));
        foreach (var table in StoredData.Tables)
            store.Require(table);
    }

    public void Dispose() => _feeds.Dispose();

    public bool Answers(string path) => DatabaseRequest.IsOne(path);

    /// <summary>Whether others get at the store while a node is read. The parts of an account belong together.</summary>
    internal static bool ComesInParts(string path) => !DataPath.Covers("users", path);

    /// <summary>How many values, or names on the way to them, or as much text, a request brings.</summary>
    public static int CountValues(byte[] body)
    {
        var (values, names) = (body.AsSpan().Count((byte)','), body.AsSpan().CountAny("/{["u8)); // one comma stands between any two values
        return Math.Max(Math.Max(values, names), body.Length / BytesOfValue);
    }

    /// <summary>
    /// How many values a request reads, writes, replaces or deletes. It looks no further once they are <see cref="TooManyToWaitFor"/>.
    /// </summary>
    internal int Measure(HttpRequestMessage message, byte[] body)
    {
        var values = CountValues(body);
        if (values >= TooManyToWaitFor || !Answers(message.RequestUri!.AbsolutePath))
            return values;

        var path = DatabaseRequest.PathOf(message.RequestUri);
        var places = message.Method == HttpMethod.Patch ? IncomingData.ReadNames(body).ConvertAll(name => DataPath.Join(path, name)) : [path];
        return _store.Read(store =>
        {
            var data = new StoredData(store);
            for (var i = 0; i < places.Count && values < TooManyToWaitFor; i++)
            {
                var size = data.Measure(places[i], TooManyToWaitFor);
                values += Math.Max(size.Values, (int)(size.Bytes / BytesOfValue));
            }

            return values;
        });
    }

    public HttpResponseMessage Answer(HttpRequestMessage message, byte[] body)
    {
        try
        {
            var request = new DatabaseRequest(message);
            return message.Method.Method switch
            {
                "GET" when request.WantsStream => Listen(request),
                "GET" => Read(request),
                "PUT" or "POST" or "PATCH" or "DELETE" => Write(request, message.Method.Method, body),
                _ => new HttpResponseMessage(HttpStatusCode.MethodNotAllowed),
            };
        }
        catch (RefusalException refusal)
        {
            return Json(new JsonObject { ["error"] = refusal.Message }.ToJsonString(), refusal.Status);
        }
    }

    /// <summary>Replaces nodes by JSON texts, as an operator does: past the rules.</summary>
    /// <returns>The paths of those that were different before.</returns>
    public IReadOnlyList<string> Publish(IEnumerable<KeyValuePair<string, string>> nodes)
    {
        var changes = _store.Write(store =>
        {
            var data = new StoredData(store);
            var incoming = new IncomingData(data, Now());
            var changes = nodes.Select(node => incoming.Read(node.Key, Encoding.UTF8.GetBytes(node.Value)))
                .Where(change => DataJson.Write(change.Value) != DataJson.Write(data.Load(change.Path)))
                .ToList();
            foreach (var change in changes)
                data.Replace(change.Path, change.Value);
            return changes;
        });
        _feeds.Refresh(changes);
        return changes.ConvertAll(change => change.Path);
    }

    /// <summary>Breaks the line to everybody who listens, in the middle of an event.</summary>
    public void CutStreams() => _feeds.Cut();

    private static AccessRules ReadOwnRules()
    {
        using var file = typeof(EmbeddedDatabase).Assembly.GetManifestResourceStream("database-rules.json")!;
        return AccessRules.Parse(new StreamReader(file).ReadToEnd());
    }

    private HttpResponseMessage Listen(DatabaseRequest request)
    {
        var content = new StreamContent(_feeds.Open(request));
        content.Headers.ContentType = new MediaTypeHeaderValue("text/event-stream");
        return new HttpResponseMessage { Content = content };
    }

    private HttpResponseMessage Read(DatabaseRequest request)
    {
        var value = ComesInParts(request.Path) ? LoadShared(request) : _store.Read(data => Load(request, new StoredData(data)));
        var tag = request.WantsTag || request.KnowsTag is not null ? Tag(value) : null;
        if (tag is not null && tag == request.KnowsTag)
            return Json("", HttpStatusCode.NotModified, tag);
        return Json(request.IsPretty ? JsonNode.Parse(value)?.ToString() ?? value : value, tag: tag);
    }

    private HttpResponseMessage Write(DatabaseRequest request, string method, byte[] body)
    {
        if (request.NeedsTag is not null && (method is "POST" or "PATCH" || request.IsSilent))
            throw RefusalException.Bad("if-match is only for PUT and DELETE, and not together with print=silent");

        IReadOnlyList<Change> changes = [];
        var answer = _store.Write(store =>
        {
            var data = new StoredData(store);
            if (request.NeedsTag is not null && !IsLittle(request.Path, data))
                throw RefusalException.Bad("The node is too large for if-match");
            if (request.NeedsTag is { } needed && Load(request, data) is var current && Tag(current) != needed)
                return Json(current, HttpStatusCode.PreconditionFailed, Tag(current));

            var now = Now();
            var incoming = new IncomingData(data, now);
            changes = method switch
            {
                "PUT" => [incoming.Read(request.Path, body)],
                "POST" => [incoming.Read(DataPath.Join(request.Path, PushKeys.Next(now)), body)],
                "PATCH" => incoming.ReadMany(request.Path, body),
                _ => [new Change(request.Path, null)],
            };
            var uid = Uid(request);
            _sharedWrites.Check(changes, uid ?? "");
            if (!_rules.MayWrite(changes, new RuleScope(uid, now, data, new ChangedData(data, changes))))
                throw RefusalException.Denied();
            _sizes.Check(changes, data);

            foreach (var change in changes)
                data.Replace(change.Path, change.Value);
            foreach (var flag in LongBoards.FindFlagsToSet(changes, data))
                data.Replace(flag.Path, flag.Value);
            return request.IsSilent ? new HttpResponseMessage(HttpStatusCode.NoContent) : Json(method switch
            {
                "POST" => new JsonObject { ["name"] = DataPath.LastKey(changes[0].Path) }.ToJsonString(),
                "PATCH" => Nest(request.Path, changes),
                _ => DataJson.Write(changes[0].Value),
            });
        });
        _feeds.Refresh(changes);
        return answer;
    }

    private static bool IsLittle(string path, StoredData data) => data.Measure(path, MostAtEachChange.Values).IsWithin(MostAtEachChange);

    /// <summary>The JSON text of what a request may read.</summary>
    private string Load(DatabaseRequest request, StoredData data)
    {
        CheckMayRead(request, data);
        return Select(request, data.Load(request.Path));
    }

    private string LoadShared(DatabaseRequest request)
    {
        var first = _store.Read(store =>
        {
            var data = new StoredData(store);
            CheckMayRead(request, data);
            return request.Query is { } query ? data.FindFirst(request.Path, query) : null;
        });
        return first is { Count: 0 } ? NoMatch
            : Select(request, first is null ? _sharedReads.Load(request.Path) : _sharedReads.LoadEntries(request.Path, first));
    }

    private void CheckMayRead(DatabaseRequest request, StoredData data)
    {
        var uid = Uid(request);
        var scope = new RuleScope(uid, Now(), data, data);
        if (uid is null && request.IsFromVisitor && DataPath.Covers("leaderboards", request.Path))
            throw RefusalException.Denied(); // they take long to read, and without a sign-in everybody would be a new visitor each time
        if (!_rules.MayRead(request.Path, scope) || (request.WantsStream && !MayBeFollowed(request.Path, uid)))
            throw RefusalException.Denied();
        if (request.WantsStream && !IsLittle(request.Path, data))
            throw RefusalException.Bad("The node is too large to be followed");
        if (request.Query?.Index is { } index && !_rules.HasIndex(request.Path, index, scope))
            throw RefusalException.Bad($"Index not defined, add \".indexOn\": \"{index}\", for path \"/{request.Path}\", to the rules");
    }

    /// <summary>Each change is sent to everybody who follows the node. So nobody may follow what other players can write.</summary>
    private static bool MayBeFollowed(string path, string? uid) =>
        (uid is not null && DataPath.Covers($"users/{uid}", path)) || OperatorNodes.Names.Any(published => DataPath.Covers(published, path));

    private static string Select(DatabaseRequest request, DataNode? node)
    {
        if (request.IsShallow && node is { Leaf: null })
            node = DataNode.Of(node.Children.Select(child => KeyValuePair.Create(child.Key, new DataNode(true))));
        if (request.Query is null || node is null)
            return DataJson.Write(node);
        return request.Query.Select(node) is { } found ? DataJson.Write(found) : NoMatch;
    }

    /// <summary>An unusable token counts as none, so that public nodes stay readable. One that ran out is told apart.</summary>
    private string? Uid(DatabaseRequest request)
    {
        if (request.Token is null)
            return null;
        var holder = _tokens.Read(request.Token);
        return holder.HasExpired ? throw RefusalException.Expired() : holder.Uid;
    }

    private long Now() => _time.GetUtcNow().ToUnixTimeMilliseconds();

    private static string Tag(string json) =>
        json == "null" ? NoTag : Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(json)));

    /// <summary>The answer to a PATCH: its entries as one nested object, deleted ones as null.</summary>
    private static string Nest(string path, IReadOnlyList<Change> changes)
    {
        var answer = new JsonObject();
        foreach (var change in changes)
        {
            var keys = DataPath.From(path, change.Path).Split('/');
            var parent = answer;
            foreach (var key in keys[..^1])
                parent = (JsonObject)(parent[key] ??= new JsonObject());
            parent[keys[^1]] = JsonNode.Parse(DataJson.Write(change.Value));
        }

        return answer.ToJsonString();
    }

    private static HttpResponseMessage Json(string text, HttpStatusCode status = HttpStatusCode.OK, string? tag = null)
    {
        var content = new ByteArrayContent(Encoding.UTF8.GetBytes(text));
        content.Headers.ContentType = JsonType;
        var answer = new HttpResponseMessage(status) { Content = content };
        answer.Headers.CacheControl = NoCache;
        if (tag is not null)
            answer.Headers.TryAddWithoutValidation("ETag", tag);
        return answer;
    }
}
