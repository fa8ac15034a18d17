using Velmoor.Engine.Json;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Bench;

internal static class Leaderboards
{
    [Measurement("leaderboard")]
    private static void Run()
    {
        using var server = new EmbeddedServer(TimeProvider.System);
        var rows = Enumerable.Range(1, 99_999).Select(i =>
        {
            var entry = new LeaderboardEntry { PlayerGuid = $"p{i}", PlayerName = "Rival", EndlessRunLevel = 2 + i % 97, CompletedAtUnix = 1_800_000_000 + i };
            LeaderboardRankingUtility.BackfillEntry(entry);
            return $"\"{entry.PlayerGuid}\":{JsonFormat.Records.Write(entry)}";
        });
        server.Publish("leaderboards/b/s/entries", "{" + string.Join(',', rows) + "}");
        using var game = new GameHost(new GameOptions { Begin = _ => HostedServices.Connect(new ServiceSettings(), server: server) });
        var repository = new FirebaseRealtimeLeaderboardRepository();

        // The last entry comes as a player's does: that is when the database notices how long the board is.
        var player = game.Await(HostedServices.Accounts.SignUpAsync("mira@mill.example", "blue door"));
        var run = new LeaderboardSubmission
        {
            PlayerGuid = player.Id,
            PlayerName = "Mira",
            BoardId = "b",
            SeasonId = "s",
            EndlessRunLevel = 9,
            CompletedAtUnix = 1_900_000_000,
        };
        game.Await(repository.SubmitAsync(run));

        Meter.Print("the top 50 of 100,000", ReadTop, rounds: 20);

        void ReadTop() => game.Await(repository.GetTopAsync(new LeaderboardQuery("b", "s", 50)));
    }
}
