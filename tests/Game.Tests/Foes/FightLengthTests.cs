using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.CombatTest;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Missions;

namespace Velmoor.Game.Tests.Foes;

public sealed class FightLengthTests(ITestOutputHelper output)
{
    [Theory]
    [InlineData("Mossgate_Wolves")]
    [InlineData("Gulp")]
    public void A_fight_scene_sets_its_foes_on_the_hero(string key)
    {
        using var game = Begin(key, out var fight);
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        game.RunUntil(() => hero.GetHealthRatio() < 1f, what: "The first blow");
        Assert.Equal(key == "Gulp" ? 1 : 4, fight.Foes.Count);
    }

    /// <summary>Small foes must get to strike before they fall, and those who charge must not be a wall.</summary>
    [Theory]
    [InlineData("Wood_Caps"), InlineData("Winter_Snow"), InlineData("Winter_Goats")]
    [InlineData("Road_Mites"), InlineData("Stair_Bats"), InlineData("Stair_Socks")]
    public void A_pack_hurts_a_hero_who_steps_out_of_nothing_but_does_not_beat_him(string key)
    {
        using var game = Begin(key, out var fight);
        Assert.InRange(WalkUpToAll(game, fight).Lost, 0.1f, 0.7f);
    }

    [Fact]
    public void The_reward_waits_until_a_boss_has_fallen()
    {
        using var game = MissionScene.Play(180); // his poster was stamped at an earlier mission
        var (tubb, hasFallen) = ((Boss)Arena.AddFoe("Tubb", Travel.Hero.Transform.Position), false);
        tubb.OnBossDeath += () => hasFallen = true;

        tubb.KillGameActor(null);
        game.SkipUntil(() => Deeds.Mission.ID == 181);

        Assert.True(hasFallen);
    }

    /// <summary>For balancing: prints and checks how long a hero takes who walks up to each foe and steps out of nothing.</summary>
    [Trait("Rows", "many")]
    [Theory(Explicit = true)]
    [InlineData("Mossgate_Wolves"), InlineData("Duchess"), InlineData("Gulp"), InlineData("Tollmaster")]
    [InlineData("Bog_Mixed"), InlineData("SirLadle"), InlineData("OversleptBear")]
    [InlineData("Road_Drums"), InlineData("ChefGorm"), InlineData("Magda")]
    [InlineData("Velmoor_Mixed"), InlineData("LeftGlove"), InlineData("Registrar")]
    public void The_hero_of_its_time_wins_within_a_third_of_the_aim(string key)
    {
        using var game = Begin(key, out var fight);
        var (start, realStart) = (Time.Now, Time.UnscaledNow);
        var (lost, stunned) = WalkUpToAll(game, fight);

        var (seconds, leader) = (Time.Now - start, fight.Foes[0]);
        output.WriteLine($"{key}, {fight.Foes.Count} of level {leader.level}: {seconds:0} s ({Time.UnscaledNow - realStart:0} with hit stops), "
            + $"stunned for {stunned:0} s, {lost:P0} of the hero's health");
        var (shortest, longest) = leader is Boss ? (45f, 90f) : leader.IsElite ? (12f, 20f) : (8f, 14f);
        Assert.All(fight.Foes, foe => Assert.True(foe.IsDead));
        Assert.InRange(seconds, shortest * 2f / 3f, longest * 4f / 3f);
    }

    /// <summary>The hero walks up to one foe after the other, and is healed after every blow.</summary>
    /// <returns>What the blows took, as a share of his health, and for how many seconds he was stunned.</returns>
    private static (float Lost, float Stunned) WalkUpToAll(GameHost game, FightScene fight)
    {
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        var (lost, stunned) = (0, 0f);
        hero.OnDamageTaken.Add(hit =>
        {
            lost += hit.damage;
            hero.SetHealthByRatio(100);
        });

        for (var frame = 0; frame < 15_000 && fight.Foes.Find(foe => !foe.IsDead) is { } next; frame++)
        {
            var target = hero.Target as Enemy ?? next;
            if (Vector3.Distance(hero.Transform.Position, target.Transform.Position) > target.Agent.Radius + 1.5f && !hero.isStunned)
                hero.MoveInDirection((target.Transform.Position - hero.Transform.Position).Normalized(), 1f, lookForward: true);
            game.Step();
            stunned += hero.isStunned ? Time.Delta : 0f;
        }

        return ((float)lost / hero.GetMaxHealth(), stunned);
    }

    private static GameHost Begin(string key, out FightScene fight)
    {
        var game = new GameHost();
        Scene.Load("fight:" + key);
        game.Step();
        fight = game.Get<FightScene>();
        return game;
    }
}
