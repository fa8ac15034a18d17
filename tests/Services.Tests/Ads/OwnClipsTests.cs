/*
 * Runs the clip service on a game thread whose time the tests move forward with Run, and checks
 * which events arrive and in what order. The constructor turns the events into words in one shared
 * list, so a whole run can be compared as text. The tests set a presenter or a fault, call Start,
 * show a clip and then let the thread run.
 */
using Velmoor.Services.Ads;

namespace Velmoor.Services.Tests.Ads;

public sealed class OwnClipsTests : IDisposable
{
    private readonly GameThread _game = new();
    private readonly OwnClips _clips;
    private readonly List<string> _heard = [];

    public OwnClipsTests()
    {
        _clips = new OwnClips(_game.Clock);
        _clips.OnInitialized += () => _heard.Add("ready");
        _clips.OnOpened += () => _heard.Add("opened");
        _clips.OnRewarded += placement => _heard.Add($"rewarded {placement}");
        _clips.OnShowFailed += reason => _heard.Add("failed");
        _clips.OnClosed += () => _heard.Add("closed");
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(true, "opened, rewarded revive, closed")]
    [InlineData(false, "opened, closed")]
    public void The_presenter_decides_how_a_clip_ends(bool watched, string heard)
    {
        // With this option SetResult does not run the waiting code inside its own call.
        var end = new TaskCompletionSource<bool>(TaskCreationOptions.RunContinuationsAsynchronously);
        // The task stays open until the test completes it, so the clip can be looked at half way.
        _clips.Presenter = _ => end.Task;
        Start();

        _clips.Show("revive");
        Assert.Empty(_heard); // a moment later at the earliest
        _game.Run(1);
        Assert.Equal(["opened"], _heard);
        Assert.False(_clips.IsAvailable);

        end.SetResult(watched);
        _game.Run(1);
        Assert.Equal(heard, string.Join(", ", _heard));
        Assert.True(_clips.IsAvailable);
    }

    [Theory]
    [InlineData(ClipEnding.Rewarded, 0f, "opened, rewarded revive, closed")]
    [InlineData(ClipEnding.Rewarded, 0.3f, "opened, closed, rewarded revive")]
    [InlineData(ClipEnding.ClosedEarly, 0f, "opened, closed")]
    [InlineData(ClipEnding.Failed, 0f, "opened, failed")]
    public void A_test_can_decide_instead(ClipEnding ending, float rewardIsLate, string heard)
    {
        _clips.Faults.Ending = ending;
        _clips.Faults.RewardIsLate = TimeSpan.FromSeconds(rewardIsLate);
        Start();

        _clips.Show("revive");
        _game.Run(1);
        _game.Run(1);

        Assert.Equal(heard, string.Join(", ", _heard));
    }

    [Fact]
    public void Without_a_presenter_or_before_the_start_nothing_is_available()
    {
        _clips.Presenter = _ => throw new InvalidOperationException("No room for a screen");
        Assert.False(_clips.IsAvailable);
        Start();
        Assert.True(_clips.IsAvailable);

        _clips.Show("revive");
        _game.Run(1);
        // Taking the presenter away makes the next Show fail within the call: no Run follows it,
        // yet a second "failed" is heard, and no "opened" before it.
        _clips.Presenter = null;
        Assert.False(_clips.IsAvailable);
        _clips.Show("revive");

        Assert.Equal(["opened", "failed", "failed"], _heard);
    }

    /// <summary>
    /// Has to come before Show. It also removes "ready", so that the expected lists begin with the
    /// clip.
    /// </summary>
    private void Start()
    {
        _clips.Initialize("key");
        _game.Run(1);
        Assert.Equal(["ready"], _heard);
        _heard.Clear();
    }
}
