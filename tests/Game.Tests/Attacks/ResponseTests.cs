using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Attacks.Feel;
using Velmoor.Game.Attacks.Numbers;
using Velmoor.Game.Attacks.Responses;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Save;

namespace Velmoor.Game.Tests.Attacks;

public class ResponseTests
{
    [Theory]
    [InlineData(5, 3, 0f, 76)]
    [InlineData(1, 30, 0f, 1240)]
    [InlineData(50, 1, 0f, 2)]
    [InlineData(5, 5, 50f, 180)]
    [InlineData(5, 5, -150f, 0)]
    public void Experience_goes_by_both_levels(int partyLevel, int enemyLevel, float gain, int experience) =>
        Assert.Equal(experience, KillRewardRules.GetExperience(partyLevel, enemyLevel, bioMass: 10, gain));

    [Theory]
    [InlineData(237, 0f, "30 30 30 30 30 29 29 29")]
    [InlineData(1000, -20f, "125 125 125 125 125 125 125 125")]
    [InlineData(10, 25f, "4 3 3 3")] // 12.5 rounds up
    public void Gold_is_split_into_coins_that_add_up(int gold, float bonus, string coins)
    {
        gold = KillRewardRules.ApplyGoldBonus(gold, bonus);
        var count = KillRewardRules.CountSmallCoins(gold, most: 8);
        Assert.Equal(coins, string.Join(' ', Enumerable.Range(0, count).Select(i => KillRewardRules.GetCoinValue(gold, count, i))));
    }

    [Fact]
    public void A_foe_pays_once_for_each_life_and_comes_back_from_the_pool_as_new()
    {
        using var game = new GameHost();
        Arena.Open();
        SaveHandler.Set(new PartySaveData());
        var (striker, wolf) = (Striker.Enter("Attack=99999"), Striker.AddVictim());
        var worth = KillRewardRules.GetExperience(1, 1, wolf.CharacterData!.BioMass, 0f);
        var (gold, told) = (wolf.GetGoldEarn(), 0);
        DeathResponse_ProjectBase.OnEnemyGoldDropped += (_, amount) => told += amount;

        for (var life = 1; life <= 2; life++)
        {
            striker.Hit(wolf);
            Assert.Equal(life * gold, told);
            Assert.Contains(DropItem.GetDropItems(), drop => drop.DropManagerItemType == ItemType.Gold);
            game.Run(1f);
            Assert.Equal((life * worth, false), (PartySaveData.GetPartySaveData().currentExperience, wolf.Object.Active));

            Assert.Same(wolf, Striker.AddVictim());
            game.Step();
            Assert.True(wolf.animator.CurrentState().IsName("Default"));
            Assert.Equal(Vector3.One, wolf.animator.Transform.LocalScale);
        }
    }

    [Theory]
    [InlineData("Wolf_Bite", 7, 0.3f, "100 100 100 300")]
    [InlineData("Wolf_Bite", 0, 0.3f, "100 100 100")] // three casts
    [InlineData("Wolf_Bite", 7, 1.5f, "100")]
    [InlineData("Poison", 7, 0.3f, "20 20 20")]
    public void The_hits_of_one_cast_add_up_while_they_keep_coming(string row, int chain, float secondsBetween, string shown)
    {
        using var game = new GameHost();
        Arena.Open();
        var (striker, wolf) = (Striker.Enter(), Striker.AddVictim());
        var attack = striker.Arm(new Attack { SourceKey = row });
        attack.SetCombatMessageChainId(chain);

        for (var i = 0; i < 3; i++)
        {
            game.Run(secondsBetween);
            attack.AttackHit(striker, wolf, default);
        }

        Assert.Equal(shown, Numbers());
        game.Run(1.1f);
        Assert.Equal("", Numbers());

        static string Numbers() => string.Join(' ', Scene.FindAll<CombatMessage>().Select(number => string.Concat(number.Text.Text.Where(char.IsAsciiDigit))).Order());
    }

    [Fact]
    public void Of_numbers_in_one_place_only_the_largest_shows_and_then_the_oldest()
    {
        using var game = new GameHost();
        Arena.Open();
        var (first, second) = (Show("DamageNumber", 0f), Show("DamageNumber", 0f));
        var (small, apart) = (Show("DamageNumber_DOT", 0f), Show("DamageNumber_DOT", 300f));
        game.Run(0.2f);
        Assert.Equal([true, false, false, true], new[] { first, second, small, apart }.Select(IsSeen));

        var large = Show("DamageNumber_Hero", 0f);
        game.Run(0.2f);
        Assert.Equal((false, true), (IsSeen(first), IsSeen(large)));

        static bool IsSeen(CombatMessage number) => number.Text.Color.A > 0;

        static CombatMessage Show(string template, float x)
        {
            var number = FloatingNumber.Rent<CombatMessage>(Template.Named(template));
            number.UseProjectileMotion = false;
            number.Transform.LocalPosition = Vector3.UnitX * x;
            number.SetValue(100);
            number.Show();
            return number;
        }
    }

