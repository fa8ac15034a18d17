/*
 * Measures how long one ordinary player waits while strangers load the same server. For each deed
 * in Deeds, the test starts a ServerProgram on an empty folder, lets one guest or a hundred repeat
 * the deed for the length of Siege, and meanwhile has Play send what a game sends. Play returns
 * the longest wait for each kind of request; these and the server's peak memory are checked once
 * all has ended. Strangers may be refused or cut off, but an error answered to the player fails
 * the test.
 */
using System.Diagnostics;
using System.Net.Http.Headers;
using System.Net.Http.Json;
using System.Net.Sockets;
using System.Text;
using System.Text.Json.Nodes;

namespace Velmoor.Server.Tests;

/// <summary>What a player feels while strangers do their worst.</summary>
public sealed class CrowdTests
{
    /// <summary>
    /// Key of a deed, and also what the test compares with to decide whether the player looks at
    /// the board.
    /// </summary>
    private const string ReadsBoards = "reads the boards";
    /// <summary>
    /// Strangers fill this board and the player reads it, so the read meets whatever they have
    /// piled up.
    /// </summary>
    private const string Board = "leaderboards/endless_dungeon:rookie/2026-10-d19:v1/entries";

    private static readonly TimeSpan Siege = TimeSpan.FromSeconds(6);

