using System.Diagnostics;

namespace Velmoor.Server.Tests;

public sealed class FairLineTests
{
    [Fact]
    public async Task Who_sends_much_waits_for_it_alone()
    {
        var (line, order, first) = (new FairLine(places: 1), new List<string>(), new TaskCompletionSource());
        List<Task> turns = [line.TakeTurnAsync("stranger", 0, () => first.Task.ContinueWith(_ => 0, TaskScheduler.Default))];
        turns.AddRange(((string[])["stranger", "writer", "stranger", "stranger", "mira", "odo"]).Select(visitor =>
            line.TakeTurnAsync(visitor, size: visitor == "writer" ? 10_000 : 0, () =>
            {
                order.Add(visitor);
                return Task.FromResult(0);
            })));
        first.SetResult();
        await Task.WhenAll(turns);

        Assert.Equal(["mira", "odo", "stranger", "stranger", "stranger", "writer"], order);
    }

    [Fact]
    public async Task A_save_goes_before_long_requests_of_a_hundred_strangers_who_came_first()
    {
        var (line, order, first, halfway, ticks) = (new FairLine(places: 1), new List<string>(), new TaskCompletionSource(), new TaskCompletionSource(), 0L);
        List<Task> turns = [line.TakeTurnAsync("odo", 0, () => first.Task.ContinueWith(_ => 0, TaskScheduler.Default))];
        turns.AddRange(Enumerable.Range(0, 100).Select(i => line.TakeTurnAsync($"stranger {i}", size: 1000, async () =>
        {
            order.Add("stranger");
            if (order.Count == 50)
                await halfway.Task;
            return ticks += Stopwatch.Frequency / 100;
        }, clock: () => ticks)));
        first.SetResult();
        SpinWait.SpinUntil(() => order.Count == 50);
        turns.Add(line.TakeTurnAsync("mira", 0, () =>
        {
            order.Add("mira");
            return Task.FromResult(0);
        }));
        halfway.SetResult();
        await Task.WhenAll(turns);

        Assert.Equal("mira", order[50]);
    }

    [Theory]
    [InlineData(1, "stranger", "mira")]
    [InlineData(10, "mira", "stranger")]
    public async Task Who_costs_more_than_it_seems_pays_for_it_unless_it_was_an_accident(int times, params string[] expected)
    {
        var (line, order, first, second) = (new FairLine(places: 1), new List<string>(), new TaskCompletionSource(), new TaskCompletionSource());
        var ticks = 0L;
        List<Task> turns = [line.TakeTurnAsync("odo", 0, () => first.Task.ContinueWith(_ => 0, TaskScheduler.Default))];
        for (var i = 0; i < times; i++)
            turns.Add(line.TakeTurnAsync("stranger", 0, () => Task.FromResult(ticks += Stopwatch.Frequency), clock: () => ticks));
        turns.Add(line.TakeTurnAsync("mira", 1000, () => Task.FromResult(ticks += Stopwatch.Frequency / 100), clock: () => ticks));
        var last = line.TakeTurnAsync("odo", 10_000, () => second.Task.ContinueWith(_ => 0, TaskScheduler.Default));
        first.SetResult();
        await Task.WhenAll(turns);
        turns.AddRange(((string[])["mira", "stranger"]).Select(visitor => line.TakeTurnAsync(visitor, 0, () =>
        {
            order.Add(visitor);
            return Task.FromResult(0);
        })));
        second.SetResult();
        await Task.WhenAll([.. turns, last]);

        Assert.Equal(expected, order);
    }

    [Fact]
    public async Task Who_leaves_gives_up_their_turn()
    {
        var (line, first, gone) = (new FairLine(places: 1), new TaskCompletionSource(), new CancellationTokenSource());
        var turn = line.TakeTurnAsync("mira", 0, () => first.Task.ContinueWith(_ => 0, TaskScheduler.Default));
        var left = line.TakeTurnAsync("stranger", 0, () => Task.FromResult(0), gone.Token);
        var next = line.TakeTurnAsync("odo", 0, () => Task.FromResult("odo"));
        await gone.CancelAsync();
        first.SetResult();

        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => left);
        Assert.Equal("odo", await next);
        await turn;
    }
}
