/*
 * Checks where WebTime takes the time from: the host's Date header, a world time service or,
 * failing these, the game's own clock. Read wraps a fake message handler in an HttpClient and
 * waits on the GameThread, so the tests need neither a network nor real waiting.
 */
using System.Net;
using System.Net.Http.Headers;
using Velmoor.Services.ServerTime;

namespace Velmoor.Services.Tests.ServerTime;

public sealed class WebTimeTests
{
    private const string HostTime = "Wed, 03 Mar 2027 14:05:09 GMT";
    private const string WorldTime = """{"timezone":"Etc/UTC","unixtime" : 1804082709}""";

    /// <summary>
    /// The {} holds no time and the 503 ends the search, so both rows give the game clock's
    /// starting time.
    /// </summary>
    [Theory]
    [InlineData(200, HostTime, "", "2027-03-03T14:05:09Z")]
    [InlineData(200, null, WorldTime, "2027-03-03T14:05:09Z")]
    [InlineData(200, null, "{}", "2027-03-01T12:00:00Z")]
    [InlineData(503, null, WorldTime, "2027-03-01T12:00:00Z")] // only an answer without a date sends us on
    public void The_first_source_that_knows_tells_the_time(int status, string? date, string world, string expected)
    {
        using var game = new GameThread();
        var web = new Answers(request =>
        {
            // The host is not asked with GET, so the method tells the two sources apart. The
            // unknown charset would make ReadAsStringAsync throw, so the body has to be read
            // another way.
            if (request.Method == HttpMethod.Get)
                return new HttpResponseMessage { Content = new StringContent(world, new MediaTypeHeaderValue("text/plain", "nonsense")) };
            var answer = new HttpResponseMessage((HttpStatusCode)status);
            if (date is not null)
                answer.Headers.TryAddWithoutValidation("Date", date);
            return answer;
        });

        Assert.Equal(DateTimeOffset.Parse(expected), Read(game, web, new Uri("https://host.example")));
    }

    [Fact]
    public void A_silent_host_costs_five_seconds_and_no_host_costs_none()
    {
        using var game = new GameThread();
        var start = game.Clock.GetUtcNow();

        Assert.Equal(start, Read(game, new Silence(), host: null));
        // Counts from start because the read before took no game time; waiting for the world
        // service as well would push it past five seconds.
        Assert.Equal(start.AddSeconds(5), Read(game, new Silence(), new Uri("https://host.example")));
    }

    private static DateTimeOffset Read(GameThread game, HttpMessageHandler web, Uri? host)
    {
        var time = new WebTime(new HttpClient(web), host, new Uri("https://world.example"), game.Clock);
        return DateTimeOffset.FromUnixTimeMilliseconds(game.Await(time.GetServerTimestamp()));
    }

    private sealed class Silence : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            // Completes only by cancellation; without that, Await would give up after 60 seconds
            // of game time.
            var never = new TaskCompletionSource<HttpResponseMessage>();
            await using var end = cancellation.Register(() => never.TrySetCanceled(cancellation));
            return await never.Task;
        }
    }
}
