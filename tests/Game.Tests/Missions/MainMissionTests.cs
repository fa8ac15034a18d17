using Velmoor.Engine.Ui;
using Velmoor.Game.Analytics;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Telemetry;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Tests.Items;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Missions;

public class MainMissionTests
{
    private static readonly IReadOnlyDictionary<string, Action<GameHost>> DeedsByName = new Dictionary<string, Action<GameHost>>
    {
        ["dummy"] = _ => Kill("TrainingScarecrow", times: 12),
        ["wolves"] = _ => Kill("Wolf", times: 8),
        ["magpies"] = _ => Kill("Magpie", times: 12),
        ["attack"] = _ => Upgrade("Attack", times: 2),
        ["health"] = _ => Upgrade("Health", times: 2),
        ["first gate"] = _ => PayGate(1),
        ["second gate"] = _ => PayGate(2),
        ["village"] = game => game.GoTo("Area0"),
        ["new skill"] = _ => VisitSkillShop(),
        ["hill"] = game => game.GoTo("MillHill"),
        ["Hetty"] = game => game.Meet("Hetty"),
        ["Wenna"] = game => game.Meet("Wenna"),
        ["gold"] = _ => ItemSystem.GetCurrency(CurrencyType.Gold, int.MaxValue),
        ["materials"] = _ => ItemSystem.GetRawItem(GameDataManager.Instance.GetAllGameData<RawItemData>()![0].ID, 2),
        ["chest"] = _ => GetItemHandler.GetItemsFromCode(GetItemsData.FetchGetItemList("GetEquipment(Bucket)"), GetItemHandler.ChestView),
        ["waystone"] = _ => PartySaveData.GetPartySaveData().SaveWaystoneLocation(LevelManager.Instance!.CurrentAreaData!.Key, Vector3.Zero),
        ["socks"] = Craft,
        ["wood"] = game => game.GoTo("NorthernForest"),
        ["Duchess"] = _ => Kill("Duchess"),
        ["a crowd"] = _ => Kill("Wolf", times: 120),
        ["Marrow"] = game => game.Meet("Marrow"),
        ["Registrar"] = _ => Kill("Registrar"),
    };

    /// <summary>The next free chest may be hours away.</summary>
    [Fact]
    public void Whoever_is_to_open_chests_has_just_got_the_keys()
    {
        using var game = MissionScene.Play(0);
        var missions = GameDataManager.Instance.GetAllGameData<MissionData>()!.Where(MainMissionSequence.IsMainMission).OrderBy(static mission => mission.ID).ToList();
        Assert.All(missions.Zip(missions.Skip(1)).Where(static pair => pair.Second.GetMissionObjective() == MissionObjective.OpenAnyChest), static pair =>
            Assert.True(pair.First.ResolveRewardItems().Find(static item => item.itemType == ItemType.SilverKey)?.value >= pair.Second.TargetValue, pair.First.Key));
    }

    [Theory]
    [InlineData(1, "magpies, gold", "wolves")]
    [InlineData(2, "health, wolves", "attack")]
    [InlineData(3, "hill, first gate, village, second gate", "first gate")]
    [InlineData(4, "dummy, materials, magpies", "new skill, magpies")]
    [InlineData(5, "village", "hill")]
    [InlineData(9, "village, Hetty, hill", "Wenna")]
    [InlineData(10, "gold, chest", "materials")]
    [InlineData(11, "gold, attack", "socks")]
    [InlineData(16, "village, waystone, wood", "wood, waystone")]
    [InlineData(26, "materials", "chest")]
    [InlineData(30, "materials", "gold")]
    public void A_mission_counts_only_its_own_deed_through_a_takeover_and_is_paid_once_after_a_restart(int mission, string otherDeeds, string deed)
    {
        using var folder = new AccountFolder();
        var claims = new List<int>();
        using (var game = Start())
        {
            foreach (var other in otherDeeds.Split(", "))
                DeedsByName[other](game);
            game.PlayElsewhere("MainMissionSave/MainMission/ID", $"{mission}");
            Assert.Equal((mission, 0, false), (Mission.ID, Mission.CurrentValue, Mission.ObjectiveReached));

            foreach (var own in deed.Split(", "))
                DeedsByName[own](game);
            game.SkipUntil(() => Mission.HasCompletedMissionObjective(mission));
        }

        using (var game = Start())
            game.SkipUntil(() => Mission.HasClaimedMissionReward(mission));
        Assert.Single(claims, mission);

        GameHost Start()
        {
            var game = MissionScene.Play(mission, folder.Options with { Begin = _ => MainMissionSaveData.OnMainMissionCompleted += claims.Add });
            game.Step();
            return game;
        }
    }