    [Fact]
    public void A_burn_that_takes_more_of_the_hero_than_a_blow_has_the_larger_number_in_the_same_colour()
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero();
        Striker.SetStats(hero, "MaxHealth=1000 Health=1000");
        Striker.Enter("Attack=1000").Hit(hero, "Poison");
        Striker.Enter("Attack=20").Hit(hero, "Wolf_Bite");
        game.Run(0.3f);

        var (blow, burn) = (Find(digits: 2), Find(digits: 3));

        Assert.True(Size(burn) > Size(blow));
        Assert.Equal(blow.NormalDamageColor, burn.NormalDamageColor);

        static CombatMessage Find(int digits) => Assert.Single(Scene.FindAll<CombatMessage>(), number => number.Text.Text.Length == digits);
        static float Size(CombatMessage number) => number.Text.Transform.LocalScale.X * number.Text.Style.Size;
    }

    [Fact]
    public void The_number_of_a_heal_tells_what_was_missing()
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero();
        Striker.SetStats(hero, "MaxHealth=1000 Health=900");

        hero.Heal(500);

        Assert.Equal("100", Scene.Find<HealingNumber>()!.Text.Text);
    }

    [Theory]
    [InlineData(20, false, false, false, 2)]
    [InlineData(30, false, false, false, 3)]
    [InlineData(80, false, false, false, 4)]
    [InlineData(5, true, false, false, 5)]
    [InlineData(5, true, false, true, 6)]
    [InlineData(5, false, true, true, 7)]
    public void Hits_are_weighed_by_kind_and_size(int damage, bool isCritical, bool isHero, bool kills, int tier) =>
        Assert.Equal(tier, CombatFeelImpactRules.Resolve(damage, 1000, false, isCritical, false, isHero, kills).Tier);

    [Fact]
    public void Loose_parts_fly_apart_and_are_back_in_place_in_the_next_life()
    {
        using var game = new GameHost();
        var body = new SceneObject("Body") { Active = false };
        var arm = body.AddChild("Arm", new SphereCollider()).Object;
        arm.Add<FreeBody>();
        arm.Transform.LocalPosition = Vector3.UnitY;
        var explosion = body.Add(new BodyPartsExplosion { BodyParts = [null, arm] });
        body.Active = true;

        explosion.ExplodeBodyParts();
        game.Run(0.2f);
        Assert.True(arm.Active && arm.Transform.LocalPosition != Vector3.UnitY);
        body.Active = false;
        body.Active = true;

        Assert.Equal((false, Vector3.UnitY), (arm.Active, arm.Transform.LocalPosition));
    }

    [Fact]
    public void A_frozen_foe_is_blue_until_it_thaws_whatever_else_it_suffers()
    {
        using var game = new GameHost();
        Arena.Open();
        var (striker, wolf) = (Striker.Enter(), Striker.AddVictim());
        game.Run(0.1f);

        foreach (var status in (string[])["Freeze", "Stun", "Slow"])
        {
            wolf.GrantBuff(status, striker);
            Assert.True(IsBlue(), status);
        }

        game.Run(2f);
        Assert.False(IsBlue());

        bool IsBlue() => wolf.View.GetRendererPropertyBlock(wolf.View.Renderers[0])!.GetColor(MaterialProperty.StatusEmission).B > 0;
    }

    [Fact]
    public void A_hit_stops_time_for_a_moment_and_neither_its_end_nor_the_switch_ends_a_pause()
    {
        using var game = new GameHost();
        Arena.Open();
        var popup = new SceneObject("Director").Add<CombatFeelDirector>().Object;
        var (striker, wolf) = (Striker.Enter(), Striker.AddVictim());

        striker.Hit(wolf);
        game.Step();
        Assert.Equal(0f, TimeScale.Current);
        Assert.NotEqual(Vector3.One, wolf.animator.Transform.LocalScale);
        game.Run(0.4f);
        Assert.Equal((1f, Vector3.One), (TimeScale.Current, wolf.animator.Transform.LocalScale));

        striker.Hit(wolf);
        TimeScale.Hold(popup, 0f);
        CombatFeelSettings.Enabled = false;
        game.Run(0.4f);
        Assert.Equal(0f, TimeScale.Current);
        TimeScale.Release(popup);
        striker.Hit(wolf);
        Assert.Equal(1f, TimeScale.Current);
    }
}
