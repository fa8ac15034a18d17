/*
 * Plays the game on accounts in an embedded database and checks which amounts survive restarts,
 * bad lines, ruined files, second devices, a move to a login and kills. Most tests get a loaded
 * game from Open or OpenShared, change records through SaveHandler, CurrencySaveData or Shop, and
 * let frames pass so that the changes go out. Shop.Now is then what the game holds and Shop.Stored
 * what the database holds. SaveHandler and HostedServices are static and speak for the game at
 * hand, so a second device plays inside Devices.PlayOnAnother.
 */
using System.Net;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Startup;
using Velmoor.Services.Accounts;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Save;

/// <summary>What a player has earned is there again, whatever happened.</summary>
public sealed class AccountTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test case, so cases share no account, while two games
    /// opened in one test find the same one.
    /// </summary>
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void A_guest_who_comes_back_has_everything()
    {
        // The changes after the only Step are still unsaved when the block ends, so closing the
        // game has to bring them to the disk.
        using (var game = Open())
        {
            var bells = new RawItemSaveData { KEY = "12", ID = 12 };
            bells.ChangeAmount(3, invoke: true);
            new RawItemSaveData { KEY = "13", ID = 13 }.ChangeAmount(1, invoke: true);
            game.Step();
            SaveHandler.GetWithKey<RawItemSaveData>("12")!.ChangeAmount(-1, invoke: true);
            SaveHandler.Remove(SaveHandler.GetWithKey<RawItemSaveData>("13")!);
            Assert.Equal(25, CurrencySaveData.GetCurrencySave(CurrencyType.Stamina).amount);
            CurrencySaveData.GetCurrencySave(CurrencyType.Stamina).ChangeAmount(-5);
        }

        using (Open())
        {
            // Single also proves that the removal of "13" was stored. "12" has 3 - 1 = 2 left, and
            // stamina, 25 on a new account, has 20.
            var bells = Assert.Single(SaveHandler.GetAll<RawItemSaveData>());
            Assert.Equal(("12", 12, 2), (bells.KEY, bells.ID, bells.amount));
            Assert.Equal(20, CurrencySaveData.GetCurrencySave(CurrencyType.Stamina).amount);
        }
    }

    [Theory]
    [InlineData("cut for a minute")]
    [InlineData("slow")]
    [InlineData("refuses every third request")]
    [InlineData("loses answers")]
    public void A_bad_line_costs_nothing(string line)
    {
        using var game = Open(failsOnErrors: false);
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(1000);
        for (var second = 0; second < 90; second++)
        {
            var faults = HostedServices.Host.Faults;
            // Cuts the line from second 11 to second 69. The rounds before and after it show that
            // purchases from both sides of the gap add up.
            faults.IsOffline = line == "cut for a minute" && second is > 10 and < 70;
            faults.Delay = TimeSpan.FromSeconds(line == "slow" ? 3 : 0);
            // In every other second the request arrives but its answer doesn't. A game that simply
            // paid again would end with too many gems.
            faults.LosesAnswers = line == "loses answers" && second % 2 == 0;
            faults.Refusal = line == "refuses every third request" ? HttpStatusCode.BadRequest : null;
            faults.RefusalInterval = 3;
            Shop.BuyGem();
            game.Run(seconds: 1f);
        }

        // The flush has to succeed while the refusals are still in force. They are lifted only
        // afterwards, so that reading the stored amounts isn't refused. 90 purchases at one gold
        // each leave 1000 - 90 = 910.
        Assert.True(game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
        HostedServices.Host.Faults.Refusal = null;
        Assert.Equal(new Shop(Gold: 910, Gems: 90, Noted: 90), Shop.Stored(game));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // the network went while it was read
    public void An_account_that_cannot_be_read_tells_why_and_keeps_nobody_waiting(bool isOfflineFromTheStart)
    {
        // Creates the account first, so that the next start has something to read.
        Open().Dispose();
        // Open would insist on a load without failures, so the game is built by hand here.
        using var game = new GameHost(new GameOptions { DataFolder = _folder.FullName, FailsOnErrors = false });
        var faults = HostedServices.Host.Faults;
        (faults.Delay, faults.IsOffline) = (TimeSpan.FromSeconds(1), isOfflineFromTheStart);
        var loaded = new List<float>();
        var load = SaveHandler.InitializeAsync((_, share) => loaded.Add(share));
        // With a line, this stops as soon as the session is claimed, and the cut below then falls
        // into the reading of the records. Without one, it gives the load up to 21 seconds to end
        // by itself.
        game.RunUntil(() => AccountSessionManager.HasClaimedSession || load.IsCompleted, withinSeconds: 21f);
        faults.IsOffline = true;
        game.Await(load, withinSeconds: 21f);

        var failures = SaveHandler.GetInitialLoadFailures();
        Assert.Equal("DB-NETWORK-TIMEOUT", DatabaseFailures.GetDatabaseFailureSupportCode(failures[0].Exception));
        if (!isOfflineFromTheStart)
        {
            // Progress is told once for each record that failed and still ends at 1, so a loading
            // bar fills up even when nothing could be read.
            Assert.Equal((loaded.Count, 1f), (failures.Count, loaded[^1]));
            return;
        }

        faults.IsOffline = false;
        // The same game may load again without a restart, and the failures of the first attempt
        // must be gone after it.
        game.Await(SaveHandler.InitializeAsync());
        Assert.Empty(SaveHandler.GetInitialLoadFailures());
    }

    [Fact]
    public void A_player_whose_account_the_disk_has_lost_hears_of_it_and_can_begin_anew()
    {
        Open().Dispose();
        foreach (var file in _folder.GetFiles("*.db", SearchOption.AllDirectories))
            File.WriteAllText(file.FullName, "no database any more");
        using var game = new GameHost(new GameOptions { DataFolder = _folder.FullName });
        game.Await(SaveHandler.InitializeAsync());
        // A ruined database gives one failure for the whole account and not one for each record.
        Assert.Equal("DB-PERMISSION", DatabaseFailures.GetDatabaseFailureSupportCode(Assert.Single(SaveHandler.GetInitialLoadFailures()).Exception));
        Assert.Null(HostedServices.Accounts.Current); // so the player can log in, or start

        // The second load finds nobody signed in and begins a new account, which must be able to
        // store.
        game.Await(SaveHandler.InitializeAsync());
        Shop.Open(game, gold: 7);
        game.Step();
        Assert.Equal(7, Shop.Stored(game).Gold);
    }

    [Fact]
    public void An_unreadable_record_is_kept_aside_before_a_new_one_takes_its_place()
    {
        using (var game = Open())
        {
            // Puts a text where the record of the gold should be, and a sound amount beside it for
            // the gems.
            game.Await(Shop.Account().Child("Currency/Gold").SetValueAsync("a lot"));
            game.Await(Shop.Account().Child("Currency/Gem/amount").SetValueAsync(7));
        }

        using (var game = Open(failsOnErrors: false))
        {
            // Open has passed, so an unreadable record is no load failure: it counts as 0 and
            // leaves its neighbour alone.
            Assert.Equal((0, 7), (Shop.Now.Gold, Shop.Now.Gems));
            CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(5);
            game.Step();

            Assert.Equal(new Shop(Gold: 5, Gems: 7, Noted: 0), Shop.Stored(game));
            // The first write to the gold moves the old value aside under its full path, so it can
            // still be found by hand.
            var aside = Assert.Single(game.Await(Shop.Account().Child("Unreadable").ReadAsync()).Children);
            Assert.Equal("""{"Currency":{"Gold":"a lot"}}""", aside.RawJson);
        }
    }

    [Fact]
    public void A_device_that_was_offline_spoils_nothing_for_the_one_that_plays_on()
    {
        // The server is declared before the games, so it outlives them and both devices reach one
        // database.
        using var server = new EmbeddedServer(TimeProvider.System);
        using var desk = OpenShared(server, accounts => accounts.SignUpAsync("mira@mill.example", "blue door"));
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(100);
        var timesOvertaken = 0;
        AccountSessionManager.StartMonitoring(() => timesOvertaken++);
        // Stores the 100 gold before the line is cut. The phone starts from that amount and not
        // from the desk's purchase.
        desk.Step();

        HostedServices.Host.Faults.IsOffline = true;
        Shop.BuyGem();
        // The phone closes at the end of the action, so its 60 purchases are stored before the
        // desk has its line back.
        Devices.PlayOnAnother(() =>
        {
            using var phone = OpenShared(server, accounts => accounts.SignInAsync("mira@mill.example", "blue door"));
            for (var i = 0; i < 60; i++)
                Shop.BuyGem();
        });
        HostedServices.Host.Faults.IsOffline = false;
        // Has to be announced before the frames that bring the error. One purchase is one update
        // of three paths, so all three are refused together.
        desk.Expect("Firebase write failed for path 'Currency/Gold', 'Currency/Gem', 'GARecords/Gem'");
        desk.RunUntil(() => timesOvertaken > 0, withinSeconds: 120f);
        Assert.Equal(AccountSessionValidationState.Invalid, desk.Await(AccountSessionManager.ValidateCurrentSessionStateAsync()));
        Assert.Equal(new Shop(Gold: 40, Gems: 60, Noted: 60), Shop.Stored(desk));

        // The player takes the account back.
        var gold = CurrencySaveData.GetCurrencySave(CurrencyType.Gold);
        // The order matters: writes stay suspended through the claim and the reload, so that
        // nothing from the overtaken play lands on the newer account.
        AccountSessionManager.SuspendWrites();
        Assert.True(desk.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
        desk.Await(AccountSessionManager.ClaimSessionAsync(SaveHandler.UserGuid, resumeWrites: false));
        // Slows the reload down, so that the change to the gold falls into the middle of it.
        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(1);
        var reload = SaveHandler.ReloadAllDataAsync();
        desk.Run(0.5f);
        gold.ChangeAmount(5); // is stored nowhere, so it never was
        desk.Await(reload);
        HostedServices.Host.Faults.Delay = TimeSpan.Zero;
        AccountSessionManager.ResumeWrites();
        Shop.BuyGem();
        desk.Step();
        // The record fetched before the reload is still the live one. It goes to the stored 40,
        // loses the 5 added meanwhile, and pays one: 39.
        Assert.Equal((39, new Shop(Gold: 39, Gems: 61, Noted: 61)), (gold.amount, Shop.Stored(desk)));
        AccountSessionManager.StopMonitoring();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // without a hero nobody could play there
    public void A_save_moves_to_its_login_with_all_that_changes_meanwhile(bool isSound)
    {
        using var game = Open();
        Shop.Open(game, gold: 100);
        if (!isSound)
            game.Await(Shop.Account().Child("HeroSaves").RemoveAsync());
        var guest = HostedServices.Accounts.Current!;
        var isOldPlaceEmpty = false;
        // Watches the guest's place from before the move, because Shop.Account may point elsewhere
        // afterwards.
        using var watch = Shop.Account().Listen(now => isOldPlaceEmpty = !now.Exists);
        var login = game.Await(HostedServices.Host.VisitAsync(accounts => accounts.SignUpAsync("mira@mill.example", "blue door")));
        // Stretches the move over many frames, so that purchases fall into each stage of it.
        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(0.1);

        var move = SaveHandler.CloneSaveDataToNewUID(login);
        // Polls instead of awaiting, because the move of the unsound save fails and its exception
        // would end the test here.
        while (!move.IsCompleted)
        {
            Shop.BuyGem();
            game.Step();
        }

        HostedServices.Host.Faults.Delay = TimeSpan.Zero;
        game.Await(SaveHandler.FlushPendingWritesAsync());
        var home = isSound ? login.Account : guest;
        Assert.Equal((isSound, isSound, home, home.Id), (move.IsCompletedSuccessfully, isOldPlaceEmpty, HostedServices.Accounts.Current, SaveHandler.UserGuid));
        // Gold and gems still add up to 100 and the database agrees, so no purchase was dropped or
        // counted twice on the way.
        Assert.Equal((100, Shop.Now), (Shop.Now.Gold + Shop.Now.Gems, Shop.Stored(game)));
        // After a failed move nothing may be left under the login, not even a part of the save.
        Assert.Equal(isSound, game.Await(login.Database.Root().Child($"users/{login.Account.Id}").ReadAsync()).Exists);
    }

    [Fact]
    public void A_game_that_was_started_twice_counts_where_it_was_started_last()
    {
        using var forgotten = Open();
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(100);
        forgotten.Step();
        Devices.PlayOnAnother(() =>
        {
            using var game = Open();
            Shop.BuyGem();
        });

        // The other game has claimed the session, so this write is refused and its 100 gold and
        // one gem bought stand at 99 and 1.
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(-50);
        forgotten.Expect("Firebase write failed for path 'Currency/Gold'");
        forgotten.Step();
        Assert.Equal(new Shop(Gold: 99, Gems: 1, Noted: 1), Shop.Stored(forgotten));
        AccountSessionManager.SuspendWrites();
    }

    [Theory]
    [InlineData(3)]
    [InlineData(25, Explicit = true)] // two hundred kills take a while: for changes to how the account is saved
    public async Task A_killed_game_loses_nothing_that_was_stored_and_doubles_nothing(int killsEach)
    {
        const int games = 8;
        await Task.WhenAll(Enumerable.Range(0, games).Select(game => Task.Run(async () =>
        {
            var folder = _folder.CreateSubdirectory($"{game}").FullName;
            var confirmed = 0L;
            for (var kill = 0; kill < killsEach; kill++)
            {
                // Spreads the kills over 0 to 399 ms. Game 7 at kill 2 gets 259 + 202 = 461, which
                // wraps to 61 ms.
                var life = TimeSpan.FromMilliseconds((game * 37 + kill * 101) % 400);
                var (found, last) = await KilledGame.RunAsync(folder, moves: game % 2 == 1, life);
                // A purchase stored by halves would break the sum or leave gems without their
                // note.
                Assert.Equal((KilledGame.Budget, found.Gems), (found.Gold + found.Gems, found.Noted));
                Assert.True(found.Gems >= confirmed, $"{found.Gems} gems after {confirmed}");
                // Each run is held to what the runs before it confirmed. A game killed early may
                // confirm less than it found, hence the larger of the two.
                confirmed = Math.Max(last, found.Gems);
            }
        })));
    }

    private static GameHost OpenShared(EmbeddedServer server, Func<IAccounts, Task<Account>> signIn)
    {
        var game = new GameHost(Devices.On(server));
        game.Await(signIn(HostedServices.Accounts));
        game.Await(SaveHandler.InitializeAsync());
        Assert.Empty(SaveHandler.GetInitialLoadFailures());
        return game;
    }

    /// <summary>
    /// Fails at once if a record could not be loaded, so that tests start from a whole account. The
    /// caller closes the game.
    /// </summary>
    private GameHost Open(bool failsOnErrors = true)
    {
        var game = new GameHost(new GameOptions { DataFolder = _folder.FullName, FailsOnErrors = failsOnErrors });
        game.Await(SaveHandler.InitializeAsync());
        Assert.Empty(SaveHandler.GetInitialLoadFailures());
        return game;
    }
}
