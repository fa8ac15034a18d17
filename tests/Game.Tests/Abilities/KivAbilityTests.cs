/*
 * Checks the rules of the ability table: which arguments the parser refuses, when conditions let
 * an effect through, and how grants, handles and innate sources keep an ability alive. Most tests
 * open a Bout, a small running game with a hero and the foes Foe, Near and Far, give it a row
 * built by Row or use a shipped key, and let time pass with Run or Walk. Rows from Row are granted
 * under the key "It". Disposing the bout at the end of a test closes that game.
 */
using Velmoor.Engine.Collisions;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Givers;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Attacks.Feel;
using static Velmoor.Game.Tests.Abilities.Bout;

namespace Velmoor.Game.Tests.Abilities;

public class KivAbilityTests
{
    /// <summary>
    /// The error must come from Parse itself, before anything is granted. Expected texts are only
    /// the beginning of the message. MaintainBuff is reported under the name ApplyBuffWhile, so a
    /// search for the cell's own word will not find that message.
    /// </summary>
    [Theory]
    [InlineData("OnHit(1)", "", "", "Invalid arguments for OnHit")]
    [InlineData("", "RollChance(101)", "", "Invalid arguments for RollChance")]
    [InlineData("", "RollChance(NaN)", "", "Invalid arguments for RollChance")]
    [InlineData("", "RollStatusChance(Luck;Sleep)", "", "Invalid arguments for RollStatusChance")]
    [InlineData("", "OwnerHealthRatioAbove(1.5)", "", "Invalid arguments for OwnerHealthRatioAbove")]
    [InlineData("", "TargetHasAnyStatus(Stun,,Fear)", "", "Invalid arguments for TargetHasAnyStatus")]
    [InlineData("", "Cooldown(1);Cooldown(2)", "", "Invalid arguments for Cooldown")]
    [InlineData("", "DistanceTravel(0)", "", "Invalid arguments for DistanceTravel")]
    [InlineData("", "", "EndAbility;Heal(10)", "EndAbility must be the last effect.")]
    [InlineData("", "", "Heal(2**3)", "Empty ability value factor: 2**3")]
    [InlineData("", "", "Heal(5;target)", "Invalid ability target: target")]
    [InlineData("", "", "Revive(0)", "Invalid arguments for Revive")]
    [InlineData("", "", "SpreadStatus(Poison;2;3;Owner)", "Invalid arguments for SpreadStatus")]
    [InlineData("", "", "MaintainBuff(Glint;Target)", "ApplyBuffWhile requires an owner target.")]
    [InlineData("", "", "GrantBuffForAttack(Glint;Owner;CarryAfterHit;PerSource)", "Invalid arguments for GrantBuffForAttack")]
    [InlineData("", "", "Spellweaver(HealOnDamage;1)", "Invalid arguments for Spellweaver")]
    [InlineData("", "", "Spellweaver(Charge;150)", "Invalid arguments for Spellweaver")]
    public void Wrong_arguments_stop_the_table(string triggers, string conditions, string effects, string expected) =>
        Assert.StartsWith(expected, Assert.Throws<ArgumentException>(() => AbilityTable.Parse($"[{Row(triggers, conditions, effects)}]")).Message);

    /// <summary>
    /// The hits fall at 0, 1 and 2 seconds. Cooldown(1.5) lets the first through, blocks the second
    /// and is over by the third, which makes 2. The hero is at full health, so
    /// OwnerHealthRatioAtMost(1) holds and OwnerHealthRatioAbove(1) does not: Above excludes the
    /// limit itself.
    /// </summary>
    [Theory]
    [InlineData("None", 3)]
    [InlineData("Never", 0)]
    [InlineData("Cooldown(1.5)", 2)]
    [InlineData("Cooldown(1.5;true)", 1)]
    [InlineData("AttackWasCritical(false);HaveTag(physical)", 3)]
    [InlineData("OwnerHasStatus(Stun;false);OwnerHealthRatioAtMost(1)", 3)]
    [InlineData("OwnerHealthRatioAbove(1)", 0)]
    [InlineData("AttackerHealthRatioAbove(0.9)", 3)]
    [InlineData("AttackerHealthRatioBelow(0.9)", 0)]
    [InlineData("TargetIsElite", 0)]
    public void Conditions_decide_which_of_three_hits_count(string conditions, int expected)
    {
        using var bout = new Bout(Row("OnHit", conditions, "GrantBuff(Glint)"));
        bout.Grant("It");

        for (var i = 0; i < 3; i++)
        {
            bout.Hit();
            bout.Game.Run(1f);
        }

        // Counted three seconds after the first hit, so the test also depends on Glint lasting
        // that long.
        Assert.Equal(expected, bout.Hero.CountBuffStacks("Glint"));
    }

