/*
 * Proves the shipped abilities against the real table, one case for each key in Cases: what the
 * hero does and what must then be visible. The main test grants the key, checks that the result is
 * not there yet, acts and checks again. Another test compares the keys of the table with the
 * cases, with the promises that have a proof and with the one exception, so a new row without a
 * case fails. The remaining tests cover details that a single before-and-after check cannot show,
 * and the small helpers at the end stage the scenes.
 */
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Tests.Promises;
using static Velmoor.Game.Tests.Abilities.Bout;

namespace Velmoor.Game.Tests.Abilities;

/// <summary>Every ability of the game, granted to a real hero: what he does, and what he must see then and not before.</summary>
public class ShippedAbilityTests
{
    /// <summary>
    /// The numbers count on a hero with 1000 health. Some acts go on past a limit so that it shows:
    /// ten hits taken give Innate_Grudge three times 8, and twelve coins give Set_Glint ten times
    /// 15. Shows is called before and after Act, so it must not change anything and must cope with
    /// an untouched bout.
    /// </summary>
    private static readonly Dictionary<string, (Action<Bout> Act, Func<Bout, bool> Shows)> Cases = new()
    {
        ["Innate_Grudge"] = (b => Repeat(10, () => b.GetHit()), b => b.Stat("Damage") == 8 * 3),
        ["Innate_LightFeet"] = (Run, b => (b.Stat("Damage"), b.Stat("DodgeChance")) == (12, 60)),
        ["Innate_BeginnersLuck"] = (KillWhileResting, HasRestedSkill),
        ["Encore"] = (KillWhileResting, HasRestedSkill),
        ["Innate_LateBloomer"] = (b => Wounded(b, () => b.Game.Run(3f)), b => b.Hero.GetCurrentHealth() == 400 + 2 * 30),
        ["Kindle"] = (b => HitWith(b, "KindleChance"), b => b.Foe.HasStatus("Ignite")),
        ["Sting"] = (b => HitWith(b, "StingChance"), b => b.Foe.HasStatus("Poison")),
        ["Nick"] = (b => HitWith(b, "NickChance"), b => b.Foe.HasStatus("Bleed")),
        ["ColdHands"] = (b => HitWith(b, "ColdHandsChance"), b => b.Foe.HasStatus("Freeze") && b.Foe.isStunned),
        ["Bonk"] = (b => HitWith(b, "BonkChance"), b => b.Foe.isStunned),
        ["ElbowRoom"] = (b => HitWith(b, "ElbowRoomDamage"), b => Wounds(b.Near) > 0 && Wounds(b.Near) == Wounds(b.Foe) && Wounds(b.Far) == 0),
        ["SecondBreakfast"] = (b => Wounded(b, () => Repeat(2, b.Kill), "SecondBreakfastHeal"), b => b.Hero.GetCurrentHealth() == 450),
        ["NotToday"] = (b => Wounded(b, () => b.GetHit(), health: 1), b => !b.Hero.IsDead && b.Hero.GetCurrentHealth() == 350),
        ["MissedMe"] = (b => GetHitWith(b, "DodgeChance"), b => b.Stat("CriticalChance") == 100),
        ["CoinSnack"] = (b => Wounded(b, () => Repeat(2, b.Hero.OnGoldPickUp.Invoke), "CoinSnackHeal"), b => b.Hero.GetCurrentHealth() == 450),
        ["Momentum"] = (b => Repeat(3, () => b.Hit()), b => b.Hero.CountBuffStacks("MomentumHands") == 3 && b.Hero.GetModifiedAnimationSpeed() > 1.05f),
        ["FreezeToIgniteAffix"] = (b => Afflict(b, "Freeze", "Ignite"), b => !b.Foe.HasStatus("Freeze") && Wounds(b.Near) > 0 && Wounds(b.Far) == 0),
        ["IgniteCombustionAffix"] = (b => Repeat(5, () => Afflict(b, "Ignite")), b => !b.Foe.HasStatus("Ignite") && b.Near.HasStatus("Ignite")),
        ["EmberCrown"] = (b => HitWith(b, "CriticalChance", 1000), b => b.Stat("FireDamage") == 10),
        ["SnowballFreeze"] = (b => Repeat(40, () => b.Hit("Skill_ForstBall"), healing: b.Foe), b => b.Foe.HasStatus("Freeze")),
        ["BooFear"] = (b => b.Hit("Skill_Boo"), b => b.Foe.HasStatus("Fear")),
        ["AftershockStun"] = (b => b.Hit("Skill_Aftershock"), b => b.Foe.isStunned),
        ["NettleSting"] = (b => b.Hit("Skill_NettlePatch"), b => b.Foe.HasStatus("Poison") && b.Foe.HasStatus("Slow")),
        ["Set_Swarm"] = (b => Afflict(b, "Poison").Kill(), b => b.Near.HasStatus("Poison") && b.Far.HasStatus("Poison")),
        ["Set_Express"] = (b => b.Walk(13), b => (b.Stat("Damage"), b.Stat("CriticalChance")) == (25, 50)),
        ["Set_SpecialDelivery"] = (HitByExpress, b => Wounds(b.Near) > 0 && Wounds(b.Near) == (int)MathF.Ceiling(Wounds(b.Foe) * 0.4f)),
        ["Set_TeaTime"] = (b => Wounded(b, () => GetHitWith(b, "BlockChance")), b => b.Hero.GetCurrentHealth() == 440),
        ["Set_Clang"] = (b => GetHitWith(b, "BlockChance"), b => b.Foe.isStunned && b.Stat("Damage") == 20),
        ["Set_Glint"] = (b => Repeat(12, b.Hero.OnGoldPickUp.Invoke), b => b.Stat("CriticalChance") == 10 * 15),
    };

