using QV.BuffViews;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Tests.Foes;
using Velmoor.Game.Tests.Levels;

namespace Velmoor.Game.Tests.Actors;

public class EnemyTests
{
    [Theory]
    [InlineData(0, 14, 3)] // placed by hand
    [InlineData(1, 34, 6)]
    [InlineData(10, 218, 39)]
    public void A_foe_grows_with_its_level(int level, int health, int attack)
    {
        using var game = new GameHost();
        Arena.Open();

        var wolf = Arena.AddFoe("Wolf", level: level);

        Assert.Equal((health, health, attack), (wolf.GetCurrentHealth(), wolf.GetMaxHealth(), wolf.GetStat("Attack").GetFinalValueInt()));
    }

    [Fact]
    public void A_foe_dies_once_and_comes_back_from_the_pool_as_new()
    {
        using var game = new GameHost();
        Arena.Open();
        var wolf = Arena.AddFoe();
        var told = new List<string>();
        wolf.OnDeathEvent.Add(_ => told.Add("death"));
        Enemy.OnEnemyHit += _ => told.Add("hit");
        Enemy.OnEnemyKilled += _ => told.Add("killed");

        Hit(wolf, 0);
        Hit(wolf, 1000);
        Hit(wolf, 1000);
        Assert.Equal(["hit", "death", "killed"], told);

        game.Run(1f); // it bursts, and goes back to the pool
        Assert.Same(wolf, Arena.AddFoe(at: new Vector3(5f, 0f, 0f), level: 2));
        Assert.Equal((false, false, 55, true), (wolf.IsDead, wolf.isAlerted, wolf.GetCurrentHealth(), wolf.Agent.IsOnMesh));
    }

    [Fact]
    public void A_foe_led_too_far_walks_home_and_heals()
    {
        using var game = new GameHost();
        Arena.Open();
        var wolf = Arena.AddFoe();
        wolf.ConfigureCombatRules(new EnemyCombatRules(10f, 0f, 5f));
        Hit(wolf, 20);
        wolf.WarpTo(new Vector3(11f, 0f, 0f));

        game.Step();
        Assert.True(wolf.IsRetreating);
        game.RunUntil(() => !wolf.IsRetreating, withinSeconds: 3f);
        Assert.Equal(14, wolf.GetCurrentHealth());
        game.Run(seconds: 3.2f);

        Assert.Equal(34, wolf.GetCurrentHealth());
        Assert.InRange(wolf.Transform.Position.Length(), 0f, 0.5f);
    }

    [Fact]
    public void Poison_neither_turns_a_foe_round_on_its_way_home_nor_keeps_it_from_healing_there()
    {
        using var game = new GameHost();
        Arena.Open();
        var (hero, wolf) = (Arena.AddHero(), Arena.AddFoe("Wolf", Vector3.UnitZ * 3f, level: 9));
        wolf.ConfigureCombatRules(new EnemyCombatRules(0f, 15f, 5f));
        Hit(wolf, wolf.GetMaxHealth() / 2);
        wolf.GrantBuff("Poison", hero);
        hero.WarpTo(Vector3.UnitZ * -40f);
        game.Run(0.2f);
        var (doses, alerts) = (0, 0);
        wolf.OnDamageTaken.Add(_ => doses++);
        Enemy.OnEnemyAlerted += _ => alerts++;

        game.Run(seconds: 12f);

        Assert.True(doses > 2);
        Assert.InRange(wolf.GetHealthRemainRatio(), 0.9f, 1f);
        Assert.Equal(0, alerts);
    }

    [Fact]
    public void A_boss_who_heals_at_home_begins_the_fight_anew()
    {
        using var duel = new Duel("Hatchoo");
        var look = duel.Foe.FindAllInChildren<Model>()[0];
        duel.Foe.SetHealthByRatio(20);
        duel.Foe.SetToAlert(invokeOthers: false);
        duel.Game.RunUntil(() => look.Recipe == "Hatchoo3", withinSeconds: 10f);

        duel.Hero.WarpTo(Vector3.UnitZ * -30f);
        duel.Game.RunUntil(() => duel.Foe.GetHealthRatio() >= 1f, withinSeconds: 20f);
        duel.Begun.Clear();
        duel.Hero.WarpTo(Vector3.Zero);
        duel.Foe.SetToAlert(invokeOthers: false);
        duel.Game.Run(8f);
        Assert.Equal(("Entrance", "Hatchoo"), (duel.Begun[0], look.Recipe));
    }

    [Fact]
    public void A_foe_on_its_way_home_turns_round_when_it_is_alerted()
    {
        using var duel = new Duel("Grubbin", distance: 3f);
        duel.Foe.SetToAlert(invokeOthers: false);
        duel.Game.Run(0.5f);
        duel.Hero.WarpTo(Vector3.UnitZ * -60f);
        duel.Game.RunUntil(() => duel.Foe.IsRetreating, withinSeconds: 5f);

        duel.Hero.WarpTo(duel.Foe.Transform.Position + Vector3.UnitX * 5f);
        duel.Foe.SetToAlert(invokeOthers: false);
        duel.Game.Step();
        Assert.Equal((true, false), (duel.Foe.isAlerted, duel.Foe.IsRetreating));
    }

