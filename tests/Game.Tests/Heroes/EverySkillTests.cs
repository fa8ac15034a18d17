using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Skills.Looks;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Tests.Heroes;

/// <summary>Each skill that heroes can have, in a real fight.</summary>
public class EverySkillTests
{
    public enum Interruption
    {
        Stunned,
        Killed,
        Rebuilt,
        Reslotted,
        Rearmed,
    }

    private static readonly Case Usual = new(1.5f, 1, 1);

    /// <summary>
    /// Where a skill is not as usual: how far away a foe stands, how often one cast hits him at the first and at the last level, and
    /// the status that he gets.
    /// </summary>
    private static readonly Dictionary<string, Case> Cases = new()
    {
        ["SecondWind"] = new(1.5f, 0, 0),
        ["Gatecrash"] = new(7f, 1, 1),
        ["MerryGoRound"] = new(1.5f, 5, 5),
        ["LastPage"] = new(1.5f, 0, 0),
        ["BladeGuard"] = new(1.5f, 0, 0),
        ["BladeTempest"] = new(6f, 3, 3),
        ["Barkskin"] = new(1.5f, 0, 0),
        ["Boo"] = new(1.5f, 1, 1, "Fear"),
        ["Aftershock"] = new(1.5f, 1, 1, "Stun"),
        ["ArcaneVolley"] = new(1.5f, 3, 13),
        ["HotCoal"] = new(1.5f, 1, 1, "Ignite"),
        ["ChainLightning"] = new(1.5f, 0, 0), // he is the one whom it jumps from
        ["ForstBall"] = new(4f, 1, 1, "Frost"),
        ["IceBreaker"] = new(1.5f, 5, 5),
        ["WeavingSong"] = new(4f, 0, 0),
        ["NettlePatch"] = new(2f, 1, 1, "Poison"),
        ["DoubleShot"] = new(5f, 2, 2),
        ["PoisonArrow"] = new(5f, 1, 1, "Poison"),
        ["Multishot"] = new(5f, 2, 2), // the middle of the fan
        ["ArrowRain"] = new(5f, null, null),
        ["RicochetShot"] = new(5f, 1, 1),
        ["LongBreath"] = new(11f, 1, 1),
        ["SecondOpinion"] = new(15f, 2, 2),
        ["DeadeyeShot"] = new(5f, 1, 1),
    };

    public static TheoryData<string> Keys => [.. ShippedTables.RowsOf<SkillData>("SkillData").Where(row => row.Available).Select(row => row.Key)];

    [Theory]
    [MemberData(nameof(Keys))]
    public void It_waits_for_its_moment_pays_deals_what_its_card_says_and_recharges(string key)
    {
        CastOnce(key, level: null, CaseOf(key).FirstHits);
        CastOnce(key, SkillData.MaxLevel, CaseOf(key).LastHits);
    }

    [Theory]
    [MemberData(nameof(Keys))]
    public void It_is_never_spent_where_it_hits_nobody(string key)
    {
        using var fight = new SkillFight(key);
        if (fight.Row.GetRequiredEquipmentType() is EquipmentType.Any)
            Wardrobe.Wear("HazelStaff");
        var foe = fight.AddFoe(0f, fight.Hero.uniqueWeapon!.EquipmentData!.GetAttackRange());
        fight.Game.Run(4f);

        Assert.True(fight.Casts == 0 || CaseOf(key).FirstHits == 0 || fight.HitsOn(foe) > 0);
    }

    [Theory]
    [MemberData(nameof(Keys))]
    public void Whatever_breaks_it_off_the_hero_gets_his_stick_back(string key) => Assert.All(Enum.GetValues<Interruption>(), interruption =>
    {
        using var fight = new SkillFight(key);
        var hero = fight.Hero;
        var foe = GiveCause(fight);
        fight.RunUntilCast();
        fight.Game.Step();
        var charges = fight.Skill.GetCurrentCharges();

        switch (interruption)
        {
            case Interruption.Stunned:
                hero.ApplyStatusEffect("Stun", foe, hero);
                break;
            case Interruption.Killed:
                hero.KillGameActor(new AttackMessage { attacker = foe, defender = hero });
                Scene.Get<GameOverView>().CloseView();
                hero.Revive(100);
                break;
            case Interruption.Rebuilt:
                PartyManager.Instance!.BuildHero(restorePreviousTransform: true, markControlReady: true);
                hero = fight.Hero;
                break;
            case Interruption.Reslotted:
                Assert.Equal(charges, SkillBook.Teach(hero, fight.Row).GetCurrentCharges());
                break;
            default:
                hero.InvokeRefreshUniques();
                break;
        }

        foe.ForceDestroy();
        fight.Game.Run(3.2f);

        Assert.True(fight.HeroHasControl);
        Assert.DoesNotContain(hero.AvailableSkillControllers(), skill => skill.isCasting);
        Assert.Equal(0f, hero.animator.LayerWeight(hero.animator.LayerIndex(Gesture.WholeBody)));
        Assert.Equal(0f, hero.animator.LayerWeight(hero.animator.LayerIndex(Gesture.UpperBody)));
    });

