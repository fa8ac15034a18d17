/*
 * Checks that each core rune does what its text promises, that supports raise their stats, and
 * that both leave no trace when taken off. Fight builds a small arena with fixed health and
 * damage, and its methods return the fight where they can, so that a test reads as a chain of
 * blows. Cases pairs each core with the deeds that set it off, a figure to read and the change
 * expected in it. The figure is read before and after the deeds, and the difference is compared
 * with the percentage found in the text. The other tests use the same arena for limits, counters,
 * pooling and long chains of deaths, except the last, which runs a whole scene.
 */
using System.Text.RegularExpressions;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Records;
using static Velmoor.Game.Attacks.ElementalType;
using static Velmoor.Game.CoreRunes.Catalog.CoreKeys;

namespace Velmoor.Game.Tests.CoreRunes;

public sealed class RuneFightTests
{
    /// <summary>What sets a core off, and by how much that changes a figure, given the percentage of its text. Hits do 100.</summary>
    private static readonly Dictionary<string, (Action<Fight> Act, Func<Fight, int> Figure, Func<int, int> Change)> Cases = new()
    {
        [FireCombustion] = (f => f.Times(4, () => f.Afflict("Ignite")), f => f.Wounds(f.Neighbour), n => n),
        [FireThermalShock] = (f => f.Afflict("Frost").Afflict("Frost").Hit(Fire), f => f.Wounds(f.Foe), n => 101 + 2 * n), // for each of two doses; 1.08f is a hair more than 1.08
        [FireWildfire] = (f => f.Afflict("Ignite").Kill(f.Foe), f => f.Wounds(f.Neighbour), n => n),
        [FireFurnaceRhythm] = (f => f.Times(3, () => f.Hit(Fire)), f => f.Stat("FireDamage"), n => n),
        [FirePhoenixSpark] = (f => f.Suffer(5000), f => f.Wounds(f.Hero), n => 500 - 10 * n),
        [IceShatterpoint] = (f => f.Afflict("Frost").Hit(Ice).Hit(Ice, true), f => f.Wounds(f.Neighbour), n => n),
        [IcePermafrost] = (f => f.Times(3, () => f.Hit(Ice)), f => f.Wounds(f.Foe), n => 300 + n),
        [IceGlacialGuard] = (f => f.Times(2, f.Block), f => f.Wounds(f.Hero), n => -10 * n),
        [IceWinterOrbit] = (f => f.Walk().Hero.MouseUp(), f => f.Wounds(f.Foe), n => n),
        [PoisonVenomBurst] = (f => f.Afflict("Poison").Afflict("Poison"), f => f.Wounds(f.Foe), n => n),
        [PoisonCarrionCloud] = (f => f.Afflict("Poison").Kill(f.Foe), f => f.Neighbour.GetStatusStackCount("Poison"), _ => 1),
        [PoisonPlagueCarrier] = (f => f.Afflict("Poison").Times(3, () => f.Hit()), f => f.Wounds(f.Neighbour), n => n),
        [PoisonCorrosiveCycle] = (f => f.Afflict("Poison").Times(4, f.Tick), f => f.Wounds(f.Foe), n => 400 + n),
        [LightningStormChain] = (f => f.Hit(Lightning).Hit(Lightning, true), f => f.Wounds(f.Neighbour), n => n),
        [LightningOvercharge] = (f => f.Times(2, () => f.Hit(Lightning, true)), f => f.Stat("LightningDamage"), n => n),
        [LightningStaticStep] = (f => f.Dash().Hero.WarpTo(Vector3.Zero), f => f.Wounds(f.Foe), n => n),
        [LightningThunderhead] = (f => f.Hit(Lightning, true).Times(1, () => f.Foe.SetEliteStatus(true)).Hit(Lightning, true), f => f.Wounds(f.Foe), n => 200 + n),
        [PhysicalMomentumBreaker] = (f => f.Walk(), f => f.Stat("PhysicalDamage"), n => n),
        [PhysicalBloodrush] = (f => f.Kill(f.Foe), f => f.Stat("AttackSpeed"), n => n),
        [PhysicalExecutionRhythm] = (f => f.Times(1, () => f.Foe.SetHealthByRatio(44)).Times(4, () => f.Hit()), f => f.Wounds(f.Foe), _ => 1000),
        [PhysicalCounterforce] = (f => f.Block(), f => f.Stat("PhysicalDamage"), n => n),
        [ShadowUmbralEcho] = (f => f.Times(3, f.UseSkill), f => f.Wounds(f.Foe), n => n),
        [ShadowMarkedForNight] = (f => f.Times(3, () => f.Hit()), f => f.Wounds(f.Foe), n => 300 + n),
        [ShadowVanishingEdge] = (f => f.Avoid("DodgeChance"), f => f.Stat("Damage"), n => n),
        [ShadowSoulHarvest] = (f => f.Times(3, () => f.Kill(Fight.AddFoe(5f))), f => f.Stat("Damage"), n => n),
        [GuardianLastBastion] = (f => f.Suffer(5000), f => f.Wounds(f.Hero), n => 500 - 10 * n),
        [GuardianAegisPulse] = (f => f.Times(3, f.Block), f => f.Wounds(f.Hero), n => -10 * n),
        [GuardianRetaliationWard] = (f => f.Times(2, () => f.Suffer(100)), f => f.Wounds(f.Foe), n => n),
        [GuardianUnbroken] = (f => f.Times(4, () => f.Suffer(1)), f => f.Stat("DamageReduction"), n => n),
        [SummonPackInstinct] = (f => f.Summon().Times(4, () => f.Strike(f.Neighbour, f.Foe)), f => f.Wounds(f.Foe), n => 400 + n),
        [SummonSacrificialPact] = (f => f.Summon().Neighbour.KillGameActor(null), f => f.Stat("Damage"), n => n),
        [SummonEchoingCommand] = (f => f.Summon().Times(3, f.UseSkill), f => f.Wounds(f.Foe), n => n),
        [SummonAlphaBond] = (f => f.Summon(), f => f.Neighbour.GetStat("AttackSpeed").GetFinalValueInt(), n => n),
    };