    [Fact]
    public void A_frozen_foe_stays_frozen_when_it_gives_up_the_chase()
    {
        using var game = new GameHost();
        Arena.Open();
        var wolf = Arena.AddFoe();
        wolf.ConfigureCombatRules(new EnemyCombatRules(10f, 0f, 5f));
        Hit(wolf, 1);
        wolf.ApplyStatusEffect("Freeze", wolf, wolf);
        wolf.WarpTo(new Vector3(11f, 0f, 0f));

        game.Step();

        Assert.Equal((true, 0f), (wolf.IsRetreating, wolf.View.AbsoluteAnimationSpeed));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void A_boss_is_gone_two_seconds_after_it_falls(bool isTakenAway, int timesTold)
    {
        using var game = new GameHost();
        Arena.Open();
        var gulp = (Boss)Arena.AddFoe("Gulp");
        var told = 0;
        gulp.OnBossDeath += () => told++;

        Hit(gulp, 10_000);
        game.Run(seconds: 1.9f);
        Assert.Equal(0, told);
        if (isTakenAway)
            gulp.ForceDestroy();
        game.Run(seconds: 1.8f);

        Assert.Equal((timesTold, false), (told, gulp.Object.Active));
    }

    [Fact]
    public void The_dummy_tells_of_every_hit_and_stands_up_again()
    {
        using var game = new GameHost();
        Arena.Open();
        var dummy = Arena.AddFoe("TrainingScarecrow");
        var told = new List<int>();
        Dummy.OnDummyDamageTaken += told.Add;

        Hit(dummy, 25);
        Hit(dummy, 5000);
        GameActorContainer.ForceDestroyAllEnemies();

        Assert.Equal([25, 5000], told);
        Assert.Equal((false, 1000, true), (dummy.IsDead, dummy.GetCurrentHealth(), dummy.Object.Active));
    }

    [Fact]
    public void A_far_foe_sleeps_until_the_hero_comes_near_and_its_buffs_run_on()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var hero = Travel.Hero;
        var home = hero.Transform.Position;
        var (wolf, boss) = (Arena.AddFoe("Wolf", home), Arena.AddFoe("Gulp", home + Vector3.UnitX * 80f));
        wolf.Agent.Enabled = false; // so that it can be put anywhere
        wolf.GrantBuff("Slow");

        var sleeps = ((float[])[40f, 45f, 40f, 33f, 45f]).Select(metres =>
        {
            wolf.Transform.Position = home + Vector3.UnitZ * metres;
            game.Run(seconds: 0.6f);
            return wolf.IsPerformanceDormant;
        });
        Assert.Equal([false, true, true, false, true], sleeps);
        Assert.Equal((false, false, false), (wolf.animator.Enabled, wolf.HasStatus("Slow"), boss.IsPerformanceDormant));

        Hit(wolf, 1);
        Assert.Equal((false, true, true), (wolf.IsPerformanceDormant, wolf.animator.Enabled, wolf.ClonedStatsBar!.ActiveAndEnabled));
    }

    [Fact]
    public void A_second_stun_shows_its_stars_at_once_as_the_first_did()
    {
        using var duel = new Duel("Grubbin", distance: 3f);
        for (var stun = 0; stun < 2; stun++)
        {
            duel.Foe.GrantBuff("Stun", duel.Hero);
            duel.Game.Step();
            Assert.All(duel.Game.Get<BuffVisual>().BuffVfxList, stars => Assert.Equal(3, stars.Count));
            duel.Game.Run(seconds: 2f);
        }
    }

    [Fact]
    public void A_frightened_foe_runs_away_and_then_comes_back()
    {
        using var duel = new Duel("Grubbin", distance: 3f);
        duel.Foe.SetToAlert(invokeOthers: false);

        duel.Foe.ApplyStatusEffect("Slow", duel.Hero, duel.Foe);
        duel.Foe.ApplyStatusEffect("Fear", duel.Hero, duel.Foe);
        duel.Game.Run(seconds: 1.4f);
        Assert.InRange(duel.Distance, 4.5f, 10f);
        Assert.InRange(duel.Foe.View.CurrentMovementAnimationSpeed, 0.5f, 0.9f);

        duel.Game.RunUntil(() => duel.Hits.Count > 0, withinSeconds: 8f);
        Assert.Equal(1f, duel.Foe.View.CurrentMovementAnimationSpeed);
    }

    [Theory]
    [InlineData("Wolf")]
    [InlineData("Grubbin")]
    [InlineData("Moler")]
    [InlineData("OrcRecruit")]
    public void A_pack_does_not_stand_in_each_other(string key)
    {
        using var game = new GameHost();
        Arena.Open();
        Arena.AddHero().SetDamageImmunity(float.MaxValue);
        var pack = Enumerable.Range(0, 10).Select(i => Arena.AddFoe(key, new Vector3(i % 2 * 0.1f, 0f, 6f))).ToList(); // all on one spot
        pack.ForEach(foe => foe.SetToAlert(invokeOthers: false));
        game.Run(seconds: 1f);

        var framesInEachOther = new int[pack.Count, pack.Count];
        var longest = 0;
        for (var frame = 0; frame < 20 * 60; frame++)
        {
            game.Step();
            foreach (var (a, b) in from a in Enumerable.Range(0, pack.Count) from b in Enumerable.Range(0, a) select (a, b))
            {
                var isInside = Vector3.Distance(pack[a].Transform.Position, pack[b].Transform.Position) < pack[a].Agent.Radius;
                longest = Math.Max(longest, framesInEachOther[a, b] = isInside ? framesInEachOther[a, b] + 1 : 0);
            }
        }

        Assert.InRange(longest, 0, 90); // two may cross, and nobody steps aside in the middle of a blow
    }

    internal static void Hit(CharacterActor whom, int damage) =>
        whom.TakeDamage(new AttackMessage { defender = whom, attacker = whom, damage = damage });
}
