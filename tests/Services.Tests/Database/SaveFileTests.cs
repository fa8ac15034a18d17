using Velmoor.Services.Database;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests.Database;

/// <summary>The file on the player's disk, under games that run in real time.</summary>
public sealed class SaveFileTests
{
    [Fact]
    public async Task Two_games_on_one_file_lose_nothing()
    {
        using var folder = new TemporaryFolder();
        using var one = new EmbeddedStore(folder.File("services.db"));
        using var other = new EmbeddedStore(folder.File("services.db"));

        await Task.WhenAll(((EmbeddedStore[])[one, other]).Select(store => Task.Run(async () =>
        {
            var account = KilledProcess.Open(store);
            for (var i = 0; i < 200; i++)
            {
                await account.Child("Gold").SetValueAsync(ServerValue.Increment(1));
                await account.Child("Visits").TransactAsync(now => Transaction.Commit((now.Value as long? ?? 0) + 1));
            }
        })));

        Assert.Equal("""{"Gold":400,"Visits":400}""", (await KilledProcess.Open(one).ReadAsync()).RawJson);
    }

    [Theory]
    [InlineData(3)]
    [InlineData(25, Explicit = true)] // two hundred kills take a while: for changes to the store
    public async Task Killed_games_lose_nothing_that_was_confirmed(int killsEach)
    {
        const int games = 8;
        await Task.WhenAll(Enumerable.Range(0, games).Select(game => Task.Run(async () =>
        {
            using var folder = new TemporaryFolder();
            var file = folder.File("services.db");
            var confirmed = 0;
            for (var kill = 0; kill < killsEach; kill++)
            {
                var last = await KilledProcess.RunAsync(file, confirmations: 1 + (game + kill * 7) % 20);
                Assert.True(last > confirmed, $"{last} after {confirmed}");
                confirmed = last;
            }

            using var store = new EmbeddedStore(file, damage => Assert.Fail(damage));
            var account = await KilledProcess.Open(store).ReadAsync();
            var stored = (long)account.Child("Last").Value!;
            Assert.InRange(stored, confirmed, confirmed + 1); // the last write may have arrived unheard
            for (var i = 1; i <= stored; i++)
                Assert.Equal($$"""{"Bag":[{{i}},{{i}}],"Level":{{i}},"Name":"record {{i}}"}""", account.Child($"Records/{i}").RawJson);
        })));
    }
}