    [Theory]
    [InlineData(189, "Registrar")]
    [InlineData(196, "Hetty")]
    [InlineData(197, "gold")]
    [InlineData(198, "Duchess")]
    [InlineData(199, "a crowd")]
    [InlineData(200, "waystone")]
    [InlineData(206, "Marrow")]
    public void A_mission_counts_only_what_happens_in_its_difficulty(int mission, string deed)
    {
        using var game = MissionScene.Play(mission - 1);
        var row = MainMissionSaveData.Rows!.Single(row => row.ID == mission);
        GoTo(1 - row.GetTier()!.Value);
        DeedsByName[deed](game); // ahead of time
        if (!Mission.ObjectiveReached)
            Mission.SetToObjectiveReached();
        game.SkipUntil(() => Mission.ID == mission);
        DeedsByName[deed](game);
        game.PlayElsewhere("MainMissionSave/MainMission/ID", $"{mission}");

        Assert.Equal((0, false), (Mission.CurrentValue, Mission.ObjectiveReached));
        Assert.Equal($"Where: {AreaData.GetTranslatedAreaName(row.AreaKey)}, in {row.Difficulty}", game.Get<MainMissionSheet>().Whereabouts.Text);
        Assert.Null(GpsManager.Instance!.GuidancePoint);

        GoTo(row.GetTier()!.Value);
        Assert.DoesNotContain(row.Difficulty, game.Get<MainMissionSheet>().Whereabouts.Text);
        DeedsByName[deed](game);
        game.SkipUntil(() => Mission.HasCompletedMissionObjective(mission));

        void GoTo(int tier)
        {
            DifficultySystem.RecordWaystone(tier, AreaData.Find(row.AreaKey)!.Act, row.AreaKey);
            LevelManager.Instance!.TeleportToWaystone(AreaData.Find(row.AreaKey)!, tier);
            game.Arrive();
        }
    }

    [Fact]
    public void Hell_opens_for_who_has_finished_the_waystones_of_Nightmare_in_Normal()
    {
        const int lastWaystone = 254;
        using var folder = new AccountFolder();
        using (MissionScene.Play(lastWaystone, folder.Options))
        {
            Mission.ID = lastWaystone + 1;
            SaveHandler.Set(Mission);
        }

        using var second = MissionScene.Play(lastWaystone, folder.Options);

        Assert.True(DifficultySystem.IsUnlocked(2));
    }