    [Fact]
    public void One_roll_decides_for_all_effects()
    {
        using var bout = new Bout(Row("OnGoldPickUp", "RollChance(50)", "ApplyBuffWhile(LightFeet);GrantBuff(Clang)"));
        bout.Grant("It");

        // Clang is taken away while it is read, so that each round starts without it. LightFeet is
        // not: a failed roll has to end it.
        var outcomes = Enumerable.Range(0, 30).Select(_ =>
        {
            bout.Hero.OnGoldPickUp.Invoke();
            return (bout.Hero.HasBuff("LightFeet"), bout.Hero.RemoveBuff("Clang") == 1);
        });

        // A roll made separately for each effect would add a mixed pair such as (true, false).
        // Thirty independent rolls would all come out alike about twice in a billion runs.
        Assert.Equal([(false, false), (true, true)], outcomes.Distinct().Order());
    }

    [Fact]
    public void A_state_is_entered_and_told_once_each_time_its_conditions_begin_to_hold()
    {
        using var bout = new Bout(Row("Always", "OwnerHealthRatioBelow(0.5)", "GrantBuffOnEnter(Glint);ApplyBuffWhile(LightFeet)"));
        var told = 0;
        bout.Hero.OnNativeAbilityExecuted += key => told += key == "It" ? 1 : 0;
        bout.Grant("It");

        foreach (var percent in (int[])[40, 100, 40, 100])
        {
            bout.Hero.SetHealthByRatio(percent);
            // Time must pass after each change of health, as no hit or other event sets this row
            // off.
            bout.Game.Run(0.1f);
        }

        // The state begins twice, at each 40. Glint outlives it and adds up to 2, while LightFeet
        // has gone with the last return to 100.
        Assert.Equal((2, 2, false), (told, bout.Hero.CountBuffStacks("Glint"), bout.Hero.HasBuff("LightFeet")));
    }

    [Fact]
    public void An_ability_follows_its_oldest_handle_and_falls_back_to_its_innate_source()
    {
        using var bout = new Bout();
        var hero = bout.Hero;
        var (first, second) = (hero.GrantAbility("WerebearBoost", bout.Foe, hero)!, hero.GrantAbility("WerebearBoost", bout.Near, hero)!);
        first.Dispose();
        Assert.Same(bout.Near, hero.ActiveBuffs[0].SourceActor);

        // AddAbility gives an innate source without a handle. Far becomes the source once the last
        // handle is disposed, not before.
        hero.AddAbility("WerebearBoost", bout.Far, hero);
        second.Dispose();
        Assert.Same(bout.Far, Assert.Single(hero.ActiveBuffs).SourceActor);

        // RemoveAbility ends the ability whatever handles are out. Disposing such an outdated
        // handle later must not touch the newer grant.
        var stale = bout.Grant("WerebearBoost");
        hero.RemoveAbility("WerebearBoost");
        Assert.Empty(hero.ActiveBuffs);
        bout.Grant("WerebearBoost");
        stale.Dispose();
        Assert.True(hero.HasBuff("BearShape"));
    }

    /// <summary>
    /// The first AddAbility gives one Glint, the handle from Grant none, the second AddAbility
    /// another: 2.
    /// </summary>
    [Fact]
    public void Only_a_further_innate_grant_repeats_the_beginning()
    {
        using var bout = new Bout(Row("OnAbilityInit", "", "GrantBuff(Glint)"));

        bout.Hero.AddAbility("It", null, null);
        bout.Grant("It");
        bout.Hero.AddAbility("It", null, null);

        Assert.Equal(2, bout.Hero.CountBuffStacks("Glint"));
    }

    [Fact]
    public void The_way_that_a_paused_hero_is_carried_does_not_count()
    {
        using var bout = new Bout();
        bout.Grant("Set_Express");
        bout.Walk(8);

        // Thirteen strides on end earn Express in ShippedAbilityTests. Here 8 and 8 are walked
        // unpaused, 16 in all, and earn nothing, so the strides before and after a pause are not
        // added up either.
        bout.Hero.SetPauseState(true);
        bout.Walk(8);
        bout.Hero.SetPauseState(false);
        bout.Walk(8);

        Assert.False(bout.Hero.HasBuff("Express"));
    }

