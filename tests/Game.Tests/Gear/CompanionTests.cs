using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Tests.Gear;

public class CompanionTests
{
    [Theory]
    [InlineData("Pocket", false, true, 0f)]
    [InlineData("Brenda", true, false, 0f)]
    [InlineData("CountMole", false, true, 1.5f)]
    [InlineData("Gourdon", false, false, 4f)]
    [InlineData("Wink", false, false, 1.4f)]
    [InlineData("DoctorSnail", false, false, 0f)]
    [InlineData("Grumble", false, false, 2.2f)]
    [InlineData("Tax", true, false, 1.2f)]
    public void A_pet_fetches_and_fights_as_its_kind_does(string key, bool fetchesGold, bool fetchesMaterials, float secondsBetweenHits)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero(isUnlocked: true);
        Wardrobe.Wear(key);
        var (heroHits, heroCoins) = (0, 0);
        hero.OnAttackAfterHit.Add(_ => heroHits++);
        hero.OnGoldPickUp.Add(() => heroCoins++);
        var hits = Posts.HitsOn(Posts.Add(new Vector3(0f, 0f, 7f))); // beyond the reach of his sword
        var coin = DropItemManager.DropGold(default, amount: 5);
        var wool = DropItemManager.DropRawItem(default, GameDataManager.Instance.GetGameDataWithKey<RawItemData>("MeadowWool")!, amount: 1);
        foreach (var drop in new[] { coin, wool })
        {
            drop.AutoMagnet = drop.CanBeMagneted = false;
            drop.Transform.Position = new Vector3(-12f, 0f, 0f);
            drop.PlayDropAnimation(drop.Transform.Position);
        }

        game.Run(7f);

        Assert.Equal((fetchesGold, fetchesMaterials), (!coin.Exists(), !wool.Exists()));
        Assert.Equal((fetchesGold ? 1 : 0, hits.Count), (heroCoins, heroHits)); // what it does counts as his
        Assert.Equal(secondsBetweenHits, hits.Count == 0 ? 0f : hits[1] - hits[0], tolerance: 0.1f);
    }

    [Theory]
    [InlineData("Gourdon", 100f, 200f, 160f)]
    [InlineData("Gourdon", 200f, 100f, 160f)]
    [InlineData("Tax", 100f, 200f, 20f)] // it bites
    public void A_pet_that_shoots_is_as_strong_beside_a_hero_of_magic(string key, float attack, float magic, float expected)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero(isUnlocked: true);
        Wardrobe.Wear(key);
        hero.GetStat("Attack").SetBaseValue(attack);
        hero.GetStat("MATK").SetBaseValue(magic);
        Posts.Add(new Vector3(0f, 0f, 7f));

        game.Run(3f);

        Assert.Equal(expected, game.Get<Pet>().GetStat("Attack").GetBaseValue());
    }

    [Theory]
    [InlineData("Pocket")]
    [InlineData("Brenda")]
    [InlineData("CountMole")]
    [InlineData("Gourdon")]
    [InlineData("Wink")]
    [InlineData("DoctorSnail")]
    [InlineData("Grumble")]
    [InlineData("Tax")]
    public void A_pet_keeps_up_on_the_run_and_into_the_next_area(string key)
    {
        using var game = MissionScene.Play(5);
        Wardrobe.Wear(key);
        Run(game, PartyManager.Instance!.LeaderHeroPlayer!, seconds: 3f);
        Assert.InRange(DistanceOfPet(), 0f, 8.5f); // a fighter may be after a foe

        LevelManager.Instance!.BuildArea(GameDataManager.Instance.GetGameDataWithKey<AreaData>("MillHill"));
        game.RunUntil(() => LevelManager.Instance is { IsReady: true, CurrentAreaData.Key: "MillHill" });

        Assert.InRange(DistanceOfPet(), 0f, 2f);

        static float DistanceOfPet() =>
            Vector3.Distance(Assert.Single(Scene.FindAll<Pet>()).Transform.Position, PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position);
    }

    [Fact]
    public void A_pet_steps_out_of_a_foe()
    {
        using var game = new GameHost();
        Arena.Open();
        Arena.AddHero(isUnlocked: true);
        Wardrobe.Wear("Pocket");
        var pet = game.Get<Pet>();
        var foe = Arena.AddFoe("TrainingScarecrow", pet.Transform.Position);

        game.Run(0.5f);

        Assert.InRange(Vector3.Distance(pet.Transform.Position, foe.Transform.Position), foe.Agent.Radius, 1f);
    }

    [Fact]
    public void Brenda_brakes_when_she_has_caught_up_and_Wink_never_leaves_the_head()
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero(isUnlocked: true);
        Wardrobe.Wear("Brenda");
        Run(game, hero, seconds: 2f);
        game.RunUntil(() => game.Get<Pet>().animator.CurrentState().IsName("Brake"), withinSeconds: 3f);

        Wardrobe.Wear("Wink");
        Run(game, hero, seconds: 1f);
        Assert.InRange(Vector3.Distance(game.Get<Pet>().animator.Transform.Position, hero.Transform.Position), 0.8f, 1.4f);
    }

    [Theory]
    [InlineData("PatientGoat")]
    [InlineData("RockingHorse")]
    [InlineData("Sunday")]
    [InlineData("VeryLargeSnail")]
    [InlineData("UsedCarpet")]
    public void A_mount_carries_the_hero_and_gives_his_body_back_when_it_goes(string key)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero(isUnlocked: true);
        Wardrobe.Wear(key);
        var onFoot = Run(game, hero, seconds: 1.4f);
        Assert.False(hero.isMounted);

        var riding = Run(game, hero, seconds: 1.4f);
        Assert.True(riding > onFoot * 1.1f);
        Assert.Same(game.Get<Mount>().mountPoint.Object, hero.View.Object.Parent);
        Assert.NotSame(hero.View.Object, hero.uniqueWeapon!.Object.Parent!.Parent); // on his back, not in his hand

        game.Get<Mount>().UnEquip();
        game.Step();
        Assert.False(hero.isMounted);
        Assert.Same(hero.Root.Object, hero.View.Object.Parent);
    }

    /// <returns>The metres that he has come.</returns>
    private static float Run(GameHost game, HeroPlayer hero, float seconds)
    {
        InputManager.Instance!.SetControlReady(false);
        var (start, end) = (hero.Transform.Position, Time.UnscaledNow + seconds);
        while (Time.UnscaledNow < end)
        {
            hero.Dragging(Vector3.UnitZ);
            game.Step();
        }

        return Vector3.Distance(start, hero.Transform.Position);
    }
}
