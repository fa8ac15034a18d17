using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.DevTools;

namespace Velmoor.Game.Tests.Attacks;

public sealed class HitTests : IDisposable
{
    private readonly GameHost _game = new();

    public HitTests() => Arena.Open();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("Physical", "", "", 100)]
    [InlineData("Physical", "Damage=50 PhysicalDamage=100 FireDamage=100", "DamageReduction=50 Armor=30", 120)] // armor comes last
    [InlineData("Physical", "", "ElementalResistance=50", 100)]
    [InlineData("Fire", "FireDamage=100 PhysicalDamage=100", "ElementalResistance=25 FireResistance=25", 100)]
    [InlineData("Ice", "", "ElementalResistance=25 FireResistance=25", 75)]
    [InlineData("", "CriticalChance=2000 CriticalDamage=65", "CriticalHitResistance=50", 150)]
    [InlineData("", "CriticalChance=2000", "CriticalHitResistance=500", 100)]
    [InlineData("", "", "Armor=500", 1)]
    [InlineData("", "Attack=3e38 Damage=900", "", int.MaxValue)]
    [InlineData("", "Attack=3e38 Damage=900", "DamageReduction=100", 1)] // infinity times 0
    public void Damage_follows_the_stats_of_both_sides(string tags, string attacker, string defender, int damage)
    {
        var row = new AttackData { Key = "Test", Tags = tags, MinDamage = 1f };
        Assert.Equal(damage, Attack.CreateAttackMessage(Striker.Enter(attacker), Striker.AddVictim(stats: defender), row, default, null, 0)!.damage);
    }

    [Theory]
    [InlineData("Test", 20f, "Attack=50", 30)]
    [InlineData("Bleed", 0f, "Attack=5", 1)]
    [InlineData("Poison", 0f, "PoisonDamage=50", 30)]
    [InlineData("Ignite", 0f, "FireDamage=50", 32)]
    [InlineData("Ignite", 0f, "FireDamage=-10", 24)]
    public void Statuses_do_a_share_of_a_plain_hit(string key, float minDamage, string attacker, int damage)
    {
        var row = new AttackData { Key = key, MinDamage = minDamage };
        Assert.Equal(damage, Attack.CreateAttackMessage(Striker.Enter(attacker), Striker.AddVictim(), row, default, null, 0)!.damage);
    }

    [Fact]
    public void A_far_higher_foe_divides_the_damage_and_the_elite_bonus_lifts_the_floor()
    {
        var striker = Striker.Enter("EliteDamage=50");
        var foe = Arena.AddFoe("Wolf", Vector3.UnitZ, level: 26);
        Assert.Equal(84, striker.Hit(foe)!.damage);

        foe.SetEliteStatus(true);
        Striker.SetStats(foe, "Armor=999");
        Assert.Equal(2, striker.Hit(foe)!.damage);
    }

    [Theory]
    [InlineData("", "", 200, "before:100 hurt after events")] // the crushing blow doubles after the listeners
    [InlineData("DodgeChance=2000", "", 0, "dodge")]
    [InlineData("BlockChance=200", "", 0, "block events")]
    [InlineData("", "immune", 0, "")]
    [InlineData("Shield=2", "", 0, "before:100 shield after events")]
    [InlineData("Health=1", "", Striker.VictimHealth + 199, "before:100 hurt death after events")]
    public void Each_outcome_of_a_hit_has_its_events(string defender, string state, int damage, string events)
    {
        var (striker, wolf, heard) = (Striker.Enter("CrushingBlow=200"), Striker.AddVictim(stats: defender), new List<string>());
        var attack = striker.Arm(new Attack { SourceKey = "Wolf_Bite" });
        wolf.SetDamageImmunity(state == "immune" ? 5f : 0f);
        striker.OnAttackBeforeHit.Add(hit => heard.Add($"before:{hit.damage}"));
        striker.OnAttackAfterHit.Add(_ => heard.Add("after"));
        attack.AttackHitEvents.Add(_ => heard.Add("events"));
        wolf.OnDodged.Add(_ => heard.Add("dodge"));
        wolf.OnBlock.Add(_ => heard.Add("block"));
        wolf.OnShieldDamageTaken.Add(_ => heard.Add("shield"));
        wolf.OnDamageTaken.Add(_ => heard.Add("hurt"));
        wolf.OnDeathEvent.Add(_ => heard.Add("death"));

        Assert.NotNull(attack.AttackHit(striker, wolf, default));

        Assert.Equal((damage, events), (Striker.DamageTo(wolf), string.Join(' ', heard)));
        Assert.Equal(wolf.IsDead, attack.AttackHit(striker, wolf, default) is null);
    }

    [Fact]
    public void Leech_heals_the_character_behind_the_attacker_by_the_final_damage()
    {
        var (hero, sword) = (Arena.AddHero(at: new Vector3(30f, 0f, 0f)), Striker.Enter("Attack=3 LifeLeech=50"));
        sword.SetOwner(hero);
        Striker.SetStats(hero, "Health=10 CriticalChance=-1000");

        var hit = sword.Arm(new Attack { SourceKey = "Wolf_Bite", AttackMultiplier = 1.5f }).AttackHit(sword, Striker.AddVictim(), default);

        Assert.Equal((5, 13), (hit!.damage, hero.GetCurrentHealth()));
    }

    [Fact]
    public void An_area_attack_hits_each_hostile_inside_once()
    {
        var crowd = Enumerable.Range(0, 20).Select(i => Striker.AddVictim(i * 0.1f, 5f)).ToList(); // more than the first buffer holds
        var (outside, hero) = (Striker.AddVictim(0f, 0f), Arena.AddHero(at: new Vector3(0f, 0f, 5f)));
        crowd[0].HurtBox.Object.Add(new SphereCollider { IsTrigger = true });

        Striker.Enter().Arm(new AttackAOE { SourceKey = "Wolf_Bite", SphereRadius = 3f, Offset = new Vector3(0f, 0f, 5f) }).InitAttack();

        Assert.All(crowd, wolf => Assert.Equal(100, Striker.DamageTo(wolf)));
        Assert.Equal((0, 1f), (Striker.DamageTo(outside), hero.GetHealthRatio()));
    }

    [Fact]
    public void A_volume_hits_on_entry_and_at_each_tick_until_it_is_left()
    {
        var (wolf, hits) = (Striker.AddVictim(), 0);
        var volume = Striker.Enter().Arm(new AttackDamageOverTime { SourceKey = "Frostgale" });
        volume.Object.Add(new SphereCollider { Radius = 5f, IsTrigger = true });
        volume.AttackHitEvents.Add(hit => hits += hit.isDamageOverTime ? 1 : 100);
        var tick = volume.AttackData!.GetTickRate();

        _game.Run(2.5f * tick);
        wolf.WarpTo(new Vector3(20f, 0f, 0f));
        _game.Run(2f * tick);

        Assert.Equal(3, hits);
    }

    [Fact]
    public void Grouped_volumes_do_not_stack_and_outlive_their_first_attacker()
    {
        var row = Game.Data.GameDataManager.Instance.GetGameDataWithKey<AttackData>("IgniteDamage")!;
        var (wolf, first, second, hitBy) = (Striker.AddVictim(), Striker.Enter(), Striker.Enter(), new List<GameActor?>());
        foreach (var striker in new[] { first, second, second })
            striker.Arm(new AttackGroupedDOT { SourceKey = row.Key, BoxSize = new Vector3(20f) });
        wolf.OnDamageTaken.Add(hit => hitBy.Add(hit.attacker));

        _game.Run(1.5f * row.GetTickRate());
        first.Object.Destroy();
        _game.Run(row.GetTickRate());

        Assert.Equal([first, second], hitBy);
    }

    [Fact]
    public void A_foes_spray_finds_the_hero_again_after_he_was_built_anew()
    {
        var spray = new SceneObject("Spray");
        spray.Transform.Position = new Vector3(0f, 1f, -2f);
        spray.Add(new ParticleSystem { Settings = new() { Loops = true, Rate = 10f, Aim = Vector3.UnitZ, Spread = 0f, Speed = new(5f) } });
        var attack = spray.Add(new AttackParticleSystem { SourceKey = "Frostgale" });
        attack.SetOwner(Striker.AddVictim(50f, 50f));
        var struck = new HashSet<GameActor?>();
        attack.AttackHitEvents.Add(hit => struck.Add(hit.defender));

        foreach (var hero in new[] { "Pim", "Aldren" })
        {
            Arena.AddHero(hero);
            _game.Run(1.5f);
        }

        Assert.Equal(2, struck.Count);
    }

    [Fact]
    public void A_pull_drags_foes_in_and_spares_the_casters_side()
    {
        var (hero, wolf, skill) = (Arena.AddHero(at: new Vector3(-2.5f, 0f, 0f)), Striker.AddVictim(2.5f, 0f), Striker.Enter());
        Striker.SetStats(wolf, "MovementSpeed=0");
        skill.SetOwner(hero);
        skill.Arm(new Blackhole { PullPower = 3f });

        _game.Run(1f);

        Assert.InRange(wolf.Transform.Position.X, -2f, 2f);
        Assert.Equal(-2.5f, hero.Transform.Position.X, 0.01f);
    }
}
