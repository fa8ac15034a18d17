using System.Net;
using Velmoor.Services.Database;
using Velmoor.Services.Database.Server;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests.Database;

/// <summary>Whatever breaks, nothing that was confirmed is lost, and all on the thread of a game with a stepped clock.</summary>
public sealed class FaultTests : IDisposable
{
    private readonly GameThread _game = new();
    private readonly List<string> _told = [];
    private readonly EmbeddedStore _store;
    private readonly EmbeddedDatabase _server;
    private readonly EmbeddedHandler _line;
    private readonly DatabaseReference _account;

    public FaultTests()
    {
        _store = new EmbeddedStore(report: _told.Add, time: _game.Clock);
        _server = new EmbeddedDatabase(_store, new Tokens(null), _game.Clock);
        _line = new EmbeddedHandler(_game.Clock, _server);
        _account = Play();
    }

    public void Dispose()
    {
        _game.Dispose();
        _server.Dispose();
        _store.Dispose();
    }

    [Fact]
    public void Writes_wait_for_the_network_and_keep_their_order()
    {
        _line.Faults.IsOffline = true;
        Task[] writes =
        [
            _account.Child("Gold").SetValueAsync(1),
            _account.Child("Gold").RemoveAsync(),
            _account.Child("Gold").SetValueAsync(2),
            _account.UpdateAsync(new Dictionary<string, object?> { ["Gold"] = ServerValue.Increment(5) }),
        ];
        var read = _account.Child("Gold").ReadAsync();
        _game.Run(20);
        Assert.DoesNotContain(writes, write => write.IsCompleted);
        Assert.False(read.IsCompleted);

        _line.Faults.IsOffline = false;
        _game.Await(Task.WhenAll(writes));

        Assert.Equal(7L, _game.Await(read).Value);
    }

    [Fact]
    public void What_waits_is_sent_as_soon_as_anything_gets_through()
    {
        _line.Faults.IsOffline = true;
        var write = _account.Child("Gold").SetValueAsync(1);
        _game.Run(70); // by now it pauses for a minute
        _line.Faults.IsOffline = false;
        _game.Await(_account.Child("Gems").ReadAsync());
        Assert.True(write.IsCompleted);
    }

    [Fact]
    public void A_time_limit_may_run_out_in_the_moment_of_the_answer()
    {
        _line.Faults.Delay = TimeSpan.FromSeconds(1);
        var time = new LateAlarms();

        var gold = Connect("mira", time).Root().Child("users/mira/Gold");
        _game.Await(gold.SetValueAsync(1));
        gold.Listen(static _ => { }).Dispose();
        time.Ring!();
    }

    [Theory]
    [InlineData(HttpStatusCode.ServiceUnavailable)]
    [InlineData(HttpStatusCode.InsufficientStorage)]
    [InlineData(HttpStatusCode.InternalServerError)]
    [InlineData(HttpStatusCode.OK)] // the page of somebody on the way
    [InlineData(HttpStatusCode.Redirect)]
    public void A_server_in_trouble_is_asked_again(HttpStatusCode trouble)
    {
        _line.Faults.Refusal = trouble;
        var write = _account.SetValueAsync("x");
        _game.Run(2);
        Assert.False(write.IsCompleted);

        _line.Faults.Refusal = null;
        _game.Await(write);

        Assert.Equal("x", _game.Await(_account.ReadAsync()).Value);
    }

    [Fact]
    public void A_lost_answer_repeats_a_value_but_never_an_increment()
    {
        _line.Faults.LosesAnswers = true;
        var value = _account.Child("Name").SetValueAsync("Mira");
        var sum = _account.Child("Gold").SetValueAsync(ServerValue.Increment(5));
        _game.Run(0.5f);
        _line.Faults.LosesAnswers = false;
        _game.Await(value);
        _game.Await(sum); // sent after the line was mended

        _line.Faults.LosesAnswers = true;
        var lost = _account.Child("Gold").SetValueAsync(ServerValue.Increment(5));
        Assert.Equal(DatabaseError.Disconnected, Assert.Throws<DatabaseException>(() => _game.Await(lost)).Error);
        _line.Faults.LosesAnswers = false;

        Assert.Equal("""{"Gold":10,"Name":"Mira"}""", _game.Await(_account.ReadAsync()).RawJson);
    }

    [Fact]
    public void A_transaction_whose_answer_was_lost_counts_once()
    {
        _game.Await(_account.SetValueAsync(1));
        var rounds = 0;
        var transaction = _account.TransactAsync(now =>
        {
            _line.Faults.LosesAnswers = ++rounds == 1;
            return Transaction.Commit((long)now.Value! + 1);
        });
        _game.Run(0.5f);
        _line.Faults.LosesAnswers = false;

        Assert.True(_game.Await(transaction));
        Assert.Equal(2L, _game.Await(_account.ReadAsync()).Value);
    }

