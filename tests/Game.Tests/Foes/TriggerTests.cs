using Velmoor.Engine.Collisions;
using Velmoor.Game.Actors.Triggers;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Combos;

namespace Velmoor.Game.Tests.Foes;

public sealed class TriggerTests : IDisposable
{
    private readonly Duel _duel = new("Grubbin", distance: 1f);
    private readonly SceneObject _holder = new("Trigger");
    private string _told = "";

    public void Dispose() => _duel.Dispose();

    [Fact]
    public void Conditions_are_asked_up_to_the_first_that_fails()
    {
        var trigger = Watch(new GameTrigger_OnEnemyDied { GameConditions = [Asked(true), Asked(false), Asked(true)] });
        _duel.Foe.KillGameActor(null);
        trigger.GameConditions.Clear();
        trigger.AttemptEvent();

        Assert.Equal("??-+", _told);
    }

    [Fact]
    public void A_one_time_trigger_fires_for_the_hero_and_only_once()
    {
        _holder.Transform.Position = Vector3.UnitX * 10f;
        _holder.Add(new SphereCollider { Radius = 1f, IsTrigger = true });
        Watch(new GameTrigger_OneTime { Key = "SawTheWell" });

        _duel.Foe.WarpTo(_holder.Transform.Position);
        _duel.Game.Run(0.1f);
        Assert.Equal("", _told);
        foreach (var x in (float[])[10f, 0f, 10f])
        {
            _duel.Hero.WarpTo(Vector3.UnitX * x);
            _duel.Game.Run(0.1f);
        }

        Assert.Equal("+", _told);
    }

    [Fact]
    public void A_hit_trigger_is_silent_once_it_is_destroyed()
    {
        Watch(new GameTrigger_OnAttackHit { GameActor = _duel.Foe });
        _duel.Foe.SetToAlert(invokeOthers: false);
        _duel.Game.RunUntil(() => _duel.Hits.Count == 1);
        _holder.Destroy();
        _duel.Game.RunUntil(() => _duel.Hits.Count == 2);

        Assert.Equal("+", _told);
    }

    [Theory]
    [InlineData(0.3f, "Cast")]
    [InlineData(0.7f, "Default")]
    public void A_drag_breaks_an_action_off_only_in_its_window(float time, string state)
    {
        var hero = _duel.Hero;
        var action = _holder.Add(new StylizedAnimationState_Action { AnimationData = new() { StateName = "Cast" } });
        action.SetOwner(hero);
        _holder.Add(new DragToAttackCancel { NormalizedTimeRange = new Vector2(0.6f, 0.9f) }).SetOwner(hero);
        var combo = _holder.Add<Combo>();

        action.Play();
        _duel.Game.RunUntil(() => action.NormalizedTime >= time);
        combo.Dragging(Vector3.UnitX);
        _duel.Game.Step();

        Assert.Equal(state, hero.animator.CurrentState().Name);
    }

    private T Watch<T>(T trigger) where T : GameTriggerBase
    {
        trigger.OnSucessEvents.Add(() => _told += "+");
        trigger.OnFailEvents.Add(() => _told += "-");
        return _holder.Add(trigger);
    }

    private Answer Asked(bool passes) => new(passes, () => _told += "?");

    private sealed class Answer(bool passes, Action note) : GameCondition
    {
        public override bool ConditionPass()
        {
            note();
            return passes;
        }
    }
}
