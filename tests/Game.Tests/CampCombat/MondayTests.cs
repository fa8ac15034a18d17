/*
 * Plays mission 20 from twelve seconds before a Monday's midnight over the end of the week,
 * against an embedded server that keeps the game's own time. The constructor notes the season that
 * is about to end, whose totals are later read under that key. Score gives that week gold,
 * PassUntil lets time run until a popup is there, and JoinBlue chooses for the new week and checks
 * that play goes on. In between, tests break the line, write to the server behind the game's back
 * or keep the player busy.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Rewards;
using Velmoor.Game.CampCombat.Scores;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.Clock;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Tests.EndlessDungeon;
using Velmoor.Game.Tests.Items;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Startup;
using Velmoor.Services;
using Velmoor.Services.Embedded;
using static Velmoor.Game.Tests.CampCombat.Contest;

namespace Velmoor.Game.Tests.CampCombat;

/// <summary>A lone player plays through the end of a week.</summary>
public sealed class MondayTests : IDisposable
{
    private readonly GameHost _game;
    private readonly long _season;
    private EmbeddedServer _server = null!;

    private static IEnumerable<string> Mails => MailSaveData.GetActiveMails().Select(mail => $"{mail.Title} {mail.RewardRank}").Order();

    public MondayTests()
    {
        _game = MissionScene.Play(20, new GameOptions
        {
            StartUtc = Monday.AddSeconds(-12),
            Begin = game => HostedServices.Connect(new ServiceSettings(), server: _server = new EmbeddedServer(game.Clock)),
        });
        // Read while the old week still runs; after midnight Camp.SeasonKey is greater by
        // WeekSeconds.
        _season = Camp.SeasonKey;
    }

    public void Dispose()
    {
        _game.Dispose();
        _server.Dispose();
    }

    [Theory]
    [InlineData(false, "Victory!", "CampCombatFactionRewards 0", "CampCombatRankRewards 1")]
    [InlineData(true, "Not this time", "CampCombatRankRewards 1")] // a tie goes to blue
    public void Monday_brings_the_result_the_choice_and_the_mail_once(bool isTie, string title, params string[] mails)
    {
        var gold = Score();
        // The kill counts for red. For a tie blue gets the same sum, say 5 against 5, and the
        // closed week then reads 5 to 6, so red has lost and gets no faction mail.
        if (isTie)
            _server.Publish($"{FirebaseCampCombatRepository.SeasonPath(_season)}/totals/blue", $"{gold}");

        var result = PassUntil<CampCombatResultPopup>();
        Assert.Equal((title, 0f, true), (result.Title.Text, TimeScale.Current, CampCombatFeature.BlocksAutomaticPopups));
        Assert.True(result.Words.Object.Active); // it promises what comes below
        Assert.Equal(new CampCombatTotals(gold, isTie ? gold + 1 : 0, true), _game.Await(Camp.Repository.GetTotalsAsync(_season)));
        _game.Tap("Continue");
        JoinBlue();

        Assert.Equal([_season], PlayerSaveData.GetPlayerSaveData()!.ViewedCampCombatResultSeasons);
        Assert.Equal(mails, Mails);
        MailSaveData.GetActiveMails().ForEach(mail => mail.SetClaimed());
        // With the mails claimed and the record of the delivery gone, the second delivery runs as
        // if none had been noted; still no active mail may appear.
        _game.Await(FirebaseCampCombatRepository.Root.Child($"users/{SaveHandler.UserGuid}/CampCombatRewardDelivery").RemoveAsync()); // as if cut short
        _game.Await(Camp.DeliverSeasonRewardsAsync());
        Assert.Empty(Mails);
    }

    [Fact]
    public void A_result_that_is_closed_with_Escape_has_been_seen()
    {
        Score();
        PassUntil<CampCombatResultPopup>();
        _game.Push(Key.Escape);
        PassUntil<CampCombatSelectionPopup>();

        Assert.Equal([_season], PlayerSaveData.GetPlayerSaveData()!.ViewedCampCombatResultSeasons);
    }

    [Fact]
    public void The_result_waits_for_the_end_of_a_fight_and_of_a_reward()
    {
        Score();
        var foe = Arena.AddFoe("Wolf", Travel.Hero.Transform.Position + Vector3.UnitZ * 4f);
        SkillBook.MakeTarget(foe, 1_000_000);
        foe.SetToAlert(invokeOthers: false);
        // Midnight is at most 12 seconds away, so this ends inside the new week: the season key
        // has moved on, but the fight holds the popup back and time runs on.
        _game.Pass(seconds: 16);
        Assert.Equal((_season + CampCombatSeason.WeekSeconds, null, 1f), (Camp.SeasonKey, Scene.Find<CampCombatResultPopup>(), TimeScale.Current));
        Assert.True(_game.Get<CampCombatMenuBar>().ScoreBar.ActiveAndEnabled);

        // The chest opens before the foe dies, so one hindrance follows the other without a gap in
        // which the result could appear.
        Rewards.Give("Gold(5)", GetItemHandler.ChestView);
        foe.KillGameActor(null);
        _game.Pass(seconds: 3);
        Assert.Null(Scene.Find<CampCombatResultPopup>());

        _game.Get<GetItemView_Chest>().CloseView();
        PassUntil<CampCombatResultPopup>();
    }

    [Fact]
    public void Who_is_in_the_Long_Shelves_chooses_before_the_next_floor_whose_gold_counts()
    {
        _game.GoTo(EndlessDungeonFeature.AreaKey);
        _game.RunUntil(() => EndlessDungeonFeature.GetActiveEnemyCount() > 0);
        GameMode_EndlessDungeon.Instance!.SpawnedEnemies.ForEach(static foe => SkillBook.MakeTarget(foe, 1_000_000));
        _game.Pass(seconds: 14);
        _game.ClearLevel();
        PassUntil<CampCombatSelectionPopup>();

        JoinBlue();
        var gold = Kill("Wolf");

        Assert.Equal((gold, true), (Camp.DisplayScore, EndlessDungeonFeature.IsInEndlessDungeon));
    }

    [Fact]
    public void A_week_without_gold_has_no_result_and_no_mail()
    {
        PassUntil<CampCombatSelectionPopup>();
        _game.Pass(seconds: 4);

        JoinBlue();

        Assert.Empty(Mails);
    }

    [Fact]
    public void A_ranking_that_is_open_at_midnight_begins_the_new_week_empty()
    {
        Score();
        CampLeaderboardView.Show(Camp);
        // The list is fetched before midnight and looked at again after it, so the open view
        // itself has to empty it.
        var list = PassUntil<CampLeaderboardView>().RedList;
        Assert.Single(list.FindAllInChildren<CampRankPanel>());

        _game.Pass(seconds: 14);

        Assert.NotEqual(_season, Camp.SeasonKey);
        Assert.Empty(list.Children);
    }

    [Fact]
    public void A_Monday_without_the_database_is_played_on_and_the_choice_comes_when_it_is_back()
    {
        Score();
        Line.IsOffline = true;
        Own(CurrencyType.Gold, 7);
        _game.Pass(seconds: 60);
        Assert.Equal((1f, false), (TimeScale.Current, CampCombatFeature.BlocksAutomaticPopups));

        Line.IsOffline = false;
        _game.RunUntil(() => Scene.Find<CampCombatResultPopup>() is not null, withinSeconds: 60f);
        _game.Pass(seconds: 1);
        _game.Tap("Continue");
        JoinBlue();
        Assert.Equal(["CampCombatFactionRewards 0", "CampCombatRankRewards 1"], Mails);
    }

    [Fact]
    public void A_line_that_is_away_for_a_moment_at_midnight_costs_nobody_the_result()
    {
        Score();
        // The line breaks in the last second of the week and returns about seven seconds into the
        // new one, so midnight itself falls into the gap.
        _game.RunUntil(() => GameTimerManager.UtcNow > Monday.AddSeconds(-1));
        Line.IsOffline = true;
        _game.Pass(seconds: 8);
        Assert.Equal((1f, false), (TimeScale.Current, CampCombatFeature.BlocksAutomaticPopups));

        Line.IsOffline = false;
        _game.RunUntil(() => Scene.Find<CampCombatResultPopup>() is not null, withinSeconds: 70f);
    }

    [Fact]
    public void A_choice_that_finds_no_database_leads_on_when_it_is_back()
    {
        var popup = PassUntil<CampCombatSelectionPopup>();
        // The popup waits for last week's result first. Cutting the line only after that makes the
        // choice the thing that fails.
        _game.RunUntil(() => !popup.WaitingForResult);
        Line.IsOffline = true;
        _game.Tap("Red/Join");
        _game.Pass(seconds: 26);
        Assert.Equal((false, 1f), (popup.Exists(), TimeScale.Current)); // the player plays on

        Line.IsOffline = false;
        _game.Pass(seconds: 90);
        Assert.Equal(("red", 1f), (_game.StoredMember()!.CampKey, TimeScale.Current));
    }

    [Fact]
    public void A_save_that_moves_loses_no_choice()
    {
        PassUntil<CampCombatSelectionPopup>();
        var login = _game.Await(HostedServices.Host.VisitAsync(accounts => accounts.SignUpAsync("mira@mill.example", "blue door")));
        Line.Delay = TimeSpan.FromSeconds(0.3);
        var move = SaveHandler.CloneSaveDataToNewUID(login);
        // The slowed line is meant to keep the copy running here, so that the choice falls into
        // the middle of the move. StoredMember afterwards reads under the user's guid of that
        // moment.
        _game.Run(0.5f);
        _game.Await(Camp.SelectCampAsync(CampCombatSeason.Blue));
        _game.Await(move);

        Assert.Equal(Camp.Member, _game.StoredMember());
    }

    [Fact]
    public void Who_missed_that_another_device_has_come_is_told_and_can_still_choose()
    {
        PassUntil<CampCombatSelectionPopup>();
        _game.Expect("Firebase write failed");
        // The other device's session is written straight to the server, and the line breaks one
        // step later, before the game can confirm what it has heard.
        _server.Publish($"users/{SaveHandler.UserGuid}/Session/Current/SessionId", "\"another\"");
        _game.Step();
        Line.IsOffline = true; // as the game asks whether it is true
        _game.Pass(seconds: 90);
        Assert.False(SessionGuard.IsAwaitingRemoteKickResume);

        Line.IsOffline = false;
        _game.RunUntil(() => Starting.OffersStart, withinSeconds: 60f);
        _game.Pass(seconds: 1);
        _game.PressStart();
        PassUntil<CampCombatSelectionPopup>();
        JoinBlue();
    }

    [Fact]
    public void A_result_that_never_adds_up_locks_nobody_out()
    {
        Score();
        // Null deletes the season's whole node, so its result can no longer be put together. The
        // first wait ends with Retry, the second frees the choice, and the season is not marked as
        // viewed.
        _server.Publish(FirebaseCampCombatRepository.SeasonPath(_season), "null");

        var popup = PassUntil<CampCombatSelectionPopup>();
        _game.RunUntil(() => popup.Retry.Object.Active, withinSeconds: 10f);
        _game.Tap("Retry");
        _game.RunUntil(() => !popup.WaitingForResult, withinSeconds: 10f);
        JoinBlue();

        Assert.Empty(PlayerSaveData.GetPlayerSaveData()!.ViewedCampCombatResultSeasons);
    }

    [Fact]
    public void Gold_of_the_last_seconds_counts_as_the_bar_has_shown()
    {
        // Gold normally leaves three seconds after a kill. Both kills fall into the last two
        // seconds, so that wait would carry them past midnight and leave the stored total short.
        _game.RunUntil(() => GameTimerManager.UtcNow > Monday.AddSeconds(-2));
        Kill("Wolf");
        _game.Run(0.5f);
        Kill("Wolf");
        var shown = Camp.Totals.Red;

        PassUntil<CampCombatResultPopup>();

        Assert.Equal(shown, _game.Await(Camp.Repository.GetTotalsAsync(_season)).Red);
    }

    [Fact]
    public void Gold_that_misses_the_end_of_its_week_counts_for_no_other()
    {
        Line.IsOffline = true;
        Kill("Wolf");
        _game.Pass(seconds: 15);
        Line.IsOffline = false;
        _game.Pass(seconds: 30);

        JoinBlue();

        // The entry has moved from the waiting scores to the expired ones, and neither week has
        // received it.
        Assert.Equal((0, 1), (CampJournal.Load().Scores.Count, CampJournal.Load().ExpiredScores.Count));
        Assert.Equal(new CampCombatTotals(), _game.Await(Camp.Repository.GetTotalsAsync(_season)));
    }

    [Fact]
    public void Rewards_that_fail_are_tried_ever_more_rarely_until_they_arrive()
    {
        var retry = new CampCombatRewardRetry();

        // The wait doubles from 30 to 240 seconds and then stays at 300, where doubling would give
        // 480. A success sets the next attempt to infinity, and a failure after it begins at 30
        // again. Rounding removes the little time that passes before the value is read.
        var delays = ((bool[])[false, false, false, false, false, false, true, false]).Select(succeeds =>
        {
            _game.Await(retry.RunAsync(() => Task.FromResult(succeeds)));
            return MathF.Round(retry.NextAttemptAt - Time.RealNow);
        });

        Assert.Equal([30f, 60f, 120f, 240f, 300f, 300f, float.PositiveInfinity, 30f], delays);
    }

    private long Score()
    {
        var gold = Kill("Wolf");
        _game.Await(Camp.UploadAndRefreshAsync());
        return gold;
    }

    /// <summary>
    /// Steps one second at a time for at most 20, enough to cross a midnight 12 seconds away, then
    /// gives the view another second to settle. A timeout is not reported here; Get has to find the
    /// view.
    /// </summary>
    private T PassUntil<T>() where T : class
    {
        for (var seconds = 0; seconds < 20 && Scene.Find<T>() is null; seconds++)
            _game.Pass(seconds: 1);
        _game.Pass(seconds: 1);
        return _game.Get<T>();
    }

    /// <summary>
    /// Needs the selection popup open and exactly one midnight passed, as the key must be one week
    /// on. Escape is held for a second before the tap and must not close the popup, or Join would
    /// be gone.
    /// </summary>
    private void JoinBlue()
    {
        _game.Pass(seconds: 1);
        Controls.Press(Key.Escape); // there is no way round the choice
        _game.Pass(seconds: 1);
        Controls.Release(Key.Escape);
        _game.Tap("Blue/Join");
        _game.Pass(seconds: 1);
        Assert.Equal((_season + CampCombatSeason.WeekSeconds, "blue", new()), (Camp.SeasonKey, _game.StoredMember()!.CampKey, Camp.Totals));
        Assert.Equal((1f, false), (TimeScale.Current, CampCombatFeature.BlocksAutomaticPopups));
    }
}
