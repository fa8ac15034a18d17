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
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        var (start, realStart, lost, stunned) = (Time.Now, Time.UnscaledNow, 0, 0f);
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

        var (seconds, leader) = (Time.Now - start, fight.Foes[0]);
        output.WriteLine($"{key}, {fight.Foes.Count} of level {leader.level}: {seconds:0} s ({Time.UnscaledNow - realStart:0} with hit stops), "
            + $"stunned for {stunned:0} s, {100 * lost / hero.GetMaxHealth()} % of the hero's health");
        var (shortest, longest) = leader is Boss ? (45f, 90f) : leader.IsElite ? (12f, 20f) : (8f, 14f);
        Assert.All(fight.Foes, foe => Assert.True(foe.IsDead));
        Assert.InRange(seconds, shortest * 2f / 3f, longest * 4f / 3f);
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
