/*
 * Measures how long one player waits for a server that strangers keep busy. For each deed and
 * crowd size the test starts the server as a separate process, polls until it answers, and lets
 * the strangers repeat the deed until Siege has passed. Meanwhile Play sends a game's usual
 * requests on its own thread and keeps the longest wait for each kind. One wait above a second
 * fails the case. The strangers' loops, the player and the server's lifetime all take their length
 * from Siege.
 */
using System.Diagnostics;
using System.Net.Http.Headers;
using System.Net.Http.Json;
using System.Text;
using System.Text.Json.Nodes;
using Velmoor.Services.Embedded;
using Velmoor.Tests;

namespace Velmoor.Services.Tests.Database;

/// <summary>What a player feels while strangers do their worst. The server is a process of its own, as under <c>--serve</c>.</summary>
public sealed class CrowdTests
{
    private const string ReadsBoards = "reads the boards";
    private const string Board = "leaderboards/endless_dungeon:rookie/2026-10-d19:v1/entries";

    private static readonly TimeSpan Siege = TimeSpan.FromSeconds(6);

    /// <summary>
    /// Bodies are built once, so that making them costs no time during a siege. TooMuch is a single
    /// text of 12 MiB, and LongTexts holds 34 texts of 60,000 letters, about two million in all.
    /// The keys in ManyRecords and ManyBoards are paths, so one PATCH touches 16,000 separate
    /// places.
    /// </summary>
    private static readonly byte[] TooMuch = Values(1, new string('x', 12 << 20)), LongTexts = Values(34, new string('x', 60_000)), ManyValues = Values(39_000), FewValues = Values(900),
        ManyRecords = Encoding.UTF8.GetBytes($"{{{string.Join(',', Enumerable.Range(0, 16_000).Select(i => $"\"MailSaves/{i}x/Claimed\":true"))}}}"),
        ManyBoards = Encoding.UTF8.GetBytes($"{{{string.Join(',', Enumerable.Range(0, 16_000).Select(i => $"\"leaderboards/{i}/s/entries/me\":{{\"PlayerGuid\":\"me\",\"RankKey\":\"1\"}}"))}}}");

    /// <summary>
    /// Each entry is one turn, repeated by the caller until the siege ends. Preparation that
    /// belongs only to the start, such as opening streams or filling the account, is guarded by
    /// `guest.Deeds == 0`, as the count rises after each turn. The keys also name the test cases.
    /// </summary>
    private static readonly Dictionary<string, Func<Guest, Task>> Deeds = new()
    {
        ["does nothing"] = _ => Task.Delay(100),
        ["writes too much"] = guest => guest.SendAsync(HttpMethod.Put, "Junk", TooMuch),
        ["writes long texts"] = guest => guest.SendAsync(HttpMethod.Put, "Junk", LongTexts),
        ["writes many values"] = guest => guest.SendAsync(HttpMethod.Put, "Junk", ManyValues),
        ["reads a full account"] = async guest =>
        {
            if (guest.Deeds == 0)
                await guest.SendAsync(HttpMethod.Put, "Junk", ManyValues);
            await guest.SendAsync(HttpMethod.Get, "");
        },
        ["follows without reading"] = async guest =>
        {
            // Opens streams on the very node that the two writes below keep replacing, so each
            // write concerns all of them while none is being read.
            for (var i = 0; i < 20 && guest.Deeds == 0; i++)
                guest.Follow("Junk");
            await guest.SendAsync(HttpMethod.Put, "Junk", FewValues);
            await guest.SendAsync(HttpMethod.Put, "Junk", ManyValues);
        },
        ["makes logins"] = guest => guest.MakeLoginAsync("password"),
        ["makes logins in capitals"] = guest => guest.MakeLoginAsync("Password"),
        ["names very many boards"] = guest => guest.SendAsync(HttpMethod.Patch, "/", ManyBoards),
        ["changes very many records"] = guest => guest.SendAsync(HttpMethod.Patch, "", ManyRecords),
        ["writes what others follow"] = async guest =>
        {
            // Every stream of a guest has a different limit, from 1 to 20, so these are twenty
            // distinct queries on a board that all guests write to.
            for (var i = 0; i < 20 && guest.Deeds == 0; i++)
                guest.Follow("/leaderboards/b/s/entries", $"orderBy=%22RankKey%22&limitToLast={i + 1}&");
            await guest.SendAsync(HttpMethod.Put, $"/leaderboards/b/s/entries/{guest.Id}", Encoding.UTF8.GetBytes(
                $$"""{"PlayerGuid":"{{guest.Id}}","PlayerName":"Odo","RankKey":"9","SeasonId":"s","BoardId":"b","EndlessRunLevel":12}"""));
        },
        ["fills a board"] = guest => guest.SendAsync(HttpMethod.Put, $"/{Board}/{guest.Id}", LargestEntry(guest.Id)),
        [ReadsBoards] = async guest =>
        {
            if (guest.Deeds == 0)
                await guest.SendAsync(HttpMethod.Put, $"/{Board}/{guest.Id}", LargestEntry(guest.Id));
            await guest.SendAsync(HttpMethod.Get, "/leaderboards");
        },
        ["fills an experiment"] = guest => guest.SendAsync(HttpMethod.Put, $"/experiments/exposures/{Guid.NewGuid()}/{guest.Id}", LongTexts),
    };

    public static TheoryData<string, int> Sieges => new(Deeds.Keys.SelectMany(deed => ((int[])[1, 100]).Select(guests => (deed, guests))));

    [Trait("Rows", "many")]
    [Theory(Explicit = true)] // it measures time: run it on a machine that does nothing else
    [MemberData(nameof(Sieges))]
    public async Task No_request_waits_a_second_for_strangers(string deed, int guests)
    {
        var port = Random.Shared.Next(20_000, 32_000);
        var server = KilledProgram.RunAsync($"{port}", lines: 1, andThen: Siege + TimeSpan.FromSeconds(4));
        var address = new Uri($"http://127.0.0.1:{port}/");
        using var http = new HttpClient { Timeout = TimeSpan.FromMinutes(1) };
        while (!await IsOpenAsync())
            await Task.Delay(50);

        var end = Stopwatch.StartNew();
        // A crowd of one is a single Guest shared by twenty parallel loops; a crowd of a hundred
        // has one loop each. The closing ToList matters: the sequence is lazy, and without it no
        // stranger would start until the player had finished.
        var strangers = Enumerable.Range(0, guests).SelectMany(_ =>
        {
            var guest = new Guest(http, address);
            return Enumerable.Range(0, guests == 1 ? 20 : 1).Select(_ => Task.Run(async () =>
            {
                await guest.EnterAsync();
                for (; end.Elapsed < Siege; guest.Deeds++)
                    await Deeds[deed](guest);
            }));
        }).ToList();

        // Play blocks and sleeps, so it gets a thread outside the pool. On a pool thread it could
        // wait behind the strangers' work, and that delay would be counted as the server's.
        var waits = await Task.Factory.StartNew(() => Play(address, end, looksAtBoard: deed != ReadsBoards), TaskCreationOptions.LongRunning);
        TestContext.Current.SendDiagnosticMessage($"{guests} x {deed}: {string.Join(", ", waits.Select(wait => $"{wait.Key} {wait.Value.TotalMilliseconds:0} ms"))}");
        Assert.All(waits, wait => Assert.InRange(wait.Value, TimeSpan.Zero, TimeSpan.FromSeconds(1)));
        await server;
        // The continuation completes normally even when a stranger failed, for instance because
        // the server was gone. Waiting for them all keeps their requests out of the next case.
        await Task.WhenAll(strangers.Select(stranger => stranger.ContinueWith(_ => { }, TaskScheduler.Default)));

        async Task<bool> IsOpenAsync()
        {
            try
            {
                return (await http.GetAsync(new Uri(address, "ServerStatus.json"))).IsSuccessStatusCode;
            }
            catch (HttpRequestException)
            {
                return false;
            }
        }
    }

    internal static void Serve(int port)
    {
        var folder = Directory.CreateTempSubdirectory("velmoor");
        using var server = new EmbeddedServer(TimeProvider.System, folder.FullName);
        using var door = new LoopbackServer(server.Connect(TimeProvider.System), port, Console.Error.WriteLine);
        // Printed only after the server and its door are built, as the sign that the process is
        // up. The sleep below never ends, so the process has to be stopped from outside.
        Console.WriteLine("open");
        Thread.Sleep(Timeout.Infinite);
    }

    /// <summary>Does what a game does, on a thread of its own.</summary>
    /// <param name="looksAtBoard">Once. Among a hundred who all read boards, one more waits for the others.</param>
    /// <returns>The longest wait for each kind of request.</returns>
    private static Dictionary<string, TimeSpan> Play(Uri address, Stopwatch clock, bool looksAtBoard)
    {
        using var http = new HttpClient { Timeout = TimeSpan.FromMinutes(1) };
        var waits = new Dictionary<string, TimeSpan>();
        var player = Send("start as a guest", HttpMethod.Post, "v1/accounts:signUp", "{}");
        var (home, sign) = ($"users/{player["localId"]}", $"auth={player["idToken"]}");
        while (clock.Elapsed < Siege)
        {
            Send("look whether it is open", HttpMethod.Get, "ServerStatus.json");
            Send("save", HttpMethod.Patch, $"{home}.json?{sign}", """{"Currency/Gold/amount":7,"PlayerSave/Player/Level":3}""");
            Send("load", HttpMethod.Get, $"{home}.json?{sign}");
            // Waits for the second half, when the strangers have had three seconds to fill the
            // board.
            if (looksAtBoard && clock.Elapsed > Siege / 2)
            {
                looksAtBoard = false;
                Send("look at the board", HttpMethod.Get, $"{Board}.json?orderBy=%22RankKey%22&limitToFirst=50&{sign}");
            }

            Thread.Sleep(20);
        }

        return waits;

        JsonNode Send(string what, HttpMethod method, string path, string? body = null)
        {
            // The clock starts before the first attempt and stops after the answer is parsed, so
            // failed connections, the pauses between attempts and reading the body all count as
            // waiting. An error status throws and fails the test instead of passing for a quick
            // answer.
            var began = clock.Elapsed;
            using var answer = SendUntilAnswered(method, path, body);
            answer.EnsureSuccessStatusCode();
            var node = JsonNode.Parse(answer.Content.ReadAsStream());
            var wait = clock.Elapsed - began;
            if (wait > waits.GetValueOrDefault(what))
                waits[what] = wait;
            return node!;
        }

        HttpResponseMessage SendUntilAnswered(HttpMethod method, string path, string? body)
        {
            while (true)
            {
                // Made anew for each attempt, because HttpClient refuses to send the same request
                // message twice. Once the siege is over, a failed connection is no longer retried
                // and the exception reaches the test.
                using var request = new HttpRequestMessage(method, new Uri(address, path));
                if (body is not null)
                    request.Content = new StringContent(body, Encoding.UTF8, "application/json");
                try
                {
                    return http.Send(request);
                }
                catch (HttpRequestException) when (clock.Elapsed < Siege) // the line was needed for others
                {
                    Thread.Sleep(20);
                }
            }
        }
    }

    /// <summary>
    /// The x after each number keeps the keys from being whole numbers, which the database may read
    /// back as an array.
    /// </summary>
    private static byte[] Values(int count, string value = "") =>
        Encoding.UTF8.GetBytes($"{{{string.Join(',', Enumerable.Range(0, count).Select(i => $"\"{i}x\":\"{value}\""))}}}");

    /// <summary>As much as an entry may hold.</summary>
    private static byte[] LargestEntry(string id)
    {
        // Twelve affixes in each of twenty pieces make 240 copies of this text. The season and
        // board named in the entry repeat those in the path in Board, so they have to change
        // together.
        const string affix = """{"Key":"cccccccccccccccccccccccccccccccccccccccccccccccccccccccccccc","RolledValue":1,"Rarity":2,"IsLocked":true}""";
        var piece = $$"""{"Affixes":[{{string.Join(',', Enumerable.Repeat(affix, 12))}}]}""";
        return Encoding.UTF8.GetBytes($$$"""
            {"PlayerGuid":"{{{id}}}","PlayerName":"Odo","RankKey":"9","SeasonId":"2026-10-d19:v1","BoardId":"endless_dungeon:rookie","EndlessRunLevel":12,
            "LoadoutSnapshot":{"EquippedUniques":[{{{string.Join(',', Enumerable.Repeat(piece, 20))}}}]}}
            """);
    }

    private sealed class Guest(HttpClient http, Uri address)
    {
        private string _sign = "";

        public string Id { get; private set; } = "";
        /// <summary>
        /// Counts finished turns, but the deeds only ask whether it is still zero.
        /// </summary>
        public int Deeds { get; set; }

        /// <summary>
        /// Has to finish before any other call that builds an address with Node, since Id and the
        /// signature are blank until then.
        /// </summary>
        public async Task EnterAsync()
        {
            using var answer = await http.PostAsJsonAsync(new Uri(address, "v1/accounts:signUp"), new { });
            var account = JsonNode.Parse(await answer.Content.ReadAsStringAsync())!;
            (Id, _sign) = ($"{account["localId"]}", $"auth={account["idToken"]}");
        }

        /// <param name="path">In the own account, unless it begins with a slash.</param>
        public async Task SendAsync(HttpMethod method, string path, byte[]? body = null)
        {
            using var request = new HttpRequestMessage(method, Node(path, "print=silent&"));
            if (body is not null)
                request.Content = new ByteArrayContent(body);
            // The status is not looked at, because a refusal is an expected result here. A broken
            // connection is swallowed too, so that the loop goes on to its next turn; other
            // exceptions end that stranger's loop.
            try
            {
                using var answer = await http.SendAsync(request);
            }
            catch (HttpRequestException)
            {
                // refused in the middle of the body
            }
        }

        /// <summary>
        /// Returns at once and drops the task. With ResponseHeadersRead the call completes at the
        /// headers, and as nobody reads the body, whatever the server sends has to pile up along
        /// the way.
        /// </summary>
        public void Follow(string path, string query = "")
        {
            var request = new HttpRequestMessage(HttpMethod.Get, Node(path, query));
            request.Headers.Accept.Add(new MediaTypeWithQualityHeaderValue("text/event-stream"));
            _ = http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead);
        }

        public async Task MakeLoginAsync(string nameOfPassword)
        {
            var login = new Dictionary<string, string> { ["email"] = $"{Guid.NewGuid():N}@mill.example", [nameOfPassword] = "blue door" };
            using var answer = await http.PostAsJsonAsync(new Uri(address, "v1/accounts:signUp"), login);
        }

        /// <summary>
        /// The signature follows the query directly, so a query that isn't empty must end in an
        /// ampersand. An empty path means the whole account: the trailing slash is trimmed before
        /// .json is added, giving /users/ID.json.
        /// </summary>
        private Uri Node(string path, string query) =>
            new(address, (path.StartsWith('/') ? path : $"/users/{Id}/{path}".TrimEnd('/')) + $".json?{query}{_sign}");
    }
}
