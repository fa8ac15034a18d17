/*
 * Measures the effects of buffs by the wounds or the stun they leave on a fighter. Suffer does the
 * common work for poison and fire: it sets the health, grants one buff, ticks the container
 * through a list of steps in seconds and joins the wounds into a string. Bleeding and stun use
 * containers of their own, because they need a move or a look at the fighter between the calls.
 */
using QV.Buffs;

namespace QV.Tests.Buffs;

public class BuffEffectTests
{
    /// <summary>
    /// TickValue is a percentage and TickInterval is in milliseconds: 2.5 % of 1000 is 25 each half
    /// second. Left empty and 0, they act as 1 % each second. For 30 health that is 0.3, which
    /// still wounds for 1.
    /// </summary>
    [Theory]
    [InlineData(500, "2.5", 1000, 3f, "0.5 0.5 0.5", "25 25 25")]
    [InlineData(0, "", 1000, 5f, "2.5 0.5", "10 10 10")] // a long frame deals several, the rest of it counts on
    [InlineData(1000, "1", 30, 0f, "1", "1")]
    [InlineData(1000, "1", 100, 2f, "0.7 0.7 0.7", "1 1")] // the last dose falls into the frame that ends it
    [InlineData(1000, "1", 100, 1.5f, "3", "1")] // time after its end does not count
    public void Poison_takes_a_share_of_health_at_each_interval_within_its_time(
        int interval, string value, int health, float duration, string steps, string wounds) =>
        Assert.Equal(wounds, Suffer(new BuffData { Key = "Poison", Duration = duration, TickInterval = interval, TickValue = value }, steps, health));

    /// <summary>
    /// The boosts of weapon and master add up to 50, which 0.5 halves and an empty value leaves
    /// whole. Without a source a dose is 1, and a step of 2.5 seconds deals two.
    /// </summary>
    [Theory]
    [InlineData(true, "0.5", "1.0", "25")]
    [InlineData(true, "", "1.0", "50")]
    [InlineData(false, "0.5", "2.5", "1 1")]
    public void Fire_burns_as_hot_as_the_one_who_lit_it_and_its_master(bool hasSource, string value, string steps, string wounds)
    {
        Assert.Equal(wounds, Suffer(new BuffData { Key = "Ignite", Duration = 0.5f, TickValue = value }, steps, source: () =>
        {
            if (!hasSource)
                return null;
            var (weapon, hero) = (Fighter.New(), Fighter.New());
            weapon.Master = hero;
            weapon.CombatUnit!.AddStat("DamageBoostFire", 37f);
            hero.CombatUnit!.AddStat("DamageBoostFire", 13f);
            return weapon;
        }));
    }

    /// <summary>
    /// Counted both as source and as master, the hero would deal 74.
    /// </summary>
    [Fact]
    public void A_source_that_is_its_own_master_counts_once() =>
        Assert.Equal("37", Suffer(new BuffData { Key = "Ignite", Duration = 0.5f }, "1.0", source: () =>
        {
            var hero = Fighter.New();
            hero.Master = hero;
            hero.CombatUnit!.AddStat("DamageBoostFire", 37f);
            return hero;
        }));

    [Fact]
    public void Bleeding_hurts_by_the_way_and_stops_with_death()
    {
        using var game = new GameHost();
        var fighter = Fighter.New();
        var row = new BuffData { Key = "Bleed", TickValue = "5", SecondaryValue = "2" };
        var buffs = new BuffContainer(fighter, _ => row);
        buffs.Grant("Bleed");

        // A minute of standing still costs nothing, as wounds follow distance and not time.
        buffs.Tick(60f);
        Assert.Empty(fighter.Wounds);
        // 3 and 4 make 5 metres: two wounds at 2 metres each, with 1 metre over.
        fighter.Transform.Position = new Vector3(3f, 0f, 4f);
        buffs.Tick(0.02f);
        Assert.Equal([50, 50], fighter.Wounds);
        fighter.Transform.Position = new Vector3(3f, 0f, 5f); // with the metre left over
        buffs.Tick(0.02f);
        Assert.Equal(3, fighter.Wounds.Count);

        fighter.Die();
        // Nearly 6 metres, which would wound a living fighter twice.
        fighter.Transform.Position = Vector3.Zero;
        buffs.Tick(1f);
        Assert.Equal(3, fighter.Wounds.Count);
    }

    [Fact]
    public void A_stun_lasts_until_the_last_one_is_gone()
    {
        using var game = new GameHost();
        var fighter = Fighter.New();
        var buffs = new BuffContainer(fighter, key => new BuffData { Key = key });
        buffs.Grant("Stun");
        // Two stuns now hold the fighter at once, so taking off one must not free it.
        buffs.Grant("Stun");
        buffs.Remove("Stun", maxRemoveCount: 1);
        Assert.True(fighter.IsStunned);
        buffs.Remove("Stun");
        Assert.False(fighter.IsStunned);
    }

    /// <summary>
    /// The source comes as a function because its fighters have to be made after the GameHost,
    /// which begins in here.
    /// </summary>
    private static string Suffer(BuffData row, string steps, int health = 1000, Func<Fighter?>? source = null)
    {
        using var game = new GameHost();
        var fighter = Fighter.New();
        fighter.Health = health;
        var buffs = new BuffContainer(fighter, _ => row);
        buffs.Grant(row.Key, source?.Invoke());
        foreach (var step in steps.Split(' '))
            buffs.Tick(float.Parse(step));
        return string.Join(' ', fighter.Wounds);
    }
}
