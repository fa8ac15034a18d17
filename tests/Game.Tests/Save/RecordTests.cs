using System.Net;
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Ui;
using Velmoor.Services.Database;

namespace Velmoor.Game.Tests.Save;

/// <summary>What features can rely on when they read and write records.</summary>
public sealed class RecordTests : IDisposable
{
    private readonly GameHost _game = new();

    public RecordTests()
    {
        _game.Await(SaveHandler.InitializeAsync());
        Shop.Open(_game, gold: 100);
        _game.Step();
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_commit_is_seen_only_once_all_of_it_is_stored(bool isRefused)
    {
        var old = new RawItemSaveData { KEY = "12", ID = 12 };
        old.ChangeAmount(3, invoke: false);
        _game.Step();
        HostedServices.Host.Faults.Refusal = isRefused ? HttpStatusCode.BadRequest : null;

        var gold = new CurrencySaveData { KEY = "Gold", amount = 60 };
        var commit = Task.WhenAll(
            SaveHandler.CommitAtomicallyAsync([gold], new Dictionary<string, string[]> { [gold.GetSavePath()] = ["amount"] }),
            SaveHandler.CommitReplacementAtomicallyAsync([new RawItemSaveData { KEY = "13", ID = 13, amount = 1 }], [old]));
        _game.RunUntil(() => commit.IsCompleted);
        HostedServices.Host.Faults.Refusal = null;

        var material = Assert.Single(SaveHandler.GetAll<RawItemSaveData>());
        var expected = isRefused ? (100, 12) : (60, 13);
        Assert.Equal((!isRefused, expected), (commit.IsCompletedSuccessfully, ((int)Shop.Now.Gold, material.ID)));
        Assert.Equal(Shop.Now, Shop.Stored(_game));
        Assert.Equal(material.KEY, Assert.Single(_game.Await(Shop.Account().Child("RawItems").ReadAsync()).Children).Key);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-48)]
    [InlineData(-16)] // by as long as it waits from one refusal to the next
    public void A_write_outlives_every_token_that_runs_out_while_the_device_sleeps(int hoursTurned)
    {
        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(1.5);
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(7);
        for (var nights = 0; nights < 6; nights++)
        {
            _game.Run(0.1f);
            _game.Step(8 * 3600f);
            if (nights == 0)
                _game.Clock.Sleep(TimeSpan.FromHours(hoursTurned));
        }

        Assert.True(_game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
        Assert.Equal(107, Shop.Stored(_game).Gold);
    }

    [Fact]
    public void A_reload_takes_over_what_others_did_and_keeps_what_changed_meanwhile()
    {
        var gold = CurrencySaveData.GetCurrencySave(CurrencyType.Gold);
        Shop.BuyGem();
        var gems = CurrencySaveData.GetCurrencySave(CurrencyType.Gem);
        _game.Step();
        _game.Await(Shop.Account().Child("Currency/Gold/amount").SetValueAsync(30));
        _game.Await(Shop.Account().Child("Currency/Gem/amount").SetValueAsync(5));

        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(1);
        var reload = SaveHandler.ReloadDataAsync<CurrencySaveData>();
        _game.Run(seconds: 0.5f);
        gems.ChangeAmount(1);
        _game.Await(reload);

        Assert.Equal((30, 2), (gold.amount, gems.amount));
        _game.Await(SaveHandler.FlushPendingWritesAsync());
        Assert.Equal((30, 2), (Shop.Stored(_game).Gold, Shop.Stored(_game).Gems));
    }

    [Fact]
    public void A_reload_that_is_refused_fails_and_leaves_the_records_until_one_works()
    {
        HostedServices.Host.Faults.Refusal = HttpStatusCode.BadRequest;
        foreach (var kind in Marked.Types<SavedInAttribute>())
            _game.Expect($"Failed to reload save data for {kind.Name}:");
        var all = Assert.Throws<AggregateException>(() => _game.Await(SaveHandler.ReloadAllDataAsync()));
        Assert.Equal("DB-READ", DatabaseFailures.GetDatabaseFailureSupportCode(all));

        _game.Expect("Failed to reload save data for CurrencySaveData:");
        Assert.Throws<DatabaseException>(() => _game.Await(SaveHandler.ReloadDataAsync<CurrencySaveData>()));
        Assert.Equal(100, Shop.Now.Gold);

        HostedServices.Host.Faults.Refusal = null;
        _game.Await(SaveHandler.ReloadAllDataAsync());
    }

    [Theory]
    [InlineData(null, LogLevel.Warning)] // a line that is lost is nobody's error
    [InlineData(HttpStatusCode.BadRequest, LogLevel.Error)]
    public void A_call_that_fails_after_its_timeout_is_still_logged(HttpStatusCode? refusal, LogLevel level)
    {
        string[] failures = ["Late save operation failed after timeout. operation='check account root'", "Failed to reload save data for MailSaveData"];
        var lines = new List<LogLine>();
        Log.Listen(lines.Add);
        var faults = HostedServices.Host.Faults;
        (faults.IsOffline, faults.Refusal, faults.Delay) = (refusal is null, refusal, TimeSpan.FromSeconds(30));

        var reload = SaveHandler.ReloadDataAsync<MailSaveData>();
        var late = Assert.Throws<TimeoutException>(() => _game.Await(SaveHandler.AccountRootExistsAsync(), withinSeconds: 21f));
        Assert.Equal("check account root timed out.", late.Message);
        if (level == LogLevel.Error)
            Array.ForEach(failures, _game.Expect);
        _game.Run(seconds: 90f);

        Assert.True(reload.IsFaulted);
        Assert.All(failures, failure => Assert.Equal(level, Assert.Single(lines, line => line.Text.StartsWith(failure, StringComparison.Ordinal)).Level));
    }

    [Theory]
    [InlineData("held", AccountSessionValidationState.Valid, true)]
    [InlineData("taken", AccountSessionValidationState.Invalid, false)]
    [InlineData("lost", AccountSessionValidationState.Unknown, false)]
    [InlineData("unreadable", AccountSessionValidationState.Unknown, true)]
    public void Only_another_device_makes_a_session_invalid(string session, AccountSessionValidationState expected, bool isKept)
    {
        if (session is "taken" or "lost")
            _game.Await(Shop.Account().Child("Session").SetValueAsync(session == "lost" ? null : new { Current = new { SessionId = "phone" } }));
        HostedServices.Host.Faults.Refusal = session == "unreadable" ? HttpStatusCode.BadRequest : null;

        Assert.Equal(expected, _game.Await(AccountSessionManager.ValidateCurrentSessionStateAsync()));
        Assert.Equal(isKept, _game.Await(AccountSessionManager.ValidateCurrentSessionAsync()));
    }

    [Fact]
    public void A_write_that_players_wait_for_uncovers_the_screen_in_time_and_still_arrives()
    {
        _game.Instantiate("GameUi");
        var cover = _game.Get<UIController>().GeneralBlackScreen;
        HostedServices.Host.Faults.IsOffline = true;
        var first = SaveHandler.AsyncSet(new CurrencySaveData { KEY = "Gold", amount = 7 });
        _game.Run(seconds: 10f);
        var second = SaveHandler.AsyncSet(new CurrencySaveData { KEY = "Gem", amount = 7 });

        _game.Run(seconds: 11f);
        Assert.Equal((true, false, true), (first.IsFaulted, second.IsCompleted, cover.Active));
        _game.Run(seconds: 10f);
        Assert.Equal((true, false, 100), (second.IsFaulted, cover.Active, Shop.Now.Gold));

        HostedServices.Host.Faults.IsOffline = false;
        _game.Await(SaveHandler.FlushPendingWritesAsync());
        _game.Step();
        Assert.Equal((7, Shop.Now), (Shop.Now.Gold, Shop.Stored(_game)));
        Assert.IsType<TimeoutException>(first.Exception!.InnerException);
    }

    [Fact]
    public void A_refused_write_is_told_and_only_a_field_that_all_see_is_tried_again()
    {
        var gold = CurrencySaveData.GetCurrencySave(CurrencyType.Gold);
        HostedServices.Host.Faults.Refusal = HttpStatusCode.BadRequest;
        _game.Expect("Async save failed for CurrencySaveData with key 'Gem'");
        var whole = SaveHandler.AsyncSet(new CurrencySaveData { KEY = "Gem", amount = 7 });
        gold.amount = 60;
        var field = SaveHandler.AsyncSaveDirectlyToField(gold, gold.amount, "amount");
        HostedServices.Host.Faults.Refusal = null;

        _game.Step();
        _game.Await(SaveHandler.FlushPendingWritesAsync());
        Assert.Equal((true, true), (whole.IsFaulted, field.IsFaulted));
        Assert.Equal(new Shop(Gold: 60, Gems: 0, Noted: 0), Shop.Now);
        Assert.Equal(Shop.Now, Shop.Stored(_game));
    }

    [Fact]
    public void A_refused_frame_stays_together_and_arrives_by_itself_with_its_newest_content()
    {
        _game.Instantiate("GameUi");
        HostedServices.Host.Faults.Refusal = HttpStatusCode.TooManyRequests;
        _game.Expect("Firebase write failed");
        Shop.BuyGem();
        _game.Run(seconds: 10f);
        Assert.Contains(Scene.FindAll<Label>(), label => label.Text == Translate.T("Account/NotSaving"));
        HostedServices.Host.Faults.Refusal = null;
        Assert.Equal(new Shop(100, 0, 0), Shop.Stored(_game));
        _game.Run(seconds: 10f);
        Assert.Equal(new Shop(99, 1, 1), Shop.Stored(_game));

        HostedServices.Host.Faults.Refusal = HttpStatusCode.BadRequest;
        _game.Expect("Firebase write failed");
        Shop.BuyGem();
        _game.Step();
        HostedServices.Host.Faults.Refusal = null;
        var gold = CurrencySaveData.GetCurrencySave(CurrencyType.Gold);
        _game.Await(SaveHandler.AsyncSaveDirectlyToField(gold, gold.amount = 50, "amount"));
        _game.Await(SaveHandler.FlushPendingWritesAsync());
        Assert.Equal(new Shop(50, 2, 2), Shop.Stored(_game));
    }

    [Fact]
    public void A_full_account_stores_all_that_fits_and_the_rest_once_there_is_room()
    {
        const int pieces = 40;
        _game.Instantiate("GameUi");
        var junk = Shop.Account().Child("Junk");
        _game.Await(junk.SetValueAsync(Enumerable.Repeat(new string('x', 65_000), 129).ToList())); // leaves 3 KB of 8 MB
        _game.Expect("Firebase write failed");
        for (var i = 0; i < pieces; i++)
            SaveHandler.Set(new UniqueEquipmentSaveData { KEY = $"{i}", SavedAffixes = [new AffixSave { Key = new string('k', 200) }] });
        Shop.BuyGem();
        _game.Run(seconds: 2f);
        Assert.Contains(Scene.FindAll<Label>(), label => label.Text == Translate.T("Account/Full"));
        Shop.BuyGem();
        _game.Run(seconds: 1f);
        Assert.Equal(new Shop(98, 2, 2), Shop.Stored(_game));
        Assert.InRange(CountStored(), 1, pieces - 1);
        foreach (var isOffline in (bool[])[true, false])
        {
            HostedServices.Host.Faults.IsOffline = isOffline;
            _game.Run(seconds: 20f);
            Assert.Equal(isOffline, SaveWatch.IsStalled);
        }

        _game.Await(junk.RemoveAsync());
        _game.Run(seconds: 10f);
        Assert.Equal(pieces, CountStored());

        int CountStored() => _game.Await(Shop.Account().Child("UniqueEquipments").ReadAsync()).Children.Count();
    }

    [Fact]
    public void What_is_picked_up_while_a_commit_waits_counts_too_and_a_flush_waits_for_it()
    {
        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(1);
        SaveHandler.CommitAtomicallyAsync([new CurrencySaveData { KEY = "Gold", amount = 10 }]).Forget();
        var flush = SaveHandler.FlushPendingWritesAsync();
        _game.Run(seconds: 0.5f);
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(5);

        _game.Await(flush);
        HostedServices.Host.Faults.Delay = TimeSpan.Zero;
        var stored = Shop.Account().Child("Currency/Gold/amount").ReadAsync();
        Assert.True(stored.IsCompleted, "a write is still on its way");
        Assert.Equal((15, 15), (Shop.Now.Gold, Shop.Stored(_game).Gold));
    }

    [Fact]
    public void A_network_warning_holds_the_game_while_changes_wait()
    {
        var warning = _game.Instantiate("PoorNetworkWarning").Get<PoorNetworkWarning>().Warning;
        HostedServices.Host.Faults.IsOffline = true;
        Shop.BuyGem();
        _game.Run(seconds: 9f);
        Assert.Equal((true, 0f), (warning.Active, TimeScale.Current));

        HostedServices.Host.Faults.IsOffline = false;
        _game.RunUntil(() => !warning.Active);
        Assert.Equal((1f, Shop.Now), (TimeScale.Current, Shop.Stored(_game)));
    }

    [Fact]
    public void A_reset_leaves_nothing_of_the_account()
    {
        Assert.Null(_game.Await(SaveHandler.ValidateAccountIntegrityAsync()));
        Shop.BuyGem();
        _game.Await(SaveHandler.ResetCurrentAccount());
        _game.Await(SaveHandler.FlushPendingWritesAsync());

        Assert.Equal((new Shop(0, 0, 0), false), (Shop.Now, _game.Await(SaveHandler.AccountRootExistsAsync())));
        Assert.Contains("PlayerSave/Player", _game.Await(SaveHandler.ValidateAccountIntegrityAsync()));
    }

    [Fact]
    public void A_flush_after_long_trouble_tries_at_once()
    {
        HostedServices.Host.Faults.Refusal = HttpStatusCode.ServiceUnavailable;
        Shop.BuyGem();
        _game.Run(seconds: 35f);
        HostedServices.Host.Faults.Refusal = null;

        Assert.True(SaveHandler.FlushPendingWritesAsync().IsCompletedSuccessfully);
        Assert.Equal(Shop.Now, Shop.Stored(_game));
    }

    [Fact]
    public void A_record_without_a_key_does_not_take_all_others_along()
    {
        _game.Expect("Data key is null or empty in CurrencySaveData");
        SaveHandler.Remove(new CurrencySaveData());
        Assert.Throws<ArgumentException>(() => SaveHandler.CommitReplacementAtomicallyAsync([], [new CurrencySaveData()]).Forget());
        _game.Step();
        Assert.Equal(100, Shop.Stored(_game).Gold);
    }

    [Theory]
    [InlineData(DatabaseError.PermissionDenied, "DB-PERMISSION", "PermissionDenied (-3)")]
    [InlineData(DatabaseError.ExpiredToken, "DB-AUTH-TOKEN", "ExpiredToken (-6)")]
    [InlineData(DatabaseError.Disconnected, "DB-NETWORK", "Disconnected (-4)")]
    [InlineData(DatabaseError.OperationFailed, "DB-READ", "Unmapped (-2)")]
    [InlineData(null, "DB-NETWORK-TIMEOUT", "n/a")]
    public void Players_can_tell_support_what_the_database_said(DatabaseError? error, string code, string detail)
    {
        Exception cause = error is { } answer ? new DatabaseException(answer, "no") : new TimeoutException();
        var failure = new InvalidOperationException("wrapped", new AggregateException(new FormatException(), new AggregateException(cause)));
        Assert.Equal(code, DatabaseFailures.GetDatabaseFailureSupportCode(failure));
        Assert.Equal(detail, DatabaseFailures.FormatDatabaseErrorCode(DatabaseFailures.GetFirebaseErrorCode(failure)));
    }
}
