using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Foes;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Tests.Foes;

public sealed class FoeActionTests
{
    private static readonly (string Foe, string Action)[] OneOfEachKind =
    [
        ("Wolf", "Bite"), ("Magpie", "Button"), ("OrcSlinger", "Knob"), ("Wolf", "Pounce"), ("Moler", "Upheaval"), ("OrcCook", "Soup"),
        ("Gulp", "Tongue"), ("Gulp", "Hop"), ("Morel", "Pat"), ("Mittens", "Howl"),
        ("Choirmaster", "Note"), // in waves
    ];

    public static TheoryData<string, string> Kinds => [.. OneOfEachKind];

    public static TheoryData<string, string> AllActions =>
        [.. EveryFoeTests.Keys.SelectMany(key => FoeDesign.Of(key).Actions.Keys.Select(action => (key, action)))];

    public static TheoryData<string> Chargers =>
        [.. EveryFoeTests.Keys.Where(key => FoeDesign.Of(key).Actions.Values.Any(action => action.Kind == FoeActionKind.Dash))];

    internal static List<Enemy> Called => [.. GameActorContainer.AllGameActors.OfType<Enemy>().Where(foe => foe is { owner: not null, IsDead: false })];

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Whatever_happens_in_the_middle_of_an_action_the_foe_goes_on(string key, string action)
    {
        using var duel = new Duel(key, distance: 4f, framesPerSecond: 20);
        var (foe, warning) = (duel.Foe, FoeDesign.Of(key).Actions[action].Warning);
        duel.Script($"PlayAction(\"{action}\", 0)\nAttackCooldown(0.3)");
        Action[] mishaps =
        [
            () => foe.GrantBuff("Stun", duel.Hero),
            () => foe.GrantBuff("Freeze", duel.Hero),
            () => foe.GrantBuff("Fear", duel.Hero),
            () => foe.AddExternalNavmeshForce(new() { PullPoint = Vector3.UnitX * 9f, Power = 20f, Duration = 0.5f, StartTime = Time.Now }),
            () => foe.animator.Play(CharacterActor.ANIMSTATE_TAKEDAMAGE),
            () => duel.Hero.WarpTo(foe.Transform.Position),
            LoseTarget,
            () =>
            {
                foe.ForceDestroy();
                Assert.Same(foe, Arena.AddFoe(key, Vector3.UnitZ * 4f));
            },
        ];

        foreach (var mishap in mishaps)
        {
            foreach (var seconds in (float[])[0f, warning / 2f, warning + 0.1f])
            {
                AwaitNextPlay();
                duel.Game.Run(seconds);
                mishap();
            }
        }

        AwaitNextPlay();
        duel.Hero.KillGameActor(null);
        duel.Script("Delay(100)");
        duel.Game.Run(3f);
        Called.ForEach(helper => helper.ForceDestroy());
        duel.Game.Run(1.5f); // what they threw lands
        Assert.True(foe is { isCastingSkill: false, IsDashing: false, Agent.IsOnMesh: true, Root.LocalPosition.Y: 0f });
        Assert.Empty(duel.Warnings);

        void LoseTarget()
        {
            PartyManager.Instance!.LeaderHeroPlayer = null;
            foe.SetTarget(null);
            duel.Game.Run(warning + 0.2f);
            Assert.Null(foe.Target);
            PartyManager.Instance.LeaderHeroPlayer = duel.Hero;
        }

        void AwaitNextPlay()
        {
            Called.ForEach(helper => helper.ForceDestroy());
            var plays = duel.Begun.Count;
            duel.Game.RunUntil(() => duel.Begun.Count > plays || Called.Count > 0, what: "The next " + action);
        }
    }

    [Trait("Rows", "many")]
    [Theory(Explicit = true)]
    [MemberData(nameof(AllActions))]
    public void So_it_is_with_every_action_of_every_foe(string key, string action) =>
        Whatever_happens_in_the_middle_of_an_action_the_foe_goes_on(key, action);

    [Theory]
    [InlineData("OrcBrute", "Gatepost", 2f)]
    [InlineData("Moler", "Upheaval", 4f)]
    [InlineData("OrcCook", "Soup", 4f)]
    [InlineData("OrcRecruit", "Club", 1.5f, 30)]
    [InlineData("Stamper", "Denied", 3f, 20)]
    public void A_blow_lands_when_its_warning_is_over(string key, string action, float distance, int framesPerSecond = 60)
    {
        using var duel = new Duel(key, distance, framesPerSecond);
        duel.Script($"PlayActions(\"{action}\", 0)\nDelay(100)");
        duel.Game.RunUntil(() => duel.Warnings.Count > 0);
        var start = Time.Now;
        duel.Game.RunUntil(() => duel.Hits.Count > 0);

        Assert.Equal(FoeDesign.Of(key).Actions[action].Warning, Time.Now - start, 0.02f);
        Assert.Empty(duel.Warnings);
    }

