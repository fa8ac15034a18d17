using Velmoor.Engine.Assets;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Abilities.Views;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Damage;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Attacks.Telegraphs;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Skills.Looks;
using Velmoor.Game.Heroes.Skills.Shots;
using Velmoor.Game.Heroes.Skills.Strikes;
using Velmoor.Game.Heroes.Skills.Swords;
using Velmoor.Game.Heroes.Skills.Transformations;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Tests.Data;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Tests.Heroes;

/// <summary>What sets single skills apart.</summary>
public class SkillRulesTests
{
    [Theory]
    [InlineData("Stomp", false)]
    [InlineData("DoubleShot", true)]
    [InlineData("ArcaneVolley", true)]
    public void Only_the_quick_ones_are_cast_on_the_run(string key, bool isCast)
    {
        using var fight = new SkillFight(key);
        InputManager.Instance!.SetIControllable(null);
        fight.Hero.DragStart(Vector3.UnitX);
        fight.AddFoe(0f, 1.5f);

        fight.Game.Run(0.2f);

        Assert.Equal(isCast, fight.Casts > 0);
    }

    [Theory]
    [InlineData("LongBreath", 1)]
    [InlineData("DeadeyeShot", 1)]
    [InlineData("ForstBall", 1)]
    [InlineData("IceBreaker", 0)]
    public void A_target_that_gets_away_during_the_wind_up_costs_only_a_plain_launcher_its_charge(string key, int charges)
    {
        using var fight = new SkillFight(key);
        var foe = fight.AddFoe(0f, 4f);
        fight.RunUntilCast();

        foe.WarpTo(Vector3.UnitZ * 30f);
        fight.Game.Run(1.5f);

        Assert.Equal((charges, false), (fight.Skill.GetCurrentCharges(), fight.Skill.isCasting));
    }

    [Fact]
    public void Sparks_turn_to_the_next_foe_when_theirs_falls()
    {
        using var fight = new SkillFight("ArcaneVolley", level: 10);
        var (first, second) = (fight.AddFoe(0f, 1.2f), fight.AddFoe(0f, -1.6f));
        first.SetHealth(1 - SkillFight.FoeHealth);

        fight.Game.Run(1.2f);

        Assert.InRange(fight.HitsOn(second), 9, 13);
    }

    [Fact]
    public void Gossip_reaches_each_foe_in_range_once_the_nearest_first()
    {
        using var fight = new SkillFight("RicochetShot");
        Enemy[] row = [fight.AddFoe(0f, 4f), fight.AddFoe(2f, 4f), fight.AddFoe(-3f, 4f), fight.AddFoe(-3f, 10.5f), fight.AddFoe(-3f, 18f)];

        fight.Game.Run(2f);

        Assert.Equal(row[..4], fight.Hits.Select(hit => hit.defender));
        Assert.Single(fight.Hits.DistinctBy(hit => hit.combatMessageChainId));
    }

    [Theory]
    [InlineData(0f, false, 4)]
    [InlineData(2.5f, false, 6)]
    [InlineData(-4f, false, 0)]
    [InlineData(0f, true, 7)] // three forks at the most
    public void Telegram_jumps_on_from_three_blows(float moreFoes, bool isCritical, int bolts)
    {
        using var fight = new SkillFight("ChainLightning");
        fight.Hero.GetStat("ChainLightningCount").SetBaseValue(moreFoes);
        fight.Hero.GetStat("CriticalChance").SetBaseValue(isCritical ? 1000f : 0f);
        var foes = Enumerable.Range(0, 10).Select(i => fight.AddFoe(0f, 1.5f + 2f * i)).ToList();

        fight.Game.Run(5f);

        Assert.Equal(foes.Select((_, i) => i >= 1 && i <= bolts ? 3 : 0), foes.Select(fight.HitsOn));
    }

