using Velmoor.Game.Actors.Behaviours;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Tests.Foes;

public sealed class ScriptTaskTests : IDisposable
{
    private readonly Duel _duel = new("Wolf", distance: 20f);
    private readonly List<(string Id, float At)> _marks = [];

    public ScriptTaskTests()
    {
        foreach (var id in (string[])["yes", "no"])
            _duel.Foe.Object.AddChild(id, new Mark(() => _marks.Add((id, Time.Now))) { AiActionId = id });
    }

    public void Dispose() => _duel.Dispose();

    [Theory]
    [InlineData("ChaseTarget(1, 0)", "yes", 1f)]
    [InlineData("ChaseTarget(1, 0, 2, false)", "no", 1f)]
    [InlineData("ChaseTarget(0, 6.6, 2, true)", "yes", 2f)]
    [InlineData("ChaseTarget(0, 0, 10.1, false)", "yes", 3f)]
    [InlineData("CircleTarget(1, 3)", "no", 1f)]
    [InlineData("FaceTarget(1)", "yes", 1f)]
    [InlineData("FaceTarget(2, 90, 10, \"\")", "yes", 0f)]
    [InlineData("Flee(0.5)", "yes", 0.5f)]
    [InlineData("AttackCooldown(\"CharacterData\")", "yes", 1.5f)]
    [InlineData("AttackCooldown(-1)", "yes", 0f)]
    [InlineData("PlayAction(\"Bite\", \"CharacterData\")", "no", 0f)]
    [InlineData("BeginPhase(1, \"Bite\", 0.5)", "no", 0f)]
    [InlineData("sequence\n  IncrementCounter(\"Phase\")\n  BeginPhase(1, \"Bite\")", "no", 0f)]
    [InlineData("TierAtLeast(1)", "no", 0f)] // whoever meets a foe for the first time
    [InlineData("CompleteAny(\"Walk\", \"GiveUp\")", "no", 0.5f)]
    [InlineData("sequence\n  IncrementCounter(\"a\")\n  CounterAtLeast(\"a\", 1)\n  ResetCounter(\"a\")\n  not\n   CounterAtLeast(\"a\", 1)", "yes", 0f)]
    [InlineData("sequence\n  StartCooldown(\"a\", 1)\n  not\n   CooldownReady(\"a\")\n  Delay(1, 1)\n  CooldownReady(\"a\")", "yes", 1f)]
    [InlineData("sequence\n  ShuffleBranches(1, 2)\n  selector\n   IsBranch(1, 0, 1)\n   IsBranch(1, 1, 1)", "yes", 0f)]
    public void A_task_ends_as_it_should_and_leaves_the_foe_standing(string task, string outcome, float seconds)
    {
        _duel.Script(
            $"selector\n sequence\n  {task.Replace("\n", "\n ")}\n  PlayAction(\"yes\", 0)\n PlayAction(\"no\", 0)\nDelay(100)",
            "tree(\"Walk\")\n ChaseTarget(0, 0)\ntree(\"GiveUp\")\n not\n  Delay(0.5)");
        var start = Time.Now;

        _duel.Game.Run(seconds + 0.2f);
        var distance = _duel.Distance;
        _duel.Game.Run(0.3f);

        Assert.Equal(outcome, Assert.Single(_marks).Id);
        Assert.Equal(seconds, _marks[0].At - start, 0.1f);
        Assert.Equal(distance, _duel.Distance);
    }

    [Fact]
    public void A_phase_begins_once_and_none_follows_a_later_one()
    {
        _duel.Script("selector\n BeginPhase(3, \"yes\", 0.3)\n BeginPhase(2, \"no\", 0.6)\n BeginPhase(1, \"no\")\n Delay(0.1)");
        _duel.Game.Run(0.5f);
        _duel.Foe.SetHealthByRatio(20);
        _duel.Game.Run(2f);

        Assert.Equal(["no", "yes"], _marks.Select(mark => mark.Id));
    }

    [Fact]
    public void A_chase_that_the_script_leaves_behind_is_stopped()
    {
        _duel.Script("reactive selector\n sequence\n  TargetWithinDistance(18)\n  Delay(100)\n ChaseTarget(0, 0)");
        _duel.Game.Run(2f);
        Assert.Equal(18f, _duel.Distance, 0.2f);
    }

    [Fact]
    public void Chases_that_keep_moving_lose_no_ground_between_them()
    {
        _duel.Script("ChaseTarget(0.1, 0, 1, true, true)");
        _duel.Game.Run(2f);
        Assert.Equal(20f - 2f * 3.3f, _duel.Distance, 0.2f);
    }

    [Fact]
    public void The_range_is_asked_before_each_action_of_a_row()
    {
        _duel.Script("selector\n PlayActions(\"Bite|yes\", 25)\n PlayAction(\"no\", 0)\nDelay(100)");
        _duel.Game.Run(0.2f);
        _duel.Hero.WarpTo(Vector3.UnitZ * -10f);
        _duel.Game.Run(1f);
        Assert.Equal(("Bite", "no"), (Assert.Single(_duel.Begun), Assert.Single(_marks).Id));
    }

    [Fact]
    public void Only_actions_in_play_are_drawn()
    {
        _duel.Foe.Object.FindChild("no")!.Active = false;
        _duel.Script("PlayRandomAction(\"no|yes\", 0)");
        _duel.Game.Run(0.5f);
        Assert.Equal(["yes"], _marks.Select(mark => mark.Id).Distinct());
    }

    [Fact]
    public void The_late_end_of_a_broken_off_fallback_does_not_end_the_next_dash()
    {
        var dash = _duel.Action<StylizedAnimationState_DashAttack>("Pounce");
        var fallback = dash.Object.AddChild("Fallback", new SlowAction());
        (dash.DashDistance, dash.TargetSeparationPadding, dash.FallbackAction) = (0f, 100f, fallback);
        _duel.Script("PlayActions(\"Pounce|yes\", 0)\nDelay(100)");
        _duel.Game.RunUntil(() => fallback.HasBegun);

        _duel.Foe.Get<EnemyTreeBehavior>().CancelExecution();
        _duel.Foe.Get<EnemyTreeBehavior>().Tick();
        fallback.End();

        Assert.Empty(_marks);
    }

    private sealed class SlowAction : GameActorAction
    {
        public bool HasBegun { get; private set; }

        public override void DoAction() => HasBegun = true;
        public void End() => base.DoAction();
    }

    private sealed class Mark(Action note) : GameActorAction
    {
        public override void DoAction()
        {
            note();
            base.DoAction();
        }
    }
}
