/*
 * Tests the tool that clones the signed-in player's whole account from the live database to the
 * test one. The first test puts two embedded servers behind local HTTP doors and steps one game in
 * real time until each task ends, because requests travel over real sockets. It then compares the
 * raw JSON under the same user node on both sides. The second test runs against the game's own
 * store, where the clone has to refuse. Each test instance works in its own temporary folder,
 * deleted on disposal.
 */
using System.Net;
using System.Net.Sockets;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Accounts;
using Velmoor.Server;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Startup;

public sealed class AccountToolsTests : IDisposable
{
    /// <summary>
    /// The smallest account these tests clone: a player, a party whose leader is hero 2, and that
    /// hero's save. Taking out HeroSaves is enough to make the clone refuse it.
    /// </summary>
    private const string Account = """
        { "PlayerSave": { "Player": { "playerName": "Mira" } }, "PartySave": { "PartySave": { "LeaderHeroID": 2 } }, "HeroSaves": { "2": { "ID": 2 } } }
        """;

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact(Explicit = true)] // it opens two ports and runs in real time
    public void A_whole_account_replaces_its_copy_in_the_test_database_and_a_broken_one_does_not()
    {
        var (livePort, testPort) = (FreePort(), FreePort());
        var liveFolder = _folder.CreateSubdirectory("live").FullName;
        using var live = new EmbeddedServer(TimeProvider.System, liveFolder);
        using var liveDoor = new LoopbackServer(live.Connect(TimeProvider.System), livePort);
        var settings = new ServiceSettings { DatabaseUrl = liveDoor.Address.AbsoluteUri, TestDatabaseUrl = $"http://127.0.0.1:{testPort}/" };
        using var game = new GameHost(new GameOptions { Begin = _ => HostedServices.Connect(settings, TimeProvider.System) });
        Finish(HostedServices.Accounts.SignInAsGuestAsync());
        var node = $"users/{HostedServices.Accounts.Current!.Id}";

        // A copy of the store knows the sign-in, as two databases of one project do.
        using var test = new EmbeddedServer(TimeProvider.System, KilledGames.Copy(liveFolder, _folder.CreateSubdirectory("test")));
        using var testDoor = new LoopbackServer(test.Connect(TimeProvider.System), testPort);
        // The old mail exists only on the test side, so the equality below also proves that the
        // clone replaces the node and does not merge into it.
        test.Publish(node, """{ "MailSaves": { "old": { "KEY": "old" } } }""");
        live.Publish(node, Account);
        Finish(AccountTools.CloneUserAccountFromLiveToTest());
        var original = Read(settings.DatabaseUrl);
        Assert.Contains("Mira", original);
        Assert.Equal(original, Read(settings.TestDatabaseUrl));

        // Publishing null removes the node, which leaves a party leader without a hero. The clone
        // must then cancel before it touches the target, so the earlier copy is still there in
        // full.
        live.Publish($"{node}/HeroSaves", "null");
        game.Expect("Clone cancelled");
        Finish(AccountTools.CloneUserAccountFromLiveToTest());
        Assert.Equal(original, Read(settings.TestDatabaseUrl));

        string Read(string database)
        {
            var read = HostedServices.Database.Root(database).Child(node).ReadAsync();
            Finish(read);
            return read.GetAwaiter().GetResult().RawJson;
        }

        void Finish(Task task)
        {
            // Steps the game again and again for up to 60 real seconds, since the answers come
            // from servers outside the game's clock. Only then does Await take the finished task.
            Assert.True(SpinWait.SpinUntil(() => StepTowards(task), TimeSpan.FromSeconds(60)));
            game.Await(task);
        }

        bool StepTowards(Task task)
        {
            game.Step(0f);
            return task.IsCompleted;
        }
    }

    [Fact]
    public void Nothing_is_cloned_inside_the_game_where_clearing_the_target_would_delete_the_source()
    {
        var settings = new ServiceSettings { TestDatabaseUrl = "https://test.example/" };
        using var game = new GameHost(new GameOptions { Begin = _ => HostedServices.Connect(settings) });
        var account = HostedServices.Database.Root().Child($"users/{game.Await(HostedServices.Accounts.SignInAsGuestAsync()).Id}");
        game.Await(account.SetRawJsonAsync(Account));
        game.Expect("the same store");
        game.Await(AccountTools.CloneUserAccountFromLiveToTest());
        Assert.True(game.Await(account.ReadAsync()).Exists);
    }

    /// <summary>
    /// Port 0 lets the system choose a free port. The listener is closed on return, so that a
    /// LoopbackServer can bind the number.
    /// </summary>
    private static int FreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }
}
