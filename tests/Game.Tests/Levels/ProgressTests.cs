using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Levels.WorldMap;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui.Following;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class ProgressTests
{
    [Theory]
    [InlineData(10, 5, 20, 5, false)]
    [InlineData(10, 50, 3, 3, false)]
    [InlineData(10, 50, 20, 10, true)]
    [InlineData(10, 0, 20, 0, false)]
    [InlineData(10, 50, -4, 0, false)]
    [InlineData(-30, 50, 20, -30, true)] // it was dearer once
    public void A_gate_takes_no_more_than_is_there_or_is_missing_and_gives_back_the_rest(int missing, int gold, int asked, int taken, bool opens)
    {
        using var game = MissionScene.Play(0);
        var wallet = CurrencySaveData.GetCurrencySave(CurrencyType.Gold);
        wallet.ChangeAmount(gold - wallet.amount);
        var before = GateData.GetUnlockCost("Area0", 1) - missing;
        var gate = new GateSave { GateID = 1, AmountDeposited = before };

        gate.ChangeAmount(asked);

        Assert.Equal((before + taken, opens), (gate.AmountDeposited, gate.Unlocked));
        Assert.Equal(gold - taken, CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount);
    }

    [Fact]
    public void A_tier_opens_by_the_last_waystone_of_the_open_tier_below()
    {
        using var game = MissionScene.Play(0);
        DifficultySystem.RecordWaystone(1, 3, "Velmoor_Inside");
        Level.SetTier(1);
        Assert.False(DifficultySystem.IsUnlocked(2));
        Assert.Equal(5, DifficultySystem.ApplyEnemyLevel(5));

        DifficultySystem.RecordWaystone(0, 3, "Velmoor_Inside");
        Level.AddTier();
        Assert.True(DifficultySystem.IsUnlocked(2) && LevelSaveData.HaveArea(1, 0, " area0 "));
        Assert.False(DifficultySystem.IsUnlocked(3) || DifficultySystem.CanTeleportToWaystone(1, "MillHill"));
        Assert.Equal(85, DifficultySystem.ApplyEnemyLevel(5));
    }

    [Theory]
    [InlineData(2.5f, 5, 12)]
    [InlineData(1.5f, 5, 8)]
    [InlineData(4f, -5, 0)]
    [InlineData(4f, int.MaxValue, int.MaxValue)]
    public void Gold_is_rounded_to_even_and_capped(float multiplier, int baseGold, int gold) =>
        Assert.Equal(gold, new EnemyRewardBalanceSettings { BossGoldMultiplier = multiplier }.GetGoldAmount(baseGold, EnemyType.Boss));

    [Fact]
    public void The_arrow_leads_to_the_missions_place_and_a_marker_stands_there()
    {
        using var game = MissionScene.Play(13);
        game.GoTo("MillHill");
        var gps = GpsManager.Instance!;
        var goal = Place("road to the Toll Fort").Transform;
        Assert.Equal(goal, gps.GuidancePoint);
        Assert.True(gps.OutScreenPointer.ActiveAndEnabled);

        game.StandAt(goal.Position - new Vector3(2.2f, 0f, 2.2f), seconds: 1.5f);
        Assert.False(gps.OutScreenPointer.ActiveAndEnabled);
        Assert.NotNull(Scene.FindByName("ArrivalPointer(Clone)"));
    }

    [Fact]
    public void The_marker_is_never_pushed_beside_its_place()
    {
        using var game = MissionScene.Play(55);
        Screen.Resize(1280, 720);
        game.GoTo("RustmawRoad");
        var (gps, stone) = (GpsManager.Instance!, GpsManager.Instance!.GuidancePoint!.Position);
        var window = ScreenSpaceUIReferences.Instance!.MainCanvas;

        foreach (var away in new[] { new Vector3(-3f, 0f, -7f), new Vector3(0f, 0f, -2.6f) })
        {
            game.StandAt(stone + away, seconds: 1.5f);
            var place = window.FromWindow(Camera.Main!.WorldToScreen(stone).AsVector2());
            Assert.InRange(Scene.Get<ArrivalPointer>().Transform.LocalPosition.X - place.X, -40f, 40f);
            Assert.False(gps.OutScreenPointer.ActiveAndEnabled); // which would lie behind the place
        }
    }

    [Fact]
    public void A_marker_that_would_hang_below_its_place_gives_way_to_the_arrow()
    {
        using var game = MissionScene.Play(262);
        Screen.Resize(1280, 720);
        var gps = GpsManager.Instance!;

        game.StandAt(gps.GuidancePoint!.Position - Vector3.UnitZ * 7f, seconds: 1.5f);

        Assert.Equal((false, true), (Scene.Get<ArrivalPointer>().IsSeen, gps.OutScreenPointer.ActiveAndEnabled));
    }

    [Theory]
    [InlineData(3)]
    [InlineData(12)]
    [InlineData(145)]
    public void Who_follows_arrow_and_marker_ends_where_he_can_pay(int mission)
    {
        using var game = MissionScene.Play(mission);
        Screen.Resize(1280, 720);
        game.Get<EnemySpawnDirector>().Enabled = false;
        Scene.FindAll<Enemy>().ForEach(enemy => enemy.Object.Destroy());
        Wallet.Take(CurrencyType.Gold, Wallet.Amount(CurrencyType.Gold));
        var gps = GpsManager.Instance!;
        var gate = gps.GuidancePoint!.Object.FindInChildren<MapProp_Gate>()!;

        game.RunUntil(Follow, withinSeconds: 60f, what: "The ring of the gate");

        bool Follow()
        {
            var marker = Scene.Find<ArrivalPointer>();
            Legs.Steer(gps.OutScreenPointer.ActiveAndEnabled ? gps.Root.Transform.Forward
                : marker is { ActiveAndEnabled: true, IsSeen: true } ? (marker.Target!.Position - Hero.Transform.Position).Normalized()
                : Vector3.Zero);
            return gate.IsTrigger;
        }
    }

    [Theory]
    [InlineData(5, "MillHill")]
    [InlineData(7, "Cave_BossRoom")]
    [InlineData(10, "MillHill")]
    [InlineData(91, "PanArena")]
    [InlineData(189, "Velmoor_Office")]
    [InlineData(255, "Rematch_Cave")] // the same boss in another room
    public void The_star_of_the_map_marks_the_place_that_the_mission_names(int mission, string place)
    {
        using var game = MissionScene.Play(mission);
        game.GoTo(MainMissionSaveData.GetSave()!.GetMissionData()!.AreaKey);

        Assert.Equal(place, TravelStep.FindMissionOnMap()!.Value.Area.Key);
    }

    [Theory]
    [InlineData(86, "way out along the handle", "Where: Clank Market")]
    [InlineData(61, "way out along the handle", "Good hunting: Rustmaw Road")] // any foe will do
    [InlineData(91, null, "")] // is done here
    public void An_arena_with_an_open_door_leads_out_whoever_has_no_errand_there(int mission, string? goal, string text)
    {
        using var game = MissionScene.Play(mission);
        game.GoTo("PanArena");
        game.Step();

        Assert.Equal((goal, text), (GpsManager.Instance!.GuidancePoint?.Object.Name, game.Get<MainMissionSheet>().Whereabouts.Text));
    }

    [Fact]
    public void The_marker_leaves_the_ring_when_its_boss_has_risen_beside_it()
    {
        using var game = MissionScene.Play(158);
        var ring = GpsManager.Instance!.GuidancePoint!.Position;
        game.StandAt(ring - Vector3.UnitZ * 5f, seconds: 1f);
        Assert.True(Scene.Get<ArrivalPointer>().ActiveAndEnabled);

        game.StandAt(ring);
        game.RunUntil(() => Scene.Find<Boss>() is not null);
        game.Run(0.5f);
        Assert.Null(Scene.Find<ArrivalPointer>());
    }

    [Fact]
    public void The_arrow_finds_a_boss_whom_the_hero_has_lost_from_sight()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Cave_BossRoom");
        game.RunUntil(() => Scene.Find<Boss>() is not null);
        var (boss, arrow) = (Scene.Get<Boss>(), GpsManager.Instance!.OutScreenPointer);
        game.Step();
        Assert.False(arrow.ActiveAndEnabled);

        boss.Transform.Position += Vector3.UnitX * 40f;
        game.Step();
        Assert.True(arrow.ActiveAndEnabled);
    }

    [Fact]
    public void After_a_boss_the_marker_shows_his_chest_and_then_the_way_out()
    {
        using var game = MissionScene.Play(7);
        game.GoTo("Cave_BossRoom");
        Scene.Get<Boss>().KillGameActor(null);
        game.Listen(seconds: 6f);
        var chest = Scene.Get<VictoryChest>();
        game.StandAt(chest.Transform.Position - Vector3.UnitZ * 5f);
        Assert.Equal(chest.Transform, Scene.Find<ArrivalPointer>()?.Target);

        chest.Chest.Get<InteractiveProp_TreasureChest>().DoInteraction();
        game.Listen(seconds: 3f);
        Assert.Equal(Scene.Get<MapProp_AreaSwitchPortal>().Transform, Scene.Find<ArrivalPointer>()?.Target);
    }

    [Fact]
    public void A_visit_to_the_endless_dungeon_opens_no_map()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("EndlessDungeon");
        game.GoTo("MillHill");
        AreaSwitchController.Open();
        game.Run(1f);

        Assert.Equal([true, true, false, false, false], game.Get<AreaSwitchController>().ActButtons.Select(static act => !act.Button.Lock.Active));
    }

    [Theory]
    [InlineData(42, true)]
    [InlineData(44, true)] // materials
    [InlineData(56, false)] // its foes have no other camp
    public void From_an_emptied_camp_the_arrow_leads_to_the_next_and_else_the_marker_waits_there(int mission, bool hasOther)
    {
        using var game = MissionScene.Play(mission);
        var (gps, place) = (GpsManager.Instance!, GpsManager.Instance!.GuidancePoint!);
        var camp = place.Object.Get<EnemySpawnPoint_ProjectBase>();
        game.StandAt(place.Position);
        game.RunUntil(() => camp.Enemies.Count > 0);
        game.Run(1f);
        foreach (var foe in camp.Enemies.ToList())
            foe.KillGameActor(new AttackMessage { attacker = Hero, defender = foe });
        game.Run(0.5f);

        Assert.Equal((hasOther, hasOther), (gps.GuidancePoint != place, gps.OutScreenPointer.ActiveAndEnabled));
        Assert.Equal(!hasOther, Scene.Find<ArrivalPointer>() is { ActiveAndEnabled: true });

        game.RunUntil(() => camp.IsFighting, withinSeconds: 60f);
        game.Run(0.5f);
        Assert.Equal(place, gps.GuidancePoint);
    }

    [Fact]
    public void The_arrow_finds_the_last_of_a_pack_who_has_run_off()
    {
        using var game = MissionScene.Play(17);
        var (gps, place) = (GpsManager.Instance!, Place("fallen post cart").Transform);
        var camp = place.Object.Get<EnemySpawnPoint_ProjectBase>();
        game.StandAt(place.Position - Vector3.UnitZ * 4f);
        game.RunUntil(() => camp.IsFighting);
        foreach (var foe in camp.Enemies.Skip(1).ToList())
            foe.KillGameActor(new AttackMessage { attacker = Hero, defender = foe });

        camp.Enemies[0].Transform.Position += Vector3.UnitX * 14f;
        game.Run(0.3f);

        Assert.Equal((place, true), (gps.GuidancePoint, gps.OutScreenPointer.ActiveAndEnabled));
        Assert.False(Scene.Find<ArrivalPointer>() is { ActiveAndEnabled: true }, "The marker stands over an empty camp");
    }

    [Fact]
    public void The_arrow_stays_with_the_pack_that_it_has_chosen()
    {
        using var game = MissionScene.Play(17);
        Scene.FindAll<EnemySpawnPoint_ProjectBase>().ForEach(static camp => camp.BeginnersCooldown = 2f);
        Hero.SetDamageImmunity(1000f);
        var (first, second, far) = (Place("fallen post cart"), Place("beetle kitchen"), Place("bench bramble"));
        Fight(game, first, toTheLast: true);
        Assert.Equal(second, Goal());

        game.Run(seconds: 3f); // the first pack is back
        Fight(game, second, toTheLast: false);
        Assert.Equal(second, Goal());

        Fight(game, first, toTheLast: false);
        Assert.Equal(first, Goal());
        game.StandAt(Place("waystone").Transform.Position - Vector3.UnitZ * 3f, seconds: 1f); // where the pack gives him up
        Assert.False(first.Get<EnemySpawnPoint_ProjectBase>().IsFighting);
        Assert.Equal(first, Goal());
        Fight(game, first, toTheLast: true);
        Assert.Equal(second, Goal());

        game.StandAt(far.Transform.Position + Vector3.UnitZ * 11f, seconds: 1f);
        Assert.Equal(far, Goal());

        static SceneObject Goal() => GpsManager.Instance!.GuidancePoint!.Object;
    }

    [Fact]
    public void The_arrow_leads_on_to_a_new_pack_and_not_back_to_one_that_has_returned()
    {
        using var game = MissionScene.Play(4);
        Deeds.VisitSkillShop();
        Hero.SetDamageImmunity(1000f);
        foreach (var place in new[] { "wolves west", "wolves north", "washing line" }) // the last lies behind the hedge gate
        {
            Fight(game, Place(place), toTheLast: true);
            Place(place).Get<EnemySpawnPoint_ProjectBase>().BeginnersCooldown = place.StartsWith("wolves", StringComparison.Ordinal) ? 1f : null;
            Deeds.Mission.Edit(static mission => mission.CurrentValue = 0); // the hunt goes on
        }

        Assert.Equal("turnip field", GpsManager.Instance!.GuidancePoint!.Object.Name);
    }

    [Fact]
    public void The_arrow_leads_to_a_new_pack_in_the_picture_and_not_back_to_a_farther_one()
    {
        using var game = MissionScene.Play(4);
        Screen.Resize(1152, 720);
        Deeds.VisitSkillShop();
        Hero.SetDamageImmunity(1000f);
        Fight(game, Place("wolves north"), toTheLast: true);
        var next = Place("washing line"); // beyond the hedge gate
        Assert.NotEqual(next, GpsManager.Instance!.GuidancePoint!.Object);

        game.StandAt(next.Transform.Position + Vector3.UnitX * 12f, seconds: 1f);
        Assert.Equal(next, GpsManager.Instance.GuidancePoint.Object);
    }

    [Fact]
    public void The_arrow_passes_by_no_button_through_the_edge_of_the_window()
    {
        using var game = MissionScene.Play(230);
        Screen.Resize(540, 960);
        game.Run(1f);
        var (gps, window) = (GpsManager.Instance!, ScreenSpaceUIReferences.Instance!.MainCanvas);
        gps.Enabled = false; // it would point elsewhere
        window.Object.AddChild("Button", new Box()).Sized(260f, 900f).At(Spot.Right).Object.Add(new HudPiece());

        gps.OutScreenPointer.Point(Hero.Transform, Hero.Transform.Position + Vector3.UnitX);
        game.Run(1f);

        Assert.InRange(gps.OutScreenPointer.WordsIn(window).Right, 0f, window.Rect.Right);
    }

    [Fact]
    public void The_first_picture_of_the_arrow_shows_it_in_its_place()
    {
        using var game = new GameHost();
        Scene.Load("mission:13");
        while (GpsManager.Instance is not { OutScreenPointer.ActiveAndEnabled: true })
            game.Step();

        Assert.True(GpsManager.Instance.OutScreenPointer.Transform.LocalPosition.Length() > 100f, "It lies in the middle of the window");
    }

    [Theory]
    [InlineData(16)]
    [InlineData(41)]
    [InlineData(55)]
    [InlineData(121)]
    public void The_arrow_leads_to_the_passage_into_an_area_that_is_new(int mission)
    {
        using var game = MissionScene.Play(mission);
        var goal = MainMissionSaveData.GetSave()!.GetMissionData()!.AreaKey;

        Assert.NotEqual(goal, AreaKey);
        Assert.Equal(goal, GpsManager.Instance!.GuidancePoint!.Object.Get<AreaSwitchTrigger>().AreaKey);
    }

    [Fact]
    public void A_closed_gate_on_the_way_comes_first_and_the_sheet_tells_its_price()
    {
        using var game = MissionScene.Play(210);
        game.Get<EnemySpawnDirector>().Enabled = false;
        game.Step();
        var (sheet, gate) = (game.Get<MainMissionSheet>(), GpsManager.Instance!.Toll!);
        Assert.Equal($"First the gate: {gate.PriceText}", sheet.Whereabouts.Text);
        game.StandAt(gate.Transform.Position + gate.Transform.Forward * 5f);
        Assert.Equal(gate.Transform, Scene.Get<ArrivalPointer>().Target);

        Wallet.Add(CurrencyType.Gold, gate.RestToPay);
        game.StandAt(gate.Transform.Position);
        game.RunUntil(() => GpsManager.Instance.Toll is null, withinSeconds: 10f);

        Assert.Equal("Where: Capstead", sheet.Whereabouts.Text);
    }

    [Fact]
    public void The_sheet_forgets_a_gate_that_is_gone_before_the_arrow_looks_again()
    {
        using var game = MissionScene.Play(210);
        game.Step();
        GpsManager.Instance!.Toll!.Object.Destroy();
        game.Run(seconds: 1f);

        Assert.DoesNotContain("First the gate", game.Get<MainMissionSheet>().Whereabouts.Text);
    }

    [Fact]
    public void The_hand_on_the_map_gives_way_to_the_arrow_near_the_right_passage()
    {
        using var game = MissionScene.Play(18);
        game.GoTo("MillHill");
        var passage = Place("road to the Long Wood").Transform;
        game.Run(0.5f); // he comes out of it
        Assert.Equal((false, passage), FindWay());

        game.StandAt(Place("waystone").Transform.Position - Vector3.UnitZ * 4f, seconds: 0.5f);
        Assert.Equal((true, null), FindWay());

        game.StandAt(passage.Position - Vector3.UnitX * 6f, seconds: 0.5f);
        Assert.Equal((false, passage), FindWay());

        (bool HasHand, Transform? ByArrow) FindWay() =>
            (Scene.Find<SharedButtonTutorialOverlay>() is { PointedAt.Object.Name: "Map" }, GpsManager.Instance!.GuidancePoint);
    }

    [Theory]
    [InlineData(18, "MillHill", 0, "Where: The Long Wood")]
    [InlineData(197, "LostSea", 0, "in Nightmare")]
    [InlineData(170, "Area0", 1, "in Normal")]
    public void The_map_shows_the_way_to_another_act_or_difficulty(int mission, string from, int tier, string text)
    {
        using var game = MissionScene.Play(mission);
        var place = (AreaKey, Level.CurrentTier);
        Level.TeleportToWaystone(AreaData.Find(from)!, tier);
        game.Arrive();
        Assert.EndsWith(text, game.Get<MainMissionSheet>().Whereabouts.Text);
        game.RunUntil(() => Scene.Find<SharedButtonTutorialOverlay>() is { PointedAt.Object.Name: "Map" }, withinSeconds: 5f);

        game.Tap("Bar/Map");
        while (!Level.IsAreaTransitionPending)
        {
            game.Run(0.8f);
            game.Tap("MissionMark");
        }

        game.Arrive();
        Assert.Equal(place, (AreaKey, Level.CurrentTier));
    }

    [Theory]
    [InlineData(87)] // past the stalls of the market
    [InlineData(198)] // a gate bars the way again, on another side than the goal
    [InlineData(16)]
    [InlineData(41)]
    [InlineData(55)] // into the next area
    [InlineData(121)]
    public void A_hero_who_follows_the_arrow_runs_into_nothing(int mission)
    {
        using var game = MissionScene.Play(mission);
        game.Get<EnemySpawnDirector>().Enabled = false;
        Scene.FindAll<Enemy>().ForEach(enemy => enemy.Object.Destroy());
        var (arrow, goal, lastPlace) = (GpsManager.Instance!.Root, GpsManager.Instance.GuidancePoint!.Position, Vector3.Zero);

        while (Vector3.Distance(Hero.Transform.Position, goal) > 12f && !Scene.FindAll<MapProp_Gate>().Exists(gate => gate.IsTrigger))
        {
            Legs.Steer(arrow.Transform.Forward);
            game.Run(0.5f);
            Assert.True(Vector3.Distance(Hero.Transform.Position, lastPlace) > 1f, $"He is stuck at {lastPlace}");
            lastPlace = Hero.Transform.Position;
        }
    }

    private static void Fight(GameHost game, SceneObject place, bool toTheLast)
    {
        var camp = place.Get<EnemySpawnPoint_ProjectBase>();
        game.StandAt(place.Transform.Position - Vector3.UnitZ * 4f);
        game.RunUntil(() => camp.IsFighting);
        do
        {
            foreach (var foe in camp.Enemies.Take(toTheLast ? 99 : 1).ToList())
                foe.KillGameActor(new AttackMessage { attacker = Hero, defender = foe });
            game.Run(0.6f);
        }
        while (toTheLast && !camp.IsEmptied); // a pack comes one by one
    }
}
