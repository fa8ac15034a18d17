using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;

namespace Velmoor.Game.Tests.Attacks;

/// <summary>On the steepest way of all, which leads north through the Furnaces.</summary>
public class HillTests
{
    private static readonly Vector3 Top = new(25.8f, 3.4f, 71.5f);

    [Theory]
    [InlineData(FlightKind.Shot, 5f)]
    [InlineData(FlightKind.Lob, 5f)]
    [InlineData(FlightKind.Rain, 3.2f)] // the edge of its circle
    public void What_flies_up_a_hill_or_lands_there_hurts(FlightKind flight, float distance)
    {
        using var game = new GameHost();
        Arena.Open("Area_Furnaces");
        var (striker, victim) = (Striker.Enter(), Striker.AddVictim());
        victim.WarpTo(Top);
        striker.SetTarget(victim);

        var radius = flight == FlightKind.Shot ? 0.35f : 3f;
        var plan = new ProjectilePlan(flight, "Wolf_Bite", new(LookFamily.Arrow, Color.White)) { Radius = radius };
        PoolingSystem.LaunchBullet(plan.Template, Slopes.Follow(Top, new Vector3(0f, 0.9f, -distance)), Quaternion.Identity, striker);
        game.Run(2f);

        Assert.Equal(100, Striker.DamageTo(victim));
    }

    [Theory]
    [InlineData("AnvilTroll", "Stamp", 2.9f)]
    [InlineData("Tubb", "Plug", 5.5f)] // pulls
    [InlineData("SirLadle", "Joust", 3f)]
    [InlineData("ClockCrab", "Strike", 3f)] // jumps
    public void A_foe_strikes_runs_and_jumps_up_a_hill_and_nobody_leaves_the_ground(string key, string action, float distance)
    {
        using var game = new GameHost();
        Arena.Open("Area_Furnaces");
        var hero = Arena.AddHero(at: Top);
        var hits = 0;
        hero.OnDamageTaken.Add(hit => hits += hit.attackData?.Key == $"{key}_{action}" ? 1 : 0);
        var foe = Arena.AddFoe(key, Slopes.Follow(Top, Vector3.UnitZ * -distance));
        foe.SetTarget(hero);
        foe.LookMovementDirection(Vector3.UnitZ, 1f);
        var coin = DropItemManager.DropGold(Slopes.Follow(Top, Vector3.UnitZ * -4f), amount: 1);
        var isOver = false;
        foe.ActionContainer.Object.FindChild(action)!.Get<IAnimationCombatAction>().RequestAnimation(() => isOver = true);
        game.RunUntil(() =>
        {
            Assert.Equal(0f, Slopes.Level(foe.Transform.Position).Y, 0.05f);
            Assert.Equal(0f, Slopes.Level(hero.Transform.Position).Y, 0.05f);
            if (coin.Exists() && coin.IsDropItemLanded)
                Assert.Equal(0f, Slopes.Level(coin.Transform.Position).Y, 0.05f);
            return isOver && !coin.Exists();
        });

        Assert.Equal(1, hits);
    }

    [Fact]
    public void A_hammer_raises_dust_where_it_meets_the_hill()
    {
        using var game = new GameHost();
        Arena.Open("Area_Furnaces");
        Arena.AddHero(at: Top, isUnlocked: true);
        Wardrobe.Wear("OldRoot");
        PartyManager.Instance!.LeaderHeroPlayer!.WarpTo(Top);
        Arena.AddFoe(at: Slopes.Follow(Top, Vector3.UnitZ * 1.5f));

        SceneObject? dust = null;
        game.RunUntil(() => (dust = PoolingSystem.Instance.Object.FindByName("Gear/Slam(Clone)")) is not null);
        Assert.Equal(0f, Slopes.Level(dust!.Transform.Position).Y, 0.05f);
    }
}
