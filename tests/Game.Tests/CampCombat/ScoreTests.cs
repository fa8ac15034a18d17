/*
 * Follows one player's gold from the kill to the stored score, and the price of a change of camp
 * from the wallet to the server. Gold shows at once, waits in a journal and is sent about three
 * seconds later; a change costs 400 gems and resets the player's own score. The tests delay or cut
 * the line, lose its answers, write as another device would, or end the game and start it again on
 * the same data. What has to hold throughout is that gold counts once and a change is paid once.
 */
using Velmoor.Engine.Storage;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Rewards;
using Velmoor.Game.CampCombat.Scores;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Tests.Save;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;
using static Velmoor.Game.Tests.CampCombat.Contest;

namespace Velmoor.Game.Tests.CampCombat;

/// <summary>One player's week: gold, the ranking and a change of camp.</summary>
public class ScoreTests
{
    [Fact]
    public void Gold_moves_the_bar_at_the_kill_and_leaves_three_seconds_later_in_one_piece()
    {
        using var game = MissionScene.Play(20);
        var bar = game.Get<CampCombatMenuBar>().ScoreBar;
        // Without gold on either side the bar is split in the middle; gold on one side alone gives
        // it the full width.
        Assert.Equal(0.5f, bar.RedSide.AnchorMax.X);

        var gold = Kill("Wolf");
        Assert.Equal(($"{gold}", 1f), (bar.RedScore.Text, bar.RedSide.AnchorMax.X));
        game.Pass(seconds: 1);
        gold += Kill("Wolf");
        Assert.Equal(0, game.StoredTotals().Red);

        game.Pass(seconds: 3);
        // A sequence of 1 shows that both kills went out in a single submission, though they lie a
        // second apart.
        Assert.Equal((gold, 1, gold, gold), (game.StoredMember()!.Score, game.StoredMember()!.Sequence, game.StoredTotals().Red, Camp.Totals.Red));
    }

    [Fact]
    public void Gold_of_a_week_that_a_wrong_clock_has_shown_keeps_nobody_from_a_camp()
    {
        using var game = MissionScene.Play(20);
        // The entry lies five weeks ahead. After the sleep of one week it is still four weeks
        // ahead, so it can be neither sent nor counted as past, and must not hold up the choice.
        Camp.Journal.Scores.Add(new CampCombatPendingScore { SeasonKey = Camp.SeasonKey + 5 * CampCombatSeason.WeekSeconds, Delta = 7 });

        game.Clock.Sleep(TimeSpan.FromDays(7));
        game.Run(2f);

        Assert.True(game.Await(Camp.SelectCampAsync(CampCombatSeason.Blue)));
    }

    [Fact]
    public void The_result_of_a_week_from_before_the_rewards_promises_none()
    {
        using var game = MissionScene.Play(20);
        Assert.False(CampCombatSeasonRewards.Pays(Camp.SeasonKey));
        Kill("Wolf");
        game.Await(Camp.UploadAndRefreshAsync());

        // Ten days are longer than a week, so the season ends whatever weekday the game began on.
        game.Clock.Sleep(TimeSpan.FromDays(10));
        game.RunUntil(() => Scene.Find<CampCombatResultPopup>() is not null, withinSeconds: 10f);

        Assert.False(game.Get<CampCombatResultPopup>().Words.Object.Active);
    }

    [Fact]
    public void The_gold_of_a_boss_leaves_at_once()
    {
        using var game = MissionScene.Play(20);

        var gold = Kill("Gulp");
        game.Run(0.2f);

        Assert.Equal(gold, game.StoredTotals().Red);
    }

    [Fact]
    public void The_flags_of_the_quay_fly_level_until_one_camp_leads()
    {
        using var game = MissionScene.Play(190);
        Levels.Travel.GoTo(game, "LanternQuay");
        var top = HeightOf(CampCombatSeason.Red);
        Assert.Equal(top, HeightOf(CampCombatSeason.Blue));

        Kill("Wolf");

        // Only the trailing flag moves: the leader keeps the common height, and the other sinks by
        // more than 2.
        Assert.Equal(top, HeightOf(CampCombatSeason.Red));
        Assert.True(HeightOf(CampCombatSeason.Blue) < top - 2f);

        static float HeightOf(string camp) => Scene.FindAll<CampFlag>().First(flag => flag.Camp == camp).Cloth.Transform.LocalPosition.Y;
    }