    /// <summary>Each of them stops time for a moment.</summary>
    [Fact]
    public void Hits_on_the_way_do_not_cost_it()
    {
        using var bout = new Bout();
        // Brings the time stops of hits into this bout. The strides around them do add up: 3 times
        // 5 is enough.
        new SceneObject("Director").Add<CombatFeelDirector>();
        bout.Grant("Set_Express");

        for (var i = 0; i < 3; i++)
        {
            bout.Hit();
            bout.Game.Run(0.2f);
            bout.Walk(5);
        }

        Assert.True(bout.Hero.HasBuff("Express"));
    }

    /// <summary>
    /// Results are rounded up, so 2.1 gives 3 and -2.5 gives -2. A placeholder is rounded before it
    /// is multiplied: Sugar at 7.2 counts as 8 and makes 48, where rounding the product 43.2 would
    /// make 44. A product too large for an int stops at int.MaxValue. Health of 250 out of 1000
    /// gives 25.
    /// </summary>
    [Theory]
    [InlineData("2.1", 3)]
    [InlineData("-2.5", -2)]
    [InlineData("2 * 3*{CombatUnit(Sugar:Any)}", 6 * 8)]
    [InlineData("100000*100000", int.MaxValue)]
    [InlineData("{MissingHealthRatio(Self:Value)}", 25)]
    [InlineData("{CombatUnitOwner(Sugar:Any)}", 0)]
    public void Values_are_numbers_products_or_placeholders(string text, int expected)
    {
        using var bout = new Bout();
        Set(bout.Hero, "Sugar", 7.2f);
        Set(bout.Hero, "Health", 250f);

        Assert.Equal(expected, AbilityValueResolver.ResolveInt(text, bout.Hero, null, "It"));
    }

    [Theory]
    [InlineData("OnBeingHit", "AOEDamageByPercent(10;4)")] // on three who stand together
    [InlineData("OnHealExcludeLifeLeech", "Heal(0)")]
    public void An_ability_that_sets_itself_off_stops_and_names_its_row(string trigger, string effect)
    {
        using var bout = new Bout(Row(trigger, "", effect));
        foreach (var foe in new[] { bout.Foe, bout.Near, bout.Far })
            foe.GrantAbility("It", foe, foe);

        // Has to be announced before the hit and the heal, either of which may start the loop,
        // depending on the case.
        bout.Game.Expect("AbilityData, row \"It\": it sets itself off again and again");
        bout.Hit();
        bout.Foe.Heal(1);
    }

    [Fact]
    public void A_volume_grants_to_those_inside_but_not_to_its_owner()
    {
        using var bout = new Bout();
        var volume = new SceneObject("Volume").Add(new AbilityTrigger { abilityKey = "DoubleSlam" });
        // Owner and place are both Near: it stands in the middle of the volume and still gets
        // nothing, while Foe is within the radius of 2 and Far is not.
        volume.SetOwner(bout.Near);
        volume.Transform.Position = bout.Near.Transform.Position;
        volume.Object.Add(new SphereCollider { Radius = 2f, IsTrigger = true });

        bout.Game.Run(0.1f);
        Assert.Equal([true, false, false], new[] { bout.Foe, bout.Near, bout.Far }.Select(foe => foe.HasAbility("DoubleSlam")));
        volume.Object.Active = false;
        Assert.False(bout.Foe.HasAbility("DoubleSlam"));
    }

    [Fact]
    public void An_attack_gives_its_status_only_with_a_hit_that_is_not_dodged()
    {
        using var bout = new Bout();
        var attack = bout.AttackOf("Default");
        attack.Object.Add(new GiveAbilityToDefender_OnAttackHit { sourceKey = "Slow", attack = attack });

        Set(bout.Foe, "DodgeChance", 1001f);
        bout.Hit();
        Assert.False(bout.Foe.HasStatus("Slow"));

        Set(bout.Foe, "DodgeChance", 0f);
        bout.Hit();
        // Single also proves that the dodged hit left no buff behind.
        Assert.Same(bout.Hero, Assert.Single(bout.Foe.ActiveBuffs).SourceActor);
    }
}