    /// <summary>One game for all, so that whatever a skill leaves behind meets the next.</summary>
    [Fact]
    public void Leaving_the_area_in_the_middle_of_it_gives_the_next_hero_the_stick()
    {
        using var game = MissionScene.Play(1);
        foreach (var key in Keys.Select(row => row.Data))
        {
            var row = SkillBook.RowOf(key);
            Wardrobe.Wear(WeaponFor(row));
            game.Step();
            var (hero, hasBegun) = (Travel.Hero, false);
            SkillBook.Teach(hero, row).OnSkillStarted += _ => hasBegun = true;
            var foe = Arena.AddFoe("OrcRecruit", hero.Transform.Position + Vector3.UnitZ * MathF.Min(CaseOf(key).Distance, 5f));
            SkillBook.MakeTarget(foe, SkillFight.FoeHealth);
            GiveCause(key, hero, foe);
            game.RunUntil(() => hasBegun, withinSeconds: 3f, $"A cast of {key}");

            game.GoTo(Travel.AreaKey!);

            var input = InputManager.Instance!;
            Assert.Equal((key, false, true, true), (key, hero.Exists(), input.Controllable == Travel.Hero, input.IsControlReady));
            Assert.Equal((key, false, 0), (key, Travel.Hero.isCastingSkill, Scene.FindAll<Bullet>().Count));
        }
    }

    [Theory]
    [InlineData(60)]
    [InlineData(5)] // in one such frame an arrow sinks metres into the ground
    public void Arrow_Rain_hits_at_any_frame_rate(int framesASecond)
    {
        using var fight = new SkillFight("ArrowRain");
        var foe = fight.AddFoe(0f, 5f);
        for (var frame = 0; frame < 6 * framesASecond; frame++)
            fight.Game.Step(1f / framesASecond);

        Assert.True(fight.HitsOn(foe) > 2);
    }

    private static Case CaseOf(string key) => Cases.GetValueOrDefault(key, Usual);

    private static string WeaponFor(SkillData skill) => skill.GetRequiredEquipmentType() switch
    {
        EquipmentType.Bow => "DuskBow",
        EquipmentType.Hammer => "SoupLadle",
        EquipmentType.Staff => "HazelStaff",
        _ => "WoodenSword",
    };

    private static Enemy GiveCause(SkillFight fight)
    {
        var foe = fight.AddFoe(0f, CaseOf(fight.Row.Key).Distance);
        GiveCause(fight.Row.Key, fight.Hero, foe);
        return foe;
    }

    private static void GiveCause(string key, HeroPlayer hero, Enemy foe)
    {
        foe.SetHealthByRatio(key == "LastPage" ? 10 : 100);
        hero.SetHealthByRatio(40);
    }

    private static void CastOnce(string key, int? level, int? hits)
    {
        using var fight = new SkillFight(key, level);
        var (skill, hero) = (fight.Skill, fight.Hero);
        hero.RemoveAbility("Innate_BeginnersLuck"); // a kill could shorten the cooldown
        fight.Game.Run(0.3f);
        Assert.Equal(0, fight.Casts);

        var foe = GiveCause(fight);
        var value = fight.Row.GetSkillValue(skill.SkillSave!.Level);
        Assert.Contains($"{value}%", SkillData.GetSkillDescription(fight.Row));
        var hadStatus = false;
        fight.Game.RunUntil(skill.IsRecharging, withinSeconds: 3f);
        Assert.Equal(skill.GetMaxCharges() - 1, skill.GetCurrentCharges());
        Assert.Equal(key is "BladeGuard" or "Barkskin" ? value : 0, hero.GetStat("DamageReduction").GetFinalValueInt());
        if (key == "SecondWind")
            Assert.InRange(hero.GetHealthRatio() * 100f, 39f + value, 42f + value);

        for (var end = Time.Now + 2.7f; Time.Now < end; fight.Game.Step())
            hadStatus |= foe.HasStatus(CaseOf(key).Status);

        Assert.Equal((1, key == "LastPage", CaseOf(key).Status is not null), (fight.Casts, foe.IsDead, hadStatus));
        Assert.InRange(fight.HitsOn(foe), hits ?? 1, hits ?? 12);
        Assert.All(fight.Hits.Where(hit => !hit.UsesDamageOverTimeCombatMessage()), hit => AssertShareOfPlainBlow(hero, hit, value));
        Assert.True(fight.HeroHasControl);

        foe.ForceDestroy();
        hero.SetHealthByRatio(100);
        Assert.InRange(skill.GetCooldownRemaining(), fight.Row.GetCooldown() - 2.8f, fight.Row.GetCooldown() - 2.6f);
        skill.ChangeElasedCooldown(0.05f - skill.GetCooldownRemaining());
        fight.Game.Run(0.1f);
        Assert.False(skill.IsRecharging());
    }

    /// <summary>Wide enough for what his weapon and he himself add; a hit that knew nothing of its skill's level falls outside.</summary>
    private static void AssertShareOfPlainBlow(HeroPlayer hero, AttackMessage hit, int percent)
    {
        var weapon = hero.uniqueWeapon!;
        var (min, max) = GameValue.GetMinMaxDamage(weapon.EquipmentData!, weapon.SaveDataBase!.Level, weapon.CombatUnit!, hero);
        Assert.InRange(hit.damage, min * percent / 100f, max * percent / 100f * 1.3f + 1f);
        Assert.Equal(((SkillControllerBase)hit.attacker!).LatestCombatMessageChainId, hit.combatMessageChainId);
    }

    private sealed record Case(float Distance, int? FirstHits, int? LastHits, string? Status = null);
}