    /// <summary>
    /// Drawn from the catalog and not from Cases, so a new core without a row in Cases fails with a
    /// missing key instead of going untested.
    /// </summary>
    public static TheoryData<string> Cores => [.. CoreRuneContentCatalog.AllDefinitions.Select(row => row.Candidate.Key).Where(key => !CoreRuneContentCatalog.IsSupportAffixKey(key))];

    [Theory]
    [MemberData(nameof(Cores))]
    public void Every_core_has_its_effect_and_leaves_nothing_behind(string core)
    {
        using var fight = new Fight();
        // Taken before the rune is worn, as the state to which taking it off must lead back.
        var bare = fight.Stats();
        var rune = fight.Wear(core);
        var (act, figure, change) = Cases[core];
        // Read with the rune already on, so that only the deeds count. The hero starts with 500
        // wounds, which drop out of the difference.
        var before = figure(fight);

        act(fight);
        // PhysicalExecutionRhythm, for example, starts at 0 wounds. The foe is set to 440 health
        // and four hits take 400, so only a core that finishes it off brings the change to 1000. A
        // core that saves the hero from a deadly blow shows 500 - 10 * n: all 500 health lost, and
        // n percent of 1000 given back.
        Assert.Equal(change(ReadPercentage(core)), figure(fight) - before);

        // Taken off while buffs from the deeds may still run, so these must go with the rune.
        rune.SetToUnEquip(fight.HeroID);
        Assert.Equal(bare, fight.Stats());
    }

    /// <summary>
    /// Takes the first whole number before a percent sign: "30%" gives 30, but "12.5%" would give
    /// 5. A text without one makes int.Parse throw, even for a core whose expected change ignores
    /// the number.
    /// </summary>
    private static int ReadPercentage(string core) =>
        int.Parse(Regex.Match(CoreRuneDisplayText.GetDescription(core, CoreRuneContentCatalog.FindCandidate(core)!.MinRollPercent), @"(\d+)%").Groups[1].Value);