    [Theory]
    [InlineData(27, true)]
    [InlineData(28, false)]
    public void Last_page_closes_on_a_foe_who_is_down_to_its_value_and_that_is_a_kill(int percent, bool dies)
    {
        using var fight = new SkillFight("LastPage");
        fight.Hero.GetStat("SecondBreakfastHeal").SetBaseValue(20f);
        fight.Hero.GrantAbility("SecondBreakfast", fight.Hero, fight.Hero);
        fight.Hero.SetHealthByRatio(50);
        var foe = fight.AddFoe(0f, 1.5f);
        foe.SetHealth(SkillFight.FoeHealth / 100 * (percent - 100));

        fight.Game.Run(0.1f);

        Assert.Equal((dies, dies), (foe.IsDead, fight.Hero.GetHealthRatio() > 0.6f));
    }

    [Fact]
    public void Blade_guard_shows_its_card_and_goes_with_the_sword()
    {
        using var fight = new SkillFight("BladeGuard");
        fight.AddFoe(0f, 2.5f);
        fight.Game.Run(1f);
        Assert.Contains(Scene.FindAll<AbilityCard>(), card => card.Object.Name.StartsWith("BladeGuard", StringComparison.Ordinal));

        Wardrobe.Wear("SoupLadle");
        fight.Game.Run(0.1f);

        Assert.Equal(0f, fight.Hero.GetStat("DamageReduction").GetFinalValueFloat());
        Assert.Empty(Scene.FindAll<AbilityCard>());
    }

    [Fact]
    public void The_three_blades_swing_out_to_alternate_sides()
    {
        using var fight = new SkillFight("BladeTempest");
        fight.AddFoe(0f, 7f);
        var firstSides = new OrderedDictionary<Bullet, int>();

        for (var end = Time.Now + 0.4f; Time.Now < end; fight.Game.Step())
        {
            foreach (var blade in Scene.FindAll<Bullet_TripleBladeTempest>().Where(blade => MathF.Abs(blade.LateralDisplacement) > 1f))
                firstSides.TryAdd(blade, MathF.Sign(blade.LateralDisplacement));
        }

        Assert.Equal([1, -1, 1], firstSides.Values);
    }

    [Fact]
    public void Sword_skills_go_for_a_foe_by_any_one_of_its_tags()
    {
        using var fight = new SkillFight("BladeTempest");
        var rows = Content.Text("tables/CharacterData.json")!.Replace("\"TargetTag\": \"Enemy\"", "\"TargetTag\": \"Enemy;Guard\"");
        GameDataManager.Instance.Source = new OverShipped(("CharacterData", rows));
        GameDataManager.Instance.LoadOptionalGameData<CharacterData>("CharacterData");

        Assert.Equal(fight.AddFoe(0f, 7f), SwordSkillTargets.Find(fight.Hero, 10f));
    }

    [Fact]
    public void A_dash_stops_short_of_its_foe_and_waits_while_one_is_in_reach()
    {
        using var fight = new SkillFight("Gatecrash");
        var foe = fight.AddFoe(0f, 8f);
        fight.AddFoe(6f, 14f);

        fight.Game.Run(2f);

        var between = GameActorContainer.GetDistanceToTargetEdge(fight.Hero.Transform.Position, foe) - fight.Hero.GetNavmeshAgentRadius();
        Assert.Equal(0.25f, between, tolerance: 0.15f);
        Assert.Equal(1, fight.Casts);
    }

    [Fact]
    public void Nobody_who_stands_about_is_dragged_to_the_training_scarecrow()
    {
        using var fight = new SkillFight("Gatecrash");
        Arena.AddFoe("TrainingScarecrow", Vector3.UnitZ * 6f);

        fight.Game.Run(2f);

        Assert.Equal(0, fight.Casts);
    }

    [Fact]
    public void A_dash_waits_until_the_blow_has_landed_where_it_would_end()
    {
        using var fight = new SkillFight("Gatecrash");
        var warning = DynamicAttackIndicataor_Sphere.Add(fight.AddFoe(0f, 8f).Object, radius: 3f).Object;
        warning.Active = true;
        fight.Game.Run(1f);
        Assert.Equal(0, fight.Casts); // each would show its icon

        warning.Active = false;
        fight.RunUntilCast();
        fight.Game.Run(1f);
        Assert.InRange(fight.Hero.Transform.Position.Z, 5f, 8f);
    }

