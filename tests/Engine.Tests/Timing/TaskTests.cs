namespace Velmoor.Engine.Tests.Timing;

public class TaskTests
{
    [Fact]
    public void Awaits_come_back_on_the_games_thread_once_a_frame_also_while_paused()
    {
        using var game = new GameHost();
        TimeScale.Hold(this, 0f);
        var thread = Environment.CurrentManagedThreadId;
        async Task<int> Travel()
        {
            await Task.Yield();
            Assert.Equal(1, Time.Frame);
            await Task.Run(() => Assert.False(GameHost.IsRunning));
            Assert.Equal(thread, Environment.CurrentManagedThreadId);
            var frame = Time.Frame;
            await Task.CompletedTask;
            Assert.Equal(frame, Time.Frame);
            await Time.RealDelay(1f);
            return Time.Frame - frame;
        }

        Assert.InRange(game.Await(Travel()), 60, 62);
    }

    [Fact]
    public void Within_gives_up_in_real_time_and_notes_a_late_failure()
    {
        using var game = new GameHost();
        var lines = new List<string>();
        Log.Listen(line => lines.Add(line.Text));
        var slow = new TaskCompletionSource<int>(TaskCreationOptions.RunContinuationsAsynchronously);
        var failure = Assert.Throws<TimeoutException>(() => game.Await(slow.Task.Within(2f, "ask the well")));
        Assert.StartsWith("ask the well", failure.Message);
        slow.SetException(new InvalidOperationException("dry"));
        game.Step();
        game.Step();
        Assert.Contains("dry", Assert.Single(lines));
        Assert.Equal(7, game.Await(Task.FromResult(7).Within(1f, "")));
    }

    [Fact]
    public void A_gate_lets_one_in_at_a_time_and_passes_over_the_cancelled()
    {
        using var game = new GameHost();
        var gate = new AsyncLock();
        var log = new List<string>();
        using var cancel = new CancellationTokenSource();
        async Task Pass(string who, CancellationToken cancellation = default)
        {
            using (await gate.Enter(cancellation))
            {
                log.Add(who + " in");
                await Time.RealDelay(0.1f);
                log.Add(who + " out");
            }
        }

        var all = Task.WhenAll(Pass("a"), Pass("c"));
        var cancelled = Pass("b", cancel.Token);
        var last = Pass("d");
        cancel.Cancel();
        game.Await(Task.WhenAll(all, last));
        Assert.True(cancelled.IsCanceled);
        Assert.Equal(["a in", "a out", "c in", "c out", "d in", "d out"], log);
        Assert.True(gate.Enter().IsCompleted); // it is free again
    }

    [Fact]
    public void Other_threads_find_the_way_back_and_a_failing_post_keeps_nobody()
    {
        using var game = new GameHost();
        var done = false;
        game.Expect("first");
        game.Expect("from afar");
        game.Await(Task.Run(() =>
        {
            MainThreadQueue.Post(() => throw new InvalidOperationException("first"));
            MainThreadQueue.Post(() => done = GameHost.IsRunning);
            Log.Error("from afar");
        }));
        game.Step();
        Assert.True(done);
    }
}