    [Fact]
    public void Every_support_raises_its_stat_while_it_is_worn()
    {
        using var fight = new Fight();
        var bare = fight.Stats();
        // All supports share one fight, so the last check of each round also guards the start of
        // the next.
        foreach (var support in CoreRuneContentCatalog.GetSupportDefinitions().Select(row => row.Candidate))
        {
            var isOfSummons = support.Family == CoreRuneFamily.Summon;
            // The two special names must go first: "SummonHealth" has to become "MaxHealth", and
            // the general replacement alone would leave "Health".
            var tag = support.StatTag.Replace("SummonHealth", "MaxHealth").Replace("SummonCooldownRecovery", "CooldownRecoveryRate").Replace("Summon", "");
            var stat = (isOfSummons ? (GameActor)fight.Neighbour : fight.Hero).GetStat(tag);
            var before = stat.GetFinalValueInt();

            // The core is one that Cases sets off with four blows. None falls here, so any change
            // comes from the support.
            var rune = fight.Wear(GuardianUnbroken, support.Key);
            // Follows Wear, so that the summon is announced while the rune is on.
            fight.Summon();
            // The two chances count in tenths of a percent, so a roll of 3 must add 30. The tag
            // stands on both sides only to name the stat when the check fails.
            Assert.Equal((tag, support.MinRollPercent * (tag is "CriticalChance" or "DodgeChance" ? 10 : 1)), (tag, stat.GetFinalValueInt() - before));
            rune.SetToUnEquip(fight.HeroID);
            Assert.Equal(bare, fight.Stats());
        }
    }

    [Fact]
    public void An_execution_threshold_finishes_off_whom_a_hit_leaves_nearly_dead()
    {
        using var fight = new Fight();
        fight.Wear(GuardianUnbroken, "CoreRuneSupport_Shadow_ExecutionThreshold"); // 3 percent
        // The hit of 100 leaves 40 of 1000 health, which is 4 percent and above the threshold.
        fight.Foe.GetStat("Health").SetBaseValue(140f);
        Assert.False(fight.Hit().Foe.IsDead);

        // Now 30 are left, exactly 3 percent, so the threshold itself already counts as nearly
        // dead.
        fight.Foe.GetStat("Health").SetBaseValue(130f);
        Assert.True(fight.Hit().Foe.IsDead);
    }

    [Theory]
    [InlineData("Fire_IgniteChance", "Ignite")]
    [InlineData("Ice_FreezeChance", "Freeze")]
    [InlineData("Poison_PoisonChance", "Poison")]
    public void A_chance_to_harm_works_without_gear_that_brings_it(string support, string status)
    {
        using var fight = new Fight();
        fight.Wear(GuardianUnbroken, "CoreRuneSupport_" + support);
        // 300 hits of 100 take 30,000 health, so the foe outlives them all.
        SkillBook.MakeTarget(fight.Foe, 1_000_000);
        // Each number drawn lands a real hit, and the first that brings the status ends the
        // search. Many tries keep bad luck from failing the test.
        Assert.Contains(Enumerable.Range(0, 300), _ => fight.Hit().Foe.HasStatus(status));
    }

    [Fact]
    public void Foes_land_critical_hits_for_runes_to_resist()
    {
        using var fight = new Fight();
        fight.Hero.GetStat("MaxHealth").SetBaseValue(1_000_000f);
        // Comes after the new maximum, since the ratio is taken of it; the hero has to live
        // through 300 blows.
        fight.Hero.SetHealthByRatio(100);
        // Strike would not do here, because it overwrites whether a hit is critical, which is the
        // very thing to be counted.
        var (attack, hits) = (new SceneObject("Attack").Add(new Attack { SourceKey = "Default" }), new List<AttackMessage>());
        for (var i = 0; i < 300; i++)
            hits.Add(attack.AttackHit(fight.Foe, fight.Hero, default)!);

        // Between about 3 and 20 percent of the blows, a range wide enough for chance.
        Assert.InRange(hits.Count(hit => hit.isCritical), 10, 60);
    }

    [Fact]
    public void A_buff_ends_after_its_time_or_with_the_hit_that_uses_it()
    {
        using var fight = new Fight();
        fight.Wear(PhysicalCounterforce);
        // Block returns nothing, so Times with a count of 1 keeps the chain going. The fire hit
        // must leave the physical buff alone.
        fight.Times(1, fight.Block).Hit(Fire);
        Assert.Equal(25, fight.Stat("PhysicalDamage"));
        // Hit is physical by default and uses the buff up, so the block after it has to bring a
        // new one before time can end it.
        Assert.Equal(0, fight.Hit().Stat("PhysicalDamage"));
        fight.Block();
        fight.Game.Run(4.1f);
        Assert.Equal(0, fight.Stat("PhysicalDamage"));
    }

