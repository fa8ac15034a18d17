using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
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
        _mira.Do(game =>
        {
            UIController.PopupUI(Template.Named("SettingView"), UILayers.Screens);
            game.Run(0.5f);
            game.Press("DeleteAccount");
            game.RunUntil(() => game.WantsToQuit);
        });

        foreach (var place in (string[])["leaderboards", $"campCombat/seasons/{_ben.Ask(_ => Camp.SeasonKey)}"])
            Assert.DoesNotContain("Mira", _ben.Ask(game => game.Await(HostedServices.Database.Root().Child(place).ReadAsync()).RawJson));
        PassMidnight(_ben);
        Assert.Equal([ranksOfBen, ranksOfBen], _ben.Ask(ReadMailedRanks));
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
