/*
 * Follows buffs through their life on a hero or foe: granted freely, held by a lease, stacked, run
 * out and used again. Most tests describe one buff with Might, hand it to a Bout in place of the
 * game's table, and read the stat of the same name, where a stack is worth 5 unless the row says
 * otherwise. A lease from AcquireBuff gives its share back on Dispose, while GrantBuff leaves the
 * end to the buff's row. Time passes only through the bout's game.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using static Velmoor.Game.Tests.Abilities.Bout;

namespace Velmoor.Game.Tests.Abilities;

public class BuffGrantTests
{
    [Fact]
    public void A_shared_stack_has_the_values_of_its_oldest_lease()
    {
        using var bout = new Bout(buffs: Might(-1, 1, "Refresh", value: "{AffixSaveData(Any:Value)}"));
        // The affix needs two different bounds, or the two leases couldn't be told apart. A roll
        // of 100 gives its MaxValue and a roll of 0 its MinValue.
        var affix = GameDataManager.Instance.GetAllGameData<AffixData>()!.First(row => row.MaxValue > row.MinValue);
        var first = bout.Hero.AcquireBuff("Might", bout.Foe, "", new AffixSave { Key = affix.Key, rolledValue = 100 });
        var second = bout.Hero.AcquireBuff("Might", bout.Near, "", new AffixSave { Key = affix.Key, rolledValue = 0 });
        Assert.Equal(affix.MaxValue, bout.Stat("Might"));

        first.Dispose();
        // The one stack lives on, but value and source now come from the second lease.
        Assert.Equal((affix.MinValue, bout.Near), (bout.Stat("Might"), second.Buff!.SourceActor));
        second.Dispose();
        Assert.Equal(0, bout.Stat("Might"));
    }

    [Fact]
    public void A_lease_beyond_the_cap_takes_over_the_stack_that_falls_free()
    {
        using var bout = new Bout(buffs: Might(-1, 2, "AddStack"));
        var leases = Enumerable.Range(0, 3).Select(_ => Acquire(bout)).ToList();

        // With three leases and room for two stacks, giving up lease 1 changes nothing, as the
        // third moves up. The query is lazy: each lease is disposed and counted while Assert.Equal
        // walks through it.
        var stacksLeft = ((int[])[1, 0, 2]).Select(index =>
        {
            leases[index].Dispose();
            return bout.Hero.CountBuffStacks("Might");
        });

        Assert.Equal([2, 1, 0], stacksLeft);
    }

    /// <summary>
    /// The free grant keeps the buff alive whether it came before or after the lease.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_buff_that_was_also_granted_freely_outlasts_its_lease(bool isLeaseFirst)
    {
        using var bout = new Bout(buffs: Might(2, 1, "Refresh"));
        var lease = isLeaseFirst ? Acquire(bout) : null;
        bout.Hero.GrantBuff("Might");

        (lease ?? Acquire(bout)).Dispose();
        Assert.Equal(5, bout.Stat("Might"));

        // A lease doesn't prolong the buff either: after its two seconds the stat is 0 and the
        // lease counts as disposed.
        var late = Acquire(bout);
        bout.Game.Run(2.1f);
        Assert.Equal((0, true), (bout.Stat("Might"), late.Disposed));
    }

    [Theory]
    [InlineData("AddStack", "RemoveBuff", "3 0 0 0")] // later stacks join the running timer
    [InlineData("AddStack;Refresh", "RemoveBuff", "3 3 0 0")]
    [InlineData("AddStack", "RemoveStack", "3 2 2 1")]
    [InlineData("AddIndependentStack", "RemoveStack", "3 2 0 0")]
    public void Stacks_run_out_as_their_row_says(string reapply, string expiry, string stacksEachSecond)
    {
        using var bout = new Bout(buffs: Might(2, 3, reapply, expiry));
        bout.Hero.GrantBuff("Might");
        bout.Game.Run(1f);
        bout.Hero.GrantBuff("Might");
        bout.Hero.GrantBuff("Might");

        // One stack starts at 0 s and two at 1 s, and they are counted at 1.5, 2.5, 3.5 and 4.5 s.
        // With AddStack and RemoveStack a stack goes at 2 s and another at 4 s, hence 3 2 2 1;
        // independent stacks end at 2 and 3 s.
        var seen = ((float[])[0.5f, 1f, 1f, 1f]).Select(seconds =>
        {
            bout.Game.Run(seconds);
            return bout.Hero.CountBuffStacks("Might");
        });

        Assert.Equal(stacksEachSecond, string.Join(' ', seen));
    }

    [Fact]
    public void Doses_that_share_a_timer_can_run_out_one_by_one()
    {
        using var bout = new Bout(buffs: """
            {"ID":1,"Key":"Rash","Duration":1,"MaxStacks":3,"OnDurationExpired":"RemoveStack","OnReApply":"AddStack",
             "StatusEffect":"Poison","TickInterval":1,"TickEffects":"Attack(Poison)"}
            """);
        // The fourth dose is beyond the cap of three. One stack then ends each second, so two are
        // left after 1.5 s and none after 3.5 s.
        for (var i = 0; i < 4; i++)
            bout.Foe.GrantBuff("Rash", bout.Hero);

        bout.Game.Run(1.5f);
        Assert.Equal(2, bout.Foe.GetStatusStackCount("Poison"));
        bout.Game.Run(2f);
        Assert.False(bout.Foe.HasStatus("Poison"));
    }

    [Fact]
    public void A_periodic_heal_ticks_at_once_and_reads_its_amount_anew()
    {
        using var bout = new Bout(buffs: """
            {"ID":1,"Key":"Tea","Duration":3,"MaxStacks":1,"OnDurationExpired":"RemoveBuff","OnReApply":"None","TickInterval":2,
             "TickEffects":"Heal(2*{CombatUnit(Sugar:Value)})"}
            """);
        Set(bout.Hero, "Health", 100f);
        Set(bout.Hero, "Sugar", 5f);
        bout.Hero.GrantBuff("Tea");
        bout.Game.Step();

        Set(bout.Hero, "Sugar", 20f);
        bout.Game.Run(5f);

        // The ticks come at 0 and 2 s, and the next would be at 4 s, after the end. The first
        // heals 2 * 5, the second 2 * 20, since Sugar was raised in between.
        Assert.Equal(100 + 10 + 40, bout.Hero.GetCurrentHealth());
    }

    /// <summary>
    /// The buff opens with no stacks and gains one with a hit. ConsumeBuffHit(3) spends them on the
    /// third hit, and EndBuff closes the window on the first, so later hits find nothing to add to.
    /// </summary>
    [Theory]
    [InlineData("AddBuffStack", "5 10 15 15")]
    [InlineData("ConsumeBuffHit(3)", "5 10 0 0")]
    [InlineData("ApplyStatus(Stun;Target);EndBuff", "0 0 0 0")]
    public void A_window_collects_stacks_by_its_own_ability(string effects, string afterEachHit)
    {
        // The row begins with a comma because it is appended to the one from Might in the same
        // table.
        const string Stun = """,{"ID":2,"Key":"Stun","Duration":1,"MaxStacks":1,"OnDurationExpired":"RemoveBuff","OnReApply":"None","StatusEffect":"Stun"}""";
        using var bout = new Bout(Row("OnHit", "WhileBuffActive(Might)", effects), Might(2, 3, "None", initialStacks: 0) + Stun);
        bout.Hero.GrantBuff("Might");

        // Both queries are lazy, so the stat is read after each hit and before the next one.
        var seen = Enumerable.Range(0, 4).Select(_ => bout.Hit()).Select(_ => bout.Stat("Might"));
        Assert.Equal(afterEachHit, string.Join(' ', seen));
        Assert.Equal(effects.Contains("Stun"), bout.Foe.isStunned);

        bout.Game.Run(2.1f);
        bout.Hit();
        Assert.Equal(0, bout.Stat("Might"));
    }

    [Theory]
    [InlineData("", "5 5 5", 5)]
    [InlineData(";Owner;CarryAfterHit", "5 10 10", 10)]
    [InlineData(";Owner;CurrentHitOnly;PerSource", "10 10 10", 0)]
    public void A_buff_for_an_attack_lasts_one_hit_or_waits_for_the_next(string arguments, string duringEachHit, int afterDodge)
    {
        using var bout = new Bout(Row("OnBeforeAttackMessageCreated", "AttackHasTag(Physical)", $"GrantBuffForAttack(Might{arguments})"), Might(-1, 2, "AddStack"));
        // Two givers grant the same ability, so it answers a hit twice. Without arguments this
        // still gives one stack, or 5; with PerSource each giver has its own, or 10.
        var handles = ((GameActor[])[bout.Hero, bout.Near]).Select(giver => bout.Hero.GrantAbility("It", giver, bout.Hero)!).ToList();
        var seen = new List<int>();
        // The stat has to be read while the damage arrives, because after the third hit it is back
        // at 0.
        bout.Foe.OnDamageTaken.Add(_ => seen.Add(bout.Stat("Might")));

        for (var i = 0; i < 3; i++)
            bout.Hit();
        Assert.Equal((duringEachHit, 0), (string.Join(' ', seen), bout.Stat("Might")));

        // A dodged hit deals no damage. The buff then waits for the next hit, except with
        // CurrentHitOnly, and disposing the grants clears what still waits.
        Set(bout.Foe, "DodgeChance", 1001f);
        bout.Hit();
        Assert.Equal(afterDodge, bout.Stat("Might"));
        handles.ForEach(handle => handle.Dispose());
        Assert.Equal(0, bout.Stat("Might"));
    }

    /// <summary>
    /// An expired buff object is handed out again for the next grant. The old lease still points to
    /// it and must not end or change that grant.
    /// </summary>
    [Fact]
    public void A_buff_that_is_used_again_belongs_to_its_new_grant_alone()
    {
        using var bout = new Bout(buffs: Might(1, 1, "Refresh"));
        var stale = Acquire(bout);
        var (first, removals) = (stale.Buff!, 0);
        first.OnBuffRemoved += _ => removals++;
        bout.Game.Run(1.2f);

        Assert.Same(first, bout.Hero.GrantBuff("Might", bout.Foe));
        stale.Dispose();
        Assert.Equal((5, bout.Foe, 1f), (bout.Stat("Might"), first.SourceActor, first.RemainingDuration));
        bout.Game.Run(1.2f);
        // The second end isn't counted: a handler added during the first grant is gone when the
        // object is used again.
        Assert.Equal((0, 1), (bout.Stat("Might"), removals));
    }

    [Fact]
    public void A_grant_inside_a_grant_leaves_the_outer_one_whole_even_when_it_fails()
    {
        using var bout = new Bout();
        Exception? fault = null;
        // The handler runs in the middle of granting Clang. It grants another buff and then fails
        // on a missing one, so it would show if the outer grant lost its own state.
        bout.Hero.OnNativeAbilityExecuted += key =>
        {
            if (key != "Clang")
                return;
            bout.Hero.GrantBuff("Glint");
            fault = Record.Exception(() => bout.Hero.GrantBuff("Nothing"));
        };

        bout.Hero.AcquireBuff("Clang", null, "").Dispose();

        Assert.Equal("Missing native BuffData: Nothing", fault?.Message);
        // The outer lease took away Clang and nothing else, so Glint is the one buff left.
        Assert.Equal("Glint", Assert.Single(bout.Hero.ActiveBuffs).BuffKey);
    }

    private static BuffGrantLease Acquire(Bout bout) => bout.Hero.AcquireBuff("Might", null, "");

    /// <summary>
    /// Writes one row without the array's brackets, which Bout adds. Value is a text, so it can
    /// hold a number or an expression in braces.
    /// </summary>
    private static string Might(int seconds, int stacks, string reapply, string expiry = "RemoveBuff", string value = "5", int initialStacks = 1) => $$"""
        {"ID":1,"Key":"Might","Duration":{{seconds}},"MaxStacks":{{stacks}},"OnDurationExpired":"{{expiry}}","OnReApply":"{{reapply}}",
         "InitialStacks":{{initialStacks}},"StatTag":"Might","CalculationType":"Additive","Value":"{{value}}"}
        """;
}
