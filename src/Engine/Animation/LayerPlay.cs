using System.Runtime.CompilerServices;

namespace Velmoor.Engine.Animation;

/// <summary>
/// What runs on one layer of one animator: the state it is in, the one it blends into, and what may still fade below
/// them. The rules see a cut as a cut; the eye gets a short blend.
/// </summary>
internal sealed class LayerPlay
{
    private const float CutSeconds = 0.07f;

    private readonly AnimatorLayerPlan _plan;
    private Plays _plays;
    private int _count;
    private Play? _requested;
    private bool _isFresh;

    public LayerPlay(AnimatorLayerPlan plan)
    {
        _plan = plan;
        Reset();
    }

    public float Weight { get; set; }

    /// <summary>Blends into <see cref="Next"/>.</summary>
    public bool IsInTransition => _count > 1 && !_plays[_count - 1].IsCut;

    public AnimatorStateInfo Current => Info(IsInTransition ? _count - 2 : _count - 1);
    public AnimatorStateInfo Next => IsInTransition ? Info(_count - 1) : default;

    /// <summary>Some pose of this layer would show.</summary>
    public bool IsSeen => Weight > 0f && (_count > 1 || !_plays[0].State.IsEmpty);

    /// <summary>Nothing will move until somebody asks for something.</summary>
    public bool IsStill =>
        _requested is null && _count == 1 && _plays[0] is { State.IsEmpty: true } or { State: { Loops: false, Next: null }, Time: > 1f };

    public void Reset()
    {
        Weight = _plan.Weight;
        _plays[0] = new Play(_plan.States[0], 0f, 0f, IsCut: true);
        _count = 1;
        _requested = null;
        _isFresh = true;
    }

    /// <summary>Shows from the next evaluation on. Only the last call before it counts.</summary>
    public void Request(AnimatorState state, float at, float fadeSeconds, bool isCut) => _requested = new Play(state, at, fadeSeconds, isCut);

    public bool IsRequested(AnimatorState? state) => _requested is { } requested && requested.State == state;

    public void CancelRequest(AnimatorState state)
    {
        if (_requested?.State == state)
            _requested = null;
    }

    /// <summary>What was requested shows first at its very start, so that nothing in it is skipped.</summary>
    public bool StartRequested()
    {
        if (_requested is not { } requested)
            return false;
        _requested = null;
        Begin(requested.IsCut ? requested with { FadeSeconds = _isFresh ? 0f : CutSeconds } : requested);
        return true;
    }

    public void Advance(Animator animator, float stateSeconds, float fadeSeconds)
    {
        _isFresh &= stateSeconds <= 0f;
        var shown = 0;
        for (var i = 0; i < _count; i++)
        {
            ref var play = ref _plays[i];
            play.Before = play.Time;
            play.Time += stateSeconds * animator.SpeedOf(play.State);
            play.Faded += fadeSeconds;
            if (play.Faded >= play.FadeSeconds)
                shown = i;
        }

        if (shown > 0)
        {
            for (var i = shown; i < _count; i++)
                _plays[i - shown] = _plays[i];
            _count -= shown;
        }

        var top = _plays[_count - 1];
        var follower = top.Time >= 1f ? FollowerOf(animator, top, stateSeconds) : null;
        if (follower is { } begun)
            Begin(begun);
        if (top.Time > top.Before)
            CallMethods(animator, top);
        if (follower is { Time: > 0f } moved)
            CallMethods(animator, moved);
    }

    public void Pose(Animator animator, BoneMap map, Span<BonePose> below, Span<BonePose> mixed, Span<BonePose> scratch)
    {
        for (var i = 0; i < _count; i++)
        {
            ref readonly var play = ref _plays[i];
            var pose = i == 0 ? mixed : scratch;
            if (play.State.IsEmpty)
                below.CopyTo(pose);
            else
                animator.PoseState(play.State, play.Time, map, pose);
            if (i == 0)
                continue;

            var share = Curves.SmoothStep(play.Faded / play.FadeSeconds);
            for (var bone = 0; bone < mixed.Length; bone++)
                mixed[bone] = BonePose.Lerp(mixed[bone], scratch[bone], share);
        }
    }

    /// <summary>The state after this one, as far as the rest of the frame brings it: so a chain takes as long at any frame rate.</summary>
    private static Play? FollowerOf(Animator animator, in Play over, float frameSeconds)
    {
        if (over.State.Next is not { } next)
            return null;
        var speed = animator.SpeedOf(over.State);
        var rest = speed > 0f ? MathF.Min((over.Time - 1f) / speed, frameSeconds) : 0f;
        return new Play(next, rest * animator.SpeedOf(next), over.State.NextFade, IsCut: false);
    }

    private void Begin(Play play)
    {
        if (play.FadeSeconds <= 0f)
            _count = 0;
        if (_count == Plays.Length) // the oldest has almost faded
        {
            for (var i = 1; i < _count; i++)
                _plays[i - 1] = _plays[i];
            _count--;
        }

        _plays[_count++] = play;
    }

    private static void CallMethods(Animator animator, in Play play)
    {
        if (!play.State.CallsMethods)
            return;
        var clip = animator.MainClipOf(play.State);
        foreach (var call in clip.Calls)
        {
            // How often the clip has come by: from its start up to now, less up to before.
            var times = clip.Loops
                ? MathF.Ceiling(play.Time - call.At) - MathF.Ceiling(play.Before - call.At)
                : play.Before <= call.At && play.Time > call.At ? 1f : 0f;
            if (times > 0f)
                animator.CallMethod(call.Method);
        }
    }

    private AnimatorStateInfo Info(int index) => new(_plays[index].State, _plays[index].Time);

    private record struct Play(AnimatorState State, float Time, float FadeSeconds, bool IsCut)
    {
        public float Before;
        public float Faded;
    }

    [InlineArray(Length)]
    private struct Plays
    {
        public const int Length = 4;
        private Play _first;
    }
}