    [Fact]
    public void Gold_that_arrives_after_its_timeout_counts_once_and_later_gold_is_kept()
    {
        using var game = MissionScene.Play(20);
        // The first upload starts about 3 seconds after the kill and takes 14 more, so it lands
        // near second 17, after the game has stopped waiting. The delay is lifted at second 4,
        // when that request is already on its way, and the 22 seconds that follow leave room for
        // the second kill's gold.
        Line.Delay = TimeSpan.FromSeconds(14);
        var gold = Kill("Wolf");
        game.Pass(seconds: 4);
        gold += Kill("Wolf");
        Line.Delay = TimeSpan.Zero;

        game.Pass(seconds: 22);

        Assert.Equal((gold, gold, gold, null), (game.StoredMember()!.Score, game.StoredTotals().Red, Camp.DisplayScore, Camp.Error));
    }

    [Theory]
    [InlineData(CampCombatTotals.Most)]
    [InlineData(long.MaxValue)] // from before there was a bound
    public void A_camp_that_somebody_has_filled_up_stops_no_start_and_no_kill_and_its_players_go_on_counting(long total)
    {
        using var server = new EmbeddedServer(new ServerClock { Now = Monday });
        var device = Devices.On(server) with { StartUtc = Monday };
        // The first game is played only to learn the season key and is closed before the total is
        // overwritten, so the second one starts with the full total.
        long season;
        using (MissionScene.Play(20, device))
            season = Camp.SeasonKey;
        server.Publish($"campCombat/seasons/{season}/totals", $$"""{"red":{{total}},"SeasonKey":{{season}}}""");

        using var game = MissionScene.Play(20, device);
        var gold = Kill("Wolf");
        game.Pass(seconds: 4);

        Assert.Equal((gold, total, null), (game.StoredMember()!.Score, Camp.Totals.Red, Camp.Error));
    }

    [Fact]
    public void What_another_device_has_stored_takes_the_place_of_gold_that_waits()
    {
        using var game = MissionScene.Play(20);
        Kill("Wolf");
        var elsewhere = new List<CampCombatPendingScore>();
        // Builds a submission from the same member, as a second device would, and sends it past
        // the game. The game's own upload then meets a member that has changed: its waiting gold
        // is dropped, and the score is 500, not 500 plus the kill.
        CampCombatScoreProjection.QueueGold(elsewhere, Camp.SeasonKey, Camp.Member!, gold: 500);
        game.Await(Camp.Repository.SubmitAsync(SaveHandler.UserGuid, elsewhere[0], "Mira", hero: 2));

        game.Pass(seconds: 4);

        Assert.StartsWith("Your account was updated elsewhere.", Camp.Error);
        Assert.Equal((500, 500), (Camp.DisplayScore, Camp.Totals.Red));
    }

    [Theory]
    [InlineData(0f)]
    [InlineData(1.5f)] // its three seconds are over while the save is being copied
    public void Gold_goes_on_counting_when_the_account_moves_to_a_login(float secondsSinceKill)
    {
        using var game = MissionScene.Play(20);
        var gold = Kill("Wolf");
        // The first gold is stored before the move and the second still waits, so the sum shows
        // both that the stored part is copied and that the waiting part follows, neither of them
        // twice.
        game.Pass(seconds: 4);
        gold += Kill("Wolf");
        game.Run(secondsSinceKill);

        Line.Delay = TimeSpan.FromSeconds(0.3);
        var login = game.Await(HostedServices.Host.VisitAsync(accounts => accounts.SignUpAsync("mira@mill.example", "blue door")));
        Assert.True(game.Await(SaveHandler.CloneSaveDataToNewUID(login)));
        // The waiting gold must still be in the journal on the device, since the move has not sent
        // it.
        Assert.Single(CampJournal.Load().Scores); // also for a game that is killed now
        Line.Delay = TimeSpan.Zero;
        game.Pass(seconds: 4);

        Assert.Equal((gold, gold, null), (game.StoredMember()!.Score, game.StoredTotals().Red, Camp.Error));
    }

    [Fact]
    public void Gold_goes_on_counting_when_the_database_comes_back_from_a_backup()
    {
        using var server = new EmbeddedServer(new ServerClock { Now = Monday });
        using var game = MissionScene.Play(20, Devices.On(server) with { StartUtc = Monday });
        var place = FirebaseCampCombatRepository.MemberPath(Camp.SeasonKey, SaveHandler.UserGuid);
        var backup = game.Await(FirebaseCampCombatRepository.Root.Child(place).ReadAsync()).RawJson;
        Kill("Wolf");
        game.Pass(seconds: 4);
        // Puts the member back to its state before the first kill, so that gold is lost from the
        // score. The game has to build on the older member it finds, which leaves only the second
        // kill's gold.
        server.Publish(place, backup);

        var gold = Kill("Wolf");
        game.Pass(seconds: 10);

        Assert.Equal((gold, gold, null), (game.StoredMember()!.Score, Camp.DisplayScore, Camp.Error));
    }