    /// <summary>It acts as soon as it is granted, and has a test of its own.</summary>
    private const string AtOnce = "WerebearBoost";

    public static TheoryData<string> Keys => [.. Cases.Keys];

    [Theory]
    [MemberData(nameof(Keys))]
    public void An_ability_does_what_its_card_says(string key)
    {
        using var bout = new Bout();
        bout.Grant(key);
        // Gives the grant a frame to take effect, so that an ability which works without its act
        // is caught by the next line.
        bout.Game.Step();
        Assert.False(Cases[key].Shows(bout));

        Cases[key].Act(bout);

        Assert.True(Cases[key].Shows(bout));
    }

    [Fact]
    public void No_row_is_left_without_a_case()
    {
        using var bout = new Bout();
        var keys = GameDataManager.Instance.GetAllGameData<KivAbilityData>()!.Select(row => row.Key);
        // A promise covers its ability only if a proof is found for it.
        var provenByText = Promise.All.Where(promise => Proofs.Find(promise) is not null).Select(promise => promise.Effect);

        // Works in one direction: a case whose key has left the table is not reported here.
        Assert.Empty(keys.Except([.. Cases.Keys, .. provenByText, AtOnce]));
    }

    [Fact]
    public void An_explosion_lights_three_whom_it_leaves_alive()
    {
        using var bout = new Bout();
        bout.Grant("IgniteCombustionAffix");
        // Ten wolves stand a quarter apart, from 0 to 2.25, close enough for one explosion to
        // reach them.
        List<Enemy> crowd = [.. Enumerable.Range(0, 10).Select(i => Arena.AddFoe("Wolf", new Vector3(i / 4f, 0f, 4f)))];
        // Wolves with even numbers get 1 health and die in the explosion, which leaves five alive,
        // more than the three it may light.
        for (var i = 0; i < crowd.Count; i++)
            Set(crowd[i], "Health", i % 2 == 0 ? 1f : FullHealth);
        bout.Game.Step();

        // The fifth Ignite sets off the explosion, as in the case for this key above.
        Repeat(5, () => Afflict(bout, "Ignite"));

        // The second count covers the enemies of the whole scene and not just the crowd, so a
        // burning Near or Far would show up in it too.
        Assert.Equal((5, 3), (crowd.Count(foe => foe.IsDead), Scene.InPlay<Enemy>().Count(foe => !foe.IsDead && foe.HasStatus("Ignite"))));
    }

