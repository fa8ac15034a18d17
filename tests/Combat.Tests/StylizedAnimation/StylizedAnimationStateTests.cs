/*
 * Checks how a StylizedAnimationState moves through anticipation, action point, follow-through and
 * end while it slows the animator in two of these phases. Act puts the action under an actor with
 * an animator and writes down each event with the current speed. The tests then call Play, run the
 * game and compare the diary or the elapsed time. A phase point of 9 lies far beyond the clip and
 * keeps that phase out of the way.
 */
using QV.CharacterViews;
using QV.StylizedAnimation;
using Velmoor.Engine.Animation;

namespace QV.Tests.StylizedAnimation;

public class StylizedAnimationStateTests
{
    private readonly List<string> _diary = [];

    /// <summary>
    /// Without durations, anticipation is still told but slows nothing, and follow-through is not
    /// told at all; an end point of 7 still comes once the clip is over. In the third row the
    /// phases overlap, so follow-through begins before anticipation ends. A looping state strikes
    /// in each round but ends once, and does not exit here.
    /// </summary>
    public static TheoryData<StylizedAnimationInfo, string> Timings => new()
    {
        {
            new StylizedAnimationInfo(),
            "StateEnter AnticipationEnter AnticipationExit:0.2 ActionPoint FollowThroughEnter:0.68 FollowThroughExit:0.52 EndPoint StateExit"
        },
        {
            new StylizedAnimationInfo { AnticipationDuration = 0f, FollowThroughDuration = 0f, EndPoint = 7f },
            "StateEnter AnticipationEnter AnticipationExit ActionPoint EndPoint StateExit"
        },
        {
            new StylizedAnimationInfo { FollowThroughPoint = 0.2f, EndPoint = 0.6f, SlowAmount = 0.5f },
            "StateEnter AnticipationEnter FollowThroughEnter AnticipationExit:0.5 FollowThroughExit:0.5 ActionPoint EndPoint StateExit"
        },
        {
            new StylizedAnimationInfo { StateName = "Run", FollowThroughDuration = 0f },
            "StateEnter AnticipationEnter AnticipationExit:0.2 ActionPoint EndPoint ActionPoint ActionPoint ActionPoint"
        },
    };

    /// <summary>
    /// Each event stands with the speed of the animation in the frame before, unless that was 1. A frame in which a phase
    /// begins or ends has a bit of both speeds.
    /// </summary>
    [Theory]
    [MemberData(nameof(Timings))]
    public void An_action_goes_through_its_phases_and_is_slow_in_two_of_them(StylizedAnimationInfo timing, string expected)
    {
        using var game = new GameHost();
        Act(new StylizedAnimationState { AnimationData = timing }).Play();
        game.Run(4.2f);
        AssertDiary(expected);
    }

    [Theory]
    [InlineData(2f, 1f)]
    [InlineData(1f, 2f)]
    public void Phases_last_their_seconds_divided_by_the_speed_of_play_and_actor(float playSpeed, float actorSpeed)
    {
        // A 64th of a second is exact in binary, so the clock adds up without error and 0.5 can be
        // compared without a tolerance.
        using var game = new GameHost(new GameOptions { FrameSeconds = 1f / 64f });
        var action = Act(new StylizedAnimationState { AnimationData = new StylizedAnimationInfo { AnticipationPoint = 0f, AnticipationDuration = 1f } });
        var view = action.Animator!.Object.Add(new CharacterViewBase());
        view.SetAnimSpeedModifier(actorSpeed);
        var actor = action.FindInParents<StylizedAnimationBinding>()!;
        // The actor is off while its speed target changes, so it is enabled with the new target in
        // place.
        actor.Enabled = false;
        actor.SpeedTarget = view;
        actor.Enabled = true;
        action.Play(playSpeed);
        // Matches the start of the entry, since a speed may follow the name.
        game.RunUntil(() => _diary.Exists(entry => entry.StartsWith("AnticipationEnter")));
        var start = Time.Now;
        game.RunUntil(() => _diary.Exists(entry => entry.StartsWith("AnticipationExit")));
        Assert.Equal(0.5f, Time.Now - start);
        // The elapsed time counts the full second of the phase, though at double speed it passed
        // in half a second.
        Assert.Equal(1f, action.AnticipationTimeElapsed);
    }