    [Fact]
    public void A_journal_that_cannot_be_read_is_kept_aside()
    {
        using var game = new GameHost();
        Preferences.SetText(CampJournal.Key, """{"Scores":[{"Delta":4""");

        // The text breaks off in the middle. Loading yields an empty journal instead of failing,
        // and the raw text is copied under the key with .bad added.
        Assert.Empty(CampJournal.Load().Scores);
        Assert.Equal("""{"Scores":[{"Delta":4""", Preferences.GetText(CampJournal.Key + ".bad"));
    }

    /// <summary>
    /// With 9 points c comes first. Both a and b have 5, so b, the greater id, takes rank 2 and a
    /// rank 3; equals do not share a rank. A bare number as a member and a score that is text are
    /// left out without spoiling the rest.
    /// </summary>
    [Fact]
    public void A_ranking_puts_the_greater_id_first_among_equals_and_skips_what_it_cannot_read() =>
        Assert.Equal(
            [("c", 1), ("b", 2), ("a", 3)],
            CampCombatJson.ParseRankingJson("""{"a":{"Score":5},"b":{"Score":5},"c":{"Score":9},"d":3,"e":{"Score":"much"}}""")
                .Select(entry => (entry.PlayerGuid, entry.Rank)));

    [Fact]
    public void The_ranking_shows_the_gold_of_this_moment_and_a_name_as_it_was_written()
    {
        using var game = MissionScene.Play(20);
        PlayerSaveData.GetPlayerSaveData()!.SetName("<size=200>Mira");
        // Half a second after the kill this gold has not been sent, so the row must take it from
        // the game and not from the stored ranking.
        var gold = Kill("Wolf");

        game.Tap("CampBar/Camps");
        game.Run(0.5f);

        var view = game.Get<CampLeaderboardView>();
        var row = Assert.Single(view.RedList.FindAllInChildren<CampRankPanel>());
        Assert.Equal(("1", "<size=200>Mira", "1"), (row.Medal.Rank.Text, row.PlayerName.Layout.Text, view.OwnRow.Medal.Rank.Text));
        Assert.EndsWith($" {gold}", row.Score.Text);
    }

    /// <summary>
    /// The price is 400: with 399 nothing changes, and with 400 only the gift of 7 is left. With
    /// 1000 the result is 1000 - 400 + 7 = 607, however late the change arrives.
    /// </summary>
    [Theory]
    [InlineData(399, 0, false)]
    [InlineData(400, 0, true)]
    [InlineData(1000, 14, true)] // it arrives after its timeout
    [InlineData(1000, 40, true)] // and after the question what has become of it
    public void A_change_of_camp_costs_once_and_leaves_the_gold_behind(int gems, int secondsOnTheWay, bool changes)
    {
        using var game = MissionScene.Play(20);
        Own(CurrencyType.Gem, gems);
        var gold = Kill("Wolf");
        game.Tap("CampBar/Camps");
        game.Run(0.5f);
        game.Tap("Change");
        game.Run(0.5f);

        // Something that was written just before holds up all that follows.
        Line.Delay = TimeSpan.FromSeconds(secondsOnTheWay);
        // Only this write is sent with the delay, but later requests wait behind it, so the change
        // itself arrives that much later.
        _ = FirebaseCampCombatRepository.Root.Child($"users/{SaveHandler.UserGuid}/Slow").SetValueAsync(1);
        Line.Delay = TimeSpan.Zero;
        game.Tap("Blue/Join");
        game.Step();
        CurrencySaveData.GetCurrencySave(CurrencyType.Gem).ChangeAmount(7); // a gift, while the database takes the price
        game.Pass(secondsOnTheWay + 2);
        // After a change to blue with 1000 gems, 607 are left, enough to pay again; the player
        // must still be blue and the wallet untouched.
        Camp.SelectFromProp("red"); // the same again, or a second change
        game.Await(SaveHandler.ReloadDataAsync<CurrencySaveData>());

        var expected = changes ? ("blue", 0, gems - 400 + 7) : ("red", gold, gems + 7);
        Assert.Equal(expected, (Camp.Member!.CampKey, Camp.DisplayScore, Wallet.Amount(CurrencyType.Gem)));
        // The player's own score starts anew, while the gold already won stays in red's total.
        Assert.Equal((Camp.Member, new CampCombatTotals(Red: gold)), (game.StoredMember(), game.StoredTotals()));
        Assert.Equal(changes, game.Get<CampLeaderboardView>().RedList.FindInChildren<CampRankPanel>() is null);
        Assert.Equal(changes, Scene.Find<CampCombatSelectionPopup>() is null);
    }