    [Fact]
    public void A_barrier_fills_a_shield_and_a_huge_hit_does_not_wrap_around()
    {
        using var fight = new Fight();
        fight.Wear(IceGlacialGuard);
        // The cap that the barrier must fill but not exceed. In Cases, where MaxShield is left
        // alone, the gift of this core shows as health.
        fight.Hero.GetStat("MaxShield").SetBaseValue(50f);
        fight.Block();
        Assert.Equal(50, fight.Stat("Shield"));

        fight.Wear(LightningStormChain);
        // From 22 percent on, damage times percentage no longer fits an int: 100,000,000 * 22 is
        // 2,200,000,000, and the limit is 2,147,483,647. A share that wrapped to a negative number
        // would not kill the neighbour.
        fight.Strike(fight.Hero, fight.Foe, 100_000_000, Lightning, isCritical: true);
        Assert.True(fight.Neighbour.IsDead);
    }

    [Fact]
    public void An_aegis_pulse_helps_those_of_the_own_camp_only()
    {
        using var fight = new Fight();
        fight.Wear(GuardianAegisPulse);
        var ally = fight.Game.Instantiate("Hero_Human").Get<HeroPlayer>();
        ally.Initialize(0);
        ally.GetStat("MaxHealth").SetBaseValue(1000f);
        ally.SetHealthByRatio(50);
        // At full health a foe could not show that it was healed by mistake.
        fight.Foe.SetHealthByRatio(50);

        fight.Times(3, fight.Block);

        // The ally went from 500 wounds to 440, so the pulse gave back 6 percent of 1000 health.
        // The foe keeps its 500.
        Assert.Equal((440, 500), (fight.Wounds(ally), fight.Wounds(fight.Foe)));
    }

    [Fact]
    public void A_core_tells_what_it_has_counted_for_each_foe()
    {
        using var fight = new Fight();
        fight.Wear(ShadowMarkedForNight);
        var core = fight.Game.Get<CoreRuneEffectController>();

        fight.Hit().Hit();
        // The count belongs to the foe that was hit, so the neighbour stays at 0.
        Assert.Equal((2, 0), (core.GetTriggerProgress("NightDetonation", fight.Foe), core.GetTriggerProgress("NightDetonation", fight.Neighbour)));
        // The core for this counter is not worn.
        Assert.Equal(0, core.GetTriggerProgress("SoulHarvest", fight.Foe));

        // The third hit sets the core off, as in Cases, and the count starts over.
        fight.Hit();
        Assert.Equal(0, core.GetTriggerProgress("NightDetonation", fight.Foe));
    }

    [Fact]
    public void A_thermal_shock_forgets_the_frost_that_it_uses_up_and_no_other_status()
    {
        using var fight = new Fight();
        fight.Wear(FireThermalShock);
        var core = fight.Game.Get<CoreRuneEffectController>();

        fight.Afflict("Frost").Afflict("Frost").Afflict("Poison");
        Assert.Equal((2, 1), Tracked());
        // The fire hit spends both doses of frost. The poison shows that only the status used is
        // cleared.
        fight.Hit(Fire);
        Assert.Equal((0, 1), Tracked());

        (int, int) Tracked() => (core.GetTrackedStatusStacks("Frost", fight.Foe), core.GetTrackedStatusStacks("Poison", fight.Foe));
    }

    [Fact]
    public void A_foe_from_the_pool_is_counted_anew()
    {
        using var fight = new Fight();
        fight.Wear(ShadowMarkedForNight);
        // Switching the object off and on stands for a return to the pool and a new use.
        fight.Hit().Hit().Foe.Object.Active = false;
        fight.Foe.Object.Active = true;
        // The wounds of the first two hits remain, as nothing heals the foe here. Had the count
        // remained too, this third hit would have set the core off and gone beyond 300.
        Assert.Equal(300, fight.Hit().Wounds(fight.Foe));
    }