    /// <summary>The action point and the end fall into the same long frame, and the action strikes again at once.</summary>
    [Fact]
    public void An_action_that_starts_anew_from_inside_keeps_its_new_end()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.25f });
        // One frame goes from 0.75 to 1 and so passes both 0.8 and 0.9. The end of the first play
        // must not be told after the restart, nor use up the end of the second.
        var timing = new StylizedAnimationInfo { AnticipationPoint = 9f, FollowThroughPoint = 9f, ActionPoint = 0.8f, EndPoint = 0.9f };
        var action = Act(new StylizedAnimationState { AnimationData = timing });
        var blows = 0;
        // SetEventAction adds to the diary entry that Act has set for this event and does not
        // replace it.
        action.SetEventAction(AnimationEventType.ActionPoint, () =>
        {
            // Playing again at every blow would never come to an end.
            if (++blows == 1)
                action.Play();
        });
        action.Play();
        game.Run(3f);
        AssertDiary("StateEnter ActionPoint StateEnter ActionPoint EndPoint StateExit");
    }

    [Fact]
    public void An_action_played_again_after_its_point_strikes_when_the_new_play_gets_there()
    {
        using var game = new GameHost();
        var action = Act(new StylizedAnimationState { AnimationData = new StylizedAnimationInfo { AnticipationPoint = 9f, FollowThroughPoint = 9f, ActionPoint = 0.5f } });
        var times = new List<float>();
        action.SetEventAction(AnimationEventType.ActionPoint, () => times.Add(MathF.Round(action.NormalizedTime, 1)));
        action.Play();
        // The replay starts from beyond the action point. If the action went by the old time of
        // 0.62, it would strike at once and not at 0.5.
        game.RunUntil(() => action.NormalizedTime >= 0.62f);
        action.Play();
        game.Run(2f);
        Assert.Equal([0.5f, 0.5f], times);
    }

    [Fact]
    public void A_lasting_action_strikes_in_every_play_and_ticks_within_its_range()
    {
        using var game = new GameHost();
        // Ticks fall at about 0.2, 0.5 and 0.8; the next would come at 1.1, outside the range. The
        // second play must give the same diary, so the tick timer has to start afresh.
        var action = Act(new StylizedAnimationState_TickBase
        {
            AnimationData = new StylizedAnimationInfo { AnticipationPoint = 9f, FollowThroughPoint = 9f, ActionRange = new Vector2(0.2f, 0.9f) },
            ActionPointInterval = 0.3f,
        });
        action.TickEvent.Add(() => _diary.Add("tick"));
        for (var play = 0; play < 2; play++)
        {
            action.Play();
            game.Run(2f);
            AssertDiary("StateEnter tick ActionPoint tick tick EndPoint StateExit");
        }
    }

    [Fact]
    public void The_actor_turns_to_its_target_for_a_part_of_the_action_only()
    {
        using var game = new GameHost();
        var timing = new StylizedAnimationInfo
        {
            AnticipationPoint = 9f,
            FollowThroughPoint = 9f,
            RotationPeriod = new Vector2(0.4f, 0.6f),
            TargetLookRotationSpeed = 180f,
        };
        var action = Act(new StylizedAnimationState { AnimationData = timing });
        var actor = action.FindInParents<StylizedAnimationBinding>()!;
        actor.TargetTransform = new SceneObject("Target").Transform;
        actor.TargetTransform.Position = new Vector3(5f, 3f, 0f);
        action.Play();
        // Stops short of 0.4, where the turning may begin.
        game.Run(0.35f);
        Assert.Equal(0f, actor.Transform.Angles.Y);
        game.Run(1f);
        // The period from 0.4 to 0.6 of a one-second clip lasts 0.2 seconds, and 0.2 * 180 = 36
        // degrees. The tolerance of 4 degrees allows for frames that do not meet the edges
        // exactly.
        Assert.Equal(36f, actor.Transform.Angles.Y, 4f); // a fifth of a second
    }

    [Fact]
    public void Switching_an_action_off_ends_it_and_gives_the_actor_its_speed_back()
    {
        using var game = new GameHost();
        // Five seconds of anticipation make sure that the action is still slow when it is switched
        // off.
        var action = Act(new StylizedAnimationState { AnimationData = new StylizedAnimationInfo { AnticipationDuration = 5f } });
        var exits = 0;
        action.OnStateExit.Add(() => exits++);
        action.Play();
        game.Run(1f);
        action.Object.Active = false;
        // The exit is told while the speed is still 0.2 and the animator returns to 1 after that.
        // The broken phase gets no exit of its own.
        AssertDiary("StateEnter AnticipationEnter StateExit:0.2");
        Assert.Equal((1f, 1), (action.Animator!.Speed, exits));
    }

    [Fact]
    public void An_action_without_an_actor_or_with_an_impossible_speed_is_refused()
    {
        using var game = new GameHost();
        var action = new SceneObject("Action").Add(new StylizedAnimationState());
        Assert.Throws<InvalidOperationException>(() => action.Play());
        // The speed is checked before the actor is looked for: this action has no actor either,
        // yet the argument is what gets refused.
        Assert.Throws<ArgumentOutOfRangeException>("phaseSpeedMultiplier", () => action.Play(float.PositiveInfinity));
        Assert.Throws<ArgumentOutOfRangeException>("phaseSpeedMultiplier", () => action.Play(0f));
    }

    /// <summary>Puts the action on somebody who can play it, and writes down all it tells.</summary>
    private T Act<T>(T action) where T : StylizedAnimationState
    {
        // The template adds the very action that was passed in and not a copy, so the caller holds
        // the component that plays. It is therefore good for one Instantiate.
        new Template("Fencer", root =>
        {
            Puppet.New(root);
            root.Add(new StylizedAnimationBinding());
            root.AddChild("Action", action);
        }).Instantiate();
        // Reads the speed at the moment of the event, rounded to two places, and leaves it out
        // when it is 1.
        foreach (var type in Enum.GetValues<AnimationEventType>())
            action.SetEventAction(type, () => _diary.Add(MathF.Round(action.Animator!.Speed, 2) is not 1f and var speed ? $"{type}:{speed}" : $"{type}"));
        return action;
    }

    /// <summary>
    /// Clears after checking, so a test that plays twice can expect the same text each time.
    /// </summary>
    private void AssertDiary(string expected)
    {
        Assert.Equal(expected, string.Join(' ', _diary));
        _diary.Clear();
    }
}
