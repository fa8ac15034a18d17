using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Hud;
using Velmoor.Game.Mail;

namespace Velmoor.Game.Tests.EndlessDungeon;

/// <summary>A lone player plays on while the season ends.</summary>
public sealed class SeasonEndTests : IDisposable
{
    private readonly GameHost _game = MissionScene.Play(20, new GameOptions { StartUtc = new(2026, 11, 18, 23, 59, 20, DateTimeKind.Utc) });

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_prize_comes_by_itself_and_an_open_board_begins_anew()
    {
        _game.Await(Dungeon.SubmitAsync(runLevel: 12));
        EndlessDungeonFeature.OpenLeaderboard();
        _game.Run(1f);
        var board = _game.Get<LeaderboardView>();
        Assert.Single(board.PanelRoot.FindAllInChildren<RankPanel>());

        Line.IsOffline = true;
        _game.Pass(seconds: 50);
        Assert.Equal("-", board.YourRankPanel.ScoreText.Text);

        Line.IsOffline = false;
        _game.Pass(seconds: 80);
        Assert.Empty(board.PanelRoot.FindAllInChildren<RankPanel>());
        Assert.Contains(_game.Await(GiftSystemManager.LoadInboxEntriesAsync(true, true)), mail => mail.MailData?.RewardRank == 1);
    }

    [Fact]
    public void A_chest_points_to_itself_until_the_season_takes_it()
    {
        var dot = MenuButtonsManager.Instance!.MapButton.Object.Find<FirstClearNotification>()!.RedDot;
        Assert.False(dot.Active);

        EndlessDungeonFeature.UpdateCheckpointForClearedRunLevel(7);
        EndlessDungeonFeature.OpenEndlessDungeonEntrance();
        _game.Run(2f);
        var chest = Scene.FindAll<EndlessDungeonPriceChest>()[0];
        Assert.Equal((true, "Claim"), (dot.Active, chest.FloorText.Text));

        _game.Pass(seconds: 50);
        Assert.Equal((false, "Floor 5"), (dot.Active, chest.FloorText.Text));
    }
}
