using Velmoor.Engine.Drawing;
using Velmoor.Engine.Input;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using static Velmoor.Game.Tests.Actors.EnemyTests;

namespace Velmoor.Game.Tests.Actors;

public sealed class HeroTests : IDisposable
{
    private readonly GameHost _game = new();
    private readonly HeroPlayer _hero;

    public HeroTests()
    {
        Arena.Open();
        _hero = Arena.AddHero("Aldren", isUnlocked: true);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Standing_he_keeps_his_target_until_it_falls()
    {
        var first = Arena.AddFoe("Wolf", new Vector3(0f, 0f, 2f));
        _game.Step();
        var nearer = Arena.AddFoe("Scarecrow", new Vector3(1f, 0f, 0f), level: 10);
        _hero.SetDamageImmunity(60f);

        _game.Run(seconds: 0.3f);
        Assert.Equal((first, true, false), (_hero.Target, first.TargetRing.Active, nearer.TargetRing.Active));
        _game.RunUntil(() => first.IsDead, withinSeconds: 8f);
        _game.RunUntil(() => nearer.GetCurrentHealth() < nearer.GetMaxHealth(), withinSeconds: 3f);
    }

    [Fact]
    public void Running_he_turns_to_the_nearest_between_two_rows_of_blows()
    {
        var far = Arena.AddFoe("TrainingScarecrow", new Vector3(0f, 0f, 2f));
        _game.RunUntil(() => _hero.isAttacking);
        var near = Arena.AddFoe("TrainingScarecrow", new Vector3(1f, 0f, 0f));
        _hero.GetStat("MovementSpeed").SetBaseValue(1f);
        Controls.Press(Key.W);

        _game.RunUntil(() => near.GetHealthRatio() < 1f, withinSeconds: 4f);
        Assert.Equal((near, false), (_hero.Target, far.TargetRing.Active));
    }

    [Theory]
    [InlineData("BreadKnife")]
    [InlineData("SoupLadle")]
    [InlineData("HazelStaff")]
    [InlineData("Clothesline")]
    public void He_reaches_a_boss_as_soon_as_their_rings_meet(string weapon)
    {
        var hero = Arena.AddHero(Wardrobe.HeroFor(Wardrobe.RowOf(weapon).GetEquipmentType()), isUnlocked: true);
        Wardrobe.Wear(weapon);
        _game.Step();
        foreach (var row in ShippedTables.RowsOf<CharacterData>("CharacterData").Where(row => row.IsBoss == EnemyType.Boss))
        {
            var boss = Arena.AddFoe(row.Key, new Vector3(0f, 0f, 30f));
            var ringsMeet = RadiusOf(boss.Object.FindChild("MissionRing")!) + RadiusOf(hero.AttackRangeRing);
            Assert.Equal((row.Key, false), (row.Key, IsAttacked(boss, ringsMeet + 0.05f)));
            Assert.Equal((row.Key, true), (row.Key, IsAttacked(boss, ringsMeet - 0.05f)));
            boss.Object.Active = false;
            hero.ReleaseAttackState();
        }

        bool IsAttacked(Enemy boss, float distance)
        {
            boss.WarpTo(hero.Transform.Position + Vector3.UnitZ * distance);
            hero.MouseFree();
            return hero.Target == boss;
        }

        static float RadiusOf(SceneObject ring) => ring.Get<GroundMark>().Radius * ring.Transform.LocalScale.X;
    }

    [Theory]
    [InlineData(8f, false, true)]
    [InlineData(8f, true, false)]
    [InlineData(1f, false, false)]
    public void His_reach_shines_while_he_stands_and_is_hurt_from_beyond_it(float metres, bool runs, bool shines)
    {
        if (runs)
            Controls.Press(Key.S);
        _game.Step();
        var mark = _hero.AttackRangeRing.Get<GroundMark>();
        var faint = mark.Color.A;

        var foe = Arena.AddFoe("TrainingScarecrow", Vector3.UnitZ * metres); // not his target yet, as between two fights
        _hero.TakeDamage(new AttackMessage { defender = _hero, attacker = foe, damage = 1 });
        _game.Step();

        Assert.Equal(shines, mark.Color.A > 2 * faint);
    }

    [Theory]
    [InlineData("Scarecrow", 1f, 1.5f, true)]
    [InlineData("Scarecrow", 1f, 0.8f, false)] // it may be on its way to him
    [InlineData("Scarecrow", 2f, 1.5f, false)]
    [InlineData("TrainingScarecrow", 1f, 1.5f, false)]
    public void His_reach_shines_while_he_waits_a_step_short_of_a_foe(string key, float metresShort, float seconds, bool shines)
    {
        var foe = Arena.AddFoe(key);
        foe.WarpTo(Vector3.UnitZ * (_hero.uniqueWeapon!.EquipmentData!.GetAttackRange() + foe.GetNavmeshAgentRadius() + metresShort));
        foe.SetToAlert(invokeOthers: false);
        foe.GetStat("MovementSpeed").SetBaseValue(0f);
        _hero.SetDamageImmunity(60f); // being hurt makes it shine, too
        var mark = _hero.AttackRangeRing.Get<GroundMark>();
        var faint = mark.Color.A;

        _game.Run(seconds);

        Assert.Equal(shines, mark.Color.A > 2 * faint);
    }

    [Theory]
    [InlineData(1.2f, 0.3f, 76f, 0f)] // the legs run on, the chest turns
    [InlineData(0f, -1.2f, 0f, 180f)] // he turns round and runs backwards
    public void Running_he_faces_his_target(float x, float z, float twist, float facing)
    {
        Arena.AddFoe("TrainingScarecrow", new Vector3(x, 0f, z));
        _game.Step();

        Controls.Press(Key.W);
        _game.Step();

        Assert.True(_hero.Transform.Position.Z > 0f); // in the frame of the press
        Assert.Equal(twist, _hero.MovementUpperBodyYaw, 5f);
        Assert.Equal(facing, Angle.Between(Vector3.UnitZ, _hero.Transform.Forward), 1f);
    }

    [Theory]
    [InlineData(1.9f, 4f, false, true)] // his shoulder catches the corner of a house
    [InlineData(0f, 0.6f, true, true)] // a post, dead ahead
    [InlineData(0.3f, 1f, false, true)] // a crate
    [InlineData(0f, 1.8f, false, true)] // a deck chair
    [InlineData(0f, 4f, false, false)] // the middle of a wall
    public void He_slips_round_corners_and_posts_and_stands_still_before_a_wall(float x, float width, bool isRound, bool getsPast)
    {
        var obstacle = new SceneObject("Obstacle");
        obstacle.Transform.Position = new Vector3(x, 0f, 4f);
        obstacle.Add(new NavObstacle { Size = new Vector2(width), IsRound = isRound });
        _game.Step();

        Controls.Press(Key.W);
        _game.Run(seconds: 2f);

        Assert.Equal(getsPast, _hero.Transform.Position.Z > 7f);
        Assert.InRange(MathF.Abs(_hero.Transform.Position.X), 0f, getsPast ? 1.4f : 0.001f);
    }

    [Fact]
    public void No_ring_of_foes_holds_him()
    {
        _hero.SetDamageImmunity(60f);
        for (var i = 0; i < 8; i++)
        {
            var place = Vector3.Transform(Vector3.UnitZ * 1.1f, Angle.AroundUp(i * 45f));
            Arena.AddFoe("OrcRecruit", place, level: 50).SetToAlert(invokeOthers: false);
        }

        _game.Run(seconds: 1f);

        Controls.Press(Key.W);
        _game.Run(seconds: 1f);

        Assert.Equal(_hero.EffectiveMovementSpeed, _hero.Transform.Position.Z, 0.2f);
    }

    [Fact]
    public void While_he_is_afraid_he_does_not_attack()
    {
        var dummy = Arena.AddFoe("TrainingScarecrow", new Vector3(0f, 0f, 1.5f));
        _hero.ApplyStatusEffect("Fear", dummy, _hero);

        _game.Run(seconds: 1.4f);
        Assert.Equal(1f, dummy.GetHealthRatio());
        _game.RunUntil(() => dummy.GetHealthRatio() < 1f, withinSeconds: 2f);
    }

    [Fact]
    public void He_mounts_after_a_run_and_keeps_his_body_when_the_mount_is_rebuilt()
    {
        Wardrobe.Wear("PatientGoat");
        var onFoot = _hero.EffectiveMovementSpeed;

        Controls.Press(Key.W);
        _game.Run(seconds: 1.4f);
        Assert.False(_hero.isMounted);
        _game.Run(seconds: 0.3f);
        Assert.True(_hero.isMounted && _hero.EffectiveMovementSpeed > onFoot);

        Wardrobe.Wear("RivetRing");
        _game.Run(seconds: 1.7f);
        Assert.True(_hero.isMounted && _hero.View.ActiveAndEnabled);
        Controls.ReleaseAll();
        _game.Run(seconds: 0.5f);
        Assert.Equal((false, onFoot), (_hero.isMounted, _hero.EffectiveMovementSpeed));
    }

    [Fact]
    public void A_set_counts_once_and_only_while_enough_of_it_is_worn()
    {
        var before = Poison();
        Wardrobe.Wear("BeeVeil");
        var withOne = Poison();
        var coat = Wardrobe.Wear("BeeCoat");
        var withTwo = Poison();
        Assert.True(withTwo >= withOne + 15f && withOne >= before);

        _hero.InvokeRefreshUniques();
        Assert.Equal(withTwo, Poison());
        coat.SetToUnEquip(0, invoke: true);
        Assert.Equal(withOne, Poison());

        float Poison() => _hero.GetStat("PoisonDamage").GetFinalValueFloat();
    }

    [Theory]
    [InlineData(90, 0, 90)]
    [InlineData(90, 3, 179)] // 180 health and 99 % more
    [InlineData(179, 0, 1)]
    public void A_refresh_keeps_his_share_of_health(int damage, int healthLevel, int expected)
    {
        Hit(_hero, damage);

        for (var i = 0; i < 3; i++)
        {
            _hero.RefreshUpgrades([new UpgradeSaveData { ID = 1, Level = healthLevel }]);
            _hero.RefreshUpgrades([new UpgradeSaveData { ID = 1, Level = healthLevel }]);
        }

        Assert.Equal(expected, _hero.GetCurrentHealth());
    }

    [Fact]
    public void His_shield_counts_hits_and_his_bar_shows_it()
    {
        var bar = (StatsBarHero)_hero.ClonedStatsBar!;
        _hero.GetStat("MaxShield").SetBaseValue(3f);
        _hero.SetShield(5);

        _hero.TakeShieldDamage(new AttackMessage { damage = 9999 });

        Assert.Equal(("2/3", 2, 180), (bar.ShieldText.Text, bar.SeperatorContainer.Children.Count, _hero.GetCurrentHealth()));
    }

    [Fact]
    public void Unarmed_he_reads_it_on_his_bar_in_the_next_area_too()
    {
        HeroSaveData.Find(0)!.FindWeapon()!.SetToUnEquip(0, invoke: true);
        PartyManager.Instance!.BuildHero(restorePreviousTransform: false, markControlReady: true);

        Assert.Equal("No weapon", PartyManager.Instance.LeaderHeroPlayer!.ClonedStatsBar!.Body.Attack.Text);
    }

    [Fact]
    public void He_comes_back_from_death_whole_and_safe_for_a_moment()
    {
        Hit(_hero, 10_000);
        _hero.GrantBuff("Freeze"); // by the same blow
        Assert.Equal((true, false), (_hero.IsDead, _hero.Object.Active));

        _hero.Revive(100);
        Hit(_hero, 50);

        Assert.Equal((false, false, 180), (_hero.IsDead, _hero.isStunned, _hero.GetCurrentHealth()));
        Assert.True(_hero.HasAbility("Innate_Grudge") && _hero.uniqueWeapon is not null && _hero.IsDamageImmune);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // as when the screen of heroes closes
    public void Armor_that_has_saved_him_takes_its_rest_also_when_it_is_put_on_anew(bool isBuiltAnew)
    {
        Wardrobe.Wear("HonestBarrel", GameValue.MaxUniqueEquipmentTier);
        Fell(_hero);
        Assert.False(_hero.IsDead);

        if (isBuiltAnew)
            PartyManager.Instance!.BuildHero(restorePreviousTransform: true, markControlReady: true);
        else
            Wardrobe.Wear("RivetRing");
        _game.Run(seconds: _hero.ReviveImmuneDuration + 1f);
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        Fell(hero);

        Assert.True(hero.IsDead);

        static void Fell(HeroPlayer hero) => hero.TakeDamage(new AttackMessage
        {
            attacker = hero,
            defender = hero,
            damage = 10_000,
            attackData = GameDataManager.Instance.GetGameDataWithKey<AttackData>("Default"),
        });
    }

    [Fact]
    public void Of_two_skills_with_one_key_the_first_stands_for_both()
    {
        var row = GameDataManager.Instance.GetAllGameData<SkillData>()![0];
        var (first, second) = (Grant(), Grant());
        second.ConsumeCharge();
        Assert.Equal([first], _hero.AvailableSkillControllers());

        first.UnEquipSkill();
        _hero.RemoveEquipmentSkill(first);
        var before = second.GetCooldownRemaining();
        _hero.ReduceOtherSkillCooldowns(0.5f, excludedKey: row.Key);
        _hero.ReduceSkillCooldown();

        Assert.Same(second, _hero.GetSkillControllerBySkillID(row.ID));
        Assert.Equal(before - 1f, second.GetCooldownRemaining(), 1e-3f);

        SkillControllerBase Grant()
        {
            var skill = _hero.ActionContainer.Object.AddChild("Skill", new SkillControllerBase());
            skill.EquipSkill(new SkillSaveData { ID = row.ID, Level = 1 }, _hero);
            _hero.AddEquipmentSkill(skill);
            return skill;
        }
    }
}
