using Velmoor.Game.Save;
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

    /// <summary>Another device takes the account, and this one sends its player to the start screen.</summary>
    /// <param name="changes">What is played there, by path within the account.</param>
    public static void LoseAccount(this GameHost game, params IEnumerable<(string Path, object? Value)> changes)
    {
        game.Expect("Firebase write failed"); // of what changes here before the news has come
        var account = HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}");
        game.Await(account.UpdateAsync(changes.Append(("Session/Current/SessionId", "another")).ToDictionary()));
        game.RunUntil(() => SessionGuard.IsAwaitingRemoteKickResume && Starting.OffersStart, what: "The takeover");
        game.Run(0.5f);
    }

    /// <summary>The player taps Start, and gets the account as the other device has left it.</summary>
    public static void TakeAccountBack(this GameHost game) => game.PressStart().Step();
}
