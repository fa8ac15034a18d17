using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Tests.Attacks;

namespace Velmoor.Game.Tests.Gear;

public sealed class WeaponTests : IDisposable
{
    private readonly GameHost _game = new();

    public WeaponTests() => Arena.Open();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("Pim", "WoodenSword", 3, false)]
    [InlineData("Pim", "HazelStaff", 2, true)]
    [InlineData("Aldren", "WoodenSword", 3, false)]
    [InlineData("Aldren", "SoupLadle", 2, true)]
    [InlineData("Ysolde", "DuskBow", 2, false)]
    [InlineData("Oru", "OldRoot", 2, true)]
    [InlineData("Oru", "HazelStaff", 2, true)]
    public void A_weapon_strikes_at_the_reach_and_pace_of_its_card(string heroKey, string weaponKey, int swings, bool hitsNeighbour)
    {
        var hero = Arena.AddHero(heroKey, isUnlocked: true);
        var row = Wardrobe.Wear(weaponKey).Row!;
        var hits = Posts.HitsOn(Posts.Add(new Vector3(0f, 0f, row.GetAttackRange())));
        var neighbourHits = Posts.HitsOn(Posts.Add(new Vector3(1.1f, 0f, row.GetAttackRange())));
        var moves = new HashSet<string>();

        _game.RunUntil(() =>
        {
            moves.UnionWith(((string[])["Attack", "Attack2", "Attack3"]).Where(hero.animator.CurrentState().IsName));
            return hits.Count > 6;
        });

        Assert.Equal(row.GetEquipmentCooldown(), (hits[6] - hits[0]) / 6f, tolerance: 0.04f);
        Assert.Equal(swings, moves.Count);
        Assert.Equal(hitsNeighbour, neighbourHits.Count > 0);
    }

    [Fact]
    public void A_hammer_hits_the_foe_that_its_hero_runs_round()
    {
        var hero = Arena.AddHero("Aldren", new Vector3(0f, 0f, -1.5f), isUnlocked: true);
        Wardrobe.Wear("SoupLadle");
        var hits = Posts.HitsOn(Posts.Add(Vector3.Zero));

        for (var end = Time.Now + 7f; Time.Now < end; _game.Step())
        {
            var place = hero.Transform.Position;
            Legs.Steer(new Vector3(place.Z, 0f, -place.X) + place * (1.5f - place.Length()));
        }

        Assert.InRange(hits.Count, 5, 6);
    }

    [Theory]
    [InlineData("LongIcicle", "IceDamage", 2f)]
    [InlineData("CandleStaff", "FireDamage", 2f)]
    [InlineData("HazelStaff", "IceDamage", 1f)]
    public void A_staff_of_ice_or_fire_strikes_harder_with_its_element(string weapon, string stat, float factor)
    {
        var hero = Arena.AddHero("Pim", isUnlocked: true);
        Wardrobe.Wear(weapon);
        Striker.SetStats(hero, "CriticalChance=0");
        var post = Posts.Add(new Vector3(0f, 0f, 3f));
        var plain = MeanBolt();
        Striker.SetStats(hero, stat + "=100");

        Assert.Equal(factor, MeanBolt() / plain, 0.1f);

        double MeanBolt()
        {
            var bolts = new List<int>();
            post.OnDamageTaken.Add(Count);
            _game.RunUntil(() => bolts.Count == 48, withinSeconds: 60f);
            post.OnDamageTaken.Remove(Count);
            return bolts.Average();

            void Count(AttackMessage hit)
            {
                if (!hit.isDamageOverTime)
                    bolts.Add(hit.damage);
            }
        }
    }

    [Fact]
    public void A_hero_with_his_first_sword_fells_a_wolf_and_is_free_again()
    {
        var hero = Arena.AddHero(isUnlocked: true);
        var wolf = Arena.AddFoe("Wolf", new Vector3(1f, 0f, 1f));

        _game.RunUntil(() => wolf.IsDead, withinSeconds: 6f);
        _game.Run(1f);

        Assert.False(hero.isAttacking || hero.IsLockRotation);
    }

    [Fact]
    public void With_double_slam_every_third_blow_lands_twice()
    {
        var hero = Arena.AddHero("Oru", isUnlocked: true);
        hero.AddAbility("DoubleSlam", hero, hero, null);
        var hits = Posts.HitsOn(Posts.Add(new Vector3(0f, 0f, 2f)));

        _game.RunUntil(() => hits.Distinct().Count() == 6);

        Assert.Equal([1, 1, 2, 1, 1, 2], hits.CountBy(time => time).Select(blow => blow.Value));
    }

    [Fact]
    public void A_swing_waits_under_a_popup_and_ends_when_the_weapon_comes_off()
    {
        var hero = Arena.AddHero(isUnlocked: true);
        var sword = Wardrobe.Wear("BreadKnife");
        var hits = Posts.HitsOn(Posts.Add(new Vector3(0f, 0f, 1.5f)));
        _game.RunUntil(() => hero.isAttacking);

        TimeScale.Hold(hero, 0f);
        _game.Run(4f);
        Assert.True(hero.isAttacking);
        sword.SetToUnEquip(UniqueEquipmentSaveData.AnyHero, invoke: true);
        TimeScale.Release(hero);
        _game.Run(1f);

        Assert.False(hero.isAttacking || hero.IsLockRotation);
        Assert.Empty(hits);
    }
}
