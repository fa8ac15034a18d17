using System.Net;
using Velmoor.Services.Embedded;

namespace Velmoor.Desktop;

/// <summary>Lets games on this machine share accounts and leaderboards. It needs no game and no window of its own.</summary>
internal static class OpenDatabase
{
    /// <returns>The exit code, when it can't open. Otherwise it stays until it is killed, which loses nothing.</returns>
    public static int Run(int port, string dataFolder)
    {
        try
        {
            using var server = new EmbeddedServer(TimeProvider.System, dataFolder, Console.WriteLine);
            using var door = new LoopbackServer(server.Connect(TimeProvider.System), port, Console.Error.WriteLine);
            Console.WriteLine($"Open to games on this machine: ./play --database {door.Address}");
            Thread.Sleep(Timeout.Infinite);
            return 0;
        }
        catch (Exception fault) when (fault is HttpListenerException or IOException)
        {
            Console.Error.WriteLine($"The database can't be opened on port {port}: {fault.Message}");
            return 1;
        }
    }
}
