using Velmoor.Engine.Assets;
using Velmoor.Engine.Hosting;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Server;

/// <summary>Lets games on this machine share accounts and leaderboards, and publishes what its operator writes.</summary>
internal static class OpenDatabase
{
    private static readonly TimeSpan LookInterval = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan SavingTime = TimeSpan.FromSeconds(0.3);

    /// <summary>Stays open until it is told to stop, or killed, which loses nothing either.</summary>
    /// <returns>The exit code.</returns>
    public static async Task<int> RunAsync(int port, string dataFolder, CancellationToken stop)
    {
        try
        {
            Console.WriteLine($"Version {App.Version}"); // as the first screen of a game from the same source
            using var server = new EmbeddedServer(TimeProvider.System, dataFolder, Console.WriteLine, nodes: new Dictionary<string, string>());
            var published = await PublishChangesAsync(server, null, stop);
            var folder = $"{(server.HasPlayers ? "The players' accounts lie" : "A new database, without players, began")} in {Path.GetFullPath(dataFolder)}";
            using var door = new LoopbackServer(server.Connect(TimeProvider.System), port, Console.Error.WriteLine);
            Console.WriteLine(folder);
            Console.WriteLine($"Open to games on this machine that start with --database {door.Address}");
            while (true)
            {
                await TimeProvider.System.Delay(LookInterval, stop);
                published = await PublishChangesAsync(server, published, stop);
            }
        }
        catch (IOException fault)
        {
            Console.Error.WriteLine($"The database can't be opened on port {port}: {fault.Message}");
            return 1;
        }
        catch (OperationCanceledException)
        {
            return 0;
        }
    }

    /// <summary>Publishes the operator's file when it has changed. With a mistake in it, all stays as it was.</summary>
    /// <returns>The text of the file, which was looked at.</returns>
    private static async Task<string> PublishChangesAsync(EmbeddedServer server, string? lookedAt, CancellationToken stop)
    {
        string text;
        do
        {
            text = ReadNodes();
            if (text == lookedAt)
                return text;
            await TimeProvider.System.Delay(SavingTime);
        }
        while (text != ReadNodes()); // an editor is just saving it

        using var game = new GameHost(new GameOptions { FailsOnErrors = false }); // the check reads tables and terms
        var mistakes = OperatorNodesCheck.FindMistakes(text);
        mistakes.ForEach(Console.Error.WriteLine);
        if (mistakes.Count > 0)
            Console.WriteLine("Nothing was published");
        while (mistakes.Count == 0 && !TryPublish(server, OperatorNodes.Read(text), isAnswerDue: lookedAt is not null))
            await TimeProvider.System.Delay(LookInterval, stop);
        return text;
    }

    /// <returns>False when the disk is full, which the database tells by itself.</returns>
    private static bool TryPublish(EmbeddedServer server, IReadOnlyDictionary<string, string> nodes, bool isAnswerDue)
    {
        try
        {
            var changed = server.Publish(nodes);
            if (changed.Count > 0 || isAnswerDue) // whoever has mended a mistake wants to know; after a restart there is nothing new
                Console.WriteLine($"Published: {(changed.Count > 0 ? string.Join(", ", changed) : "nothing new")}");
            return true;
        }
        catch (IOException)
        {
            return false;
        }
    }

    private static string ReadNodes()
    {
        try
        {
            return File.ReadAllText(Path.Combine(Content.Root, OperatorNodesCheck.File));
        }
        catch (Exception moment) when (moment is IOException or UnauthorizedAccessException)
        {
            return ""; // which is a mistake that is told
        }
    }
}
