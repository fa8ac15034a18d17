using System.Net;
using Velmoor.Engine.Timing;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Accounts;
using Velmoor.Services.Database;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Save;

/// <summary>What a player has earned is there again, whatever happened.</summary>
public sealed class AccountTests : IDisposable
{
    private const string Guid = "6f1c2c1e-53d4-4a0e-9a39-1f9a0e6d2b77";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void A_guest_who_comes_back_has_everything()
    {
        using (var game = Open())
        {
            SaveHandler.Set(new WishSaveData { KEY = "Rain" });
            SaveHandler.Set(new WishSaveData { KEY = "Courage", Granted = 1, Wishers = ["Mira", "Pim"] });
            game.Step();
            var wish = SaveHandler.GetWithKey<WishSaveData>("Courage")!;
            wish.Granted++;
            SaveHandler.Set(wish);
            SaveHandler.Remove(SaveHandler.GetWithKey<WishSaveData>("Rain")!);
            Assert.Equal(25, CurrencySaveData.GetCurrencySave(CurrencyType.Stamina).amount);
            CurrencySaveData.GetCurrencySave(CurrencyType.Stamina).ChangeAmount(-5);
        }

        using (Open())
        {
            var wish = Assert.Single(SaveHandler.GetAll<WishSaveData>());
            Assert.Equal(("Courage", 2, "Mira Pim"), (wish.KEY, wish.Granted, string.Join(' ', wish.Wishers)));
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
            faults.IsOffline = line == "cut for a minute" && second is > 10 and < 70;
            faults.Delay = TimeSpan.FromSeconds(line == "slow" ? 3 : 0);
            faults.LosesAnswers = line == "loses answers" && second % 2 == 0;
            faults.Refusal = line == "refuses every third request" ? HttpStatusCode.BadRequest : null;
            faults.RefusalInterval = 3;
            BuyGem();
            game.Run(seconds: 1f);
        }

        Assert.True(game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
        HostedServices.Host.Faults.Refusal = null;
        Assert.Equal(((910L, 90L), 90L), (StoredWallet(game), Read(game, "Wishes/Gem/Granted")));
    }

    [Fact]
    public void A_game_that_ends_offline_comes_back_as_it_was_stored()
    {
        using (var game = Open())
        {
            CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(1000);
            game.Step();
            HostedServices.Host.Faults.IsOffline = true;
            BuyGem();
            game.Expect("Pending writes have NOT been confirmed by the server.");
        }

        using (Open())
            Assert.Equal((1000, 0), Wallet());
    }

    [Fact]
    public void An_account_that_cannot_be_read_tells_why_and_keeps_nobody_waiting()
    {
        Open().Dispose();
        using var game = new GameHost(new GameOptions { DataFolder = _folder.FullName, FailsOnErrors = false });
        HostedServices.Host.Faults.IsOffline = true;
        var loaded = new List<float>();
        game.Await(SaveHandler.InitializeAsync(Guid, (_, share) => loaded.Add(share)), withinSeconds: 21f);

        var failures = SaveHandler.GetInitialLoadFailures();
        Assert.Equal((loaded.Count, 1f), (failures.Count, loaded[^1]));
        Assert.Equal("DB-NETWORK-TIMEOUT", DatabaseFailures.GetDatabaseFailureSupportCode(failures[0].Exception));
    }

    [Fact]
    public void An_unreadable_record_is_kept_aside_before_a_new_one_takes_its_place()
    {
        using (var game = Open())
            game.Await(Stored.UpdateAsync(new Dictionary<string, object?> { ["Currency/Gold"] = "a lot", ["Currency/Gem"] = new { amount = 7 } }));

        using (var game = Open(failsOnErrors: false))
        {
            Assert.Equal((0, 7), Wallet());
            CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(5);
            game.Step();

            Assert.Equal((5, 7), StoredWallet(game));
            var aside = Assert.Single(game.Await(Stored.Child("Unreadable").ReadAsync()).Children);
            Assert.Equal("""{"Currency":{"Gold":"a lot"}}""", aside.RawJson);
        }
    }

    [Fact]
    public void A_device_that_was_offline_spoils_nothing_for_the_one_that_plays_on()
    {
        using var server = new EmbeddedServer(TimeProvider.System);
        using var desk = OpenShared(server, accounts => accounts.SignUpAsync("mira@mill.example", "blue door"));
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(100);
        var timesOvertaken = 0;
        AccountSessionManager.StartMonitoring(() => timesOvertaken++);
        desk.Step();

        HostedServices.Host.Faults.IsOffline = true;
        BuyGem();
        desk.Await(Task.Run(() =>
        {
            using var phone = OpenShared(server, accounts => accounts.SignInAsync("mira@mill.example", "blue door"));
            for (var i = 0; i < 60; i++)
                BuyGem();
        }));
        HostedServices.Host.Faults.IsOffline = false;
        desk.Expect("Firebase write failed for path 'Currency/Gold'");
        desk.Expect("Firebase write failed for path 'Currency/Gem'");
        desk.Expect("Firebase write failed for path 'Wishes/Gem'");
        desk.RunUntil(() => timesOvertaken == 1, withinSeconds: 120f);
        Assert.Equal(AccountSessionValidationState.Invalid, desk.Await(AccountSessionManager.ValidateCurrentSessionStateAsync()));
        Assert.Equal((40, 60), StoredWallet(desk));

        // The player takes the account back.
        var gold = CurrencySaveData.GetCurrencySave(CurrencyType.Gold);
        AccountSessionManager.SuspendWrites();
        Assert.True(desk.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
        desk.Await(AccountSessionManager.ClaimSessionAsync(SaveHandler.UserGuid, resumeWrites: false));
        desk.Await(SaveHandler.ReloadAllDataAsync());
        AccountSessionManager.ResumeWrites();
        BuyGem();
        desk.Step();
        Assert.Equal((39, 39, 61), (gold.amount, StoredWallet(desk).Gold, StoredWallet(desk).Gems));
        AccountSessionManager.StopMonitoring();
    }

    private static GameHost OpenShared(EmbeddedServer server, Func<IAccounts, Task<Account>> signIn)
    {
        var game = new GameHost(new GameOptions { Begin = _ => HostedServices.Connect(new ServiceSettings(), server: server) });
        var account = game.Await(signIn(HostedServices.Accounts));
        game.Await(SaveHandler.InitializeAsync(account.Id));
        Assert.Empty(SaveHandler.GetInitialLoadFailures());
        game.Await(AccountSessionManager.ClaimSessionAsync(account.Id));
        return game;
    }

    private static DatabaseReference Stored => HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}");

    private GameHost Open(bool failsOnErrors = true)
    {
        var game = new GameHost(new GameOptions { DataFolder = _folder.FullName, FailsOnErrors = failsOnErrors });
        game.Await(SaveHandler.InitializeAsync(Guid));
        Assert.Empty(SaveHandler.GetInitialLoadFailures());
        return game;
    }

    /// <summary>Pays, gets something and notes it: three records, changed in one go.</summary>
    private static void BuyGem()
    {
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(-1);
        CurrencySaveData.GetCurrencySave(CurrencyType.Gem).ChangeAmount(1);
        var wish = SaveHandler.GetWithKey<WishSaveData>("Gem") ?? new WishSaveData { KEY = "Gem" };
        wish.Granted++;
        SaveHandler.Set(wish);
    }

    private static (long Gold, long Gems) Wallet() =>
        (CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount, CurrencySaveData.GetCurrencySave(CurrencyType.Gem).amount);

    private static (long Gold, long Gems) StoredWallet(GameHost game) => (Read(game, "Currency/Gold/amount"), Read(game, "Currency/Gem/amount"));

    private static long Read(GameHost game, string path) => game.Await(Stored.Child(path).ReadAsync()).Value as long? ?? 0;
}

/// <summary>A record as any feature has them.</summary>
[SavedIn("Wishes")]
public sealed class WishSaveData : ISaveDataInstance
{
    public int Granted;
    public List<string> Wishers = [];

    public string KEY { get; set; } = "";
}