    [Theory]
    [InlineData(0, 187, 10, 187, false, 0, 188, 10)] // was in the Sorting Hall, and has passed over the materials that now come first
    [InlineData(0, 188, 10, 187, false, 10)] // gathers them already
    [InlineData(0, 189, 0, 189, false)]
    [InlineData(0, 257, 5, 257, false, 0, 258, 5)] // or the Head Clerk would be beaten unseen
    [InlineData(0, 326, 0, 325, false)]
    [InlineData(1, 134, 115, 134, false, 0, 135, 115)] // hunts, and is sent to the waystone first
    [InlineData(1, 94, 40, 94, true, 0, 95, 40)] // has crafted what now comes after the waystone, and hunts
    [InlineData(1, 95, 0, 95, true)] // was sent to the waystone, and has beaten the foes who now come after it
    [InlineData(2, 134, 115, 134, false, 0, 135, 115)] // the waystone was taken for reached by those foes
    [InlineData(2, 135, 115, 135, false, 115)]
    public void A_save_from_before_missions_moved_misses_none_repeats_none_and_goes_on_counting(
        int order, int oldID, int oldValue, int newID, bool isReached, int newValue = 0, int later = -1, int laterValue = 0)
    {
        using var game = new GameHost();
        SaveHandler.InitializeInMemory();
        var (idVersion, telemetryVersion) = (Mission.MissionIdMigrationVersion, Mission.MissionTelemetrySchemaVersion);
        SaveHandler.Set(new MainMissionSaveData
        {
            ID = oldID,
            CurrentValue = oldValue,
            MissionIdMigrationVersion = idVersion,
            MissionTelemetrySchemaVersion = telemetryVersion,
            MissionOrderVersion = order,
        });

        Assert.Equal((newID, newValue, isReached), (Mission.ID, Mission.CurrentValue, Mission.ObjectiveReached));
        Assert.Equal(newID, Mission.ID); // once is enough
        while (Mission.ID < later)
            Mission.MissionComplete();
        Assert.Equal(later < 0 ? newValue : laterValue, Mission.CurrentValue);
    }

    [Fact]
    public void The_panel_has_words_for_every_mission_and_names_its_area_from_afar()
    {
        using var game = MissionScene.Play(9);
        game.Step();
        var sheet = game.Get<MainMissionSheet>();
        Assert.False(sheet.Whereabouts.ActiveAndEnabled);
        game.GoTo("Area0");
        Assert.Equal((true, "Where: Mill Hill"), (sheet.Whereabouts.ActiveAndEnabled, sheet.Whereabouts.Text));

        Assert.All(MainMissionSaveData.Rows!.Where(MainMissionSequence.IsMainMission), row =>
        {
            sheet.Show(new MainMissionSaveData { ID = row.ID }, row);
            Assert.DoesNotMatch("^$|Missions/|{", sheet.MissionText.Text);
            Assert.True(sheet.MissionText.Layout.Lines.Length <= 2, $"No room for \"{sheet.MissionText.Text}\"");
        });
    }

    [Fact]
    public void The_panel_promises_another_of_the_weapon_in_hand()
    {
        using var game = MissionScene.Play(21);
        var weapon = Wardrobe.Wear("SoupLadle");
        game.Step();
        Assert.Equal(weapon.Row!.GetIcon(), game.Get<MainMissionPanel>().Sheet.Reward.Icon.Sprite);
    }

    [Fact]
    public void A_mission_that_asks_for_a_visit_is_done_by_being_there()
    {
        using var game = MissionScene.Play(35);
        game.SkipUntil(() => Mission.ID == 36);
    }

    [Fact]
    public void Nobody_is_found_by_a_long_reach_for_drops()
    {
        using var game = MissionScene.Play(9);
        game.Step();
        PartyManager.Instance!.LeaderHeroPlayer!.GetStat("PickUpRadius").SetBaseValue(8f);

        game.StandAt(Scene.FindAll<NPC>().Single(npc => npc.MatchesMissionNpcName("Wenna")).Transform.Position - Vector3.UnitZ * 6f);
        Assert.Equal((9, false), (Mission.ID, Mission.ObjectiveReached));

        game.Meet("Wenna");
        game.SkipUntil(() => Mission.HasCompletedMissionObjective(9));
    }

    [Theory]
    [InlineData(15, "waystone", 12f)] // nobody is sent back to one that he has passed
    [InlineData(24, "Gran Puff's porch", 0f)]
    public void Who_has_been_already_where_the_next_mission_leads_is_there(int mission, string place, float metresBeyond)
    {
        using var game = MissionScene.Play(mission);
        game.GoTo(MainMissionSaveData.Rows!.Single(row => row.ID == mission + 1).AreaKey);
        game.StandAt(Travel.Place(place).Transform.Position - Vector3.UnitZ * 1.2f);
        game.StandAt(Travel.Hero.Transform.Position + Vector3.UnitZ * metresBeyond);

        Mission.SetToObjectiveReached();

        game.SkipUntil(() => Mission.HasCompletedMissionObjective(mission + 1));
    }

