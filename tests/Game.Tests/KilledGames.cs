using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests;

/// <summary>
/// Shows what a kill would leave, at every moment at once: the data folder is copied whenever the database has stored
/// something, and a game is started on each copy.
/// </summary>
internal static class KilledGames
{
    private const float SecondsToSettle = 2f;

    /// <param name="prepare">Plays up to the moment before. What it changes is stored.</param>
    /// <param name="act">What must not be left half done.</param>
    /// <param name="look">Runs in each restarted game, once the hero stands in the area.</param>
    /// <param name="begin">Runs at the start of every game, for a switch that must be on.</param>
    /// <returns>What the restarted games found, in the order of the kills: first before the act, last after it.</returns>
    public static List<T> During<T>(int missionID, Action<GameHost> prepare, Action<GameHost> act, Func<GameHost, T> look, Action? begin = null)
    {
        var folders = Directory.CreateTempSubdirectory("velmoor");
        try
        {
            var kills = new List<(string Folder, DateTime Utc)>();
            string account;
            using (var game = Start(missionID, Path.Combine(folders.FullName, "live"), new GameOptions().StartUtc, begin))
            {
                account = SaveHandler.UserGuid;
                prepare(game);
                game.Await(SaveHandler.FlushPendingWritesAsync());
                Kill();
                HostedServices.Host.Faults.TookEffect = request =>
                {
                    if (request.Method != HttpMethod.Get)
                        Kill();
                };
                act(game);
                game.Run(SecondsToSettle);
                HostedServices.Host.Faults.TookEffect = null;

                void Kill() => kills.Add((Copy(game.Options.DataFolder!, folders.CreateSubdirectory($"{kills.Count}")), game.Clock.GetUtcNow().UtcDateTime));
            }

            return kills.ConvertAll(kill =>
            {
                using var game = Start(missionID, kill.Folder, kill.Utc.AddSeconds(5), begin);
                Assert.Equal(account, SaveHandler.UserGuid);
                return look(game);
            });
        }
        finally
        {
            folders.Delete(recursive: true);
        }
    }

    private static GameHost Start(int missionID, string folder, DateTime? utc, Action? begin) => MissionScene.Play(missionID, new GameOptions
    {
        DataFolder = folder,
        StartUtc = utc,
        Begin = game =>
        {
            var server = game.Own(new EmbeddedServer(game.Clock, folder));
            server.Publish(OperatorNodes.ExperimentRegistry, "null"); // variants follow the account's id, which is random
            HostedServices.Connect(new ServiceSettings(), server: server);
            begin?.Invoke();
        },
    });

    /// <summary>A data folder as a kill would leave it.</summary>
    public static string Copy(string folder, DirectoryInfo target)
    {
        foreach (var file in Directory.GetFiles(folder).Where(file => !file.EndsWith("-shm", StringComparison.Ordinal)))
            File.Copy(file, Path.Combine(target.FullName, Path.GetFileName(file)));
        foreach (var inner in Directory.GetDirectories(folder))
            Copy(inner, target.CreateSubdirectory(Path.GetFileName(inner)));
        return target.FullName;
    }
}
