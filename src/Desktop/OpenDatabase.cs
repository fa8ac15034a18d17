using Velmoor.Engine.Assets;
using Velmoor.Engine.Hosting;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Services.Embedded;

namespace Velmoor.Desktop;

/// <summary>Lets games on this machine share accounts and leaderboards, and publishes what its operator writes. It needs no window.</summary>
internal static class OpenDatabase
{
    private static readonly TimeSpan LookInterval = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan SavingTime = TimeSpan.FromSeconds(0.3);

    /// <returns>The exit code, when it can't open. Otherwise it stays until it is killed, which loses nothing.</returns>
    public static int Run(int port, string dataFolder)
    {
        try
        {
            using var server = new EmbeddedServer(TimeProvider.System, dataFolder, Console.WriteLine, nodes: new Dictionary<string, string>());
            var published = PublishChanges(server, null);
            using var door = new LoopbackServer(server.Connect(TimeProvider.System), port, Console.Error.WriteLine);
            Console.WriteLine($"Open to games on this machine that start with --database {door.Address}");
            while (true)
            {
                Thread.Sleep(LookInterval);
                published = PublishChanges(server, published);
            }
        }
        catch (IOException fault)
        {
            Console.Error.WriteLine($"The database can't be opened on port {port}: {fault.Message}");
            return 1;
        }
    }

    /// <summary>Publishes the operator's file when it has changed. With a mistake in it, all stays as it was.</summary>
    /// <returns>The text of the file, which was looked at.</returns>
    private static string PublishChanges(EmbeddedServer server, string? lookedAt)
    {
        string text;
        do
        {
            text = ReadNodes();
            if (text == lookedAt)
                return text;
            Thread.Sleep(SavingTime);
        }
        while (text != ReadNodes()); // an editor is just saving it

        using var game = new GameHost(new GameOptions { FailsOnErrors = false }); // the check reads tables and terms
        var mistakes = OperatorNodesCheck.FindMistakes(text);
        mistakes.ForEach(Console.Error.WriteLine);
        if (mistakes.Count > 0)
            Console.WriteLine("Nothing was published");
        else
            Publish(server, OperatorNodes.Read(text));
        return text;
    }

    private static void Publish(EmbeddedServer server, IReadOnlyDictionary<string, string> nodes)
    {
        try
        {
            if (server.Publish(nodes) is { Count: > 0 } changed) // after a restart there is nothing new
                Console.WriteLine($"Published: {string.Join(", ", changed)}");
        }
        catch (IOException disk)
        {
            Console.WriteLine($"Nothing was published. Make room on the disk, and start the database again. {disk.Message}");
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
