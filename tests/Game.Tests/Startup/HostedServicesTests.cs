/*
 * Runs the hosted services directly, without the start screen, to pin down what the saves rely on.
 * These are that unawaited writes survive the end of a game, that a write outlives a broken line,
 * and that one device hears of another's change. The tests sign in first, since the save path is
 * built from the current account's id, and let the game's steps carry the tasks forward.
 */
using Velmoor.Game.Startup;
using Velmoor.Services.Database;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Startup;

/// <summary>The services as the account and its saves use them.</summary>
public class HostedServicesTests
{
    [Fact]
    public void A_guest_finds_every_record_again_in_the_next_game()
    {
        var folder = Directory.CreateTempSubdirectory("velmoor");
        using (var game = new GameHost(new GameOptions { DataFolder = folder.FullName }))
        {
            game.Await(HostedServices.Accounts.SignInAsGuestAsync());
            var save = Save();
            // None of these writes is awaited, so disposing the game must not lose them, and they
            // must apply in order: level 3, then 4. The empty list isn't stored, which leaves just
            // {"Level":4} for the next game.
            save.Child("HeroSaves/101").SetRawJsonAsync("""{"Level":3,"EquippedUniqueKeys":[]}""").Forget();
            save.Child("HeroSaves/101/Level").SetValueAsync(4).Forget();
            save.UpdateAsync(new Dictionary<string, object?>
            {
                ["CurrencySaves/Gold"] = new { Amount = 40 },
                ["MissionSaves/old"] = null,
            }).Forget();
        }

        using (var game = new GameHost(new GameOptions { DataFolder = folder.FullName }))
        {
            // There is no sign-in here. The path needs a current account, so the guest has to be
            // restored from the data folder.
            var heroes = game.Await(Save().Child("HeroSaves").ReadAsync());
            var hero = Assert.Single(heroes.Children);
            Assert.Equal(("101", """{"Level":4}"""), (hero.Key, hero.RawJson));
        }

        folder.Delete(recursive: true);
    }

    [Fact]
    public void A_change_waits_for_the_network_and_the_game_goes_on()
    {
        using var game = new GameHost();
        game.Await(HostedServices.Accounts.SignInAsGuestAsync());
        var gold = Save().Child("CurrencySaves/Gold");

        HostedServices.Host.Faults.IsOffline = true;
        var write = gold.SetRawJsonAsync("""{"Amount":40}""");
        // The time limit ends only the waiting. The write itself stays pending, and the same task
        // completes below once the line is back.
        Assert.Throws<TimeoutException>(() => game.Await(write.Within(20f, "save gold")));

        HostedServices.Host.Faults.IsOffline = false;
        game.Await(write);
        Assert.Equal(40L, game.Await(gold.Child("Amount").ReadAsync()).Value);
    }

    [Fact]
    public void The_first_device_hears_at_once_that_a_second_one_took_the_account()
    {
        using var server = new EmbeddedServer(TimeProvider.System);
        using var game = new GameHost(Devices.On(server));
        var account = game.Await(HostedServices.Accounts.SignUpAsync("mira@mill.example", "blue door"));
        var session = HostedServices.Database.Root().Child($"users/{account.Id}/Session/Current/SessionId");
        game.Await(session.SetValueAsync("phone"));
        var heard = new List<object?>();
        // The listener passes values on through the main thread's queue, so they reach the list
        // only when this game steps. It first hears the value already stored, which is why "phone"
        // comes before "desk".
        using var watch = session.Listen(now => MainThreadQueue.Post(() => heard.Add(now.Value)));

        Devices.PlayOnAnother(() =>
        {
            using var game = new GameHost(Devices.On(server));
            var account = game.Await(HostedServices.Accounts.SignInAsync("mira@mill.example", "blue door"));
            game.Await(HostedServices.Database.Root().Child($"users/{account.Id}/Session/Current/SessionId").SetValueAsync("desk"));
        });
        // A single step must be enough to deliver the news, without any polling interval.
        game.Step();

        Assert.Equal(["phone", "desk"], heard);
    }

    private static DatabaseReference Save() => HostedServices.Database.Root().Child($"users/{HostedServices.Accounts.Current!.Id}");
}
