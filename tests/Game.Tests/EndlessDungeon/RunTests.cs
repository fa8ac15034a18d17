using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Profile;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Hud;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Tests.Shop;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.EndlessDungeon;

public class RunTests
{
    [Fact]
    public void A_run_passes_a_checkpoint_ends_on_the_board_and_the_next_starts_there()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var door = Travel.Place("cellar door").Transform.Position + new Vector3(0.8f, 0f, -0.4f);
        game.StandAt(door);
        game.Enter();

        for (var level = 1; level <= 11; level++)
        {
            Travel.Hero.SetDamageImmunity(1000f);
            game.ClearLevel();
            Assert.Empty(Travel.Level.ClonedArea!.GetAreaSwitchTriggers());
            game.Arrive();
            Assert.Equal(0, FreeEntries.Amount);
        }

        Assert.Equal("Area_Cave_BossRoom", Travel.Level.ClonedArea!.Object.Template!.Name);
        Assert.Equal(0f, MenuButtonsManager.Instance!.Features.Get<CanvasGroup>().Alpha);
        Travel.Hero.KillGameActor(new AttackMessage { attacker = Travel.Hero, defender = Travel.Hero });
        game.Run(1f);
        var result = game.Get<EndlessDungeonRecordView>();
        Assert.Equal(("11", true, "You hold rank 1 with floor 11."), (result.StageText.Text, result.NewRecordPanel.Active, result.RankText.Text));
        var hero = game.Await(Dungeon.Board.GetCurrentPlayerEntryAsync())!.LoadoutSnapshot!;
        Assert.True(hero is { HasSkills: true, HasEquipment: true, CombatSnapshot: { MaxHealth: > 0, EstimatedDps: > 0f } });

        game.GoBackUp();
        Assert.Equal(("Area0", 1f), (Travel.AreaKey, MenuButtonsManager.Instance.Features.Get<CanvasGroup>().Alpha));
        Assert.InRange(Vector3.Distance(door, Travel.Hero.Transform.Position), 0f, 2f);
        Assert.Equal(Travel.Hero.GetMaxHealth(), Travel.Hero.GetStat("Health").GetFinalValueInt());

        game.Run(1f);
        Assert.False(UIController.IsShowing("EndlessDungeonEntranceView")); // the door does not ask again
        game.StandAt(door);
        var keys = Wallet.Amount(CurrencyType.SilverKey);
        var chests = game.Get<EndlessDungeonPricePanel>().Chests;
        foreach (var slot in (int[])[0, 0, 2]) // the third is not reached
            chests[slot].Card.OnClick.Invoke();
        Assert.Equal(keys + 1, Wallet.Amount(CurrencyType.SilverKey));
        Assert.Equal([5], EndlessDungeonProgressSaveData.GetCurrentSeasonSave().ClaimedFirstClearRewardLevels);

        game.GoTo(EndlessDungeonFeature.AreaKey);
        game.Run(0.2f);
        Assert.Equal(11, EndlessDungeonFeature.CurrentRunLevel);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_falls_as_a_window_opens_sees_only_the_result(bool isLeaving)
    {
        using var game = MissionScene.Play(20);
        EndlessDungeonFeature.OpenEndlessDungeonEntrance();
        game.Enter();
        if (isLeaving)
            EndlessDungeonLeaveGameModeConfirmView.Show();
        else
            NameChangeView.Open();
        Travel.Hero.KillGameActor(null);

        game.GoBackUp();
        Assert.Equal(!isLeaving, UIController.HasOpenUI()); // a name may still be wanted
    }

    [Fact]
    public void A_chest_stands_where_the_bar_reaches_its_floor()
    {
        using var game = MissionScene.Play(20);
        EndlessDungeonFeature.OpenEndlessDungeonEntrance();
        game.Settle();
        var panel = game.Get<EndlessDungeonPricePanel>();
        var bar = Box.Of(panel.Bar.Object);
        Assert.All(panel.Chests.Index(), chest =>
            Assert.Equal((chest.Index + 1f) / 4f, (Box.Of(chest.Item.Card.Object).RectIn(bar).Center.X - bar.Rect.X) / bar.Width, 0.01f));
    }

    [Fact]
    public void Whoever_changes_the_hero_at_the_door_is_not_asked_again()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        game.StandAt(Travel.Place("cellar door").Transform.Position + Vector3.UnitX);
        game.Run(0.5f);
        game.Get<EndlessDungeonEntranceView>().CloseView();
        game.Run(0.5f);

