using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.DevTools;

namespace Velmoor.Game.Tests.Actors;

public class CharacterMovementTests
{
    [Theory]
    [InlineData(0f, 3.3f)]
    [InlineData(50f, 4.95f)]
    [InlineData(-150f, 0f)]
    public void Speed_follows_the_boost(float boost, float metres)
    {
        using var game = new GameHost();
        Arena.Open();
        var wolf = Arena.AddFoe();
        wolf.GetStat("MovementSpeedBoost").SetBaseValue(boost);

        Assert.Equal(metres, CharacterActor.GetMovementSpeed(wolf.CombatUnit), 1e-4f);
    }

    [Theory]
    [InlineData("Magda")]
    [InlineData("SirLadle")]
    public void A_hero_never_stands_in_a_boss(string key)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero();
        var boss = Arena.AddFoe(key, Vector3.UnitZ * 0.3f);
        game.Run(0.5f);

        Assert.InRange(Vector3.Distance(hero.Transform.Position, boss.Transform.Position) / (hero.Agent.Radius + boss.Agent.Radius), 0.7f, 1f);
    }

    [Theory]
    [InlineData(0f, 0.2f, 2f)]
    [InlineData(0f, -0.2f, -2f)]
    [InlineData(Arena.Reach - 1f, 0.2f, 0.2f)] // between it and the edge he has no room
    public void A_hero_runs_round_a_boss_on_his_side_or_else_through_it_and_loses_no_time(float x, float aside, float asideThen)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero(at: new Vector3(x + aside, 0f, -4f));
        Arena.AddFoe("Magda", new Vector3(x, 0f, 0f));

        game.RunUntil(() =>
        {
            hero.Dragging(Vector3.UnitZ);
            return hero.Transform.Position.Z > 4f;
        }, withinSeconds: 8f / hero.EffectiveMovementSpeed + 0.3f);

        Assert.Equal(asideThen, hero.Transform.Position.X - x, 0.1f);
    }

    [Fact]
    public void Who_ran_into_a_boss_at_the_edge_and_stopped_there_runs_on_round_it()
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero(at: new Vector3(Arena.Reach - 0.8f, 0f, -4f));
        var boss = Arena.AddFoe("Magda", new Vector3(Arena.Reach - 1f, 0f, 0f));
        Run(Vector3.UnitZ, until: -1.2f);
        hero.MouseUp();
        game.Run(0.6f);

        Run(new Vector3(-0.3f, 0f, 1f), until: 0f); // the free side

        Assert.InRange(Vector3.Distance(hero.Transform.Position, boss.Transform.Position) / (hero.Agent.Radius + boss.Agent.Radius), 0.8f, 1.2f);

        void Run(Vector3 way, float until) => game.RunUntil(() =>
        {
            hero.Dragging(way.Normalized());
            return hero.Transform.Position.Z > until;
        });
    }

    [Fact]
    public void A_trembling_hand_leads_a_hero_round_a_boss_on_one_side()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 1f / 144f });
        Arena.Open();
        var hero = Arena.AddHero(at: Vector3.UnitZ * -4f);
        Arena.AddFoe("Magda");
        var (tremble, sides) = (2f, new HashSet<int>());

        game.RunUntil(() =>
        {
            hero.Dragging(Vector3.Transform(Vector3.UnitZ, Angle.AroundUp(tremble = -tremble)));
            sides.Add(MathF.Sign(MathF.Round(hero.Transform.Forward.X))); // 0 while he looks rather ahead
            return hero.Transform.Position.Z > 4f;
        });

        Assert.Equal(2, sides.Count); // ahead and to one side
    }

    [Theory]
    [InlineData(4f, 0.5f, false, 4f, 1)]
    [InlineData(4f, 0f, false, 0f, 1)] // nowhere to go
    [InlineData(18f, 0.5f, false, 9.6f, 1)] // ends where the ground does
    [InlineData(4f, 0.5f, true, 2f, 0)]
    public void A_dash_ends_on_the_ground(float metres, float seconds, bool isBrokenOff, float reached, int timesDone)
    {
        using var game = new GameHost();
        Arena.Open();
        var start = Vector3.UnitX * (Arena.Reach - 10f);
        var dummy = Arena.AddFoe("TrainingScarecrow", start);
        var done = 0;

        dummy.HandleTweenMovement(Vector3.UnitX, start + Vector3.UnitX * metres, seconds, Ease.Linear, false, () => done++);
        game.Run(seconds: 0.25f);
        if (isBrokenOff)
            dummy.KillDash();
        game.Run(seconds: 0.5f);

        Assert.Equal(reached, dummy.Transform.Position.X - start.X, 0.2f);
        Assert.Equal((timesDone, true), (done, dummy.Agent.IsOnMesh));
    }

    [Theory]
    [InlineData(20)]
    [InlineData(144)]
    public void A_push_carries_as_far_at_any_frame_rate(int framesPerSecond)
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 1f / framesPerSecond });
        Arena.Open();
        var foe = Arena.AddFoe("TrainingScarecrow");
        game.Run(0.5f);

        foe.AddExternalNavmeshForce(new() { PullPoint = Vector3.UnitX * 9f, Power = 10f, Duration = 0.25f, StartTime = Time.Now });
        game.Run(0.5f);

        Assert.Equal(10f * 0.25f * 0.25f / 2f, foe.Transform.Position.X, 0.01f);
    }

    [Theory]
    [InlineData("Wolf", 10, true)]
    [InlineData("Wolf", 0, false)]
    [InlineData("Gulp", 10, false)]
    public void A_hit_pushes_those_who_can_be_pushed(string key, int knockback, bool isPushed)
    {
        using var game = new GameHost();
        Arena.Open();
        var (foe, attacker) = (Arena.AddFoe(key), Arena.AddFoe("TrainingScarecrow", new Vector3(-5f, 0f, 0f)));
        var row = new AttackData { Knockback = knockback };

        foe.TakeHit(new AttackMessage { attacker = attacker, attackPoint = -Vector3.UnitX, attackData = row });
        game.Run(seconds: 0.5f);

        Assert.Equal(isPushed, foe.Transform.Position.X > 0.1f);
    }

    [Fact]
    public void The_nearest_foe_is_measured_to_its_edge_and_the_dead_do_not_count()
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero();
        var (small, large) = (Arena.AddFoe("Grubbin", new Vector3(4.8f, 0f, 0f)), Arena.AddFoe("Gulp", new Vector3(0f, 0f, 5f)));

        Assert.Null(GameActorContainer.GetClosestCharacterActor(Vector3.Zero, 3f, hero));
        Assert.Same(large, GameActorContainer.GetClosestCharacterActor(Vector3.Zero, 9f, hero));
        Assert.Same(large, GameActorContainer.GetClosestCharacterActorWithinNavmeshPath(Vector3.Zero, 9f, hero));
        Assert.Same(hero, GameActorContainer.GetClosestCharacterActor(large.Transform.Position, 9f, small));
        large.KillGameActor(null);
        Assert.Same(small, GameActorContainer.GetClosestCharacterActor(Vector3.Zero, 9f, hero));
    }
}