    [Theory]
    [InlineData("Registrar", "Forms")]
    [InlineData("HeadClerk", "Memo")] // in waves
    public void The_way_of_a_shot_is_red_until_it_hits(string key, string action)
    {
        using var duel = new Duel(key);
        duel.Script($"PlayAction(\"{action}\", 0)\nDelay(100)");
        duel.Game.RunUntil(() => duel.Warnings.Count > 0);
        while (duel.Hits.Count == 0)
        {
            Assert.Contains(duel.Warnings, warning => warning.Covers(duel.Hero.Transform.Position, margin: 0f));
            duel.Game.Step();
        }
    }

    [Theory]
    [InlineData("December", "Flakes", 1)]
    [InlineData("Choirmaster", "Note", 3)] // in waves
    [InlineData("HeadClerk", "Forms", 3)] // in ticks
    public void A_wave_hits_once_where_its_lanes_or_fields_run_together(string key, string action, int hits)
    {
        using var duel = new Duel(key, distance: 1.2f);
        duel.Script($"PlayAction(\"{action}\", 0)\nDelay(100)");
        duel.Game.Run(3.5f);
        Assert.Equal(hits, duel.Hits.Count);
    }

    [Theory]
    [InlineData("Gulp", "Tongue", 6f)]
    [InlineData("Heap", "Magnet", 5.5f)]
    public void A_pull_brings_the_hero_up_to_the_foe(string key, string action, float distance)
    {
        using var duel = new Duel(key, distance);
        duel.Script($"PlayAction(\"{action}\", 0)\nDelay(100)");
        duel.Game.Run(2.5f);
        Assert.InRange(duel.Distance - duel.Foe.Agent.Radius, 0.3f, 1.3f);
    }

    [Theory]
    [InlineData(60)]
    [InlineData(15)] // a window plays no longer frames
    public void A_dash_hits_as_far_as_its_warning_reaches(int framesPerSecond)
    {
        Assert.Equal((1, 0), (CountHits(-0.1f), CountHits(0.1f)));

        int CountHits(float beyondTheEnd)
        {
            using var duel = new Duel("PanBeetle", framesPerSecond: framesPerSecond);
            duel.Script("PlayAction(\"Ram\", 0)\nDelay(100)");
            duel.Game.RunUntil(() => duel.Warnings.Count > 0);
            duel.Hero.WarpTo(duel.Foe.Transform.Position - Vector3.UnitZ * (duel.Warnings[0].Radius + beyondTheEnd));
            duel.Game.Run(2f);
            return duel.Hits.Count;
        }
    }

    [Theory]
    [InlineData(0f)]
    [InlineData(45f)]
    public void A_blow_hits_up_to_the_rim_of_its_warning_from_all_sides(float side)
    {
        Assert.Equal((1, 0), (CountHits(-0.05f), CountHits(0.05f)));

        int CountHits(float beyondTheRim)
        {
            using var duel = new Duel("OversleptBear", distance: 3f);
            duel.Script("PlayAction(\"Swipe\", 0)\nDelay(100)");
            duel.Game.RunUntil(() => duel.Warnings.Count > 0);
            duel.Game.Run(1f);
            var warning = duel.Warnings[0];
            duel.Hero.WarpTo(warning.Transform.Position + Vector3.Transform(-Vector3.UnitZ, Angle.AroundUp(side)) * (warning.Radius + beyondTheRim));
            duel.Game.Run(0.5f);
            return duel.Hits.Count;
        }
    }

    [Theory]
    [MemberData(nameof(Chargers))]
    public void A_hero_with_his_back_to_an_edge_is_hit_as_often_as_in_the_open(string key)
    {
        Assert.Equal(CountHits(toEdge: 60f), CountHits(toEdge: 0.7f), 1.5f);

        float CountHits(float toEdge)
        {
            using var duel = new Duel(key, framesPerSecond: 30);
            var ground = Scene.Find<NavSurface>()!;
            ground.Ground = [[new(-60f, -toEdge), new(60f, -toEdge), new(60f, 60f), new(-60f, 60f)]];
            ground.Rebuild();
            duel.Foe.SetToAlert(invokeOthers: false);
            duel.Game.Run(20f);
            return duel.Hits.Count;
        }
    }

    [Fact]
    public void Who_comes_back_after_the_warning_of_a_charge_into_a_wall_is_not_hit()
    {
        using var duel = new Duel("Tollmaster", distance: 2f);
        var ground = Scene.Find<NavSurface>()!;
        ground.Ground = [[new(-60f, -1f), new(60f, -1f), new(60f, 60f), new(-60f, 60f)]];
        ground.Rebuild();
        duel.Script("PlayAction(\"Charge\", 0)\nDelay(100)");
        duel.Game.RunUntil(() => duel.Warnings.Count > 0);
        duel.Hero.WarpTo(Vector3.UnitX * 6f);
        duel.Game.RunUntil(() => duel.Warnings.Count == 0);
        duel.Game.Run(0.3f);
        duel.Hero.WarpTo(duel.Foe.Transform.Position);
        duel.Game.Run(1f);
        Assert.Empty(duel.Hits);
    }

