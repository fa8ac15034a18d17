using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Startup;

/// <summary>Several games that meet on one server, as a player's phone and desktop do.</summary>
internal static class Devices
{
    public static GameOptions On(EmbeddedServer server) => new() { Begin = _ => HostedServices.Connect(new ServiceSettings(), server: server) };

    /// <summary>
    /// Runs another device's game on a thread of its own. The game of this thread stands still meanwhile: it would
    /// outrun the other one by minutes, and lose its line to the server.
    /// </summary>
    public static void PlayOnAnother(Action play)
    {
        Exception? failure = null;
        var device = new Thread(() => failure = Record.Exception(play));
        device.Start();
        device.Join();
        Assert.Null(failure);
    }
}