        PartyView.Open();
        game.Run(0.5f);
        PartyManager.Instance!.ChangeHero(1);
        game.Run(0.5f);
        game.Get<PartyView>().CloseView();
        game.Run(1f);

        Assert.False(UIController.IsShowing(nameof(EndlessDungeonEntranceView)));
    }

    [Fact]
    public void Who_has_read_of_a_free_run_on_the_map_is_led_to_the_hatch_once()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        game.StandAt(Travel.Place("well").Transform.Position - Vector3.UnitZ * 4f, seconds: 1f);
        var arrow = GpsManager.Instance!.OutScreenPointer;
        Assert.False(arrow.ActiveAndEnabled);

        game.Tap("Bar/Map");
        game.Settle();
        game.Push(Key.Escape);
        game.Settle();
        Assert.True(arrow.ActiveAndEnabled);

        var door = Travel.Place("cellar door").Transform.Position;
        game.StandAt(door + Vector3.UnitX * 3f, seconds: 1f);
        Assert.InRange(Vector3.Distance(door, Scene.Get<ArrivalPointer>().Target!.Position), 0f, 1f);

        game.StandAt(door, seconds: 1f);
        game.Push(Key.Escape);
        game.Settle();
        game.Tap("Bar/Map");
        game.Settle();
        game.Push(Key.Escape);
        game.Settle();
        Assert.Equal((false, null), (arrow.ActiveAndEnabled, Scene.Find<ArrivalPointer>()));
    }

    [Fact]
    public void Nobody_is_sent_to_the_hatch_between_two_missions()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        game.StandAt(Travel.Place("well").Transform.Position - Vector3.UnitZ * 4f);
        EndlessDungeonFeature.IsDoorSought = true;
        game.Run(0.1f);
        var arrow = GpsManager.Instance!.OutScreenPointer;
        Assert.True(arrow.ActiveAndEnabled);

        Deeds.Mission.SetToObjectiveReached();
        game.Step();
        game.SkipUntil(() =>
        {
            Assert.False(arrow.ActiveAndEnabled && Deeds.Mission.ObjectiveReached);
            return Deeds.Mission.ID == 21;
        });
    }

    [Fact]
    public void Thirty_floors_pay_what_their_foes_promise()
    {
        using var game = MissionScene.Play(20);
        game.GoTo(EndlessDungeonFeature.AreaKey);
        for (var floor = 1; floor <= 30; floor++)
        {
            game.RunUntil(() => GameMode_EndlessDungeon.Instance?.ActiveEnemyCount > 0, what: "The wave");
            var promised = Wallet.Amount(CurrencyType.Gold) + GameMode_EndlessDungeon.Instance!.SpawnedEnemies.Sum(static foe => foe.GetGoldEarn());
            game.ClearLevel();
            Assert.Equal((floor, promised), (floor, Wallet.Amount(CurrencyType.Gold)));
        }
    }

    [Fact]
    public void A_run_in_which_the_game_is_closed_counts_up_to_its_last_cleared_floor()
    {
        using var folder = new AccountFolder();
        using (var game = MissionScene.Play(20, folder.Options))
        {
            game.GoTo(EndlessDungeonFeature.AreaKey);
            game.ClearLevel();
            game.ClearLevel();
            game.RunUntil(() => EndlessDungeonFeature.GetActiveEnemyCount() > 0, what: "The third wave");
        }

        using var next = MissionScene.Play(20, folder.Options);
        Assert.Equal(2, next.Await(Dungeon.Board.GetCurrentPlayerEntryAsync())!.Score);
    }

    [Theory]
    [InlineData("closes the window", 0, 5)]
    [InlineData("closes the window", 1, 1)] // the day has brought another free run
    [InlineData("goes home", 0, 1)]
    public void A_run_that_is_cut_off_goes_on_from_its_floor_once_that_day(string how, int daysLater, int floor)
    {
        using var folder = new AccountFolder();
        var start = folder.Options.StartUtc!.Value;
        var game = MissionScene.Play(20, folder.Options);
        Own(CurrencyType.EndlessDungeonPremiumKey, 1);
        Enter();
        for (var cleared = 0; cleared < 4; cleared++)
            game.ClearLevel();
        WaitForFoes()[0].KillGameActor(new AttackMessage { attacker = Hero, defender = WaitForFoes()[0] });
        if (how == "goes home")
        {
            game.Await(EndlessDungeonFeature.LeaveCurrentRunAsync());
            game.Arrive();
        }
        else
        {
            Restart(daysLater);
            if (daysLater == 0)
                game.RunUntil(() => Toast == Translate.T("Leaderboard/CutOffRun", 5), what: "The news of it");
        }

        Enter();
        Assert.Equal((floor == 1, floor), (WaitForFoes()[0].CanDropGold, EndlessDungeonFeature.CurrentRunLevel)); // on floor 5 one has paid
        game.ClearLevel();
        Assert.Equal(how == "goes home" ? 0 : 1, Wallet.Amount(CurrencyType.EndlessDungeonPremiumKey));

        if (floor > 1)
        {
            Restart(daysLater);
            Enter();
            Assert.Equal((true, 1), (WaitForFoes()[0].CanDropGold, EndlessDungeonFeature.CurrentRunLevel));
        }

        game.Dispose();

        void Restart(int days)
        {
            game.Dispose();
            game = MissionScene.Play(20, folder.Options with { StartUtc = start.AddDays(days).AddHours(1) });
        }

        void Enter()
        {
            EndlessDungeonFeature.OpenEndlessDungeonEntrance();
            game.Enter();
        }

        IReadOnlyList<Enemy> WaitForFoes()
        {
            game.RunUntil(() => GameMode_EndlessDungeon.Instance?.SpawnedEnemies.Count > 1, what: "The wave");
            return GameMode_EndlessDungeon.Instance!.SpawnedEnemies;
        }
    }

    [Fact]
    public void A_run_that_another_device_ends_counts_and_is_over()
    {
        using var game = MissionScene.Play(20);
        game.GoTo(EndlessDungeonFeature.AreaKey);
        game.ClearLevel();
        game.ClearLevel();

        game.PlayElsewhere("PlayerSave/Player/TotalDeathCount", "3");
        Assert.Equal(2, game.Await(Dungeon.Board.GetCurrentPlayerEntryAsync())!.Score);

        game.GoTo(EndlessDungeonFeature.AreaKey);
        game.Run(1f);
        Assert.Equal(1, EndlessDungeonFeature.CurrentRunLevel);
    }

    [Theory]
    [InlineData(18)] // three days into the next season
    [InlineData(40)]
    [InlineData(200)]
    public void The_prize_of_a_season_waits_at_the_next_start_however_late(int daysLater)
    {
        using var folder = new AccountFolder();
        var start = folder.Options.StartUtc!.Value;
        using (var game = MissionScene.Play(20, folder.Options))
        {
            EndlessDungeonFeature.UpdateCheckpointForClearedRunLevel(11);
            game.Await(Dungeon.SubmitAsync(runLevel: 12));
        }

        using var next = new GameHost(folder.Options with { StartUtc = start.AddDays(daysLater) });
        Scene.Load("mission:20");
        next.RunUntil(() => GameManager.HasCompletedSaveLoad, what: "The start");
        next.Run(3f);
        var mails = next.Await(GiftSystemManager.LoadLatestActiveMailsAsync(MailTimeUtility.GetCurrentUnixTimeSeconds()));
        Assert.Equal(1, mails.Single(mail => mail.Type == MailType.Leaderboard).RewardRank);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(5)] // the board lacks only the new name
    public void What_only_the_account_knows_has_its_place_and_its_prizes_at_the_next_start(int runLevel)
    {
        using var folder = new AccountFolder();
        using (var game = MissionScene.Play(20, folder.Options))
        {
            game.Await(Dungeon.SubmitAsync(runLevel));
            PlayerSaveData.GetPlayerSaveData()!.SetName("Mira");
            foreach (var season in (string[])["2026-02-d19:v1", "2026-03-d19:v1", "2026-04-d19:v1"]) // as another device has left them
                EndlessDungeonProgressSaveData.GetSeasonSave(season).SetHighestClearedRunLevel(4);
        }

        using var next = new GameHost(folder.Options);
        Line.SilentPath = "/entries/"; // the line hangs just when the game looks for the places
        Scene.Load("mission:20");
        next.Pass(seconds: 5);
        Line.SilentPath = null;
        next.Pass(seconds: 50);

        var place = next.Await(Dungeon.Board.GetCurrentPlayerEntryAsync())!;
        Assert.Equal(("Mira", 4), (place.PlayerName, place.ClearedRunLevel));
        var mails = next.Await(GiftSystemManager.LoadLatestActiveMailsAsync(MailTimeUtility.GetCurrentUnixTimeSeconds()));
        Assert.Equal(2, mails.Count(static mail => mail.Type == MailType.Leaderboard));
    }

    [Fact]
    public void A_clock_in_another_season_takes_nothing_from_this_one()
    {
        using var folder = new AccountFolder();
        var start = folder.Options.StartUtc!.Value;
        foreach (var days in (int[])[0, 31, -31, 0])
        {
            using var game = new GameHost(folder.Options with { StartUtc = start.AddDays(days) });
            Scene.Load("mission:20");
            game.RunUntil(() => GameManager.HasCompletedSaveLoad, what: "The start");
            var season = EndlessDungeonProgressSaveData.GetCurrentSeasonSave();
            if (season.MarkFirstClearRewardClaimed(5))
                EndlessDungeonFeature.UpdateCheckpointForClearedRunLevel(20 + days);
            else
                Assert.Equal((0, 21, 20), (days, season.CheckpointRunLevel, season.HighestClearedRunLevel));
        }
    }

    [Fact]
    public void A_run_takes_no_depth_into_the_next_season()
    {
        using var game = MissionScene.Play(20);
        game.GoTo(EndlessDungeonFeature.AreaKey);
        EndlessDungeonFeature.AdvanceRunLevel(39);
        Travel.Hero.SetDamageImmunity(1000f);
        game.ClearLevel();
        Assert.Equal((39, 31), DepthAndCheckpoint());

        game.RunUntil(() => EndlessDungeonFeature.GetActiveEnemyCount() > 0);
        game.Clock.Sleep(LeaderboardConstants.GetNextSeasonStartDateUtc() - LeaderboardConstants.GetCurrentDateTimeUtc());
        game.Run(seconds: 2f);
        game.ClearLevel();

        Assert.Equal((0, 1), DepthAndCheckpoint());
        Assert.NotEqual(Translate.T("Leaderboard/Checkpoint", 41), Toast); // an empty promise

        game.Await(EndlessDungeonFeature.LeaveCurrentRunAsync());
        Assert.Null(game.Await(Dungeon.Board.GetCurrentPlayerEntryAsync()));
        Assert.Equal(39, game.Await(new FirebaseRealtimeLeaderboardRepository().GetPlayerEntryAsync(
            new(LeaderboardConstants.EndlessDungeonRookieBoardId, LeaderboardConstants.GetPreviousSeasonId()), SaveHandler.UserGuid))!.Score);

        static (int, int) DepthAndCheckpoint() =>
            (EndlessDungeonFeature.GetHighestClearedRunLevel(), EndlessDungeonFeature.GetCheckpointStartLevel());
    }

    [Fact]
    public void A_run_that_is_left_offline_is_sent_with_the_next_which_costs_a_key()
    {
        using var game = MissionScene.Play(20);
        CurrencySaveData.GetCurrencySave(CurrencyType.EndlessDungeonPremiumKey).ChangeAmount(2);
        var keys = Wallet.Amount(CurrencyType.EndlessDungeonPremiumKey);

        PlayAndLeave(levels: 2, isOffline: true);
        PlayAndLeave(levels: 1, isOffline: false);

        Assert.Equal(keys - 1, Wallet.Amount(CurrencyType.EndlessDungeonPremiumKey));
        Assert.Equal(2, game.Await(Dungeon.Board.GetCurrentPlayerEntryAsync())!.Score);

        void PlayAndLeave(int levels, bool isOffline)
        {
            Line.IsOffline = isOffline;
            EndlessDungeonFeature.OpenEndlessDungeonEntrance();
            game.Enter();
            for (var i = 0; i < levels; i++)
                game.ClearLevel();
            Assert.Equal(levels + 1, EndlessDungeonFeature.CurrentRunLevel);
            game.Run(0.7f);
            game.Tap("EndlessDungeonGameView/Exit");
            game.Run(0.5f);
            game.Tap("LeaveGameModeConfirmView/Window/Buttons/Confirm");
            Assert.Equal(isOffline, game.Get<EndlessDungeonRecordView>().NewRecordPanel.Active);
            game.GoBackUp();
            var news = isOffline ? "Your run is kept" : "You hold rank 1 with floor 2.";
            game.RunUntil(() => Scene.InPlay<Label>().Any(label => label.Text.Contains(news)), withinSeconds: 60f, what: news);
            game.Run(10f);
        }
    }

    [Fact]
    public void A_game_killed_in_the_dungeon_has_paid_only_once_a_floor_was_cleared()
    {
        var found = KilledGames.During(20, prepare: _ => { }, Play, look: _ => (FreeEntries.Amount, Cleared: EndlessDungeonFeature.GetHighestClearedRunLevel()));

        Assert.All(found, entry => Assert.Equal(1 - entry.Cleared, entry.Amount));
        Assert.Equal((0, 1), found[^1]);

        static void Play(GameHost game)
        {
            EndlessDungeonFeature.OpenEndlessDungeonEntrance();
            game.Enter();
            game.ClearLevel();
        }
    }

    [Theory]
    [InlineData("goes home", 1, 0)]
    [InlineData("falls", 1, 0)]
    [InlineData("closes the window", 1, 0)]
    [InlineData("closes the window", 0, 2)]
    public void Who_clears_no_floor_keeps_the_run_and_finds_nothing_on_those_who_have_paid(string how, int freeRuns, int keys)
    {
        using var folder = new AccountFolder();
        var game = MissionScene.Play(20, folder.Options);
        Own(CurrencyType.EndlessDungeonPremiumKey, keys);
        if (freeRuns == 0)
            FreeEntries.TryConsume();
        Enter();
        var foe = WaitForFoe();
        Assert.True(foe.CanDropGold);
        foe.KillGameActor(new AttackMessage { attacker = Hero, defender = foe });
        if (how == "falls")
        {
            Hero.KillGameActor(new AttackMessage { attacker = Hero, defender = Hero });
            game.GoBackUp();
        }
        else if (how == "goes home")
        {
            game.Await(EndlessDungeonFeature.LeaveCurrentRunAsync());
            game.Arrive();
        }
        else
        {
            game.Dispose();
            game = MissionScene.Play(20, folder.Options);
        }

        Assert.Equal((freeRuns, keys), Left());
        Enter();
        foe = WaitForFoe();
        Assert.Equal((false, false, false), (foe.CanDropGold, foe.CanDropItems, foe.GivesExperience));
        Assert.All(GameMode_EndlessDungeon.Instance!.SpawnedEnemies.Skip(1), static other => Assert.True(other.CanDropGold && other.GivesExperience));
        game.ClearLevel();
        Assert.Equal((0, Math.Max(0, keys - 1)), Left());
        Assert.True(WaitForFoe().CanDropGold);
        game.Dispose();

        static (int FreeRuns, long Keys) Left() => (FreeEntries.Amount, Wallet.Amount(CurrencyType.EndlessDungeonPremiumKey));

        void Enter()
        {
            EndlessDungeonFeature.OpenEndlessDungeonEntrance();
            game.Enter();
        }

        Enemy WaitForFoe()
        {
            game.RunUntil(() => EndlessDungeonFeature.GetActiveEnemyCount() > 1, what: "The wave");
            return GameMode_EndlessDungeon.Instance!.SpawnedEnemies[0];
        }
    }

    [Fact]
    public void Who_came_from_a_room_that_is_closed_by_now_leaves_for_the_last_waystone()
    {
        using var game = MissionScene.Play(20);
        var room = AreaData.Find("Cave_BossRoom")!;
        game.GoTo(room.Key);
        game.GoTo(EndlessDungeonFeature.AreaKey);
        BossRoomCooldown.RecordVictory(room, Level.CurrentTier);
        Hero.SetHealthByRatio(1);

        game.Await(EndlessDungeonFeature.LeaveCurrentRunAsync());
        game.Arrive();

        Assert.Equal(PartySaveData.GetPartySaveData().LastWayStoneLocation, AreaKey);
        Assert.Equal(1f, Hero.GetHealthRatio());
    }

    [Fact]
    public void Who_falls_on_the_way_home_arrives_whole()
    {
        using var game = MissionScene.Play(20);
        game.GoTo(EndlessDungeonFeature.AreaKey);
        game.Await(EndlessDungeonFeature.LeaveCurrentRunAsync());

        Hero.SetHealthByRatio(0);
        Hero.KillGameActor(new AttackMessage { attacker = Hero, defender = Hero });
        game.Arrive();

        Assert.Equal((false, 1f), (Hero.IsDead, Hero.GetHealthRatio()));
    }

    [Fact]
    public void A_foe_that_is_parked_out_of_sight_must_still_be_beaten()
    {
        using var game = MissionScene.Play(20);
        game.GoTo(EndlessDungeonFeature.AreaKey);
        game.RunUntil(() => EndlessDungeonFeature.GetActiveEnemyCount() > 1, what: "The wave");
        var (foes, camera) = (GameMode_EndlessDungeon.Instance!.SpawnedEnemies, game.Get<FollowCamera>());
        var (straggler, farAway) = (foes[0], Vector3.UnitX * 200f);

        camera.Offset += farAway;
        straggler.isAlerted = false;
        game.RunUntil(() => !foes.Contains(straggler), withinSeconds: 3f, what: "The parking");
        game.ClearLevel();
        Assert.Equal((1, 1), (EndlessDungeonFeature.CurrentRunLevel, EndlessDungeonFeature.GetActiveEnemyCount()));

        camera.Offset -= farAway;
        game.RunUntil(() => foes.Count == 1, withinSeconds: 3f, what: "Its return");
        game.ClearLevel();
        Assert.Equal(2, EndlessDungeonFeature.CurrentRunLevel);
    }

    [Fact]
    public void Each_day_gives_its_free_run_once_and_a_new_season_closes_the_chests()
    {
        using var game = MissionScene.Play(20);
        Assert.Equal(1, TakeFreeRuns());
        game.Sleep(TimeSpan.FromDays(1));
        Assert.Equal(1, TakeFreeRuns());

        EndlessDungeonFeature.UpdateCheckpointForClearedRunLevel(11);
        EndlessDungeonProgressSaveData.GetCurrentSeasonSave().MarkFirstClearRewardClaimed(5);
        EndlessDungeonProgressSaveData.GetCurrentSeasonSave().SetPaidOnStart(3);
        game.Sleep(TimeSpan.FromDays(31));
        var season = EndlessDungeonProgressSaveData.GetCurrentSeasonSave();
        Assert.Equal((1, 0, 0, false, false),
            (season.CheckpointRunLevel, season.HighestClearedRunLevel, season.PaidOnStart, season.IsFirstClearRewardClaimed(5), season.CanClaimFirstClearReward(5)));

        static int TakeFreeRuns() => Enumerable.Range(0, 5).Count(_ => FreeEntries.TryConsume());
    }

    [Fact]
    public void A_late_answer_to_one_run_does_not_end_the_next()
    {
        using var game = MissionScene.Play(20);
        Line.Delay = TimeSpan.FromSeconds(10);
        var late = Dungeon.SubmitAsync(runLevel: 12);
        game.Run(1f);
        EndlessDungeonFeature.Tracker.Reset();
        EndlessDungeonFeature.BeginRun(AreaData.Find(EndlessDungeonFeature.AreaKey)!, EndlessDungeonFeature.AreaKey, startRunLevel: 1);

        game.Await(late);
        Line.Delay = TimeSpan.Zero;
        game.Pass(30); // until the last write is through

        Assert.True(EndlessDungeonFeature.Tracker.IsFighting);
    }

    [Theory]
    [InlineData("2026-03-18T23:59:59Z", "2026-02-d19:v1")]
    [InlineData("2026-03-19T00:00:00Z", "2026-03-d19:v1")]
    [InlineData("2026-01-05T12:00:00Z", "2025-12-d19:v1")]
    public void A_season_begins_on_the_nineteenth(string time, string season)
    {
        var utc = DateTimeOffset.Parse(time).UtcDateTime;
        using var game = new GameHost(new GameOptions { StartUtc = utc });
        Assert.Equal(season, LeaderboardConstants.GetCurrentSeasonId());
    }

    [Theory]
    [InlineData(20, "", "rookie")]
    [InlineData(21, "", "adventurer")]
    [InlineData(121, "endless_dungeon:adventurer", "veteran")]
    [InlineData(0, "endless_dungeon:master", "veteran")]
    [InlineData(121, "endless_dungeon", "master")]
    public void A_bracket_moves_one_step_a_season(int best, string previous, string bracket) =>
        Assert.Equal("endless_dungeon:" + bracket, EndlessDungeonLeaderboardBracketSaveData.ResolveBoardIdForSeason(best, previous));
}