    [Fact]
    public void Second_wind_heals_with_every_cast_and_is_gone_at_once()
    {
        using var bout = new Bout();
        Set(bout.Hero, "Health", 100f);

        bout.Hero.AddAbility("SecondWind", bout.Hero, bout.Hero);
        var healed = bout.Hero.GetCurrentHealth() - 100;
        bout.Hero.AddAbility("SecondWind", bout.Hero, bout.Hero);

        // The upper bound keeps the next check honest: from 100, two heals of 450 just reach the
        // full 1000, and larger ones would be cut off there.
        Assert.InRange(healed, 50, 450);
        Assert.Equal(100 + 2 * healed, bout.Hero.GetCurrentHealth());
        // The ability removes itself, which is why the second AddAbility could heal again.
        Assert.False(bout.Hero.HasAbility("SecondWind"));
    }

    [Fact]
    public void The_bear_shape_lasts_as_long_as_its_last_handle()
    {
        using var bout = new Bout();
        var (first, second) = (bout.Grant("WerebearBoost"), bout.Grant("WerebearBoost"));

        first.Dispose();
        // One handle is left and the full bonus still stands: 400 more health and 15 damage
        // reduction.
        Assert.Equal((1400, 15), (bout.Hero.GetMaxHealth(), bout.Stat("DamageReduction")));
        second.Dispose();
        Assert.Equal((1000, 0), (bout.Hero.GetMaxHealth(), bout.Stat("DamageReduction")));
    }

    private static void Repeat(int times, Action act, GameActor? healing = null)
    {
        for (var i = 0; i < times; i++)
        {
            act();
            // Brings the target back to full health after each act, so that it survives a long
            // series such as the forty hits of SnowballFreeze.
            healing?.SetHealthByRatio(100);
        }
    }

    /// <summary>
    /// The drag is given anew before each of the five frames.
    /// </summary>
    private static void Run(Bout bout) => Repeat(5, () =>
    {
        bout.Hero.Dragging(-Vector3.UnitZ);
        bout.Game.Step();
    });

    /// <param name="healStat">A stat that says how many percent the ability heals: five.</param>
    private static void Wounded(Bout bout, Action act, string healStat = "", int health = 400)
    {
        // Wounds the hero before the act, with room to heal: five percent of 1000 is 50, hence the
        // 450 in the cases.
        Set(bout.Hero, "Health", health);
        Set(bout.Hero, healStat, 5f);
        act();
    }

    private static void HitWith(Bout bout, string stat, int value = 100)
    {
        // Set after the ability was granted and just before the hit. The default of 100 is used
        // for chances and for the damage of ElbowRoom alike; EmberCrown passes 1000 instead.
        Set(bout.Hero, stat, value);
        bout.Hit("Frostgale");
    }

    private static void GetHitWith(Bout bout, string chance)
    {
        // The cases count on 1001 making the dodge or block certain, since there is a single hit.
        Set(bout.Hero, chance, 1001f);
        bout.GetHit();
    }

    private static void KillWhileResting(Bout bout)
    {
        // The skill has to be resting before the first kill, as the cases look for one that is
        // ready again. Sixty kills give the ability that many occasions.
        bout.AddRestingSkill();
        Repeat(60, bout.Kill);
    }

    /// <summary>
    /// False for a hero without skills, which the check before the act relies on.
    /// </summary>
    private static bool HasRestedSkill(Bout bout) => bout.Hero.AvailableSkillControllers().Exists(skill => !skill.IsRecharging());

    private static void HitByExpress(Bout bout)
    {
        // Grants the buff directly instead of walking for it, so the case depends on the hit
        // alone.
        bout.Hero.GrantBuff("Express");
        bout.Hit("Frostgale");
    }

    /// <summary>
    /// Applies the statuses in the order given, which matters where one acts on another, as Ignite
    /// on a frozen foe. Returns the bout so that a call like Kill can follow.
    /// </summary>
    private static Bout Afflict(Bout bout, params string[] statuses)
    {
        foreach (var status in statuses)
            bout.Foe.ApplyStatusEffect(status, bout.Hero, bout.Foe);
        return bout;
    }
}
