using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;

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

    internal static void Hit(CharacterActor whom, int damage) => whom.TakeDamage(new AttackMessage { defender = whom, attacker = whom, damage = damage });
}