    [Fact]
    public void A_slow_line_delays_and_nothing_else()
    {
        _line.Faults.Delay = TimeSpan.FromSeconds(3);
        var write = _account.SetValueAsync("x");
        var read = _account.ReadAsync();
        _game.Run(2.9f);
        Assert.False(write.IsCompleted);
        _game.Run(0.2f);
        Assert.True(write.IsCompleted && !read.IsCompleted);

        Assert.Equal("x", _game.Await(read).Value);
    }

    [Theory]
    [InlineData("ServerStatus", 0, false, 200)]
    [InlineData("users/mira", 0, false, 401)]
    [InlineData("ServerStatus", 3, false, 0)]
    [InlineData("ServerStatus", 0, true, 0)]
    public void What_everybody_may_see_comes_in_time_or_not_at_all(string path, int delay, bool isOffline, int status)
    {
        (_line.Faults.Delay, _line.Faults.IsOffline) = (TimeSpan.FromSeconds(delay), isOffline);
        var database = Connect("mira");
        var reading = database.ReadPublicAsync(database.Root().Child(path).Url + ".json", TimeSpan.FromSeconds(2));
        var answer = _game.Await(reading, withinSeconds: 2.1f);
        Assert.Equal((status, status == 200), (answer.Status, answer.IsSuccess));
    }

    [Fact]
    public void A_listener_takes_up_a_stream_that_broke_in_the_middle_of_an_event()
    {
        var heard = new List<object?>();
        using var listening = _account.Listen(now => heard.Add(now.Value));
        _game.Await(_account.SetValueAsync(1));
        _server.CutStreams();
        _game.Await(_account.SetValueAsync(2));
        _game.Run(2);
        _game.Await(_account.SetValueAsync(3));
        Assert.Equal([null, 1L, 2L, 3L], heard);

        _line.Faults.IsOffline = true;
        _server.CutStreams();
        _game.Run(90);
        _line.Faults.IsOffline = false;
        _game.Run(61);
        _game.Await(_account.SetValueAsync(4));
        Assert.Equal([null, 1L, 2L, 3L, 4L], heard);

        listening.Dispose();
        _game.Await(_account.SetValueAsync(5));
        Assert.Equal(5, heard.Count);
    }

    [Fact]
    public void A_listener_hears_why_it_may_not_listen()
    {
        DatabaseException? refusal = null;
        using var listening = Play("odo").Listen(_ => Assert.Fail("This is Mira's"), error => refusal = error);

        Assert.Equal(DatabaseError.PermissionDenied, refusal?.Error);
    }

    [Fact]
    public void A_token_that_ran_out_too_early_is_renewed_and_nobody_notices() // the device's clock is slow
    {
        var account = Play("expired");
        var heard = new List<object?>();
        using var listening = account.Listen(now => heard.Add(now.Value));
        _game.Await(account.SetValueAsync(1));
        Assert.Equal([null, 1L], heard);
    }

    [Fact]
    public void A_full_disk_keeps_writes_waiting_until_there_is_room()
    {
        _game.Await(_account.Child("Name").SetValueAsync("Mira"));
        var pages = _store.Read(store => store.Find("pragma page_count"));
        _store.Read(store => store.Find($"pragma max_page_count = {pages}"));

        var write = _account.Child("Diary").SetValueAsync(new string('x', 60_000));
        _game.Run(5);
        Assert.False(write.IsCompleted);
        Assert.Equal("Mira", _game.Await(_account.Child("Name").ReadAsync()).Value);
        using var http = new HttpMessageInvoker(_line, disposeHandler: false);
        using var note = new HttpRequestMessage(HttpMethod.Put, $"{EmbeddedHandler.Address}users/mira/Diary.json?auth=mira")
        {
            Content = new StringContent($"\"{new string('x', 60_000)}\""),
        };
        using var answer = _game.Await(http.SendAsync(note, TestContext.Current.CancellationToken));
        Assert.Equal(HttpStatusCode.InsufficientStorage, answer.StatusCode); // so that players hear of it

        _store.Read(store => store.Find("pragma max_page_count = 100000"));
        _game.Await(write);
        Assert.Equal(2, _game.Await(_account.ReadAsync()).ChildCount);
        Assert.Contains("takes no saves", Assert.Single(_told));
        _game.Run(61);
        _game.Await(_account.Child("Name").SetValueAsync("Odo"));
        Assert.EndsWith("takes saves again.", _told[^1]);
    }

    private DatabaseReference Play(string uid = "mira") => Connect(uid).Root().Child("users/mira");

    private RealtimeDatabase Connect(string uid, TimeProvider? time = null) =>
        new(new HttpClient(_line), EmbeddedHandler.Address, new Tokens(uid), time ?? _game.Clock);

    /// <summary>They ring after they were switched off, as an alarm does that another thread has just taken up.</summary>
    private sealed class LateAlarms : TimeProvider
    {
        public Action? Ring { get; private set; }

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            Ring += () => callback(state);
            return System.CreateTimer(static _ => { }, state: null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        }
    }
}