    [Fact]
    public void Who_only_charges_comes_round_a_corner_first()
    {
        using var duel = new Duel("SledGoat");
        var ground = Scene.Find<NavSurface>()!;
        ground.Obstacles = [[new(-2f, 2.5f), new(2f, 2.5f), new(2f, 3.5f), new(-2f, 3.5f)]];
        ground.Rebuild();
        duel.Foe.SetToAlert(invokeOthers: false);
        duel.Game.RunUntil(() => duel.Hits.Count > 0, withinSeconds: 8f);
    }

    [Fact]
    public void A_dash_stops_short_of_the_edge_and_ends_at_once_off_the_ground()
    {
        using var duel = new Duel("SledGoat", Arena.Reach - 5f);
        duel.Hero.WarpTo(Vector3.UnitZ * (Arena.Reach - 2f));
        var (dash, ends) = (duel.Action<StylizedAnimationState_DashAttack>("Sledge"), 0);
        duel.Game.Step();

        dash.RequestAnimation(() => ends++);
        duel.Game.Run(2.5f);
        Assert.InRange(duel.Foe.Transform.Position.Z, Arena.Reach - 2f, Arena.Reach - duel.Foe.Agent.Radius);

        duel.Hero.WarpTo(Vector3.Zero);
        duel.Foe.Agent.Enabled = false;
        dash.RequestAnimation(() => ends++);
        duel.Game.Run(2.5f);
        Assert.Equal((2, false), (ends, duel.Foe.IsDashing));
    }

    [Fact]
    public void Damage_can_break_a_dash_off_before_it_runs()
    {
        using var duel = new Duel("SledGoat");
        var (dash, ends) = (duel.Action<StylizedAnimationState_DashAttack>("Sledge"), 0);
        dash.CanBeInterruptedByDamage = true;
        duel.Script("Delay(100)");
        duel.Game.Step();

        dash.RequestAnimation(() => ends++);
        duel.Game.Run(0.3f);
        duel.Foe.ApplyEffectDamage(1, duel.Hero, duel);
        duel.Game.Run(2f);

        Assert.Equal((1, 6f), (ends, duel.Distance));
    }