    [Fact]
    public void A_full_account_may_change_camp()
    {
        using var game = MissionScene.Play(20, new GameOptions { FailsOnErrors = false });
        Own(CurrencyType.Gem, 1000);
        // The gems must be stored before the account is filled up, because the price is taken from
        // the stored amount.
        game.Await(SaveHandler.FlushPendingWritesAsync());
        FullAccount.Overfill(game, "OnionRing", amount: 9);

        Camp.SelectFromProp("blue");
        game.Pass(seconds: 2);

        Assert.Equal(("blue", 600), (game.StoredMember()!.CampKey, Wallet.Amount(CurrencyType.Gem)));
    }

    [Fact]
    public void A_change_that_another_device_has_paid_is_not_charged_again()
    {
        using var game = MissionScene.Play(20);
        Own(CurrencyType.Gem, 1000);
        game.Await(SaveHandler.FlushPendingWritesAsync());
        // The change and its price go through the repository alone, so the game still believes in
        // red. The reload shows it 600 gems; asking for blue must then adopt the stored choice,
        // where a second charge would leave 200.
        game.Await(Camp.Repository.SelectAsync(Camp.SeasonKey, SaveHandler.UserGuid, Camp.Member, "blue", CampCombatMember.NewOperationId()));
        game.Await(SaveHandler.ReloadDataAsync<CurrencySaveData>()); // the account is taken back, but the contest fails to reconnect

        Camp.SelectFromProp("blue");
        game.Pass(seconds: 1);

        Assert.Equal(("blue", 600), (Camp.Member!.CampKey, Wallet.Amount(CurrencyType.Gem)));
    }

    [Fact]
    public void A_game_killed_at_any_moment_counts_its_gold_once_and_pays_for_a_change_once()
    {
        var gold = 0L;

        var found = KilledGames.During(
            missionID: 20,
            prepare: _ => Own(CurrencyType.Gem, 1000),
            act: game =>
            {
                gold = Kill("Wolf");
                game.Await(Camp.SelectCampAsync("blue"));
            },
            look: game =>
            {
                // Gives a restarted game time to send gold that was still in the journal when it
                // was killed.
                game.Pass(seconds: 4);
                return (game.StoredMember()!.CampKey, Wallet.Amount(CurrencyType.Gem), game.StoredTotals().Red, Camp.Error);
            });

        // Three states may turn up, in this order: nothing stored, the gold stored, and the gold
        // stored with the change paid. Blue with 1000 gems or red with 600 would mean that camp
        // and price had come apart, and a doubled total that the gold was sent twice.
        Assert.Equal([("red", 1000, 0, null), ("red", 1000, gold, null), ("blue", 600, gold, null)], found.Distinct());
    }

    [Fact]
    public void A_game_killed_after_a_change_that_it_had_given_up_on_has_paid_for_it()
    {
        var found = KilledGames.During(
            missionID: 20,
            prepare: _ => Own(CurrencyType.Gem, 1000),
            act: game =>
            {
                // The delay begins once the gem amount has been read, so the request slowed by 40
                // seconds is the change that follows. It is lifted two seconds later and does not
                // touch later requests.
                Line.TookEffect += DelayTheChange;
                Camp.SelectFromProp("blue");
                game.Pass(seconds: 2);
                Line.Delay = TimeSpan.Zero;
                Wallet.Add(CurrencyType.Gem, 7);
                game.Pass(seconds: 28);
                // After 30 seconds the game has given up waiting and still shows red, while the
                // save is held up. The next 15 seconds pass second 40, when the change takes
                // effect on the server after all.
                Assert.Equal(("red", false, true), (Camp.Member!.CampKey, Camp.Busy, SaveWatch.IsStalled));
                game.Pass(seconds: 15);
            },
            look: game => (game.StoredMember()!.CampKey, Wallet.Amount(CurrencyType.Gem)));

        Assert.Equal([("red", 1000), ("blue", 607)], found.Distinct());

        static void DelayTheChange(HttpRequestMessage request)
        {
            if (request.RequestUri!.AbsolutePath.Contains("Gem/amount", StringComparison.Ordinal)) // the last read before it
                Line.Delay = TimeSpan.FromSeconds(40);
        }
    }

