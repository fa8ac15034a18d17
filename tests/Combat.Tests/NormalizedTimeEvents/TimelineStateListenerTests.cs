/*
 * Checks when a TimelineStateListener calls its handlers and tells of a state's start, end and
 * exit. Each test puts a listener and handlers around an animator from Puppet, plays a state,
 * steps the game and compares what was written down. The listener sees a played state one frame
 * late, so the first step after Play yields nothing. Most tests use frames of a quarter second,
 * which on clips of one second makes every expected time easy to work out.
 */
using QV.NormalizedTimeEvents;
using Velmoor.Engine.Animation;

namespace QV.Tests.NormalizedTimeEvents;

public class TimelineStateListenerTests
{
    /// <summary>
    /// The test framework makes a new instance for each test case, so every case starts with an
    /// empty diary.
    /// </summary>
    private readonly List<string> _diary = [];

    /// <summary>
    /// At speed 3 a frame covers 0.75 of a round. The times seen are 0, 0.75, 1.5, 2.25, 3 and so
    /// on, so 2.5 is passed between 2.25 and 3 and that round gets no call. "Attack" does not loop:
    /// a handler at 1 fires at 1.5, the first time seen past the end, and one at 1.2 gets no call.
    /// </summary>
    [Theory]
    [InlineData("Run", 0.5f, 1f, "0.5 1.5 2.5")]
    [InlineData("Run", 0f, 1f, "0 1 2")]
    [InlineData("Run", 0.5f, 3f, "0.75 1.5 3.75 4.5 6.75 7.5")] // long frames jump over some rounds
    [InlineData("Attack", 0.5f, 1f, "0.5")]
    [InlineData("Attack", 1f, 3f, "1.5")]
    [InlineData("Attack", 1.2f, 1f, "")]
    public void A_handler_fires_once_in_each_round_when_its_time_is_reached(string state, float at, float speed, string expected)
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.25f });
        var animator = Puppet.New();
        animator.Speed = speed;
        var listener = animator.Object.Add(new TimelineStateListener { Animator = animator, StateName = state });
        listener.Object.Add(new Handler(() => _diary.Add($"{listener.NormalizedTime}")) { NormalizedTime = at });

        animator.Play(state);
        // Thirteen steps show twelve times, because the first comes before the state is seen. At
        // speed 1 the last is 2.75, so a handler at 0 stops at round 2.
        for (var frame = 0; frame < 13; frame++)
            game.Step();
        AssertDiary(expected);
    }

    [Fact]
    public void A_handler_fires_in_the_very_frame_that_reaches_its_time()
    {
        using var game = new GameHost();
        var (animator, frames) = (Puppet.New(), new List<int>());
        var listener = Listener(animator);
        // Handlers sit one sixtieth apart on a clip of one second. The frames must follow each
        // other without a gap or a repeat, so a single late call would show.
        for (var frame = 1; frame < 60; frame++)
            listener.Object.AddChild("Handler", new Handler(() => frames.Add(Time.Frame)) { NormalizedTime = frame / 60f });

        animator.Play("Attack");
        game.Run(1.1f);
        Assert.Equal(Enumerable.Range(frames[0], 59), frames);
    }

    [Fact]
    public void A_listener_tells_of_each_play_and_arms_its_handlers_anew()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.25f });
        var animator = Puppet.New();
        var listener = Listener(animator);
        // A state that is broken off fires both of these after the exit, the latest addition
        // first, even "early", which had already fired in that play. A state that reached its end
        // does not fire them again.
        listener.Object.AddChild("Early", new Handler(() => _diary.Add("early")) { NormalizedTime = 0.1f, TriggerOnAbort = true });
        listener.Object.AddChild("Late", new Handler(() => _diary.Add("late")) { NormalizedTime = 0.9f, TriggerOnAbort = true });
        var other = animator.Object.AddChild("Other", new TimelineStateListener());
        // This handler has its own listener, which gets no state name here. "foreign" must not
        // turn up in the diary of the first listener.
        other.Object.AddChild("Foreign", new Handler(() => _diary.Add("foreign")));

        animator.Play("Attack");
        game.Run(2f);
        AssertDiary("enter early end late exit");

        animator.Play("Attack");
        game.Run(0.75f);
        animator.Play("Run");
        game.Run(0.5f);
        AssertDiary("enter early exit late early"); // broken off before its end

        animator.Play("Attack");
        // Two steps get as far as the entry at time 0, so neither handler has fired yet. Switching
        // the listener off calls both and tells of no exit.
        game.Run(0.5f);
        listener.Object.Active = false;
        AssertDiary("enter late early");
    }

    [Theory]
    [InlineData(false, "0.7 0.5 0.2")] // the latest addition first
    [InlineData(true, "0.2 0.5 0.7")]
    public void Handlers_of_one_frame_fire_in_the_order_of_their_times_on_request(bool chronological, string expected)
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.25f });
        var animator = Puppet.New();
        // One frame covers 0.25 * 3.2 = 0.8 of the clip, so all three handlers fall due together.
        animator.Speed = 3.2f;
        var listener = animator.Object.Add(chronological ? new Chronological() : new TimelineStateListener());
        listener.StateName = "Attack";
        listener.BindAnimator(animator);
        foreach (var time in (float[])[0.2f, 0.5f, 0.7f])
            listener.Object.AddChild("Handler", new Handler(() => _diary.Add($"{time}")) { NormalizedTime = time });

        animator.Play("Attack");
        game.Run(0.75f);
        AssertDiary(expected);
    }

    [Fact]
    public void An_action_may_reset_the_listener_that_calls_it()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.25f });
        var animator = Puppet.New();
        var listener = Listener(animator);
        listener.Object.Add(new Handler(() => _diary.Add("hit")) { NormalizedTime = 0.5f });
        // The reset happens while the listener is still busy with this very call. The handler must
        // be armed again, as the second "hit" shows, and no exit is told in between.
        listener.SetTimelineEventAction(AnimationTimelineEvent.EndPoint, () =>
        {
            listener.ResetState();
            animator.Play("Attack");
        });

        animator.Play("Attack");
        game.Run(2.75f);
        AssertDiary("enter hit end enter hit end");
    }

    [Fact]
    public void A_designer_event_may_fire_once_a_state_and_its_waking_does_not_count()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.25f });
        var animator = Puppet.New();
        animator.Object.Add(new TimelineStateListener { Animator = animator, StateName = "Run" });
        animator.Play("Run");
        game.Run(0.5f);
        // The handler joins a state that is already running and fires on waking. That call does
        // not use up its one call for the state, so "now" comes once more during the next 3
        // seconds, though several rounds go by.
        var handler = new NormalizedTimeEventHandler_DesignerEvent { OncePerState = true, TriggerOnEnable = true };
        handler.Events.Add(() => _diary.Add("now"));
        animator.Object.AddChild("Late to the party", handler);
        AssertDiary("now");
        game.Run(3f);
        AssertDiary("now");

        animator.Play("Attack");
        game.Run(0.5f);
        animator.Play("Run");
        game.Run(3f);
        AssertDiary("now");
        // Waking fires each time the object is switched on again, also when the state has had its
        // call.
        handler.Object.Active = false;
        handler.Object.Active = true;
        AssertDiary("now");
    }

    [Fact]
    public void Only_what_can_be_executed_is_accepted_as_an_action()
    {
        using var game = new GameHost();
        var handler = new SceneObject("Handler").Add(new NormalizedTimeEventHandler_ExecuteAction { TriggerOnEnable = true });
        // A handler is a component but does not implement INormalizedTimeAction, so the setter
        // refuses it.
        Assert.Throws<ArgumentException>("value", () => handler.Action = handler);

        var shot = handler.Object.Add(new Shot());
        // Assigning an action does not run it. The first waking runs it once; the second finds the
        // shot disabled and skips it, which leaves the count at 1.
        handler.Action = shot;
        handler.Enabled = false;
        handler.Enabled = true;
        shot.Enabled = false;
        handler.Enabled = false;
        handler.Enabled = true;
        Assert.Equal(1, shot.Count);
    }

    /// <summary>
    /// Puts a listener for "Attack" on a child object and writes down three of its events. Handlers
    /// have to write their own entries.
    /// </summary>
    private TimelineStateListener Listener(Animator animator)
    {
        var listener = animator.Object.AddChild("Listener", new TimelineStateListener { Animator = animator, StateName = "Attack" });
        listener.SetTimelineEventAction(AnimationTimelineEvent.StateEnter, () => _diary.Add("enter"));
        listener.SetTimelineEventAction(AnimationTimelineEvent.EndPoint, () => _diary.Add("end"));
        listener.SetTimelineEventAction(AnimationTimelineEvent.StateExit, () => _diary.Add("exit"));
        return listener;
    }

    /// <summary>
    /// Empties the diary after the check, so each call covers what happened since the one before.
    /// </summary>
    private void AssertDiary(string expected)
    {
        Assert.Equal(expected, string.Join(' ', _diary));
        _diary.Clear();
    }

    private sealed class Handler(Action fire) : NormalizedTimeEventHandlerBase
    {
        protected override void HandleNormalizedTimeReached() => fire();
    }

    private sealed class Chronological : TimelineStateListener
    {
        protected override bool ChronologicalTimeEvents => true;
    }

    private sealed class Shot : Component, INormalizedTimeAction
    {
        public int Count { get; private set; }

        public void Execute() => Count++;
    }
}
