/*
 * Tests the endless dungeon's leaderboard, from sending runs and ranking them to settling a season
 * and mailing its prizes, mostly with simulated devices on one embedded server. Start boots a
 * device's game at the server's time, Do and Ask run code inside that game, and Finish steps
 * frames until a task has ended. The server's clock and a device's clock are separate: Sleep moves
 * both, while some tests move one alone. Line's switches are set inside Do, because they hold for
 * that device's connection only. Results are read back with ReadMailedRanks from the database or
 * with ReadPrizes from the mailbox.
 */
using System.Text.Json.Nodes;
using Velmoor.Engine.Json;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Tests.CampCombat;
using Velmoor.Game.Tests.Shop;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.EndlessDungeon;

/// <summary>Games on one database, each on its own thread.</summary>
public sealed class BoardTests : IDisposable
{
    /// <summary>
    /// The season id in these paths belongs to the start time of _time; moving that time without
    /// these constants would leave the tests looking at another board.
    /// </summary>
    private const string Entries = "leaderboards/endless_dungeon:rookie/2026-10-d19:v1/entries/";
    private const string Settlement = "leaderboards/endless_dungeon:rookie/settlements/2026-10-d19:v1";

    /// <summary>
    /// Noon on the season's last day. Twelve hours more end it, so one day leads into the next
    /// season, 40 days into the one after that, and 62 days one further.
    /// </summary>
    private readonly ServerClock _time = new() { Now = new(2026, 11, 18, 12, 0, 0, DateTimeKind.Utc) };
    private readonly EmbeddedServer _server;
    private readonly List<Device> _devices = [];

    public BoardTests() => _server = new EmbeddedServer(_time);

    public void Dispose()
    {
        // Devices go first, since their games still talk to the server while they are being
        // closed.
        _devices.ForEach(device => device.Dispose());
        _server.Dispose();
    }