    [Fact]
    public void A_change_whose_answer_is_lost_for_minutes_is_paid_for()
    {
        using var game = MissionScene.Play(20);
        Own(CurrencyType.Gem, 1000);
        // The server has carried out the change when the line goes, so the game cannot tell
        // whether it was paid. The 7 gems added meanwhile must survive: 1000 - 400 + 7 = 607.
        Line.TookEffect = request =>
        {
            if (request.Method == HttpMethod.Patch && request.RequestUri!.AbsolutePath == "/.json") // the change itself
                Line.IsOffline = Line.LosesAnswers = true;
        };
        Camp.SelectFromProp("blue");
        game.Pass(seconds: 30);
        Wallet.Add(CurrencyType.Gem, 7);
        game.Pass(seconds: 100);

        Line.IsOffline = Line.LosesAnswers = false;
        game.Pass(seconds: 20);
        game.Await(SaveHandler.ReloadDataAsync<CurrencySaveData>());

        Assert.Equal(("blue", 607), (game.StoredMember()!.CampKey, Wallet.Amount(CurrencyType.Gem)));
    }

    [Theory]
    [InlineData("CampCombatMembership")] // the line breaks between the reads
    [InlineData("Gem/amount")] // and just before the write
    public void A_player_who_quits_while_a_change_is_unanswered_keeps_the_play_since_and_pays_once(string lastAnswered)
    {
        var folder = Directory.CreateTempSubdirectory("velmoor");
        var device = new GameOptions { DataFolder = folder.FullName };
        using (var game = MissionScene.Play(20, device))
        {
            Own(CurrencyType.Gem, 1000);
            // Once a matching request has been served, the |= keeps the line down whatever
            // requests follow.
            Line.TookEffect = request => Line.IsOffline |= request.RequestUri!.AbsolutePath.Contains(lastAnswered, StringComparison.Ordinal);
            Camp.SelectFromProp("blue");
            game.Pass(seconds: 26);
            Own(CurrencyType.Gold, 12_345);
            Wallet.Add(CurrencyType.Gem, 7);
            // One step lets the game take note of the new gold and gems. The line is back before
            // the game closes, so quitting happens online.
            game.Step();
            (Line.TookEffect, Line.IsOffline) = (null, false);
        }

        using (MissionScene.Play(20, device))
            Assert.Equal(("blue", 607, 12_345), (Camp.Member!.CampKey, Wallet.Amount(CurrencyType.Gem), Wallet.Amount(CurrencyType.Gold)));
        folder.Delete(recursive: true);
    }

    [Fact]
    public void Gems_that_are_spent_while_a_change_is_unanswered_are_never_owed()
    {
        var folder = Directory.CreateTempSubdirectory("velmoor");
        var device = new GameOptions { DataFolder = folder.FullName };
        using (var game = MissionScene.Play(20, device))
        {
            Own(CurrencyType.Gem, 1000);
            Line.TookEffect = request =>
            {
                if (request.Method == HttpMethod.Patch && request.RequestUri!.AbsolutePath == "/.json") // the change itself
                    Line.IsOffline = Line.LosesAnswers = true;
            };
            Camp.SelectFromProp("blue");
            game.Pass(seconds: 26);
            // The game still counts 1000 gems and allows 900 to be spent, but the server has
            // already taken 400. Together that would be 300 too many, and the next start must show
            // 0 instead of a debt.
            Wallet.Take(CurrencyType.Gem, 900);
            game.Pass(seconds: 1);
            game.Expect("Pending writes have NOT been confirmed by the server.");
        }

        using (MissionScene.Play(20, device))
            Assert.Equal(("blue", 0), (Camp.Member!.CampKey, Wallet.Amount(CurrencyType.Gem)));
        folder.Delete(recursive: true);
    }

    [Fact]
    public void A_player_who_has_a_camp_plays_on_when_the_database_is_away_at_the_start()
    {
        using var game = MissionScene.Play(20);
        Line.IsOffline = true;

        // Runs the feature's start a second time in a game whose player already has a camp. With
        // the database away it has to end with null, and neither a popup nor stopped time may keep
        // the player from walking on.
        var start = CampCombatFeature.InitializeAsync(game.Get<CampCombatMenuBar>().Object);
        game.Pass(seconds: 13);

        Assert.Null(game.Await(start));
        Line.IsOffline = false;
        Levels.Travel.GoTo(game, "Area0");
        Assert.Equal((1f, false), (TimeScale.Current, UIController.HasOpenPopup()));
        game.Await(SaveHandler.FlushPendingWritesAsync());
    }
}
