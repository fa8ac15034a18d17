using System.Text.Json.Nodes;
using Velmoor.Engine.Json;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Tests.CampCombat;
using Velmoor.Game.Tests.EndlessDungeon;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;
using static Velmoor.Game.Tests.CampCombat.Contest;

namespace Velmoor.Game.Tests.Startup;

/// <summary>Mira leads the season's board and her camp, and both end at the next midnight. Ben comes after her.</summary>
public sealed class PublicPlacesTests : IDisposable
{
    private const string Rookies = LeaderboardConstants.EndlessDungeonRookieBoardId;

    private readonly ServerClock _time = new() { Now = new(2027, 4, 18, 12, 0, 0, DateTimeKind.Utc) };
    private readonly EmbeddedServer _server;
    private readonly Device _mira = new();
    private readonly Device _ben = new();

    public PublicPlacesTests()
    {
        _server = new EmbeddedServer(_time);
        Play(_mira, runLevel: 20, kills: 2);
        Play(_ben, runLevel: 10, kills: 1);
    }

    public void Dispose()
    {
        _mira.Dispose();
        _ben.Dispose();
        _server.Dispose();
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)] // her places are part of the result by then
    public void A_deleted_player_leaves_no_name_behind_and_takes_nobodys_place(bool isSeasonOver, long ranksOfBen)
    {
        if (isSeasonOver)
            PassMidnight(_mira);
        _mira.Do(Delete);

        foreach (var place in (string[])["leaderboards", $"campCombat/seasons/{_ben.Ask(_ => Camp.SeasonKey)}"])
            Assert.DoesNotContain("Mira", _ben.Ask(game => game.Await(HostedServices.Database.Root().Child(place).ReadAsync()).RawJson));
        PassMidnight(_ben);
        Assert.Equal([ranksOfBen, ranksOfBen], _ben.Ask(ReadMailedRanks));
    }

    /// <remarks>The save has moved to a login after the first of them, whose places are the old id's.</remarks>
    [Fact]
    public void Who_has_played_for_three_years_can_leave_on_a_slow_line()
    {
        var (id, thisWeek, nodes) = (_mira.Ask(_ => SaveHandler.UserGuid), _mira.Ask(_ => Camp.SeasonKey), new Dictionary<string, string>());
        for (var week = 1; week <= 156; week++)
        {
            var season = thisWeek - week * CampCombatSeason.WeekSeconds;
            nodes[$"users/{id}/CampCombatMembership/{season}"] = """{"CampKey":"red","Revision":1,"Sequence":1,"Score":9}""";
            if (week < 100)
                nodes[$"campCombat/seasons/{season}/entries/red/{id}"] = $$"""{"PlayerGuid":"{{id}}","PlayerName":"Mira","HeroId":2,"Score":9}""";
        }

        var months = Enumerable.Range(1, 36).Select(month => $"{new DateTime(2027, 3, 19).AddMonths(-month):yyyy-MM}-d19:v1").ToList();
        foreach (var season in months)
        {
            var entry = new LeaderboardEntry { PlayerGuid = id, PlayerName = "Mira", BoardId = Rookies, SeasonId = season, EndlessRunLevel = 9, CompletedAtUnix = 1790000000 };
            LeaderboardRankingUtility.BackfillEntry(entry);
            nodes[$"leaderboards/{Rookies}/{season}/entries/{id}"] = JsonFormat.Records.Write(entry);
        }

        _server.Publish(nodes);
        _mira.Do(game =>
        {
            months.ForEach(season => EndlessDungeonProgressSaveData.GetSeasonSave(season).SetHighestClearedRunLevel(8));
            game.Run(1f);
            Line.Delay = TimeSpan.FromSeconds(0.5);
            Delete(game);
        });

        foreach (var places in ((int[])[0, 1, 50, 99]).Select(week => $"campCombat/seasons/{thisWeek - week * CampCombatSeason.WeekSeconds}").Append("leaderboards"))
            Assert.DoesNotContain("Mira", _ben.Ask(game => game.Await(HostedServices.Database.Root().Child(places).ReadAsync()).RawJson));
    }

    [Theory]
    [InlineData("leaderboards")]
    [InlineData("campCombat")]
    public void Who_stays_because_the_line_broke_after_leaving_a_list_keeps_the_save_and_takes_the_places_again(string list)
    {
        _mira.Do(game =>
        {
            game.Expect("Failed to delete account");
            Line.TookEffect = request => Line.IsOffline |= request.Method == HttpMethod.Patch && request.Content!.ReadAsStringAsync().Result.Contains(list);
            PressDelete(game);
            game.Run(60f);
            Line.TookEffect = null;
            Line.IsOffline = false;
            game.Run(90f);
            Assert.True(game.Await(SaveHandler.AccountRootExistsAsync()));
        });

        var players = new[] { _mira, _ben }.Select(player => player.Ask(_ => SaveHandler.UserGuid)).ToList();
        Assert.Equal(players, _ben.Ask(ReadBoard));
        Assert.Equal(players, _ben.Ask(ReadCamp));
    }

    [Fact]
    public void A_save_that_moves_after_its_prize_leaves_the_place_by_which_others_are_paid()
    {
        PassMidnight(_mira);
        _mira.Do(MoveToLogin);

        PassMidnight(_ben);

        Assert.Equal([2L, 2L], _ben.Ask(ReadMailedRanks));
    }

    [Fact]
    public void A_save_that_moves_to_a_login_takes_its_places_along()
    {
        _mira.Do(MoveToLogin);
        _mira.Do(game => game.Pass(seconds: 40));

        var players = new[] { _mira, _ben }.Select(player => player.Ask(_ => SaveHandler.UserGuid)).ToList();
        Assert.Equal(players, _ben.Ask(ReadBoard));
        Assert.Equal(players, _ben.Ask(ReadCamp));
        PassMidnight(_mira);
        PassMidnight(_ben);
        Assert.Equal([1L, 1L], _mira.Ask(ReadMailedRanks));
        Assert.Equal([2L, 2L], _ben.Ask(ReadMailedRanks));
    }

    [Fact]
    public void Places_that_an_older_version_has_left_behind_are_cleared_and_given_back()
    {
        _mira.Do(game =>
        {
            AccountSessionManager.SuspendWrites();
            game.Await(SaveHandler.DeleteAccount());
        });
        var ben = _ben.Ask(_ => SaveHandler.UserGuid);
        _ben.Do(game =>
        {
            EndlessDungeonFeature.OpenLeaderboard();
            CampLeaderboardView.Show(Camp);
            game.Run(2f);
        });
        Assert.Equal([ben], _ben.Ask(ReadBoard));
        Assert.Equal([ben], _ben.Ask(ReadCamp));

        _server.Publish($"leaderboards/endless_dungeon:rookie/2027-03-d19:v1/entries/{ben}", "null"); // it went with the old id
        _ben.Start(_server, _time.Now);
        _ben.Do(game => game.RunUntil(() => MissionScene.IsPlaying, what: "The start"));
        _ben.Do(game => game.Pass(seconds: 5));
        Assert.Equal([ben], _ben.Ask(ReadBoard));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // by a stranger, who has paid nobody
    public void Whatever_strangers_write_both_players_get_their_prizes(bool isCalledSettled)
    {
        const string season = "2027-03-d19:v1";
        var (mira, ben, week) = (_mira.Ask(_ => SaveHandler.UserGuid), _ben.Ask(_ => SaveHandler.UserGuid), _mira.Ask(_ => Camp.SeasonKey));
        using var port = Stranger.OpenPort(_server);
        using var odo = new Stranger(port.Address);
        var place = new LeaderboardEntry { PlayerGuid = odo.Id, PlayerName = "Odo", BoardId = Rookies, SeasonId = season, EndlessRunLevel = 2, CompletedAtUnix = 1800000000 };
        LeaderboardRankingUtility.BackfillEntry(place);
        var letter = JsonNode.Parse($$"""
            {"KEY":"{{KeyOf(mira)}}","Title":"MailBox/Leaderboard/Endless","Desc":"","RewardRank":999,"Type":3,"RewardItems":"Gems(50);SilverKey(2)",
             "RewardViewID":2,"CreatedAtUnix":1808092800,"ExpireAtUnix":1810684800,"Claimed":false}
            """)!;

        Assert.True(odo.Put($"users/{odo.Id}/PlayerSave", 1) && odo.Put($"leaderboards/{Rookies}/{season}/entries/{odo.Id}", JsonFormat.Records.ToNode(place)!));
        place.RankKey = place.RankKey.Replace(odo.Id, mira);
        Assert.False(odo.Put($"leaderboards/{Rookies}/{season}/entries/{odo.Id}", JsonFormat.Records.ToNode(place)!));
        Assert.False(odo.Put($"users/{mira}/MailSaves/{KeyOf(mira)}", letter)); // the season is not over
        Assert.False(odo.Put($"users/{odo.Id}/CampCombatMembership/{week}", JsonNode.Parse($$"""
            {"CampKey":"blue","Revision":1,"Sequence":0,"Score":0.5,"SwitchCount":0,"OperationId":"x","SeasonKey":{{week}} }
            """)!));
        FillAccount(odo);

        _time.Now = new(2027, 4, 19, 0, 0, 0, DateTimeKind.Utc);
        using var ida = new Stranger(port.Address);
        Assert.True(ida.Put($"users/{mira}/MailSaves/{KeyOf(mira)}", letter));
        if (isCalledSettled)
            Assert.True(ida.Put($"leaderboards/{Rookies}/settlements/{season}", JsonNode.Parse($$"""{"BoardId":"{{Rookies}}","SeasonId":"{{season}}"}""")!));
        PassMidnight(_mira);
        Assert.Equal(!isCalledSettled, _mira.Ask(game => game.Await(HostedServices.Database.Root().Child($"users/{ben}/MailSaves/{KeyOf(ben)}/KEY").ReadAsync()).Exists));
        PassMidnight(_ben);

        Assert.Equal([1L, 1L], _mira.Ask(ReadMailedRanks));
        Assert.Equal([2L, 2L], _ben.Ask(ReadMailedRanks));

        static string KeyOf(string player) => "leaderboard_endless_dungeon_rookie_2027-03-d19_v1_" + player;
    }

    /// <summary>Until there is no room for a letter.</summary>
    private static void FillAccount(Stranger stranger)
    {
        var written = 0;
        for (var length = 1_900_000; length > 20; length /= 2)
        {
            while (stranger.Put($"users/{stranger.Id}/Junk/{written}", new JsonArray([.. new string('x', length).Chunk(60_000).Select(text => (JsonNode)new string(text))])))
                written++;
        }
    }

    private static void PressDelete(GameHost game)
    {
        UIController.PopupUI(Template.Named("SettingView"), UILayers.Screens);
        game.Run(0.5f);
        game.Press("DeleteAccount");
    }

    private static void Delete(GameHost game)
    {
        PressDelete(game);
        game.RunUntil(() => game.WantsToQuit, withinSeconds: 60f, what: "The end");
    }

    private static void MoveToLogin(GameHost game)
    {
        var login = game.Await(HostedServices.Host.VisitAsync(accounts => accounts.SignUpAsync("mira@mill.example", "blue door")));
        Assert.True(game.Await(SaveHandler.CloneSaveDataToNewUID(login)));
    }

    private static IEnumerable<string> ReadBoard(GameHost game) =>
        game.Await(Dungeon.Board.GetTopEntriesAsync(50))!.Select(entry => entry.PlayerGuid).ToList();

    private static IEnumerable<string> ReadCamp(GameHost game) =>
        game.Await(Camp.Repository.GetTopAsync(Camp.SeasonKey, "red")).ConvertAll(entry => entry.PlayerGuid);

    /// <summary>For the week and for the season.</summary>
    private static List<long> ReadMailedRanks(GameHost game)
    {
        var mails = game.Await(HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}/MailSaves").ReadAsync());
        return [.. mails.Children.Select(mail => mail.Child("RewardRank").Value).OfType<long>().Where(rank => rank > 0)];
    }

    private void Play(Device device, int runLevel, int kills)
    {
        device.Start(_server, _time.Now);
        device.Do(game =>
        {
            game.RunUntil(() => MissionScene.IsPlaying, what: "The start");
            PlayerSaveData.GetPlayerSaveData()!.SetName(device == _mira ? "Mira" : "Ben");
            for (var i = 0; i < kills; i++)
                Kill("Wolf");
            game.Await(Dungeon.SubmitAsync(runLevel));
            game.Pass(seconds: 5);
        });
    }

    /// <summary>A new start, at which the player sees the result and joins a camp.</summary>
    private void PassMidnight(Device device)
    {
        _time.Now = new(2027, 4, 19, 12, 0, 0, DateTimeKind.Utc);
        device.Start(_server, _time.Now);
        device.Do(game =>
        {
            game.RunUntil(() => Scene.Find<CampCombatResultPopup>() is not null, what: "The result");
            game.Get<CampCombatResultPopup>().Dismiss();
            game.RunUntil(() => Scene.Find<CampCombatSelectionPopup>() is { WaitingForResult: false }, what: "The choice");
            Camp.SelectFromProp("red");
            game.RunUntil(() => MissionScene.IsPlaying, what: "The start");
            game.Pass(seconds: 10);
        });
    }
}