    [Fact]
    public void A_fire_that_runs_through_a_crowd_ends_on_a_shallow_stack()
    {
        using var fight = new Fight();
        fight.Wear(FireWildfire);
        // A row from -55 to 49.3 in steps of 0.7, set 20 away from the two foes of the fight. Each
        // foe stands near enough to pass the fire on.
        var crowd = Enumerable.Range(0, 150).Select(i => Fight.AddFoe(-55f + i * 0.7f, z: 20f)).ToList();
        var depths = new List<int>();
        foreach (var foe in crowd)
        {
            foe.ApplyStatusEffect("Ignite", fight.Hero, foe);
            foe.GetStat("Health").SetBaseValue(1f);
            // Notes how deep the call stack is at each death. If every death called the next
            // directly, the depth would grow along the row.
            foe.OnKilledEvent.Add(_ => depths.Add(new System.Diagnostics.StackTrace().FrameCount));
        }

        fight.Kill(crowd[0]);
        Assert.InRange(depths.Count, 2, 20); // the rest falls in later frames
        fight.Game.Run(2f);

        // Exactly 150, so the fire reaches the far end and no foe reports its death twice.
        Assert.Equal(150, depths.Count);
        Assert.InRange(depths.Max() - depths.Min(), 0, 40);
    }

    /// <summary>
    /// No blow is scripted here: the scene has to bring hero, rune and foes together by itself. Any
    /// effect of the controller ends the wait, and the name given only tells what was waited for.
    /// </summary>
    [Fact]
    public void In_the_rune_scene_the_weapon_sets_the_worn_rune_off()
    {
        using var game = new GameHost();
        Scene.Load("runes");
        game.Step();
        var fired = false;
        game.Get<CoreRuneEffectController>().EffectTriggered += _ => fired = true;
        game.RunUntil(() => fired, what: "Bloodrush");
    }

    /// <summary>An unarmed hero at half health, and two foes who stand still. All have 1000 health and 100 attack.</summary>
    private sealed class Fight : IDisposable
    {
        /// <summary>
        /// Initialized before the body of the constructor runs, so the game exists when the arena
        /// opens.
        /// </summary>
        public GameHost Game { get; } = new();
        public HeroPlayer Hero { get; }
        public Enemy Foe { get; }
        public Enemy Neighbour { get; }
        public int HeroID => Hero.CharacterData!.ID;

        public Fight()
        {
            Arena.Open();
            CoreRuneFeature.IsEnabled = true;
            Hero = Arena.AddHero(isUnlocked: true);
            // Gear would add to the stats, so it goes, and the refresh makes the hero notice,
            // before the base values are set.
            HeroSaveData.Find(HeroID)!.Edit(hero => hero.EquippedUniqueKeys.Clear());
            Hero.InvokeRefreshUniques();
            Hero.GetStat("MaxHealth").SetBaseValue(1000f);
            Hero.GetStat("Attack").SetBaseValue(100f);
            // Half of the new maximum, so 500 health: room to see both healing and harm.
            Hero.SetHealthByRatio(50);
            (Foe, Neighbour) = (AddFoe(2f), AddFoe(4f));
        }

        public void Dispose() => Game.Dispose();

        /// <summary>
        /// Static, because it adds to whichever arena is open; a Fight must have been made first.
        /// </summary>
        public static Enemy AddFoe(float x, float z = 0f)
        {
            var foe = Arena.AddFoe("OrcRecruit", new Vector3(x, 0f, z));
            SkillBook.MakeTarget(foe, 1000);
            foe.GetStat("Attack").SetBaseValue(100f);
            return foe;
        }

        /// <summary>Supports that nobody knows do nothing.</summary>
        public CoreRuneSaveData Wear(string core, string support = "CoreRuneSupport_0")
        {
            // Always five supports: four fillers that no catalog row answers to, and the one under
            // test. Without a second argument the fifth is a filler too, and only the core acts.
            var keys = Enumerable.Range(1, 4).Select(i => $"CoreRuneSupport_{i}").Append(support);
            var rune = RuneChest.Give(core, keys.Select(key => new AffixSave { Key = key }));
            rune.SetToEquip(HeroID);
            return rune;
        }

