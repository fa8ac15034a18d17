/*
 * Takes a new player through the first choice of camp, made at the lanterns of the quay, and
 * checks that it leads on to Area0 with the same camp in the game and the database. OnTheQuay
 * brings a new game past the opening dialogue to the point where the hero can walk. The tests that
 * begin at the splash screen break the line or the download before the quay has loaded, where a
 * popup with Retry stands in for it.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Startup;
using static Velmoor.Game.Tests.CampCombat.Contest;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.CampCombat;

/// <summary>A new player's first choice.</summary>
public class QuayTests
{
    private static bool HasHud => Scene.Find<MainMissionPanel>() is not null;

    [Theory]
    [InlineData("red", Key.A)]
    [InlineData("blue", Key.D)]
    public void A_new_player_walks_to_a_lantern_lets_go_and_lands_on_the_jetty(string camp, Key side)
    {
        using var game = OnTheQuay();
        Level.BuildArea(AreaData.Find("MillHill")); // no way leads past the choice
        game.Arrive();
        Assert.Equal(("CampSelection", false), (AreaKey, HasHud));

        Controls.Press(Key.W);
        game.RunUntil(() => Hero.Transform.Position.Z > 0.5f, withinSeconds: 3f);
        Controls.Press(side);
        // Forward is still held, so the hero walks diagonally until a lantern's trigger switches
        // on. Both keys are then released, and the choice has to carry on without them.
        game.RunUntil(() => Scene.FindAll<MapProp_SelectCamp>().Any(prop => prop.IsTrigger), withinSeconds: 3f);
        Controls.Release(Key.W);
        Controls.Release(side);
        game.RunUntil(() => AreaKey == "Area0" && MissionScene.IsPlaying, withinSeconds: 3f);

        Assert.Equal((camp, 1, true), (game.StoredMember()!.CampKey, game.StoredMember()!.Revision, HasHud));
        Assert.NotNull(Scene.Find<CampCombatScoreBar>());
    }

    [Fact]
    public void A_first_choice_that_another_device_has_made_stands()
    {
        using var game = OnTheQuay();
        // Stores blue straight through the repository, with null for no earlier choice, so the
        // game does not know of it when it asks for red.
        game.Await(Camp.Repository.SelectAsync(Camp.SeasonKey, SaveHandler.UserGuid, null, "blue", CampCombatMember.NewOperationId()));

        Assert.False(game.Await(Camp.SelectCampAsync("red")));
        game.Arrive();

        Assert.Equal(("blue", "blue", "Area0"), (Camp.Member!.CampKey, game.StoredMember()!.CampKey, AreaKey));
    }

    [Fact]
    public void A_choice_made_while_the_database_is_away_leads_on_when_it_is_back()
    {
        using var game = OnTheQuay();
        Line.IsOffline = true;
        Camp.SelectFromProp("red");
        game.Pass(seconds: 26);
        Assert.Equal(("Firebase connection timed out. Please retry.", false), (Camp.Error, Camp.Busy));

        Line.IsOffline = false;
        // Either attempt may win, so the check below names no camp: it asks only that game and
        // database agree and that the player has moved on.
        Camp.SelectFromProp("blue"); // the first attempt is still on its way
        game.Pass(seconds: 30);

        Assert.Equal((game.StoredMember()!.CampKey, "Area0"), (Camp.Member!.CampKey, AreaKey));
    }

    [Fact]
    public void A_new_player_whose_line_breaks_at_the_start_can_try_again()
    {
        using var game = Starting.AtSplash();
        // Slows the start just enough for the line to be cut after the feature exists but before
        // the database has answered.
        Line.Delay = TimeSpan.FromSeconds(0.05);
        game.Tap("Start");
        game.RunUntil(() => CampCombatFeature.Instance is not null);
        (Line.IsOffline, Line.Delay) = (true, TimeSpan.Zero);
        game.Pass(seconds: 14);
        Assert.Equal("Firebase connection timed out. Please retry.", game.Get<CampCombatSelectionPopup>().Status.Text);

        Line.IsOffline = false;
        game.Tap("Retry");
        game.Arrive();

        Assert.Equal(("CampSelection", false, null), (AreaKey, HasHud, Scene.Find<CampCombatSelectionPopup>()));
        game.Await(SaveHandler.FlushPendingWritesAsync());
    }

    [Fact]
    public void A_quay_that_fails_to_load_can_be_tried_again_and_lets_nobody_past_the_choice()
    {
        using var game = Starting.AtSplash();
        var delivery = HostedServices.Host.Content.Faults;
        (delivery.MissingPacks["region_camp_selection"], delivery.DownloadError) = (3_000_000, "Not enough storage");
        game.Tap("Start");
        game.Pass(seconds: 5);
        // Declining the failed download leaves the player in no area at all, behind a popup that
        // offers only to try again.
        game.Tap("Cancel");
        game.Pass(seconds: 2);
        Assert.Null(AreaKey);
        Assert.StartsWith("CampSelection could not be loaded.", game.Get<CampCombatSelectionPopup>().Status.Text);

        delivery.DownloadError = null;
        game.Tap("Retry");
        game.Arrive();

        Assert.Equal("CampSelection", AreaKey);
    }

    [Fact]
    public void The_lanterns_still_answer_after_a_reconnection_has_failed()
    {
        using var game = OnTheQuay();
        Line.IsOffline = true;
        // Not awaited, so that the lost connection runs out while the game goes on; a lantern must
        // still work after it.
        Camp.ConnectAsync().Forget(); // as when the account is taken back from another device
        game.Pass(seconds: 13);
        Line.IsOffline = false;
        game.Pass(seconds: 15);

        Assert.True(game.Await(Camp.SelectCampAsync("red")));
    }

    /// <summary>
    /// The caller owns the returned game and disposes it. Time has to run again before it returns,
    /// or the hero could not walk.
    /// </summary>
    private static GameHost OnTheQuay()
    {
        var game = Starting.Playing();
        game.RunUntil(() => Taps.FindTouchable("Skip") is not null, withinSeconds: 3f);
        game.Tap("Skip");
        game.RunUntil(() => !TutorialManager.HasActiveOrQueuedDialogue && TimeScale.Current > 0f, withinSeconds: 3f);
        return game;
    }
}