    [Theory]
    [InlineData(-1f, 0)]
    [InlineData(1f, 1)]
    public void A_dash_does_not_carry_back_who_lets_go_of_the_stick_on_his_way_from_a_foe(float way, int casts)
    {
        using var fight = new SkillFight("Gatecrash");
        fight.AddFoe(0f, 8f);
        Legs.Steer(Vector3.UnitZ * way);
        fight.Game.Run(0.2f);

        Legs.Steer(Vector3.Zero);
        fight.Game.Run(0.2f);

        Assert.Equal(casts, fight.Casts);
        fight.RunUntilCast(); // he has stayed
    }

    [Fact]
    public void A_dash_stops_short_of_a_wall()
    {
        using var fight = new SkillFight("Gatecrash");
        var wall = new SceneObject("Wall") { Layer = Layers.Named("Wall") }.Add(new SphereCollider { Radius = 1f });
        wall.Transform.Position = new Vector3(0f, 1f, 5f);
        fight.AddFoe(0f, 8f);

        fight.RunUntilCast();
        fight.Game.RunUntil(() => fight.HeroHasControl, withinSeconds: 1.5f);

        Assert.Equal(4f - 0.1f - fight.Hero.GetNavmeshAgentRadius(), fight.Hero.Transform.Position.Z, tolerance: 0.15f);
    }

    [Fact]
    public void Thunderclap_pushes_all_around_outward()
    {
        using var fight = new SkillFight("Thunderclap");
        Enemy[] foes = [Arena.AddFoe("OrcRecruit", Vector3.UnitZ * 1.5f), Arena.AddFoe("OrcRecruit", Vector3.UnitX * -3f)];
        Array.ForEach(foes, foe => SkillBook.MakeTarget(foe, SkillFight.FoeHealth));

        fight.Game.Run(1f);

        Assert.InRange(foes[0].Transform.Position.Z, 2.7f, 5f);
        Assert.InRange(foes[1].Transform.Position.X, -6.5f, -4.2f);
    }

    [Theory]
    [InlineData("ChainLightning", "Weathercock")]
    [InlineData("Thunderclap", "BorrowedBell")]
    [InlineData("RicochetShot", "FishingRod")]
    [InlineData("ForstBall", "BrokenUmbrella")]
    [InlineData("SecondWind", "EmergencyBiscuit")]
    public void A_skill_that_a_piece_brings_is_cast_and_keeps_its_cooldown_over_a_change_of_gear(string key, string piece)
    {
        using var fight = new SkillFight(key);
        var hero = fight.Hero;
        hero.RefreshSkills([]);
        Wardrobe.Wear(piece, GameValue.MaxUniqueEquipmentTier);
        var hits = new List<AttackMessage>();
        hero.GetSkillControllerBySkillID(fight.Row.ID)!.OnAttackAfterHit.Add(hits.Add);
        hero.SetHealthByRatio(40);
        fight.AddFoe(0f, 1.5f);
        fight.AddFoe(0f, 3f);

        fight.Game.Run(1.5f);
        hero.InvokeRefreshUniques();

        Assert.True(key == "SecondWind" ? hero.GetHealthRatio() > 0.55f : hits.Exists(hit => hit.damage > 1));
        Assert.True(hero.GetSkillControllerBySkillID(fight.Row.ID)!.IsRecharging());
    }