    [Fact]
    public void A_dash_can_stop_at_its_first_hit_and_hands_over_to_its_fallback_when_there_is_no_room()
    {
        using var duel = new Duel("SledGoat", distance: 4f);
        var (dash, ends) = (duel.Action<StylizedAnimationState_DashAttack>("Sledge"), 0);
        dash.StopDashOnHit = true;
        duel.Script("Delay(100)");
        duel.Game.Step();

        dash.RequestAnimation(() => ends++);
        duel.Game.Run(2.5f);
        Assert.InRange(duel.Foe.Transform.Position.Z, 0f, 2f);

        (dash.DashDistance, dash.TargetSeparationPadding) = (0f, 10f);
        dash.FallbackAction = dash.Object.AddChild("Fallback", new GameActorAction());
        dash.RequestAnimation(() => ends++);
        duel.Game.Run(2.5f);
        Assert.Equal((2, 1), (ends, duel.Hits.Count));
    }

    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 1)]
    public void Only_a_chasing_jump_follows_a_hero_who_steps_aside(bool chases, int hits)
    {
        using var duel = new Duel("Moler", distance: 3f);
        duel.Action<StylizedAnimationState_JumpAttack>("Upheaval").ChaseTarget = chases;
        duel.Script("PlayAction(\"Upheaval\", 0)\nDelay(100)");
        duel.Game.RunUntil(() => duel.Warnings.Count > 0);
        duel.Hero.WarpTo(Vector3.UnitX * 2.5f);
        duel.Game.Run(2f);

        Assert.Equal(hits, duel.Hits.Count);
    }

    [Fact]
    public void A_thrown_weapon_leaves_the_hand_at_the_launch_and_is_back_at_the_end()
    {
        using var duel = new Duel("Magpie");
        var state = duel.Action<StylizedAnimationState_BulletLauncher>("Button");
        var weapon = state.HeldWeapon = duel.Foe.View.Renderers[0];
        duel.Script("PlayAction(\"Button\", 0)\nDelay(100)");

        duel.Game.RunUntil(() => !weapon.Enabled, what: "The throw");
        duel.Game.Run(2f);

        Assert.Equal((true, 1), (weapon.Enabled, duel.Hits.Count));
    }

    [Fact]
    public void A_volley_can_aim_where_an_earlier_one_did()
    {
        using var duel = new Duel("OrcCook", distance: 4f);
        var secondCook = Arena.AddFoe("OrcCook", Vector3.UnitX * 30f);
        var other = secondCook.ActionContainer.Object.FindChild("Soup")!.Get<StylizedAnimationState_BulletLauncher>();
        ((BulletLauncherProjectile)other.Launcher).SpreadTargetPositionsByArc = false;
        other.TargetPositionSource = duel.Action<StylizedAnimationState_BulletLauncher>("Soup");
        duel.Script("PlayAction(\"Soup\", 0)\nDelay(100)");
        duel.Game.RunUntil(() => duel.Hits.Count > 0);
        duel.Hero.WarpTo(Vector3.UnitZ * -8f);
        var landed = new List<Vector3>();
        other.Launcher.OnBulletLaunched += bullet => landed.Add(bullet.Transform.Position);

        other.RequestAnimation(null);
        duel.Game.RunUntil(() => landed.Count > 0);

        Assert.InRange(landed[0].Flat().Length(), 0f, 0.1f);
    }

    [Fact]
    public void A_foe_that_dies_in_the_air_comes_down_and_hurts_nobody()
    {
        using var duel = new Duel("Gulp");
        duel.Script("PlayAction(\"Hop\", 0)");
        duel.Game.RunUntil(() => duel.Foe.Root.LocalPosition.Y > 2f);
        duel.Foe.KillGameActor(null);
        duel.Game.Run(1f);

        Assert.Equal((0f, 0, 0), (duel.Foe.Root.LocalPosition.Y, duel.Hits.Count, duel.Warnings.Count));
    }

    [Fact]
    public void Helpers_protect_their_caller_and_no_more_come_while_one_lives()
    {
        using var duel = new Duel("Mittens");
        var call = duel.Action<SkillController_CallEnemy>("Howl");
        (call.OwnerIsDamageImmuneWhileCalledEnemiesAlive, call.CalledEnemiesAliveDamageReductionPercent, call.DeductOwnerHealth) = (true, 40f, true);
        duel.Foe.SetHealth(5 - duel.Foe.GetMaxHealth());

        call.CallNextWave();
        Called[0].KillGameActor(null);
        call.CallNextWave();
        var last = Assert.Single(Called);
        Assert.True(last is { isAlerted: true, CanDropGold: false, CanDropItems: false });
        Assert.Equal((true, 40f, 1), (duel.Foe.IsDamageImmune, duel.Foe.OwnStat("DamageReduction"), duel.Foe.GetCurrentHealth()));

        last.ForceDestroy();
        Assert.Equal((false, 0f), (duel.Foe.IsDamageImmune, duel.Foe.OwnStat("DamageReduction")));
        Assert.Null(Arena.AddFoe("Wolf").owner);
    }

    [Fact]
    public void Helpers_stand_there_for_a_moment_before_they_set_out()
    {
        using var duel = new Duel("Mittens");
        duel.Script("Delay(100)");
        duel.Action<SkillController_CallEnemy>("Howl").CallNextWave();
        var (helper, start) = (Called[0], Called[0].Transform.Position);

        duel.Game.Run(0.5f);
        Assert.Equal(start, helper.Transform.Position);
        duel.Game.Run(1f);
        Assert.NotEqual(start, helper.Transform.Position);
    }

    [Fact]
    public void A_song_heals_friends_but_not_the_hero()
    {
        using var duel = new Duel("Morel", distance: 3f);
        var friend = Arena.AddFoe("PanBeetle", Vector3.UnitX * 2f);
        friend.SetHealthByRatio(50);
        duel.Hero.SetHealthByRatio(50);
        duel.Script("PlayAction(\"Pat\", 0)\nDelay(100)");
        duel.Game.Run(1.5f);

        Assert.Equal(0.75f, friend.GetHealthRatio(), 0.03f);
        Assert.Equal(0.5f, duel.Hero.GetHealthRatio(), 0.03f);
    }

    [Fact]
    public void A_boss_changes_look_and_manner_with_its_health_and_begins_anew_at_its_next_spawn()
    {
        using var duel = new Duel("Tollmaster");
        var body = duel.Foe.Object.GetInChildren<Engine.Drawing.Models.Model>();
        duel.Foe.SetToAlert(invokeOthers: false);
        duel.Game.Run(10f);
        Assert.Equal(["Entrance", "Guards", "Coins"], duel.Begun.Distinct());

        duel.Foe.SetHealthByRatio(20);
        duel.Game.RunUntil(() => duel.Begun.TakeLast(2).SequenceEqual(["Barrier", "Barrier"]));
        Assert.Equal("Tollmaster3", body.Recipe);

        duel.Foe.Initialize(1);
        Assert.Equal("Tollmaster1", body.Recipe);
    }
}