        /// <summary>
        /// Health missing from the maximum, so healing makes a change in this figure negative.
        /// </summary>
        public int Wounds(GameActor actor) => actor.GetMaxHealth() - actor.GetCurrentHealth();

        public int Stat(string tag) => Hero.GetStat(tag).GetFinalValueInt();

        /// <summary>
        /// The tags come in the same order each time, so two readings can be compared item by item.
        /// "Damage" is added because some cores in Cases raise it.
        /// </summary>
        public int[] Stats() =>
        [
            .. from actor in new GameActor[] { Hero, Neighbour }
               from tag in CoreRuneContentCatalog.GetSupportDefinitions().Select(row => row.Candidate.StatTag).Append("Damage")
               select actor.GetStat(tag).GetFinalValueInt(),
        ];

        /// <summary>A real attack, whose damage is fixed before anybody else hears of it.</summary>
        public Fight Strike(GameActor from, GameActor to, int damage = 100, ElementalType element = Physical, bool isCritical = false)
        {
            var attack = new SceneObject("Attack").Add(new Attack { SourceKey = "Default" });
            // Overwrites whatever was rolled for the hit, so that chance does not change the sums
            // in Cases.
            attack.Attack_OnAttackBeforeHit.Add(hit => (hit.damage, hit.elementalType, hit.isCritical) = (damage, element, isCritical));
            attack.AttackHit(from, to, to.Transform.Position);
            return this;
        }

        public Fight Times(int count, Action act)
        {
            for (var i = 0; i < count; i++)
                act();
            return this;
        }

        public Fight Hit(ElementalType element = Physical, bool isCritical = false) => Strike(Hero, Foe, 100, element, isCritical);

        public Fight Afflict(string status)
        {
            Foe.ApplyStatusEffect(status, Hero, Foe);
            return this;
        }

        public Fight Summon()
        {
            // The owner is set before the notice goes out, so that those who hear it find the
            // neighbour already owned.
            Neighbour.SetOwner(Hero);
            CoreRuneEffectController.NotifyOwnedActorSpawned(Hero, Neighbour);
            return this;
        }

        public void Kill(Enemy foe)
        {
            // One health is left for an ordinary hit to take, so the death has the hero as its
            // attacker and runs through the usual events.
            foe.GetStat("Health").SetBaseValue(1f);
            Strike(Hero, foe);
        }

        /// <summary>
        /// A dose of poison damage given by hand, so no time has to pass. Four of them make the 400
        /// in PoisonCorrosiveCycle.
        /// </summary>
        public void Tick() => Foe.TakeDamage(new() { attacker = Hero, defender = Foe, damage = 100, isDamageOverTime = true, statusEffectKey = "Poison" });

        public void Suffer(int damage) => Strike(Foe, Hero, damage);

        public void Block() => Avoid("BlockChance");

        public void Avoid(string chance)
        {
            var before = Hero.GetStat(chance).GetFinalValueInt();
            // 1000 tenths of a percent make the outcome certain. The old value returns after the
            // blow, so that later blows land again.
            Hero.GetStat(chance).SetBaseValue(1000f);
            Strike(Foe, Hero);
            Hero.GetStat(chance).SetBaseValue(before);
        }

        public Fight Walk()
        {
            // Ends any earlier drag first. The walk is left going, and a case that needs the halt
            // calls MouseUp itself.
            Hero.MouseUp();
            Hero.DragStart(Vector3.UnitZ);
            Hero.Dragging(Vector3.UnitZ);
            return this;
        }

        public Fight Dash()
        {
            // Start and end follow without a frame between them, so the dash itself takes no time;
            // the case for LightningStaticStep moves the hero afterwards.
            Hero.SetDashingState(true);
            Hero.SetDashingState(false);
            return this;
        }

        public void UseSkill()
        {
            Hero.SetTarget(Foe);
            // Runs the events of the skill at once instead of waiting for its motion. Cases
            // expects exactly n wounds after three uses, so the skill chosen here must not hurt
            // the foe by itself.
            SkillBook.Lend(Hero, SkillBook.RowOf("Gatecrash")).DoActionPointEvents();
        }
    }
}
