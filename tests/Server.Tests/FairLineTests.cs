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
    public async Task Who_has_cost_more_than_it_seemed_waits_for_it_afterwards()
    {
        var (line, order, first, second) = (new FairLine(places: 1), new List<string>(), new TaskCompletionSource(), new TaskCompletionSource());
        var ticks = 0L;
        List<Task> turns =
        [
            line.TakeTurnAsync("odo", 0, () => first.Task.ContinueWith(_ => 0, TaskScheduler.Default)),
            line.TakeTurnAsync("stranger", 0, () => Task.FromResult(ticks = Stopwatch.Frequency), clock: () => ticks),
            line.TakeTurnAsync("odo", 0, () => second.Task.ContinueWith(_ => 0, TaskScheduler.Default)),
        ];
        first.SetResult();
        await turns[1];
        turns.AddRange(((string[])["stranger", "mira"]).Select(visitor => line.TakeTurnAsync(visitor, 0, () =>
        {
            order.Add(visitor);
            return Task.FromResult(0);
        })));
        second.SetResult();
        await Task.WhenAll(turns);

        Assert.Equal(["mira", "stranger"], order);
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