    [Theory]
    [InlineData(22, 0)] // in another act
    [InlineData(170, 1)]
    public void A_gate_that_was_opened_early_counts_when_its_mission_begins_elsewhere(int mission, int tier)
    {
        using var game = MissionScene.Play(mission - 1);
        game.GoTo(MainMissionSaveData.Rows!.Single(row => row.ID == mission).AreaKey);
        LevelSaveData.OfCurrentArea()!.gateSaves.Add(new GateSave { GateID = 1, Unlocked = true });
        LevelSaveData.SaveAtCurrentTier();
        LevelManager.Instance!.TeleportToWaystone(AreaData.Find("Area0"), tier);
        game.Arrive();

        Mission.SetToObjectiveReached();

        game.SkipUntil(() => Mission.HasCompletedMissionObjective(mission));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_reached_mission_pays_once_by_itself_or_by_its_button(int taps)
    {
        using var game = MissionScene.Play(2);
        game.Step();
        var gold = Wallet.Amount(CurrencyType.Gold);
        Upgrade("Attack", times: 2);
        game.Step(); // the hand leaves the menu bar
        for (var i = 0; i < taps; i++)
            game.Tap("Completed/Claim");

        game.SkipUntil(() => Mission.ID == 3 && !PopUPMenuUI_MissionObjectiveReached.IsOpen);
        game.Run(0.5f);
        Assert.Equal(gold + 250, Wallet.Amount(CurrencyType.Gold));
        Assert.Equal("Q4", game.Get<MainMissionSheet>().QuestNumber.Text);
        Assert.True(TutorialSaveData.GetSave()!.ClaimMissionTutorialCompleted);
    }

    [Fact]
    public void A_mission_is_reached_paid_and_followed_by_the_next_without_any_view()
    {
        using var game = Rewards.NewGame(hasInterface: false);
        Mission.ID = 20;
        var chain = new SceneObject("Story").Add<MainMissionChain>();
        chain.SetMainmission();

        MainMissionChain.ClaimReward();
        Assert.Equal((20, 0), (Mission.ID, Wallet.Amount(CurrencyType.MagicSkillKey)));
        Upgrade("Health", times: 4);
        MainMissionChain.ClaimReward();
        MainMissionChain.ClaimReward();
        Assert.Equal((21, 1), (Mission.ID, Wallet.Amount(CurrencyType.MagicSkillKey)));

        Rewards.Give("GetRawItem(UniversalRawMaterial:10)");
        MainMissionChain.ClaimReward();
        Assert.Equal((22, 3), (Mission.ID, SaveHandler.GetAll<UniqueEquipmentSaveData>().Count)); // and one for whoever holds a weapon
    }

    [Fact]
    public void In_a_fight_a_mission_is_paid_and_the_next_begins_and_its_new_gear_is_shown_after_it()
    {
        using var game = MissionScene.Play(12); // whose reward is the goat
        game.Run(3f);
        Travel.Hero.SetDamageImmunity(1000f);
        var wolf = Arena.AddFoe("Wolf", Travel.Hero.Transform.Position + Vector3.UnitZ * 14f);
        wolf.SetDamageImmunity(1000f);
        wolf.SetToAlert(invokeOthers: false);

        Mission.SetToObjectiveReached();
        game.RunUntil(() => Mission.ID == 13, withinSeconds: 3f);
        Assert.Single(SaveHandler.GetAll<UniqueEquipmentSaveData>(), piece => piece.Row?.Key == "PatientGoat");
        for (var frame = 0; frame < 100; frame++)
        {
            game.Step(0.1f);
            Assert.False(CoverView.IsAnyOpen);
        }

        wolf.KillGameActor(null);
        game.RunUntil(() => GetItemView_Chest.IsOpen, withinSeconds: 3f);
        game.SkipUntil(() => !GetItemView_Chest.IsOpen);
        game.Run(3f);
        Assert.False(CoverView.IsAnyOpen);
    }

    [Fact]
    public void Of_a_chest_all_cards_count_as_one_and_are_seen_before_the_next_reward()
    {
        using var game = MissionScene.Play(119); // whose own reward is a chest with seven cards
        game.Step();
        Mission.SetToObjectiveReached();
        game.SkipUntil(() => Mission.ID == 120);
        game.SkipUntil(() => !GetItemView_Chest.IsOpen);
        Assert.Equal(0, Mission.CurrentValue);

        foreach (var value in new[] { 1, 2 })
        {
            Rewards.Give("Gold(1);Gems(2);GetSkill(Stomp)", GetItemHandler.ChestView);
            game.Run(4f);
            Assert.Equal((120, value), (Mission.ID, Mission.CurrentValue));
            game.SkipUntil(() => !GetItemView_Chest.IsOpen);
        }

        game.SkipUntil(() => Mission.ID == 121);
    }

    [Fact]
    public void A_game_killed_during_a_claim_pays_once_and_tells_what_follows()
    {
        var found = KilledGames.During(
            missionID: 189,
            prepare: _ => Mission.SetToObjectiveReached(),
            act: game => game.SkipUntil(() => Mission.ID == 190),
            look: game =>
            {
                game.SkipUntil(() => Mission.ID == 190);
                return (Wallet.Amount(CurrencyType.Gem), string.Join('\n', game.Listen(seconds: 3f)));
            });

        Assert.Equal([(50, string.Join('\n', Talk("189_End")))], found.Distinct());
    }

    [Fact]
    public void Kills_and_an_unclaimed_reward_outlast_a_restart()
    {
        using var folder = new AccountFolder();
        using (var first = MissionScene.Play(12, folder.Options))
        {
            first.Step();
            Kill("OrcRecruit", times: 5); // whom the next mission asks for
            Mission.SetToObjectiveReached();
        }

        using var second = MissionScene.Play(12, folder.Options);
        second.SkipUntil(() => Mission.ID == 13);
        Assert.Equal("5/12", second.Get<MainMissionSheet>().Progress.Caption.Text);
    }

    [Fact]
    public void A_boss_who_fell_for_one_mission_must_fall_again_for_the_next_that_asks_for_him()
    {
        using var game = MissionScene.Play(7);
        game.Step();
        Kill("Gulp");
        game.SkipUntil(() => Mission is { ID: > 7, ObjectiveReached: false });
        var next = MainMissionSaveData.Rows!.First(row => row.ID > 7 && row.DataID == "Gulp").ID;

        game.PlayElsewhere("MainMissionSave/MainMission/ID", $"{next}");

        Assert.Equal((next, 0, false), (Mission.ID, Mission.CurrentValue, Mission.ObjectiveReached));
    }

    [Fact]
    public void A_mission_of_which_an_update_asks_less_than_was_done_is_reached_at_the_start()
    {
        const int mission = 211; // asks for things to craft
        using var folder = new AccountFolder();
        using (MissionScene.Play(mission, folder.Options))
        {
            Mission.CurrentValue = Mission.GetEffectiveTargetValue() + 50;
            SaveHandler.Set(Mission);
        }

        using var second = MissionScene.Play(mission, folder.Options);
        second.SkipUntil(() => Mission.ID == mission + 1);
    }

    [Fact]
    public void After_another_device_has_moved_the_mission_on_the_next_deed_counts_here()
    {
        using var game = MissionScene.Play(4);
        game.Step();
        game.PlayElsewhere("MainMissionSave/MainMission/ID", "10");
        Kill("Wolf");
        Assert.Equal(0, Mission.CurrentValue);
        DeedsByName["materials"](game);
        Assert.True(Mission.ObjectiveReached);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(2, 3)] // withdrawn
    [InlineData(4, 5)] // past the last, which is withdrawn too
    [InlineData(12, 12)]
    public void The_chain_skips_what_is_not_available(int from, int expected)
    {
        MissionData[] rows = [Main(4, false), Main(3), new() { ID = 99, Available = true, MissionType = "DailyMission" }, Main(2, false), Main(0), Main(1)];
        Assert.Equal(expected, MainMissionSequence.ResolveCurrentMissionId(from, rows));

        static MissionData Main(int id, bool isAvailable = true) => new() { ID = id, Available = isAvailable, MissionType = "MainMission" };
    }

    [Fact]
    public void Old_saves_are_renumbered_once()
    {
        using var game = new GameHost();
        SaveHandler.InitializeInMemory();
        SaveHandler.Set(new MainMissionSaveData { ID = 3, Mission1MilestoneMask = 7, MissionTelemetryCohortEligible = true });
        SaveHandler.Set(new TutorialSaveData { PlayedDialogueKeys = ["MainMission_3_Start", "mainmission_3_start", " ", "MainMission_x_A"] });
        for (var load = 0; load < 2; load++)
        {
            Assert.Equal((4, 4, 0), (Mission.ID, Mission.LastObservedStartedMissionId, Mission.Mission1MilestoneMask));
            Assert.False(Mission.MissionTelemetryCohortEligible);
            Assert.Equal(["MainMission_4_Start", "MainMission_x_A"], TutorialSaveData.GetOrCreateSave().PlayedDialogueKeys);
        }
    }

    [Theory]
    [InlineData(true, "MainMission:1:KillCheckpoint:4 MainMissionSave:1:KillCheckpoint:6 MainMissionSave:1:Completed MainMission:2:Started", "")]
    [InlineData(false, "MainMission:1:ObjectiveReached MainMission:1:Completed", "MainMission:1:KillCheckpoint:1 MainMissionSave:1:Completed")]
    public void Only_new_players_report_the_first_wolves_in_detail(bool isNewPlayer, string sent, string notSent)
    {
        using var game = MissionScene.Play(1);
        game.Step();
        Mission.MissionTelemetryCohortEligible = isNewPlayer;
        Kill("Wolf", times: 8);
        game.SkipUntil(() => Mission.ID == 2);

        var events = SaveHandler.GetAll<GARecordSaveData>().Select(record => record.KEY).ToList();
        Assert.Empty(sent.Split(' ').Except(events));
        Assert.Empty(notSent.Split(' ').Intersect(events));
    }

    [Theory]
    [InlineData(2, "AttackLevelReached:2")]
    [InlineData(8, "HealthLevelReached:2")]
    [InlineData(15, "ArmorLevelReached:4")]
    [InlineData(17, "KillCheckpoint:6")]
    [InlineData(20, "HealthLevelReached:4")]
    public void Some_missions_report_each_step(int mission, string last)
    {
        using var game = MissionScene.Play(mission);
        if (mission == 17)
            Kill("Wolf", times: 6);
        else
            Upgrade(Mission.GetMissionData()!.DataID, Mission.GetEffectiveTargetValue());

        Assert.NotNull(SaveHandler.GetWithKey<GARecordSaveData>($"MainMission:{mission}:{last}"));
    }

    [Theory]
    [InlineData(60, 0, Mission1PerformanceBucket.Healthy)]
    [InlineData(60, 1, Mission1PerformanceBucket.Healthy)] // one in a hundred lies beyond the percentile
    [InlineData(70, 2, Mission1PerformanceBucket.Degraded)]
    [InlineData(50, 0, Mission1PerformanceBucket.Degraded)]
    [InlineData(34, 0, Mission1PerformanceBucket.Severe)]
    [InlineData(200, 6, Mission1PerformanceBucket.Severe)]
    public void Frame_times_are_judged_by_pace_and_stutters(int fps, int stutters, Mission1PerformanceBucket expected)
    {
        var frames = Enumerable.Range(0, 100).Select(frame => frame < stutters ? 0.15f : 1f / fps);
        Assert.True(Mission1PerformanceTelemetry.TryBuildSample(frames, "control_8", 60, 0.1f, out var sample));
        Assert.Equal(expected, sample.Bucket);
    }
}
