using System.Net.NetworkInformation;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Server.Tests;

public sealed class RestartTests
{
    [Fact]
    public async Task Writes_wait_until_the_database_is_back()
    {
        using var server = new EmbeddedServer(TimeProvider.System);
        var door = new LoopbackServer(server.Connect(TimeProvider.System), port: 0);
        using var visitor = new ServiceHost(new ServiceSettings { DatabaseUrl = door.Address.AbsoluteUri }, TimeProvider.System);
        var guest = await visitor.Accounts.SignInAsGuestAsync();
        var gold = visitor.Database.Root().Child($"users/{guest.Id}/Gold");
        await gold.SetValueAsync(1);

        door.Dispose();
        Task[] writes = [gold.SetValueAsync(2), gold.SetValueAsync(3)];
        Assert.NotSame(writes[0], await Task.WhenAny(writes[0], Task.Delay(200, TestContext.Current.CancellationToken)));
        using var again = new LoopbackServer(server.Connect(TimeProvider.System), door.Address.Port);
        await Task.WhenAll(writes);

        Assert.Equal(3L, (await gold.ReadAsync()).Value);
    }

    [Theory]
    [InlineData("localhost", "127.0.0.1")]
    [InlineData("127.0.0.1", "localhost")]
    public async Task A_guest_is_the_same_by_either_name_of_this_machine(string first, string second)
    {
        using var server = new EmbeddedServer(TimeProvider.System);
        using var door = new LoopbackServer(server.Connect(TimeProvider.System), port: 0);
        var folder = Directory.CreateTempSubdirectory("velmoor");

        Assert.Equal(await EnterAsync(first), await EnterAsync(second));
        folder.Delete(recursive: true);

        async Task<string> EnterAsync(string name)
        {
            using var game = new ServiceHost(new ServiceSettings { DatabaseUrl = $"http://{name}:{door.Address.Port}" }, TimeProvider.System, folder.FullName);
            return (await game.Accounts.SignInAsGuestAsync()).Id;
        }
    }

    [Fact]
    public async Task A_game_takes_few_of_the_places_for_all_that_it_asks_and_follows()
    {
        using var server = new EmbeddedServer(TimeProvider.System);
        using var door = new LoopbackServer(server.Connect(TimeProvider.System), port: 0);
        using var game = new ServiceHost(new ServiceSettings { DatabaseUrl = door.Address.AbsoluteUri }, TimeProvider.System);
        var account = game.Database.Root().Child($"users/{(await game.Accounts.SignInAsGuestAsync()).Id}");
        var heard = new CountdownEvent(2);
        using var session = account.Child("Session").Listen(_ => heard.Signal());
        using var switches = game.Database.Root().Child("FeatureFlags").Listen(_ => heard.Signal());
        Assert.True(heard.Wait(TimeSpan.FromSeconds(20), TestContext.Current.CancellationToken));

        await Task.WhenAll(Enumerable.Range(0, 30).Select(kind => account.Child($"Records{kind}").ReadAsync()));

        Assert.True(SpinWait.SpinUntil(() => CountPlaces() is 3 or 4, TimeSpan.FromSeconds(20)), $"It takes {CountPlaces()}");

        int CountPlaces() => IPGlobalProperties.GetIPGlobalProperties().GetActiveTcpConnections()
            .Count(line => line.LocalEndPoint.Port == door.Address.Port && line.State == TcpState.Established);
    }
}