    [Fact]
    public void Six_games_keep_their_best_runs_and_get_one_mail_each_when_the_season_ends()
    {
        // ToList matters: enumerating the query again would start five new devices.
        var players = Enumerable.Range(0, 5).Select(_ => Start(new Device())).ToList();
        foreach (var (i, player) in players.Index())
        {
            // Two players are offline, the third sends but gets no answers, and the other two are
            // connected. Their runs of 20 down to 16 arrive at once, late or unconfirmed, and must
            // all end in the same ranking.
            player.Do(game =>
            {
                (Line.IsOffline, Line.LosesAnswers) = (i < 2, i == 2);
                Finish(game, Dungeon.SubmitAsync(runLevel: 20 - i));
            });
        }

        Start(players[0]); // killed with its run unsent
        // A run that ends at level 20 has cleared 19. Scores on the board are likewise one below
        // runLevel.
        Assert.Equal(19, players[0].Ask(_ => EndlessDungeonFeature.GetHighestClearedRunLevel()));
        // With the line back, a worse run is sent. It must not replace the best one, and the runs
        // held back offline have to be on the board afterwards.
        foreach (var player in players)
        {
            player.Do(game =>
            {
                (Line.IsOffline, Line.LosesAnswers) = (false, false);
                Finish(game, Dungeon.SubmitAsync(runLevel: 3));
            });
        }

        // This device's clock is 31 days ahead and names a later season, yet its run belongs on
        // the running board: the server's time decides.
        var early = Start(new Device(), ahead: TimeSpan.FromDays(31));
        early.Do(game => game.Await(SaveHandler.FlushPendingWritesAsync())); // who has no save counts as gone
        early.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 15)));
        players.Add(early);
        Assert.Equal("2026-12-d19:v1", early.Ask(_ => LeaderboardConstants.GetCurrentSeasonId()));
        // The sixth player fits the same formula: its run of 15 scores 14, which is 19 - 5.
        var ranking = players.Select((player, i) => (player.Ask(_ => SaveHandler.UserGuid), 19 - i)).ToList();
        Assert.All(players, player => Assert.Equal(ranking, player.Ask(ReadRanking)));
        Assert.All(players, player => Assert.Empty(player.Ask(ReadMailedRanks)));

        _time.Now += TimeSpan.FromDays(1);
        players[4].Do(game =>
        {
            var haveLeft = false;
            (Line.Delay, Line.TookEffect) = (TimeSpan.FromSeconds(1), request => haveLeft |= request.RequestUri!.AbsolutePath == "/.json");
            game.Step(86_400f);
            game.Run(0.2f);
            // Not awaited, because the game is to be killed in the middle of this work.
            Dungeon.Board.EnsurePreviousSeasonSettledAsync().Forget();
            game.RunUntil(() => haveLeft, what: "The mails");
        });
        Assert.False(early.Ask(game => game.Await(HostedServices.Database.Root().Child(Settlement).ReadAsync()).Exists));
        Start(players[4]); // killed before it could tell that the season is settled
        // Player 4 was restarted at the server's new time and needs only a moment; the others
        // still stand a day behind and jump there in one frame.
        players.ForEach(player => player.Do(game => game.Step(player == players[4] ? 0.1f : 86_400f)));
        // Lets the games meet the new season at the same time, each perhaps trying to settle the
        // old one. The board has to be empty for them, and the check below shows that nobody got
        // two letters.
        DoAtOnce(players, game => Assert.Empty(ReadRanking(game)));

        foreach (var (i, player) in players.Index())
            Assert.Equal([i + 1L], player.Ask(ReadMailedRanks));
        Assert.True(early.Ask(game => game.Await(HostedServices.Database.Root().Child(Settlement).ReadAsync()).Exists));
    }

    [Fact]
    public void A_rival_who_has_gone_holds_up_nobodys_prize()
    {
        // The rival has an entry but no save under users, and so counts as gone.
        _server.Publish(Entries + "rival", """{"EndlessRunLevel":19}""");
        var player = Start(new Device());
        player.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 12)));
        Sleep(player, days: 20);
        player.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 12)));
        Sleep(player, days: 20);

        player.Do(game => Finish(game, Dungeon.Board.CatchUpAsync()));

        // In the first season the rival's 19 beats the player's 11, which gives rank 2; in the
        // second the player is alone.
        Assert.Equal([2L, 1L], player.Ask(ReadMailedRanks));
        Assert.True(player.Ask(game => game.Await(HostedServices.Database.Root().Child(Settlement).ReadAsync()).Exists));
    }

    [Fact]
    public void A_guest_whose_save_comes_and_goes_holds_up_nobodys_prize()
    {
        _server.Publish(Entries + "guest", """{"EndlessRunLevel":19,"PlayerName":"Odo"}""");
        var player = Start(new Device());
        player.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 12)));
        player.Do(_ => Line.TookEffect = request =>
        {
            // The save appears just after the game's request for it was served: the guest looks
            // gone at first and is there when his entry is to be removed.
            if (request.RequestUri!.AbsolutePath.StartsWith("/users/guest/PlayerSave", StringComparison.Ordinal))
                _server.Publish("users/guest/PlayerSave", "1"); // so the removal of his place is refused
        });

        Sleep(player, days: 1);
        player.Do(game => Finish(game, Dungeon.Board.EnsurePreviousSeasonSettledAsync()));

        // The guest keeps his place, so the player stays second and is paid nevertheless.
        Assert.Equal([2L], player.Ask(ReadMailedRanks));
    }

    [Fact]
    public void A_better_run_that_arrives_after_the_season_earns_the_better_prize()
    {
        var (ann, ben) = (Start(new Device()), Start(new Device()));
        ben.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 10)));
        ann.Do(game =>
        {
            Finish(game, Dungeon.SubmitAsync(runLevel: 5));
            // The run of 5 is on the board by now; the run of 30 stays on the device until after
            // the season has been settled.
            Line.IsOffline = true;
            Finish(game, Dungeon.SubmitAsync(runLevel: 30));
        });
        Sleep(ben, days: 1);
        ben.Do(game => Finish(game, Dungeon.Board.EnsurePreviousSeasonSettledAsync()));

        Start(ann).Do(game => Finish(game, Dungeon.Board.CatchUpAsync()));

        // Ben's settling put ann second. Her late run brings her to rank 1, and there is one
        // letter instead of two, since a letter's key depends only on board, season and player.
        Assert.Equal([1L], ann.Ask(ReadMailedRanks));
    }

    [Fact]
    public void A_board_that_is_too_much_for_one_answer_ranks_and_pays_its_last()
    {
        const int rivals = 505;
        var gear = JsonNode.Parse($"[{string.Join(',', Enumerable.Repeat("1", 1000))}]")!; // so much of one entry is read at a time
        var nodes = new Dictionary<string, string>();
        for (var i = 0; i < rivals; i++)
        {
            // The rivals score 20 to 26, well above the player's 11, so the player is last with
            // rank 506.
            var rival = new LeaderboardEntry { PlayerGuid = $"rival{i}", PlayerName = "Odo", EndlessRunLevel = 20 + i % 7, CompletedAtUnix = i };
            // Has to run before the entry is turned into JSON, or what it fills in would be
            // missing on the server.
            LeaderboardRankingUtility.BackfillEntry(rival);
            var entry = JsonFormat.Records.ToNode(rival)!;
            // A copy for each entry, because a JsonNode can have only one parent. The level
            // published with it gives the rival a save, without which he would count as gone.
            entry["Gear"] = gear.DeepClone();
            (nodes[Entries + rival.PlayerGuid], nodes[$"users/{rival.PlayerGuid}/PlayerSave/Player/Level"]) = (entry.ToJsonString(), "3");
        }

        _server.Publish(nodes);
        var player = Start(new Device());
        player.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 12)));

        Assert.Equal(rivals + 1, player.Ask(game => game.Await(Dungeon.Board.GetCurrentPlayerEntryAsync())?.Rank));
        Sleep(player, days: 1);
        player.Do(game => Finish(game, Dungeon.Board.EnsurePreviousSeasonSettledAsync()));
        Assert.Equal([rivals + 1L], player.Ask(ReadMailedRanks));
        // Rivals and player alike have been awarded: 505 + 1.
        Assert.Equal(rivals + 1L, player.Ask(game => game.Await(HostedServices.Database.Root().Child(Settlement + "/AwardedPlayerCount").ReadAsync()).Value));
    }

    /// <remarks>Ben is second. What the letter gives to its rank is right, unless another field follows.</remarks>
    [Theory]
    [InlineData(2, "")]
    [InlineData(999, "")]
    [InlineData(0, "")]
    [InlineData(2, ""","Title":"MailBox/Leaderboard/Send me your password" """)]
    [InlineData(2, ""","RewardItems":"Gems(1)" """)]
    [InlineData(2, ""","CreatedAtUnix":1,"ExpireAtUnix":1795046500""")] // soon after the season's end
    public void A_strangers_letter_takes_no_prize_and_says_nothing(int rank, string others)
    {
        var (ann, ben) = (Start(new Device()), Start(new Device()));
        ann.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 13)));
        ben.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 12)));
        // The letter lies there while the season is still running, so it must not be listed yet,
        // whatever rank it names.
        WriteLetter(ben, rank, others);
        Assert.Empty(ben.Ask(ReadPrizes));

        Sleep(ben, days: 1);
        ben.Do(game => Finish(game, Dungeon.Board.EnsurePreviousSeasonSettledAsync()));

        var prize = Assert.Single(ben.Ask(ReadPrizes));
        // Title and reward are those of rank 2 in all the cases, also where the letter named
        // another rank or brought its own fields.
        Assert.Equal((2, "MailBox/Leaderboard/Endless", "GetRawItem(Badge_top2:1);Gems(240);MagicKey(4)"), (prize.RewardRank, prize.Title, prize.RewardItems));
        // 1795046400 is the end of the season in Unix seconds. The prize has to last more than 29
        // days from then, which an expiry of 1795046500 taken from the letter would not.
        Assert.True(prize.ExpireAtUnix > 1795046400 + 29 * 86_400);
        ben.Do(_ => EndlessDungeonProgressSaveData.SetPaid("2026-10-d19:v1", false));
        Assert.Empty(ben.Ask(ReadPrizes)); // until the own game has looked after the rank
    }

    [Theory]
    [InlineData(false, "1")] // in an older game, which lists every letter
    [InlineData(true, "")]
    public void A_letter_that_was_claimed_before_the_season_ended_was_no_prize(bool isClaimedAfterwards, string ranksToClaim)
    {
        var player = Start(new Device());
        player.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 12)));
        var key = WriteLetter(player, rank: 2);
        // The moment of the claim decides. Claimed before the end, the letter was no prize, and
        // rank 1 is still to be had; claimed afterwards, it counts as taken, and nothing is left
        // to claim.
        if (!isClaimedAfterwards)
            player.Do(_ => GiftClaimSaveData.MarkMailClaimed(key));
        Sleep(player, days: 1);
        if (isClaimedAfterwards)
            player.Do(_ => GiftClaimSaveData.MarkMailClaimed(key));

        player.Do(game => Finish(game, Dungeon.Board.EnsurePreviousSeasonSettledAsync()));

        Assert.Equal(ranksToClaim, string.Join(' ', player.Ask(ReadPrizes).Select(prize => prize.RewardRank)));
    }

    [Theory]
    [InlineData(true, 2500)]
    [InlineData(true, 150)]
    [InlineData(true, 1)] // but the letter says 2
    [InlineData(false, 2500)]
    public void Among_2500_players_a_returning_game_makes_few_requests_for_its_prize(bool hasLetter, int place)
    {
        const int players = 2500;
        var player = Start(new Device());
        player.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 12)));
        // The season is already recorded as settled, so the game has to find its own place and
        // prize without paying the others.
        var nodes = new Dictionary<string, string> { [Settlement] = """{"BoardId":"endless_dungeon:rookie"}""" };
        for (var i = 1; i < players; i++)
        {
            // Rivals 1 to place - 1 score 20 and the rest 5, around the player's 11. With place
            // 150, 149 are ahead; with 1, nobody is.
            var rival = new LeaderboardEntry { PlayerGuid = $"rival{i}", PlayerName = "Odo", EndlessRunLevel = i < place ? 20 : 5, CompletedAtUnix = 1793000000 + i };
            LeaderboardRankingUtility.BackfillEntry(rival);
            nodes[Entries + rival.PlayerGuid] = JsonFormat.Records.Write(rival);
            nodes[$"users/{rival.PlayerGuid}/MailSaves/{KeyOf(rival.PlayerGuid)}/KEY"] = "1";
        }

        nodes["leaderboards/endless_dungeon:rookie/2026-10-d19:v1/meta/rankKeyBackfillComplete"] = "true";
        _server.Publish(nodes);
        // For place 1 the letter says 2, so the game can't simply believe it.
        if (hasLetter)
            WriteLetter(player, Math.Max(place, 2));

        var requests = new List<string>();
        player.Do(_ => Line.TookEffect = request => requests.Add($"{request.Method} {request.RequestUri!.AbsolutePath}"));
        Sleep(player, days: 1);
        player.Do(game => Finish(game, Dungeon.Board.EnsurePreviousSeasonSettledAsync()));
        // Only requests for the board and for mails count; the rest of the game's traffic has
        // nothing to do with the number of players.
        requests.RemoveAll(path => !path.Contains("/leaderboards/") && !path.Contains("/MailSaves"));

        Assert.Equal([place], player.Ask(ReadMailedRanks));
        // The limit is the same for 2500 players at any place, so reading the board page by page
        // or each rival's mail would break it. On failure the requests are listed.
        Assert.True(requests.Count <= 10, string.Join('\n', requests));
    }

    [Fact]
    public void Who_was_left_out_of_a_season_that_is_settled_only_in_name_pays_the_others()
    {
        var (ann, ben) = (Start(new Device()), Start(new Device()));
        ann.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 13)));
        ben.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 12)));
        // The record says settled, but no letter was written. Ben has to notice this through his
        // own missing prize and then pay ann too.
        _server.Publish(Settlement, """{"BoardId":"endless_dungeon:rookie","SeasonId":"2026-10-d19:v1"}""");

        Sleep(ben, days: 1);
        ben.Do(game => Finish(game, Dungeon.Board.EnsurePreviousSeasonSettledAsync()));

        Assert.Equal([1L], ann.Ask(ReadMailedRanks));
    }

    [Fact]
    public void A_player_gets_the_prize_of_a_season_that_somebody_has_only_called_settled()
    {
        var player = Start(new Device());
        player.Do(game => Finish(game, Dungeon.SubmitAsync(runLevel: 12)));
        // The same false record with a single player: it must not stop the game from paying
        // itself.
        _server.Publish(Settlement, """{"BoardId":"endless_dungeon:rookie","SeasonId":"2026-10-d19:v1"}""");

        Sleep(player, days: 1);
        player.Do(game => Finish(game, Dungeon.Board.EnsurePreviousSeasonSettledAsync()));

        Assert.Equal([1L], player.Ask(ReadMailedRanks));
    }

    [Fact]
    public void A_season_that_begins_while_the_last_is_paid_will_be_paid_too()
    {
        var player = Start(new Device());
        PlayAndSleep(days: 1);
        player.Do(game =>
        {
            // The delay keeps the payment under way while the checkpoint of the new season is
            // written. When the payment then marks its season as paid, the mark must not cover the
            // new one.
            Line.Delay = TimeSpan.FromSeconds(1);
            var payment = Dungeon.Board.EnsurePreviousSeasonSettledAsync();
            game.Run(0.1f);
            EndlessDungeonFeature.UpdateCheckpointForClearedRunLevel(3);
            Finish(game, payment);
            Line.Delay = TimeSpan.Zero;
        });
        PlayAndSleep(days: 62); // so that it isn't the last season, which is always looked at

        player.Do(game => Finish(game, Dungeon.Board.CatchUpAsync()));

        // One letter for each of the two seasons, the player being alone on both boards.
        Assert.Equal([1L, 1L], player.Ask(ReadMailedRanks));

        void PlayAndSleep(int days)
        {
            player.Do(game =>
            {
                EndlessDungeonFeature.UpdateCheckpointForClearedRunLevel(11);
                Finish(game, Dungeon.SubmitAsync(runLevel: 12));
            });
            Sleep(player, days);
        }
    }

    [Fact]
    public void A_season_that_an_older_game_has_only_marked_as_paid_is_paid()
    {
        var player = Start(new Device());
        player.Do(game =>
        {
            EndlessDungeonFeature.UpdateCheckpointForClearedRunLevel(11);
            Finish(game, Dungeon.SubmitAsync(runLevel: 12));
            // Writes still waiting could otherwise overwrite the flag that is published next.
            game.Await(SaveHandler.FlushPendingWritesAsync());
        });
        _server.Publish($"users/{player.Ask(_ => SaveHandler.UserGuid)}/EndlessDungeonProgress/EndlessDungeon/IsSettled", "true");

        _time.Now += TimeSpan.FromDays(62); // so that it isn't the last season, which is always looked at
        // A restart instead of Sleep, so that the game reads its save again and finds the changed
        // flag.
        player.Start(_server, _time.Now);
        player.Do(game => game.RunUntil(() => GameManager.HasCompletedSaveLoad, what: "The start"));
        player.Do(game => Finish(game, Dungeon.Board.CatchUpAsync()));

        Assert.Equal([1L], player.Ask(ReadMailedRanks));
    }

    [Fact]
    public void A_run_whose_season_has_ended_offline_is_sent_once_and_counts_there()
    {
        var timesSent = 0;
        var player = Start(new Device());
        player.Do(game =>
        {
            var ownEntry = $"/entries/{SaveHandler.UserGuid}.json";
            Line.IsOffline = true;
            Finish(game, Dungeon.SubmitAsync(runLevel: 12));
            // Both clocks pass the end of the season while the line is down, so the run can only
            // arrive late.
            _time.Now += TimeSpan.FromDays(1);
            game.Step(86_400f);
            Line.IsOffline = false;
            // Counts only writes to the player's own entry that reach the server. A retry and the
            // explicit sending below might both deliver the run; together they may do it once.
            Line.TookEffect = request => timesSent += request.Method == HttpMethod.Put && request.RequestUri!.AbsolutePath.EndsWith(ownEntry) ? 1 : 0;
            game.Pass(seconds: 30); // what was tried offline arrives, or is given up
            Finish(game, Dungeon.Board.SubmitUnsentRunAsync());
        });

        Assert.Equal([1L], player.Ask(ReadMailedRanks));
        Assert.Equal(1, timesSent);
    }

    [Fact]
    public void A_run_that_waited_for_the_line_over_two_seasons_is_paid()
    {
        var player = Start(new Device());
        player.Do(game =>
        {
            Line.IsOffline = true;
            Finish(game, Dungeon.SubmitAsync(runLevel: 12));
        });

        // Long enough to skip the whole next season, so the run belongs to one that is no longer
        // the previous season when the game comes back.
        _time.Now += TimeSpan.FromDays(40);
        player.Start(_server, _time.Now);
        player.Do(game => game.RunUntil(() => GameManager.HasCompletedSaveLoad, what: "The start"));
        player.Do(game => Finish(game, Dungeon.Board.CatchUpAsync()));

        Assert.Equal([1L], player.Ask(ReadMailedRanks));
    }

    [Fact]
    public void A_game_whose_clock_is_a_month_behind_plays_on_the_running_board()
    {
        Start(new Device(), ahead: TimeSpan.FromDays(-31)).Do(game =>
        {
            Finish(game, Dungeon.SubmitAsync(runLevel: 5));

            // The device's own clock names the season before, but the entry lies under the
            // server's running season.
            Assert.Equal("2026-09-d19:v1", LeaderboardConstants.GetCurrentSeasonId());
            Assert.True(game.Await(HostedServices.Database.Root().Child(Entries + SaveHandler.UserGuid).ReadAsync()).Exists);
        });
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // the answer still comes
    public void A_board_that_cannot_be_read_says_so_soon_and_shows_when_it_can(bool isAskedAgain)
    {
        _server.Publish(Entries + "rival", """{"EndlessRunLevel":9}""");

        Start(new Device()).Do(game =>
        {
            Line.IsOffline = true;
            EndlessDungeonFeature.OpenLeaderboard();
            var view = game.Get<LeaderboardView>();
            // Within nine seconds the view has to give up waiting and say so.
            game.Pass(seconds: 9);
            Assert.Equal("The board is out of reach.", view.StatusText.Text);

            Line.IsOffline = false;
            // In the other case nobody taps, and the board has to fill by itself once the line is
            // back.
            if (isAskedAgain)
                game.Tap("BoardScrollView/Retry");
            game.Pass(seconds: 10);
            // The message is gone and the one rival is shown.
            Assert.Equal(("", 1), (view.StatusText.Text, view.PanelRoot.FindAllInChildren<RankPanel>().Count));
            Assert.False(view.RetryButton.Object.Active);
        });
    }

    [Fact]
    public void Malformed_entries_harm_no_screen()
    {
        // The entries are a text instead of an object, wrong types in the fields, a number far
        // beyond an int, markup in a name, and a loadout full of nulls, unknown ids and values out
        // of range.
        _server.Publish(Entries + "text", "\"hello\"");
        _server.Publish(Entries + "broken", """{"EndlessRunLevel":9,"CompletedAtUnix":{"a":1},"LoadoutSnapshot":[1,2]}""");
        _server.Publish(Entries + "huge", """{"EndlessRunLevel":1e300}""");
        _server.Publish(Entries + "bare", """{"EndlessRunLevel":5,"PlayerName":"<size=900>Hi"}""");
        _server.Publish(Entries + "wild", """
            {"EndlessRunLevel":7,"PlayerName":"Leaderboard/Nothing","LoadoutSnapshot":{"HeroId":100,"BadgeItemId":77777,
             "EquippedSkills":[null,{"SkillId":200,"SlotIndex":99,"Level":-5},{"SkillId":-1}],
             "EquippedUniques":[{"EquipmentId":11,"EquipmentPosition":3,"Tier":99999,"Level":-3,"Affixes":[null,{"Key":"<b>"}]},
               null,{"EquipmentId":11,"EquipmentPosition":12},{"EquipmentId":99999,"EquipmentPosition":5}]}}
            """);

        // Only these two get a save, so they are the rows whose names are checked below.
        foreach (var player in (string[])["bare", "wild"])
            _server.Publish($"users/{player}/PlayerSave/Player/Level", "3");
        Start(new Device()).Do(game =>
        {
            EndlessDungeonFeature.OpenLeaderboard();
            game.Run(1f);
            var rows = game.Get<LeaderboardView>().PanelRoot.FindAllInChildren<RankPanel>();
            // Names appear letter for letter: one that looks like a translation key isn't
            // translated, and markup isn't applied. The level 7 entry stands above the level 5
            // one.
            Assert.Equal(["Leaderboard/Nothing", "<size=900>Hi"], rows.TakeLast(2).Select(row => row.NameText.Layout.Text));

            rows[^1].RowButton.OnClick.Invoke();
            // The row with the wild loadout is opened last, so the details that follow are his.
            rows[^2].RowButton.OnClick.Invoke();
            game.Run(0.5f);
            // Of his four pieces only the first has both a known id and a usable place; the null,
            // position 12 and id 99999 have to be left out, or Single fails.
            var worn = game.Get<LeaderboardPlayerDetailsView>().Worn.EquipmentSlots.Single(slot => slot.Card.UniqueEquipmentSaveData is not null);
            worn.Card.Card.OnClick.Invoke();
            game.Run(0.5f);
            Assert.Equal(11, game.Get<UniqueEquipmentCard_DetailView>().UniqueEquipmentSaveData!.ID);
        });
    }

    [Fact]
    public void A_player_below_the_top_sees_the_own_rank_under_a_new_name()
    {
        // The rivals score 100 to 151, so the player's 7 makes rank 53, outside the 50 rows shown.
        foreach (var i in Enumerable.Range(0, 52))
            _server.Publish(Entries + $"rival{i}", $$"""{"EndlessRunLevel":{{100 + i}}}""");

        Start(new Device()).Do(game =>
        {
            Finish(game, Dungeon.SubmitAsync(runLevel: 8));
            PlayerSaveData.GetPlayerSaveData()!.playerName = "Mira";
            Finish(game, EndlessDungeonFeature.SyncCurrentPlayerLeaderboardNameAsync());
            EndlessDungeonFeature.OpenLeaderboard();
            game.Run(1f);

            var view = game.Get<LeaderboardView>();
            Assert.Equal(50, view.PanelRoot.FindAllInChildren<RankPanel>().Count);
            Line.IsOffline = true;
            EndlessDungeonFeature.OpenLeaderboard(); // and keeps it while the board is read again
            Assert.Equal(("Mira", "7"), (view.YourRankPanel.NameText.Text, view.YourRankPanel.ScoreText.Text));
            Line.IsOffline = false;
            // A radius of 2 around rank 53 gives two above; nobody is below.
            Assert.Equal([51, 52, 53], game.Await(Dungeon.Board.GetEntriesAroundCurrentPlayerAsync(radius: 2))!.Select(entry => entry.Rank));
        });
    }

    [Theory]
    [InlineData(2, "d b")]
    [InlineData(4, "d b c a")]
    [InlineData(9, "d b c a")]
    public void The_index_gives_the_best_of_its_own_board(int limit, string expected)
    {
        // "d" leads with 30; "b" and "c" both have 8, and the earlier time puts "b" first; "a"
        // comes last. "e" has the highest level but lies on board "t", so it must not appear.
        foreach (var (place, level, time) in ((string, int, int)[])[("s/a", 3, 1), ("s/b", 8, 1), ("s/c", 8, 2), ("s/d", 30, 9), ("t/e", 99, 1)])
        {
            var entry = new LeaderboardEntry { PlayerGuid = place[2..], EndlessRunLevel = level, CompletedAtUnix = time };
            LeaderboardRankingUtility.BackfillEntry(entry);
            // Turns "s/a" into "s/entries/a"; the two characters cut off above leave "a" as the
            // player.
            _server.Publish("leaderboards/b/" + place.Replace("/", "/entries/"), JsonFormat.Records.Write(entry));
        }

        _server.Publish("leaderboards/b/s/meta/rankKeyBackfillComplete", "true");
        using var game = new GameHost(new GameOptions { Begin = _ => HostedServices.Connect(new ServiceSettings(), server: _server) });

        var top = game.Await(new FirebaseRealtimeLeaderboardRepository().GetTopAsync(new LeaderboardQuery("b", "s", limit)));

        Assert.Equal(expected, string.Join(' ', top.Select(entry => entry.PlayerGuid)));
    }

    /// <summary>
    /// Built from board, season and player, so whoever settles a season writes the same player's
    /// letter to the same place, and settling twice can't add a second one.
    /// </summary>
    private static string KeyOf(string player) => "leaderboard_endless_dungeon_rookie_2026-10-d19_v1_" + player;

    /// <summary>As somebody who settles the season at its end would write it.</summary>
    /// <param name="others">Fields that come twice, of which the last one counts.</param>
    private string WriteLetter(Device player, int rank, string others = "")
    {
        var (id, tiers) = player.Ask(_ => (SaveHandler.UserGuid, LeaderboardRewardTierData.GetRewardTiers("endless_dungeon:rookie")));
        // Falls back to the first tier when none matches the rank, so that letters with impossible
        // ranks can be written too. CreateMail still gets the rank as asked.
        var letter = (tiers.Find(tier => tier.MatchesRank(rank)) ?? tiers[0]).CreateMail(KeyOf(id), rank, nowUnix: 1795046400).ToNode().AsObject();
        // Lays the extra fields over the finished letter. Each value is cloned, as a node that has
        // a parent can't be put into another object.
        foreach (var (field, value) in JsonNode.Parse($$"""{"Type":3{{others}}}""")!.AsObject())
            letter[field] = value!.DeepClone();
        _server.Publish($"users/{id}/MailSaves/{KeyOf(id)}", letter.ToJsonString());
        return KeyOf(id);
    }

    /// <summary>What the mailbox lists.</summary>
    private static List<MailSaveData> ReadPrizes(GameHost game) =>
        [.. game.Await(GiftSystemManager.LoadInboxEntriesAsync(true, true)).Select(entry => entry.MailData).OfType<MailSaveData>().Where(mail => mail.RewardRank > 0)];

    private void Sleep(Device player, int days)
    {
        // The server moves first, so that the game wakes up in a world where the time has already
        // passed.
        _time.Now += TimeSpan.FromDays(days);
        player.Do(game => game.Sleep(TimeSpan.FromDays(days)));
    }

    /// <summary>
    /// Begin starts the deed on a device without waiting for it, and all are started before the
    /// first is waited for; otherwise the games would take turns.
    /// </summary>
    private static void DoAtOnce(List<Device> players, Action<GameHost> deed) => Task.WaitAll(players.ConvertAll(player => player.Begin(deed)));

    private static void Finish(GameHost game, Task work)
    {
        // At most 200 frames of half a second, or 100 seconds of game time. The final check fails
        // for work that is still running as well as for work that threw.
        for (var frame = 0; frame < 200 && !work.IsCompleted; frame++)
            game.Step(0.5f);
        Assert.True(work.IsCompletedSuccessfully);
    }

    private static List<(string, int)> ReadRanking(GameHost game)
    {
        game.Run(0.1f);
        return [.. game.Await(Dungeon.Board.GetTopEntriesAsync(50))!.Select(entry => (entry.PlayerGuid, entry.Score))];
    }

    private static List<long> ReadMailedRanks(GameHost game)
    {
        // Reads the database directly, so letters that the mailbox would hide are included. Only
        // keys with the leaderboard prefix count, and such a letter without a RewardRank makes the
        // cast throw.
        var mails = game.Await(HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}/MailSaves").ReadAsync());
        var prizes = mails.Children.Where(mail => mail.Key.StartsWith("leaderboard_", StringComparison.Ordinal));
        return [.. prizes.Select(mail => (long)mail.Child("RewardRank").Value!)];
    }

    private Device Start(Device device, TimeSpan ahead = default)
    {
        // A device may be started again to stand for a killed and reopened game; it is listed
        // once, so that it is disposed once.
        if (!_devices.Contains(device))
            _devices.Add(device);
        device.Start(_server, _time.Now + ahead);
        // With a shifted clock the wait ends as soon as the save is loaded; with the server's time
        // it goes on until a mission is being played.
        device.Do(game => game.RunUntil(() => ahead == default ? MissionScene.IsPlaying : GameManager.HasCompletedSaveLoad, what: "The start"));
        return device;
    }
}
