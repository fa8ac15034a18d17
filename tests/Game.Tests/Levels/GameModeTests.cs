using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class GameModeTests
{
    [Theory]
    [InlineData("a finger")]
    [InlineData("a key")]
    [InlineData("the pad")]
    public void The_yard_sends_three_waves_and_then_a_portal_that_is_taken_by_letting_go_of(string what)
    {
        using var game = MissionScene.Play(20);
        game.GoTo("TutorialMap");
        var mode = game.Get<GameMode_ClearWaves>();
        foreach (var (wave, count) in new[] { (1, 2), (2, 3), (3, 4) })
        {
            game.RunUntil(() => mode.SpawnedEnemies.Count > 0, withinSeconds: 2f);
            Assert.Equal(($"{wave}/3 waves", count), (mode.MissionText!.Text, mode.SpawnedEnemies.Count));
            mode.SpawnedEnemies.ToList().ForEach(enemy => enemy.KillGameActor(null));
        }

        Assert.Null(Scene.Find<MapProp_AreaSwitchPortal>()); // who stands there and lets go now doesn't mean it
        game.RunUntil(() => Scene.Find<MapProp_AreaSwitchPortal>() is not null, withinSeconds: 3f);
        var portal = game.Get<MapProp_AreaSwitchPortal>().Transform.Position;
        game.StandAt(portal + Vector3.UnitX * 7f, seconds: 1f);
        Assert.True(GpsManager.Instance!.OutScreenPointer.ActiveAndEnabled); // it lies outside the window

        game.StandAt(portal, seconds: 1f);
        if (what == "a key")
            Controls.Press(Key.W);
        else if (what == "the pad")
            Controls.MovePadStick(Vector2.UnitY);
        else
            Controls.Touch(new Vector2(500f, 700f));
        game.Run(seconds: 0.05f);
        Controls.Release(Key.W);
        Controls.MovePadStick(Vector2.Zero);
        Controls.Lift();
        game.Run(seconds: 0.05f);
        Assert.Equal(what == "a finger", Level.IsAreaTransitionPending); // a key may only be changing direction

        game.RunUntil(() => AreaKey == "Area0", withinSeconds: 1f);
    }

    [Fact]
    public void Gatecrash_lets_the_hero_look_round_in_a_bosss_room()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Cave_BossRoom");
        var casts = 0;
        SkillBook.Teach(Hero, SkillBook.RowOf("Gatecrash")).OnSkillStarted += _ => casts++;
        game.Run(1.5f);
        Assert.Equal(0, casts);
        game.RunUntil(() => casts > 0, withinSeconds: 3f);
    }

    [Fact]
    public void A_beaten_boss_closes_its_room_in_that_tier()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Cave_BossRoom");
        game.Get<GameMode_TimedBoss>().ClonedBoss!.KillGameActor(null);
        game.RunUntil(() => Scene.Find<MapProp_AreaSwitchPortal>() is not null);
        Assert.False(game.Get<GameMode_TimedBoss>().TimeUI.TimeText.ActiveAndEnabled);
        game.Get<MapProp_AreaSwitchPortal>().OnButtonClicked();
        game.Arrive();

        game.StandAt(Place("Gulp's well").Transform.Position, seconds: 0.5f);
        Level.BuildArea(AreaData.Find("Cave_BossRoom"));
        game.Run(seconds: 0.5f);

        Assert.Equal("MillHill", AreaKey);
        Assert.True(game.Get<BossRoomEntryBlocker>().BlockedObjects[0].Active);
        Assert.InRange(BossRoomCooldown.GetRemainingSeconds("Cave_BossRoom", 0), 880, 900);
        Assert.Equal(0, BossRoomCooldown.GetRemainingSeconds("Cave_BossRoom", 1));
    }

    [Fact]
    public void A_boss_that_falls_after_the_hero_is_beaten_only_once_the_hero_gets_up()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Cave_BossRoom");
        Hero.KillGameActor(null);
        game.Get<GameMode_TimedBoss>().ClonedBoss!.KillGameActor(null);
        game.RunUntil(() => Scene.Find<GameOverView>() is not null);
        game.Run(seconds: 1f);
        Assert.False(game.Get<GameMode_TimedBoss>().IsQuestResolved);

        game.Get<GameOverView>().OnAdWatched();
        game.RunUntil(() => Scene.Find<MapProp_AreaSwitchPortal>() is not null, withinSeconds: 4f);

        Assert.NotNull(Scene.Find<InteractiveProp_TreasureChest>());
    }

    [Fact]
    public void When_the_time_is_up_the_hero_gets_up_once_a_day_and_else_wakes_at_the_waystone()
    {
        using var game = MissionScene.Play(20);
        PartySaveData.GetPartySaveData().SaveWaystoneLocation("MillHill", Vector3.Zero);
        Level.BuildArea(AreaData.Find("Cave_BossRoom"));
        game.RunUntil(() => Scene.Find<GameMode_TimedBoss>() is not null);
        var mode = game.Get<GameMode_TimedBoss>();
        mode.TimeLimit = 1f;
        game.RunUntil(() => Scene.Find<GameOverView>() is not null);

        game.Push(Key.Escape);
        game.Run(seconds: 2.5f);
        var view = game.Get<GameOverView>();
        Assert.Equal(("8", false, 0f), (view.CountdownText.Text, view.DeclineReviveButton.Object.Active, TimeScale.Current));
        Assert.Equal(Translate.T("GameOver/ReviveBeforeBoss"), view.Offer.Text);
        view.OnAdWatched();
        Assert.True(Hero.ActiveAndEnabled && mode is { QuestInProgress: true, TimeRemaining: 1f });

        game.RunUntil(() => Scene.Find<GameOverView>() is not null);
        game.Run(seconds: 0.5f);
        game.Tap("GameOverView/Window/Respawn/GoBack");
        game.Arrive();

        Assert.Equal("MillHill", AreaKey);
        Assert.Equal((1f, 1), (Hero.GetHealthRatio(), PlayerSaveData.GetPlayerSaveData()!.TotalDeathCount));
        Assert.True(Vector3.Distance(Hero.Transform.Position, Level.ClonedArea!.WaystonePosition!.Value) < 1f);
    }

    [Theory]
    [InlineData("", "TooSlow_Weapon")]
    [InlineData("attack", "TooSlow")]
    [InlineData("attack, weapon", "TooSlow_Bag")]
    public void Whoever_was_too_slow_hears_of_what_he_can_have_now(string open, string advice)
    {
        using var game = MissionScene.Play(20);
        if (open.Contains("attack")) // else he has all the levels that he may
            SaveHandler.RemoveAll<UpgradeSaveData>();
        var held = HeroSaveData.Find(PartySaveData.LeaderID)!.FindWeapon()!;
        var found = ItemSystem.GetNewUniqueEquipment(held.ID, tier: 0);
        while (open.Contains("weapon") && found.Level <= held.Level)
            found.LevelUp();

        Assert.Equal("GameOver/" + advice, TooSlowAdvice.FindTerm());
    }

    [Fact]
    public void Who_falls_as_a_window_opens_can_get_up_and_close_it()
    {
        using var game = MissionScene.Play(20);
        EndlessDungeonFeature.OpenEndlessDungeonEntrance();
        Hero.KillGameActor(null);
        game.Run(seconds: 4f);

        game.Push(Key.Escape);
        game.Run(seconds: 0.5f);
        game.Tap("GameOverView/Window/Respawn/GoBack");
        game.Arrive();
        game.Push(Key.Escape);
        game.Run(seconds: 0.5f);

        Assert.True(Hero.ActiveAndEnabled && !UIController.HasOpenUI());
    }

    [Theory]
    [InlineData(Key.Enter, true)]
    [InlineData(Key.Escape, false)]
    public void Keys_take_or_decline_the_offer_to_get_up(Key key, bool getsUp)
    {
        using var game = MissionScene.Play(20);
        Hero.KillGameActor(null);
        game.RunUntil(() => Scene.Find<GameOverView>() is not null);
        game.Push(Key.Enter); // hammered since the dialogue before
        Assert.False(RewardVideoManager.Instance!.IsShowingAd);
        var view = game.Get<GameOverView>();
        game.RunUntil(() => view.DeclineReviveButton.ActiveAndEnabled);

        game.Push(key);

        Assert.Equal((getsUp, !getsUp), (RewardVideoManager.Instance.IsShowingAd, view.RespawnView.Active));
    }

    [Fact]
    public void The_offer_to_get_up_waits_for_who_is_away_and_a_press_that_comes_too_late_takes_nothing_else()
    {
        using var game = MissionScene.Play(20);
        Hero.KillGameActor(null);
        game.RunUntil(() => Scene.Find<GameOverView>() is not null);
        var view = game.Get<GameOverView>();
        game.Run(seconds: 1f);
        game.Focus(false);
        game.Run(seconds: 20f);
        Assert.Equal("10", view.CountdownText.Text);

        game.Focus(true);
        game.RunUntil(() => view.RespawnView.Active);
        game.TapAt(Taps.MiddleOf(view.RespawnView.FindByName("GoBack")!));
        game.Push(Key.Enter);
        Assert.True(view.Exists());

        game.Run(seconds: 0.5f);
        game.Push(Key.Enter);
        Assert.False(view.Exists());
    }

    [Theory]
    [InlineData(899_200, "1s")]
    [InlineData(840_000, "1m0s")]
    [InlineData(-5_000, "15m0s")]
    [InlineData(2_000_000, "0s")]
    public void A_rest_counts_in_whole_seconds_rounded_up(long millisecondsSince, string left) =>
        Assert.Equal(left, BossRoomCooldown.FormatTime(BossRoomCooldown.CalculateRemainingSeconds(10_000, 10_000 + millisecondsSince, 900f)));
}