    /// <summary>
    /// The order counts: static fields are set from top to bottom, and LongestWrite is built from
    /// ManyValues. It adds blanks up to exactly 2 MiB (2,097,152 bytes), which leaves the JSON the
    /// same. LongTexts comes close to that size with 34 x 60,000 = 2,040,000 letters, while TooMuch
    /// goes far beyond it with 12 MiB in one value.
    /// </summary>
    private static readonly byte[] TooMuch = Values(1, new string('x', 12 << 20)), LongTexts = Values(34, new string('x', 60_000)), ManyValues = Values(39_000), FewValues = Values(900),
        LongestWrite = [.. ManyValues, .. Enumerable.Repeat((byte)' ', (2 << 20) - ManyValues.Length)],
        ManyRecords = Encoding.UTF8.GetBytes($"{{{string.Join(',', Enumerable.Range(0, 16_000).Select(i => $"\"MailSaves/{i}x/Claimed\":true"))}}}"),
        LongWays = LongWaysTo(39_000), ShortOfLong = LongWaysTo(9_900),
        ManyBoards = Encoding.UTF8.GetBytes($"{{{string.Join(',', Enumerable.Range(0, 16_000).Select(i => $"\"leaderboards/{i}/s/entries/me\":{{\"PlayerGuid\":\"me\",\"RankKey\":\"1\"}}"))}}}");

    /// <summary>
    /// Each function is one round, repeated by KeepDoingAsync. Where a deed needs something
    /// prepared, it does so while guest.Deeds is 0, and later rounds only repeat the costly part.
    /// The keys are the names of the test cases.
    /// </summary>
    private static readonly Dictionary<string, Func<Guest, Task>> Deeds = new()
    {
        ["does nothing"] = _ => Task.Delay(100),
        ["follows without a sign-in"] = guest => guest.FollowAsync("/ServerStatus", isSignedIn: false),
        ["hangs up on a long write"] = guest => guest.HangUpAsync("Junk", LongestWrite),
        ["writes too much"] = guest => guest.SendAsync(HttpMethod.Put, "Junk", TooMuch),
        ["writes long texts"] = guest => guest.SendAsync(HttpMethod.Put, "Junk", LongTexts),
        ["writes many values"] = guest => guest.SendAsync(HttpMethod.Put, "Junk", ManyValues),
        ["reads a full account"] = async guest =>
        {
            if (guest.Deeds == 0)
                await guest.SendAsync(HttpMethod.Put, "Junk", ManyValues);
            await guest.SendAsync(HttpMethod.Get, "");
        },
        ["deletes a full account"] = async guest =>
        {
            // Five parts of 39,000 values make 195,000 to delete. They are written anew each
            // round, as the delete takes them all.
            foreach (var part in (string[])["A", "B", "C", "D", "E"])
                await guest.SendAsync(HttpMethod.Put, part, ManyValues);
            await guest.SendAsync(HttpMethod.Delete, "");
        },
        ["reads long texts"] = async guest =>
        {
            // About 6 MB in three parts, written in the first round and read whole in every round.
            foreach (var part in guest.Deeds == 0 ? ["A", "B", "C"] : (string[])[])
                await guest.SendAsync(HttpMethod.Put, part, LongTexts);
            await guest.SendAsync(HttpMethod.Get, "");
        },
        ["writes deep down"] = guest => guest.SendAsync(HttpMethod.Patch, string.Join('/', Enumerable.Repeat($"{guest.Deeds}x", 13)), ManyValues),
        ["writes at the end of many names"] = guest => guest.SendAsync(HttpMethod.Patch, "", ShortOfLong),
        ["reads at the end of many names"] = async guest =>
        {
            if (guest.Deeds == 0)
                await guest.SendAsync(HttpMethod.Patch, "", LongWays);
            await guest.SendAsync(HttpMethod.Get, "");
        },
        ["follows without reading"] = async guest =>
        {
            // Opens the followers once and does not wait for them. Nobody reads their streams, so
            // what the server has to tell them about the writes below piles up.
            for (var i = 0; i < 20 && guest.Deeds == 0; i++)
                _ = guest.FollowAsync("Junk");
            // Few and many values in turn, so that each write really changes what is followed.
            await guest.SendAsync(HttpMethod.Put, "Junk", FewValues);
            await guest.SendAsync(HttpMethod.Put, "Junk", ManyValues);
        },
        ["makes logins"] = guest => guest.MakeLoginAsync("password"),
        ["makes logins in capitals"] = guest => guest.MakeLoginAsync("Password"),
        ["names very many boards"] = guest => guest.SendAsync(HttpMethod.Patch, "/", ManyBoards),
        ["changes very many records"] = guest => guest.SendAsync(HttpMethod.Patch, "", ManyRecords),
        ["writes what others follow"] = async guest =>
        {
            // Every follower asks for another number of entries, from 1 to 20, so no two of their
            // queries are alike.
            for (var i = 0; i < 20 && guest.Deeds == 0; i++)
                _ = guest.FollowAsync("/leaderboards/b/s/entries", $"orderBy=%22RankKey%22&limitToLast={i + 1}&");
            await guest.SendAsync(HttpMethod.Put, $"/leaderboards/b/s/entries/{guest.Id}", Encoding.UTF8.GetBytes(
                $$"""{"PlayerGuid":"{{guest.Id}}","PlayerName":"Odo",{{Run(guest.Id)}},"SeasonId":"s","BoardId":"b"}"""));
        },
        ["fills a board"] = guest => guest.SendAsync(HttpMethod.Put, $"/{Board}/{guest.Id}", LargestEntry(guest.Id)),
        [ReadsBoards] = async guest =>
        {
            // One entry of the largest size for each guest, so a hundred guests make the read of
            // all boards heavy.
            if (guest.Deeds == 0)
                await guest.SendAsync(HttpMethod.Put, $"/{Board}/{guest.Id}", LargestEntry(guest.Id));
            await guest.SendAsync(HttpMethod.Get, "/leaderboards");
        },
        ["fills an experiment"] = guest => guest.SendAsync(HttpMethod.Put, $"/experiments/exposures/{Guid.NewGuid()}/{guest.Id}", LongTexts),
    };

    /// <summary>
    /// Every deed is tried by one guest and by a hundred, as a single account and a crowd may run
    /// into different limits.
    /// </summary>
    public static TheoryData<string, int> Sieges => new(Deeds.Keys.SelectMany(deed => ((int[])[1, 100]).Select(guests => (deed, guests))));

    [Trait("Rows", "many")]
    [Theory(Explicit = true)] // it measures time: run it on a machine that does nothing else
    [MemberData(nameof(Sieges))]
    public async Task No_request_waits_a_second_for_strangers(string deed, int guests)
    {
        var folder = Directory.CreateTempSubdirectory("velmoor-crowd");
        using var http = new HttpClient { Timeout = TimeSpan.FromMinutes(1) };
        List<Task> strangers;
        Dictionary<string, TimeSpan> waits;
        long memory;
        using (var server = new ServerProgram(folder))
        {
            await server.UntilOpenAsync();
            var clock = Stopwatch.StartNew();
            strangers = [.. Enumerable.Range(0, guests).SelectMany(_ =>
            {
                var guest = new Guest(http, server.Address);
                // A single guest does the deed in 20 loops at once, which share its account and
                // its count of deeds. Each of a hundred guests has one loop.
                return Enumerable.Range(0, guests == 1 ? 20 : 1).Select(_ => Task.Run(() => KeepDoingAsync(Deeds[deed], guest, clock)));
            })];
            // Play blocks its thread. LongRunning gives it one outside the pool, so that the
            // strangers' tasks do not hold it up and spoil the measured times.
            waits = await Task.Factory.StartNew(() => Play(server.Address, clock, looksAtBoard: deed != ReadsBoards), TaskCreationOptions.LongRunning);
            // Shifting by 20 turns bytes into MiB. It has to be read while the server still runs.
            memory = server.MostMemory >> 20;
        }

        // The server has stopped, so requests still open break off and the loops end. Only then
        // can the folder go, and it goes before the checks, so that a failed one leaves nothing
        // behind.
        await Task.WhenAll(strangers);
        folder.Delete(recursive: true);
        TestContext.Current.SendDiagnosticMessage(
            $"{guests} x {deed}: {string.Join(", ", waits.Select(wait => $"{wait.Key} {wait.Value.TotalMilliseconds:0} ms"))}, {memory} MB");
        Assert.All(waits, wait => Assert.InRange(wait.Value, TimeSpan.Zero, TimeSpan.FromSeconds(1)));
        Assert.InRange(memory, 0, 1000);
    }

    private static async Task KeepDoingAsync(Func<Guest, Task> deed, Guest guest, Stopwatch clock)
    {
        // The clock is looked at between rounds only; a deed under way is not cut short. Deeds
        // rises after a round that was broken off, too.
        for (; clock.Elapsed < Siege; guest.Deeds++)
        {
            try
            {
                // Signing up may be refused in the crowd. The Id then stays empty, and the next
                // round tries again.
                if (guest.Id.Length == 0)
                    await guest.EnterAsync();
                await deed(guest);
            }
            catch (Exception line) when (line is HttpRequestException or IOException or SocketException)
            {
                // refused in the middle of it, or sent away
            }
        }
    }

    /// <summary>Does what a game does, on a thread of its own.</summary>
    /// <param name="looksAtBoard">Once. Among a hundred who all read boards, one more waits for the others.</param>
    /// <returns>The longest wait for each kind of request.</returns>
    private static Dictionary<string, TimeSpan> Play(Uri address, Stopwatch clock, bool looksAtBoard)
    {
        // A client of its own, so the player does not share connections with the strangers.
        using var http = new HttpClient { Timeout = TimeSpan.FromMinutes(1) };
        var waits = new Dictionary<string, TimeSpan>();
        var player = Send("start as a guest", HttpMethod.Post, "v1/accounts:signUp", "{}");
        var (home, sign) = ($"users/{player["localId"]}", $"auth={player["idToken"]}");
        while (clock.Elapsed < Siege)
        {
            Send("look whether it is open", HttpMethod.Get, "ServerStatus.json");
            Send("save", HttpMethod.Patch, $"{home}.json?{sign}", """{"Currency/Gold/amount":7,"PlayerSave/Player/Level":3}""");
            Send("load", HttpMethod.Get, $"{home}.json?{sign}");
            // Waits for the second half of the siege, when the strangers have had three seconds to
            // fill the board.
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
            // The time starts before the first try and ends after the answer is read, so refused
            // connections and the pauses between tries count as waiting.
            var began = clock.Elapsed;
            using var answer = SendUntilAnswered(method, path, body);
            // Only a lost connection is tried again. An answer that reports an error throws here
            // and fails the test.
            answer.EnsureSuccessStatusCode();
            var node = JsonNode.Parse(answer.Content.ReadAsStream());
            var wait = clock.Elapsed - began;
            if (wait > waits.GetValueOrDefault(what))
                waits[what] = wait;
            return node!;
        }

        // Tries until an answer comes or the siege is over; after that the exception goes on to
        // the caller.
        HttpResponseMessage SendUntilAnswered(HttpMethod method, string path, string? body)
        {
            while (true)
            {
                // Made anew for each try, because a request message can be sent only once.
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
    /// An object with the names 0x, 1x and so on, all with the same value: Values(2) gives
    /// {"0x":"","1x":""}.
    /// </summary>
    private static byte[] Values(int count, string value = "") =>
        Encoding.UTF8.GetBytes($"{{{string.Join(',', Enumerable.Range(0, count).Select(i => $"\"{i}x\":\"{value}\""))}}}");

    /// <summary>
    /// Each key is a way through 14 names, such as 0x/a/a and so on, so 39,000 small values bring
    /// 546,000 names with them.
    /// </summary>
    private static byte[] LongWaysTo(int count)
    {
        var way = string.Concat(Enumerable.Repeat("/a", 13));
        return Encoding.UTF8.GetBytes($"{{{string.Join(',', Enumerable.Range(0, count).Select(i => $"\"{i}x{way}\":1"))}}}");
    }

    /// <summary>
    /// Members without braces around them, to be set into an entry. The id at the end keeps each
    /// guest's RankKey different.
    /// </summary>
    private static string Run(string id) => $"\"EndlessRunLevel\":12,\"CompletedAtUnix\":1800000000,\"RankKey\":\"999988_1800000000_{id}\"";

    /// <summary>As much as an entry may hold.</summary>
    private static byte[] LargestEntry(string id)
    {
        const string affix = """{"Key":"cccccccccccccccccccccccccccccccccccccccccccccccccccccccccccc","RolledValue":1,"Rarity":2,"IsLocked":true}""";
        var piece = $$"""{"Affixes":[{{string.Join(',', Enumerable.Repeat(affix, 12))}}]}""";
        // 20 pieces with 12 affixes each, 240 in all. Three dollar signs make three braces mark a
        // value, so that the double braces of the JSON stay text.
        return Encoding.UTF8.GetBytes($$$"""
            {"PlayerGuid":"{{{id}}}","PlayerName":"Odo",{{{Run(id)}}},"SeasonId":"2026-10-d19:v1","BoardId":"endless_dungeon:rookie",
            "LoadoutSnapshot":{"EquippedUniques":[{{{string.Join(',', Enumerable.Repeat(piece, 20))}}}]}}
            """);
    }

    private sealed class Guest(HttpClient http, Uri address)
    {
        /// <summary>
        /// Empty until EnterAsync has signed the guest up. Node puts it at the end of every
        /// address.
        /// </summary>
        private string _sign = "";

        public string Id { get; private set; } = "";
        public int Deeds { get; set; }

        public async Task EnterAsync()
        {
            using var answer = await http.PostAsJsonAsync(new Uri(address, "v1/accounts:signUp"), new { });
            var account = JsonNode.Parse(await answer.Content.ReadAsStringAsync())!;
            (Id, _sign) = ($"{account["localId"]}", $"auth={account["idToken"]}");
        }

        /// <param name="path">In the own account, unless it begins with a slash.</param>
        public async Task SendAsync(HttpMethod method, string path, byte[]? body = null)
        {
            // Asks for a silent answer and does not look at its status: being refused is a fair
            // result for a stranger.
            using var request = new HttpRequestMessage(method, Node(path, "print=silent&"));
            if (body is not null)
                request.Content = new ByteArrayContent(body);
            using var answer = await http.SendAsync(request);
        }

        /// <summary>
        /// Returns as soon as the headers are there and leaves the stream open and unread. Without
        /// a sign-in the path is taken as it is, outside any account.
        /// </summary>
        public Task FollowAsync(string path, string query = "", bool isSignedIn = true)
        {
            var request = new HttpRequestMessage(HttpMethod.Get, isSignedIn ? Node(path, query) : new Uri(address, $"{path}.json"));
            request.Headers.Accept.Add(new MediaTypeWithQualityHeaderValue("text/event-stream"));
            return http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead);
        }

        /// <summary>Sends all, and waits for no answer.</summary>
        public async Task HangUpAsync(string path, byte[] body)
        {
            // A bare connection, because HttpClient would wait for the answer. The head announces
            // the full length and all of it is sent, then disposing the client closes the line.
            using var line = new TcpClient(address.Host, address.Port);
            var head = $"PUT {Node(path, "").PathAndQuery} HTTP/1.1\r\nHost: {address.Authority}\r\nContent-Length: {body.Length}\r\n\r\n";
            await line.GetStream().WriteAsync((byte[])[.. Encoding.ASCII.GetBytes(head), .. body]);
        }

        public async Task MakeLoginAsync(string nameOfPassword)
        {
            // A new address each time, so every call asks for another account. The caller chooses
            // how the name of the password is spelled.
            var login = new Dictionary<string, string> { ["email"] = $"{Guid.NewGuid():N}@mill.example", [nameOfPassword] = "blue door" };
            using var answer = await http.PostAsJsonAsync(new Uri(address, "v1/accounts:signUp"), login);
        }

        /// <summary>
        /// For a guest abc, "Junk" becomes /users/abc/Junk.json, and "" the whole account,
        /// /users/abc.json, once the last slash is trimmed. A query must end with &amp;, since the
        /// sign-in follows it directly.
        /// </summary>
        private Uri Node(string path, string query) =>
            new(address, (path.StartsWith('/') ? path : $"/users/{Id}/{path}".TrimEnd('/')) + $".json?{query}{_sign}");
    }
}