    [Fact]
    public void No_skill_is_cast_while_a_screen_pauses_the_game()
    {
        using var fight = new SkillFight("SecondWind");
        UIPauseManager.AcquirePause(fight.Skill);
        fight.Game.Step();

        fight.Hero.SetHealthByRatio(40);
        fight.Game.Run(1f);
        Assert.Equal(0, fight.Casts);

        UIPauseManager.ReleasePause(fight.Skill);
        fight.RunUntilCast();
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void A_skill_that_the_hero_does_without_for_a_while_goes_on_recharging(bool isOfGear, bool isHeroBuiltAnew)
    {
        using var fight = new SkillFight("SecondWind");
        var record = fight.Skill.SkillSave!;
        fight.Hero.RefreshSkills([]);
        Take();
        fight.Hero.GetSkillControllerBySkillID(record.ID)!.ConsumeCharge();

        if (isOfGear)
            HeroSaveData.Find(fight.Hero.CharacterData!.ID)!.GetWornUniques().Single(piece => piece.Row!.Key == "EmergencyBiscuit").Salvage();
        else
            fight.Hero.RefreshSkills([]);
        Assert.Empty(fight.Hero.AvailableSkillControllers());
        fight.Game.Run(3f);
        if (isHeroBuiltAnew)
            PartyManager.Instance!.BuildHero(restorePreviousTransform: true, markControlReady: true);
        Take();

        Assert.Equal(fight.Row.GetCooldown() - 3f, fight.Hero.AvailableSkillControllers().Single().GetCooldownRemaining(), tolerance: 0.1f);

        void Take()
        {
            if (isOfGear)
                Wardrobe.Wear("EmergencyBiscuit");
            else
                fight.Hero.RefreshSkills([record]);
        }
    }

    [Fact]
    public void A_skill_that_he_has_twice_recharges_once()
    {
        using var fight = new SkillFight("SecondWind");
        var (hero, record) = (fight.Hero, fight.Skill.SkillSave!);
        var biscuit = Wardrobe.Wear("EmergencyBiscuit");
        fight.Skill.ConsumeCharge();

        hero.RefreshSkills([]);
        AssertRecharging();
        hero.RefreshSkills([record]);
        biscuit.Salvage();
        AssertRecharging();
        Wardrobe.Wear("EmergencyBiscuit");
        hero.KillGameActor(new AttackMessage { attacker = hero, defender = hero });
        Scene.Get<GameOverView>().CloseView();
        hero.Revive(100);
        AssertRecharging();

        void AssertRecharging() => Assert.Equal(fight.Row.GetCooldown(), hero.AvailableSkillControllers().Single().GetCooldownRemaining());
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(8, 8)]
    public void A_skill_that_a_piece_brings_too_strikes_at_the_better_level_whichever_came_first(int own, int expected)
    {
        using var fight = new SkillFight("ChainLightning", level: 0);
        var (hero, record) = (fight.Hero, fight.Skill.SkillSave!);
        var bolt = GameDataManager.Instance.GetGameDataWithKey<AttackData>("ChainLightning")!;

        Wardrobe.Wear("Weathercock", GameValue.MaxUniqueEquipmentTier);
        record.Level = own;
        SaveHandler.Set(record);
        var slotFirst = StrikingLevel();
        hero.RefreshSkills([]);
        var pieceAlone = StrikingLevel();
        hero.RefreshSkills([record]);
        var pieceFirst = StrikingLevel();

        Assert.Equal((expected, expected, expected), (slotFirst, pieceAlone, pieceFirst));

        int? StrikingLevel() => DamageSource.Of(hero.AvailableSkillControllers().Single(), bolt).SkillLevel;
    }

    [Theory]
    [InlineData("BearHour", false)]
    [InlineData("BearHour", true)]
    [InlineData("DustDevil", false)]
    [InlineData("DustDevil", true)]
    public void A_transformation_runs_where_it_is_steered_and_leaves_no_trace(string key, bool isCutShort)
    {
        using var fight = new SkillFight(key);
        var hero = fight.Hero;
        var maxHealth = hero.GetMaxHealth();
        var foe = fight.AddFoe(2.5f, 1f);
        hero.SetHealth(1 - maxHealth);
        fight.Skill.InitSkill();

        InputManager.Instance!.Controllable!.Dragging(Vector3.UnitX);
        fight.Game.Run(1f);
        Assert.Equal(0.7f * hero.EffectiveMovementSpeed, hero.Transform.Position.X, tolerance: 0.3f);
        Assert.NotEqual(0, fight.HitsOn(foe));
        if (isCutShort)
            fight.Skill.Object.Active = false;
        else
            fight.Game.Run(2.1f);

        Assert.True(fight.HeroHasControl);
        Assert.Equal((maxHealth, true, true), (hero.GetMaxHealth(), hero.GetCurrentHealth() >= 1, hero.View.Get<Model>().Enabled));
        Assert.False(hero.HasAbility(Werebear.WearbearBoost) || fight.Skill.IsRecharging());
        Assert.Equal(0f, hero.animator.LayerWeight(hero.animator.LayerIndex(Gesture.WholeBody)));
    }

    [Theory]
    [InlineData(100, 7f, true)]
    [InlineData(99, 7f, false)]
    [InlineData(100, 12f, false)]
    public void A_transformation_finds_a_target_for_a_hero_with_full_mana(int mana, float distance, bool isFound)
    {
        using var fight = new SkillFight("SecondWind");
        var foe = fight.AddFoe(0f, distance);
        fight.Game.Step();
        fight.Hero.SetTarget(null);
        fight.Hero.GetStat("Mana").SetBaseValue(mana);

        ManaTargeting.Refresh(fight.Hero, canChoose: true); // without a frame, in which the hero would choose by himself

        Assert.Equal(isFound, fight.Hero.Target == foe);
    }

    [Theory]
    [InlineData("StormDance", 5f)]
    [InlineData("GearShot", 1.8f)]
    public void The_free_shots_hit_and_pay_nothing(string key, float distance)
    {
        using var fight = new SkillFight(key);
        var foe = fight.AddFoe(0f, distance);
        fight.Game.Step();

        fight.Skill.InitSkill();
        fight.Game.Run(1f);

        Assert.Equal((1, 0, false), (fight.HitsOn(foe), fight.Casts, fight.Skill.IsRecharging()));
    }

    [Theory]
    [InlineData("FoeShot", 1, 1)]
    [InlineData("FoeFlurry", 4, 1)]
    [InlineData("FoeBoom", 1, 0)]
    [InlineData("FoeCall", 0, 4)]
    public void Foes_cast_theirs(string key, int hits, int foesLeft)
    {
        using var fight = new SkillFight("SecondWind");
        var (hero, taken) = (fight.Hero, 0);
        hero.OnDamageTaken.Add(hit => taken += hit.attackData?.Key == "Skill_" + key ? 1 : 0);
        var caster = fight.AddFoe(0f, 1.6f);
        caster.SetTarget(hero);
        var skill = SkillBook.Lend(caster, SkillBook.RowOf(key));

        skill.InitSkill();
        fight.Game.Run(2f);

        var foes = Scene.FindAll<Enemy>().Where(foe => !foe.IsDead).ToList();
        Assert.Equal((hits, foesLeft, key == "FoeFlurry"), (taken, foes.Count, skill.isCasting));
        Assert.All(foes.Where(foe => foe != caster), called => Assert.True(called is { isAlerted: true, CanDropGold: false, CanDropItems: false }));
        Assert.False(hero.IsDead);
    }

    [Fact]
    public void A_hot_coal_with_an_area_burns_around_its_target_and_can_ask_for_a_status()
    {
        using var fight = new SkillFight("SecondWind");
        var (target, neighbor, behind) = (fight.AddFoe(0f, 1.5f), fight.AddFoe(0f, 3f), fight.AddFoe(0f, -2f));
        var row = SkillBook.RowOf("HotCoal");
        var root = fight.Hero.Object.AddChild("Skill");
        var area = root.AddChild("Area", new AttackAOE { SourceKey = row.AttackData, SphereRadius = 1.8f });
        var skill = root.Add(new SkillController_AttackSingleIgnite { attack = area, requiredTargetAbilityKey = "Poison" });
        skill.EquipSkill(new SkillSaveData(), row, fight.Hero);
        skill.SetOwner(fight.Hero);
        fight.Game.Step();
        Assert.False(skill.CanCastSKill());

        target.ApplyStatusEffect("Poison", fight.Hero, target);
        skill.InitSkill();

        Assert.Equal((true, true, false), (target.HasStatus("Ignite"), neighbor.HasStatus("Ignite"), behind.HasStatus("Ignite")));
        Assert.Equal(Vector3.Zero, area.Transform.LocalPosition);
    }

    [Fact]
    public void A_blast_can_carry_a_status()
    {
        using var fight = new SkillFight("SecondWind");
        var foe = fight.AddFoe(0f, 9f);
        var blast = new SceneObject("Blast").Add(new AttackAOE { SourceKey = "Skill_IceBreaker", SphereRadius = 10f });
        blast.Object.Add<BulletImpact_ApplyAbilityOnHit>();
        blast.SetOwner(fight.Skill);
        fight.Game.Step();

        blast.InitAttack();

        Assert.Equal(2, foe.GetStatusStackCount("Frost"));
    }
}
