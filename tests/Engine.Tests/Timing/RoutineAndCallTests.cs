namespace Velmoor.Engine.Tests.Timing;

public class RoutineAndCallTests
{
    private readonly List<string> _said = [];

    [Fact]
    public void A_routine_runs_at_once_then_once_a_frame_and_takes_others_in()
    {
        using var game = new GameHost();
        var speaker = new SceneObject("Speaker").Add(new Idle());
        IEnumerator<Wait> Inner()
        {
            _said.Add($"inner {Time.Frame}");
            yield return Wait.Frame;
            _said.Add($"inner end {Time.Frame}");
        }

        IEnumerator<Wait> Outer()
        {
            _said.Add($"begin {Time.Frame}");
            yield return Wait.For(Inner());
            yield return Wait.Seconds(0f);
            _said.Add($"late {Time.Frame}");
            yield return Wait.EndOfFrame;
            _said.Add($"end {Time.Frame}");
        }

        var routine = speaker.Start(Outer());
        Assert.Equal(["begin 0", "inner 0"], _said);
        game.RunUntil(() => !routine.IsRunning);
        Assert.Equal(["begin 0", "inner 0", "inner end 1", "late 2", "end 2"], _said);
    }

    [Fact]
    public void Game_time_waits_stand_still_at_scale_0_and_real_ones_go_on()
    {
        using var game = new GameHost();
        var speaker = new SceneObject("Speaker").Add(new Idle());
        var pause = new SceneObject("Pause");
        TimeScale.Hold(this, 0.5f);
        TimeScale.Hold(pause, 0f);
        speaker.Start(Say(Wait.Seconds(0.5f), "game"));
        speaker.Start(Say(Wait.RealSeconds(0.5f), "real"));
        speaker.CallAfter(0.5f, SayCall);
        game.Run(2f);
        Assert.Equal(["real"], _said);
        Assert.Equal((0f, 0f), (Time.Now, Time.Delta));

        pause.Destroy(); // it holds nothing any more, so the half speed counts
        game.Run(0.9f);
        Assert.Equal(["real"], _said);
        game.Run(0.2f);
        Assert.Equal(["real", "game", "call"], _said);
    }

    [Theory]
    [InlineData("stop")]
    [InlineData("deactivate")]
    [InlineData("destroy")]
    public void A_routine_ends_with_its_finally_blocks(string how)
    {
        using var game = new GameHost();
        var speaker = new SceneObject("Speaker").Add(new Idle());
        IEnumerator<Wait> Guarded()
        {
            try
            {
                yield return Wait.Seconds(1f);
                _said.Add("never");
            }
            finally
            {
                _said.Add("closed");
            }
        }

        var routine = speaker.Start(Guarded());
        speaker.CallAfter(1f, SayCall);
        speaker.Enabled = false; // only the object's end counts
        game.Step();
        Assert.True(routine.IsRunning);
        switch (how)
        {
            case "stop": speaker.StopAll(); break;
            case "deactivate": speaker.Object.Active = false; break;
            case "destroy": speaker.Object.Destroy(); break;
        }

        Assert.Equal(["closed"], _said);
        game.Run(2f);
        Assert.Equal(how == "deactivate" ? ["closed", "call"] : ["closed"], _said); // calls outlive a deactivation
    }

    [Fact]
    public void A_routine_that_takes_its_own_object_out_of_play_ends_at_its_next_wait()
    {
        using var game = new GameHost();
        var speaker = new SceneObject("Speaker").Add(new Idle());
        IEnumerator<Wait> Leave()
        {
            speaker.Object.Active = false;
            _said.Add("bye");
            yield return Wait.Frame;
            _said.Add("never");
        }

        Assert.False(speaker.Start(Leave()).IsRunning);
        game.Step();
        Assert.Equal(["bye"], _said);
    }

    [Fact]
    public void A_planned_call_is_replaced_cancelled_and_repeated()
    {
        using var game = new GameHost();
        var speaker = new SceneObject("Speaker").Add(new Idle());
        speaker.CallAfter(0.1f, SayCall);
        speaker.CallAfter(0.5f, SayCall);
        game.Run(0.3f);
        Assert.Empty(_said);
        game.Run(0.3f);
        Assert.Equal(["call"], _said);

        speaker.CallEvery(0.1f, 0.2f, SayCall);
        game.Run(0.55f);
        speaker.CancelCall(SayCall);
        game.Run(1f);
        Assert.Equal(["call", "call", "call", "call"], _said);
    }

    [Fact]
    public void A_failing_routine_is_logged_and_the_others_go_on()
    {
        using var game = new GameHost();
        var speaker = new SceneObject("Speaker").Add(new Idle());
        speaker.Start(Say(Wait.For(Task.FromException(new InvalidOperationException("lost letter"))), "never"));
        speaker.Start(Say(Wait.Frame, "on"));
        game.Expect("lost letter");
        game.Step();
        Assert.Equal(["on"], _said);
    }

    private void SayCall() => _said.Add("call");

    private IEnumerator<Wait> Say(Wait wait, string what)
    {
        yield return wait;
        _said.Add(what);
    }

    private sealed class Idle : Component;
}
