using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;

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

    /// <summary>For balancing: prints how long a hero takes who walks up to each foe and steps out of nothing.</summary>
    [Theory(Explicit = true)]
    [InlineData("Mossgate_Wolves"), InlineData("Duchess"), InlineData("Gulp"), InlineData("Tollmaster")]
    [InlineData("Bog_Mixed"), InlineData("SirLadle"), InlineData("OversleptBear")]
    [InlineData("Road_Drums"), InlineData("ChefGorm"), InlineData("Magda")]
    [InlineData("Velmoor_Mixed"), InlineData("LeftGlove"), InlineData("Registrar")]
    public void The_hero_of_its_time_wins(string key)
    {
        using var game = Begin(key, out var fight);
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        var (start, lost) = (Time.Now, 0);
        hero.OnDamageTaken.Add(hit =>
        {
            lost += hit.damage;
            hero.SetHealthByRatio(100);
        });

        for (var frame = 0; frame < 15_000 && fight.Foes.Find(foe => !foe.IsDead) is { } next; frame++)
        {
            var target = hero.Target as Game.Actors.Enemy ?? next;
            if (Vector3.Distance(hero.Transform.Position, target.Transform.Position) > target.Agent.Radius + 1.5f && !hero.isStunned)
                hero.MoveInDirection((target.Transform.Position - hero.Transform.Position).Normalized(), 1f, lookForward: true);
            game.Step();
        }

        output.WriteLine($"{key}, {fight.Foes.Count} of level {fight.Foes[0].level}: {Time.Now - start:0} s, {100 * lost / hero.GetMaxHealth()} % of the hero's health");
        Assert.All(fight.Foes, foe => Assert.True(foe.IsDead));
    }

    private static GameHost Begin(string key, out FightScene fight)
    {
        var game = new GameHost();
        Scene.Load("fight:" + key);
        game.Step();
        var scene = fight = game.Get<FightScene>();
        game.RunUntil(() => scene.Foes.Count > 0, what: "The start of the fight");
        return game;
    }
}
