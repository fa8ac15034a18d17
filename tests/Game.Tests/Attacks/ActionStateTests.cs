using QV.StylizedAnimation;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Combos;
using Velmoor.Game.Attacks.Telegraphs;
using Velmoor.Game.DevTools;

namespace Velmoor.Game.Tests.Attacks;

public sealed class ActionStateTests : IDisposable
{
    private readonly GameHost _game = new();
    private readonly HeroPlayer _actor;
    private readonly Enemy _victim;
    private readonly StylizedAnimationState_MeleeAttack _blow;
    private int _hits;
    private int _completions;

    public ActionStateTests()
    {
        Arena.Open();
        (_actor, _victim) = (Arena.AddHero(), Striker.AddVictim(0f, 2f, "MovementSpeed=0"));
        _actor.SetDamageImmunity(100f);
        var action = _actor.ActionContainer.Object.AddChild("Blow");
        _blow = action.Add(new StylizedAnimationState_MeleeAttack
        {
            AnimationData = new StylizedAnimationInfo { StateName = "Attack", AnticipationDuration = 0.5f, SlowAmount = 0.05f },
            Attack = action.Add(new AttackAOE { SourceKey = "Wolf_Bite", SphereRadius = 4f }),
            AttackIndicator = DynamicAttackIndicataor_Sphere.Add(action, 4f),
        });
        _blow.SetOwner(_actor);
        _blow.Attack!.OnAttackHitEvent.Add(() => _hits++);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_warning_fills_and_the_blow_lands_when_it_is_full()
    {
        var fillAtHit = 0f;
        _victim.OnDamageTaken.Add(_ => fillAtHit = _blow.AttackIndicator!.Fill);
        Request();

        _game.Run(0.4f);
        Assert.True(_actor.isCastingSkill && _blow.AttackIndicator!.Object.Active);
        Assert.InRange(_blow.AttackIndicator!.Fill, 0.2f, 0.9f);
        _game.Run(3f);

        Assert.Equal((1, 1, 1f), (_hits, _completions, fillAtHit));
    }

    [Theory]
    [InlineData(0f, 2)]
    [InlineData(3f, 1)]
    public void Its_warning_has_a_rim_for_each_blow_that_lands_there(float metresAside, int rims)
    {
        var other = DynamicAttackIndicataor_Sphere.Add(parent: null, radius: 4f);
        other.Transform.Position = _actor.Transform.Position + new Vector3(metresAside, 0.5f, 0f); // as on a slope
        other.Object.Active = true;
        Request();
        _game.Run(0.3f);

        Assert.Equal(rims, _blow.AttackIndicator!.Mark.Rims);
    }

    [Theory]
    [InlineData("interrupted", 0, 1)]
    [InlineData("pushed aside", 0, 1)]
    [InlineData("asked again", 1, 1)]
    [InlineData("cancelled", 1, 0)]
    [InlineData("switched off", 0, 0)]
    [InlineData("unknown state", 0, 1)]
    public void A_request_ends_at_most_once_and_leaves_nothing_behind(string what, int hits, int completions)
    {
        if (what == "unknown state")
            _blow.AnimationData = new StylizedAnimationInfo { StateName = "Juggle" };
        Request();
        if (what != "pushed aside")
            _game.Run(0.3f);

        Action? disturb = what switch
        {
            "interrupted" or "pushed aside" => () => _actor.animator.Play("Default"),
            "asked again" => Request,
            "cancelled" => _blow.CancelCompletion,
            "switched off" => () => _blow.Object.Active = false,
            _ => null,
        };
        disturb?.Invoke();
        _game.Run(4f);

        Assert.Equal((hits, completions), (_hits, _completions));
        Assert.False(_actor.isCastingSkill || _blow.AttackIndicator!.Object.Active);
    }

    [Fact]
    public void A_completion_may_ask_for_the_next_play_and_a_leap_past_the_end_still_strikes()
    {
        _blow.RequestAnimation(Request);
        _game.Run(0.1f);
        _actor.animator.Play("Attack", at: 0.999f);
        _game.Run(4f);

        Assert.Equal((2, 1), (_hits, _completions));
    }

    [Theory]
    [InlineData(true, 2)]
    [InlineData(false, 1)]
    public void A_chained_blow_ends_with_the_next_one_or_when_that_does_not_come(bool follows, int hitsAtCompletion)
    {
        var next = _blow.CompletionState = _actor.ActionContainer.Object.AddChild("Next", new StylizedAnimationState_MeleeAttack
        {
            AnimationData = new StylizedAnimationInfo { StateName = "Cast" },
            Attack = _blow.Attack,
        });
        next.SetOwner(_actor);
        var seen = new List<int>();
        _blow.RequestAnimation(() => seen.Add(_hits));
        _game.RunUntil(() => _hits == 1);

        if (follows)
            next.Play();
        _game.Run(4f);

        Assert.Equal([hitsAtCompletion], seen);
    }

    [Theory]
    [InlineData(true, "StateEnter ActionPoint EndPoint done")]
    [InlineData(false, "done")]
    public void A_listener_tells_the_moments_of_its_state_and_is_done_at_once_when_it_cannot_play(bool canPlay, string moments)
    {
        var heard = new List<string>();
        var listener = new StylizedAnimationEffectListener { Animation = _blow };
        foreach (var type in new[] { AnimationEventType.EndPoint, AnimationEventType.ActionPoint, AnimationEventType.StateEnter })
        {
            listener.AnimationEventBindings.Add(new AnimationEventBinding { EventType = type });
            listener.AnimationEventBindings[^1].OnEvent.Add(() => heard.Add(type.ToString()));
        }

        _blow.Object.Add(listener).SetOwner(canPlay ? _actor : null);
        listener.RequestAnimation(() => heard.Add("done"));
        _game.Run(3f);

        Assert.Equal(moments, string.Join(' ', heard));
    }

    [Theory]
    [InlineData(0.1f, 0)]
    [InlineData(0.9f, 1)]
    public void A_drag_breaks_a_blow_off_only_inside_its_window(float windowStart, int hits)
    {
        var cancel = _blow.Object.Add(new DragToAttackCancel { NormalizedTimeRange = new Vector2(windowStart, 1f) });
        cancel.SetOwner(_actor);
        var combo = _blow.Object.Add<Combo>();
        Request();
        _game.RunUntil(() => _blow.NormalizedTime >= 0.1f);

        combo.Dragging(Vector3.UnitX);
        _game.Run(3f);

        Assert.Equal((hits, 1), (_hits, _completions));
    }

    private void Request() => _blow.RequestAnimation(() => _completions++);
}
