/*
 * Drives whole games from the boot scene through Start into play, and checks what the player reads
 * and what the account holds when something goes wrong on the way. Most tests put a game at the
 * splash screen, break one thing through the service faults, a published server value or a
 * throwing event handler, tap Start and wait for a message or for play. Tests of returning players
 * run one game first and dispose it, so that the next finds the account through the shared server
 * and data folder. Expected log errors are announced with Expect before they can occur.
 */
using System.Net;
using Microsoft.Data.Sqlite;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Startup;

/// <summary>From the splash screen into the game, and all that may come between.</summary>
public sealed class EntryTests : IDisposable
{
    private readonly EmbeddedServer _server = new(TimeProvider.System);
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");

    /// <summary>
    /// Each use builds new options around the same server and folder, so games started one after
    /// the other act as one device with one account.
    /// </summary>
    private GameOptions Device => Devices.On(_server) with { DataFolder = _folder.FullName };

    public void Dispose()
    {
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    [Fact]
    public void A_new_player_comes_to_a_hero_in_an_area_without_a_warning_and_returns_to_the_same_account()
    {
        string name;
        using (var game = new GameHost(Device))
        {
            var (progress, warnings) = (new List<float>(), new List<LogLine>());
            GameManager.OnStartupLoadingProgress += progress.Add;
            Log.Listen(warnings.Add);
            Scene.Load(BootScene.Name);
            game.RunUntil(() => Starting.OffersStart, withinSeconds: 2f);
            GameManager.OnStartupLoadingProgress -= progress.Add;
            // Thirty equal steps of 1/31, from about 0.03 to about 0.97. The event never reports 1
            // before Start is offered, and a skipped, repeated or swapped step fails the
            // comparison.
            Assert.Equal(Enumerable.Range(1, 30).Select(step => step / 31f), progress);

            UIController.PressBack(); // there is nothing behind it
            game.PressStart();
            Assert.NotNull(PartyManager.Instance!.LeaderHeroPlayer);
            Assert.Equal((true, 2), (GameManager.Instance!.isNewSave, PartySaveData.GetPartySaveData().LeaderHeroID));
            Assert.True(SaveHandler.GetWithKey<GameTimerSaveData>("EndlessDungeonEntry")!.CountRemain > 0);
            // The listener collects lines of every level, but only warnings are refused here.
            Assert.DoesNotContain(warnings, line => line.Level == LogLevel.Warning);
            name = PlayerSaveData.GetPlayerSaveData()!.playerName;
            game.Clock.Sleep(TimeSpan.FromHours(48));
            game.Run(3f);
        }

        // The second game starts 51 hours after the first one did. The player was there for the
        // first 48 of them, so only 3 count as offline. Rounding to two decimals of an hour
        // forgives the few seconds that the first game ran besides its sleep.
        using (Starting.Playing(Device with { StartUtc = Device.StartUtc!.Value.AddHours(48 + 3) })) // he was there for two days
        {
            Assert.Equal((false, name), (GameManager.Instance!.isNewSave, PlayerSaveData.GetPlayerSaveData()!.playerName));
            Assert.Equal(3d, GameManager.PreviousSessionOfflineDurationMilliseconds / 3_600_000d, precision: 2);
        }
    }

    [Fact]
    public void A_new_week_begins_for_a_returning_player_when_the_account_is_open_however_slow_the_line()
    {
        Starting.Playing(Device).Dispose();
        using var game = Starting.AtSplash(Device with { StartUtc = Device.StartUtc!.Value.AddDays(7) });
        // Stays null until the week event fires, so the wait below can tell "not yet" from "fired
        // while the account was still closed".
        bool? wasOpen = null;
        RoutineManager.OnWeekPassed += () => wasOpen = GameManager.HasCompletedSaveLoad;
        // With two seconds on each answer, a week event that didn't wait for the saves would come
        // well before they are loaded, and wasOpen would be false.
        Line.Delay = TimeSpan.FromSeconds(2);
        game.Tap("Start");
        game.RunUntil(() => wasOpen is not null);
        Line.Delay = TimeSpan.Zero;
        game.Await(SaveHandler.FlushPendingWritesAsync());
        Assert.True(wasOpen);
    }

    [Fact]
    public void A_first_start_that_ends_before_the_hero_is_stored_goes_on_the_next_time()
    {
        string name;
        using (var game = Starting.AtSplash(Device))
        {
            // The delay spreads the writes over several frames. Without it the party could be
            // stored before the test gets to suspend writes.
            HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(0.1);
            game.Tap("Start");
            game.RunUntil(() => PlayerSaveData.GetPlayerSaveData() is not null);
            AccountSessionManager.SuspendWrites(); // nothing later arrives, as if it were killed
            name = PlayerSaveData.GetPlayerSaveData()!.playerName;
            game.Await(SaveHandler.FlushPendingWritesAsync());
            var account = game.Await(HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}").ReadAsync());
            // Makes sure the start really broke off halfway: the player is stored and the party
            // isn't. The next game must complete this account under the same name and not reject
            // it as incomplete.
            Assert.Equal((true, false), (account.Child("PlayerSave").Exists, account.Child("PartySave").Exists));
        }

        using (Starting.Playing(Device))
            Assert.Equal(name, PlayerSaveData.GetPlayerSaveData()!.playerName);
    }

    [Fact]
    public void A_first_start_that_is_killed_after_any_write_leaves_an_account_that_starts()
    {
        var kills = new List<string>();
        var live = _folder.CreateSubdirectory("live").FullName;
        using (var game = Starting.AtSplash(new GameOptions { DataFolder = live }))
        {
            HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(0.05); // so that writes don't all leave in one frame
            // Copies the live folder after each request that changed something. Reads are skipped
            // because they leave the store as it was. Every copy is what a game killed at that
            // moment would leave behind, in a folder named by its number: 0, 1, 2 and so on.
            HostedServices.Host.Faults.TookEffect = request =>
            {
                if (request.Method != HttpMethod.Get)
                    kills.Add(KilledGames.Copy(live, _folder.CreateSubdirectory($"{kills.Count}")));
            };
            game.PressStart().Run(1f);
            HostedServices.Host.Faults.TookEffect = null;
        }

        Assert.True(kills.Count >= 4, "sign-in, session, player and party are stored apart");
        // Each copy is started as a game of its own. It must reach a hero, and repeating the
        // unfinished steps must not hand out the first weapon twice.
        foreach (var folder in kills)
        {
            using var game = Starting.Playing(new GameOptions { DataFolder = folder });
            Assert.NotNull(PartyManager.Instance!.LeaderHeroPlayer);
            Assert.Single(SaveHandler.GetAll<UniqueEquipmentSaveData>()); // the first weapon, once
        }
    }

    [Theory]
    [InlineData("abilities")]
    [InlineData("post-login initialization")]
    [InlineData("game start")]
    public void A_mistake_of_ours_during_the_start_is_told_and_the_player_can_leave(string stage)
    {
        using var game = new GameHost();
        // All three handlers are attached in every case, but FailAt throws only for the stage
        // under test, so the start gets past the earlier ones.
        GameManager.OnGameDataInitialized += () => FailAt("abilities");
        GameManager.OnAllSaveLoadedCompleted += () => FailAt("post-login initialization");
        GameManager.OnGameStart += () => FailAt("game start");
        game.Expect("a loose screw");
        game.Expect("STARTUP-EXCEPTION");
        Scene.Load(BootScene.Name);
        game.RunUntil(() => Starting.OffersStart || Starting.Message.Length > 0);
        // A failure in an early stage shows its message without ever offering Start, while the
        // later stages are only reached by tapping it.
        if (Starting.OffersStart)
            game.Tap("Start");

        game.RunUntil(() => Starting.Message.Contains("Support: STARTUP-EXCEPTION"));
        Assert.EndsWith($"Reason: Stage: {stage}", Starting.Message);
        game.Run(1f);
        game.Tap("Quit");
        Assert.True(game.WantsToQuit);

        void FailAt(string now)
        {
            if (now == stage)
                throw new InvalidOperationException("a loose screw");
        }
    }

    [Fact]
    public void An_empty_account_is_not_taken_for_new_when_its_root_cannot_be_read()
    {
        using var game = Starting.AtSplash();
        // Cuts the line when the last kind of record reports a share of 1. The records themselves
        // have then been read, and the first request to fail is the check of the account root.
        GameManager.BroadCastAnyHandlerLoaded += (_, share) => HostedServices.Host.Faults.IsOffline = share == 1f;
        game.Expect("Failed to check account root");
        game.Expect("DB-NETWORK");
        game.Tap("Start");
        game.RunUntil(() => Starting.Message.Contains("Support: DB-NETWORK"));
        Assert.EndsWith("Reason: Route: account root check", Starting.Message);
        // No player may be created here. An account whose root is unread could hold saves, and
        // starting it as new would write over them.
        Assert.Null(PlayerSaveData.GetPlayerSaveData());
        game.Tap("Quit");
        Assert.True(game.WantsToQuit);
    }

    /// <summary>
    /// The first three cases remove one required part each. The empty node replaces the whole
    /// account with a single unknown entry, which must count as a damaged account and not as a new
    /// one.
    /// </summary>
    [Theory]
    [InlineData("PlayerSave", "null", "SAVE-INCOMPLETE-PLAYER")]
    [InlineData("PartySave", "null", "SAVE-INCOMPLETE-PARTY")]
    [InlineData("HeroSaves", "null", "SAVE-INCOMPLETE-HERO")]
    [InlineData("", """{ "OfAnOlderGame": 1 }""", "SAVE-INCOMPLETE-PLAYER")]
    [InlineData("PlayerSave/Player/isBlackListed", "true", "ACCOUNT-BLACKLISTED")]
    public void An_account_that_may_not_be_played_is_left_as_it_is(string node, string json, string supportCode)
    {
        string account;
        using (Starting.Playing(Device))
            account = $"users/{SaveHandler.UserGuid}";
        // For the empty node the path would end in a slash; trimming it makes the account root
        // itself the target.
        _server.Publish($"{account}/{node}".TrimEnd('/'), json);

        using var game = Starting.AtSplash(Device);
        var before = Stored();
        game.Expect(supportCode);
        // Only the incomplete saves log this second error; the blacklisted account is complete and
        // logs just its code.
        if (supportCode.StartsWith("SAVE", StringComparison.Ordinal))
            game.Expect("Existing account save is incomplete");
        game.Tap("Start");
        game.RunUntil(() => Starting.Message.Contains($"\n\nSupport: {supportCode} / 20260504-12"));
        game.Run(0.5f);
        Assert.Equal(before, Stored());
        Assert.False(Starting.OffersStart || GameManager.HasCompletedSaveLoad);
        game.Tap("Quit");
        Assert.True(game.WantsToQuit);

        // Compares only the nodes that hold saves. Others, such as Session, are left out because
        // an attempted start may change them without harming the account.
        string[] Stored() =>
        [
            .. from child in game.Await(HostedServices.Database.Root().Child(account).ReadAsync()).Children
               where child.Key is "PlayerSave" or "PartySave" or "HeroSaves" or "OfAnOlderGame"
               select child.RawJson,
        ];
    }

    [Fact]
    public void A_start_that_the_network_has_spoilt_can_be_tried_again()
    {
        using var game = Starting.AtSplash();
        HostedServices.Host.Faults.IsOffline = true;
        game.Expect("DB-NETWORK");
        game.Tap("Start");
        // A failed read offers Start again on the same screen, so the second attempt needs no new
        // game.
        game.RunUntil(() => Starting.OffersStart);
        Assert.Contains("Reason: Failed reads: Account", Starting.Message);
        HostedServices.Host.Faults.IsOffline = false;
        game.PressStart();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    [InlineData(false, 1.1f)] // later there is room, but the line is slow
    public void Who_can_not_start_because_the_database_is_full_reads_that_it_is_not_their_line(bool isNewPlayer, float secondsToAnswer = 0f)
    {
        // Playing once first stores an account, so that the refusal meets a returning player and
        // not a first start.
        if (!isNewPlayer)
            Starting.Playing(Device).Dispose();
        using var game = Starting.AtSplash(Device);
        // Refuses requests with the HTTP status for a full store. The message must then begin with
        // the text about the database and not with one about the connection.
        HostedServices.Host.Faults.Refusal = HttpStatusCode.InsufficientStorage;
        game.Expect("DB-FULL");
        game.Tap("Start");
        game.RunUntil(() => Starting.OffersStart, withinSeconds: 2f);
        Assert.StartsWith($"{Translate.T("HintMessage/DatabaseFull")}\n\nSupport: DB-FULL ", Starting.Message);
        (Line.Refusal, Line.Delay) = (null, TimeSpan.FromSeconds(secondsToAnswer));
        game.PressStart();
        // The delay is lifted before the flush, so that the slow line of the third case doesn't
        // also hold up the remaining writes.
        Line.Delay = TimeSpan.Zero;
        game.Await(SaveHandler.FlushPendingWritesAsync());
    }

    [Fact]
    public void A_claim_that_nobody_has_answered_holds_up_no_later_one()
    {
        Starting.Playing(Device).Dispose();
        using var game = Starting.AtSplash(Device with { FailsOnErrors = false });
        // Requests for the session get no answer during the first second. The line is then whole
        // again, but the claim already sent stays unanswered and has to be given up before Start
        // comes back. The second tap must get into play within 10 seconds, without waiting behind
        // the old claim.
        HostedServices.Host.Faults.SilentPath = "/Session";
        game.Tap("Start");
        game.Run(1f);
        HostedServices.Host.Faults.SilentPath = null;
        game.RunUntil(() => Starting.OffersStart, withinSeconds: 25f);

        game.Tap("Start");
        game.RunUntil(() => MissionScene.IsPlaying, withinSeconds: 10f);
    }

    [Theory]
    [InlineData(false, "SESSION-NETWORK-TIMEOUT", "Unable to verify the account session.", "Route: active session setup")]
    [InlineData(true, "DB-NETWORK-TIMEOUT", "The account server did not respond in time.", "Failed reads: ")]
    public void A_server_that_stops_answering_is_given_up(bool answersClaim, string supportCode, string told, string reason)
    {
        Starting.Playing(Device).Dispose();
        using var game = Starting.AtSplash(Device with { FailsOnErrors = false }); // every kind of record logs its own
        var faults = HostedServices.Host.Faults;
        // Decides anew after each request whether answers get lost. In the first case they are
        // lost from the first request on, so the session claim times out. In the second only reads
        // lose theirs: the claim goes through and the loading of records times out.
        faults.TookEffect = request => faults.LosesAnswers = !answersClaim || request.Method == HttpMethod.Get;
        game.Tap("Start");
        game.RunUntil(() => Starting.Message.Contains($"Support: {supportCode} "));
        Assert.StartsWith(told, Starting.Message);
        Assert.Contains($"Reason: {reason}", Starting.Message);
        game.Tap("Quit");
        Assert.True(game.WantsToQuit);
    }

    [Fact]
    public void A_data_folder_that_takes_no_store_is_told_in_place_of_a_maintenance()
    {
        // A plain file takes the name of the folder that the store needs, so the folder can't be
        // created.
        File.WriteAllText(Path.Combine(_folder.FullName, "services"), "a file where the folder should be");
        using var game = new GameHost(new GameOptions { DataFolder = _folder.FullName });
        game.Expect("StoreUnavailable");
        game.Expect("DB-STORE");
        Scene.Load(BootScene.Name);
        game.RunUntil(() => Starting.Message.Contains("Support: DB-STORE "));
        Assert.Contains(_folder.FullName, Starting.Message);
        Assert.False(Starting.OffersStart || UIController.IsShowing("MaintanceView"));
        game.Tap("Quit");
        Assert.True(game.WantsToQuit);
    }

    [Fact]
    public void A_save_of_a_newer_version_is_told_and_left_alone()
    {
        var file = Path.Combine(_folder.CreateSubdirectory("services").FullName, "services.db");
        // Without pooling the connection lets go of the file when it is disposed, before the game
        // opens it.
        using (var store = new SqliteConnection($"Data Source={file};Pooling=false"))
        {
            store.Open();
            using var change = store.CreateCommand();
            // SQLite keeps this number in the database file for the application's use. 99 stands
            // for a schema later than the game knows; there are no tables, so the number alone
            // must stop it.
            change.CommandText = "pragma user_version = 99";
            change.ExecuteNonQuery();
        }

        using var game = new GameHost(new GameOptions { DataFolder = _folder.FullName });
        game.Expect("StoreIsNewer");
        game.Expect("DB-NEWER");
        Scene.Load(BootScene.Name);
        game.RunUntil(() => Starting.Message.Contains("Support: DB-NEWER "));
        Assert.StartsWith("A newer version of the game has saved here", Starting.Message);
    }

    /// <summary>
    /// Only the number 200 opens the game. The text "200" and a missing status keep players out
    /// too, and the estimate appears only for a time that is still ahead.
    /// </summary>
    [Theory]
    [InlineData("1777915800000", "Estimate time: ~5hr")]
    [InlineData("17", null)] // long past
    [InlineData("\"200\"", null)]
    [InlineData("null", null)]
    public void Maintenance_keeps_everybody_out_until_it_is_over(string status, string? estimate)
    {
        _server.Publish("ServerStatus", status);
        using var game = new GameHost(Devices.On(_server));
        Scene.Load(BootScene.Name);
        game.Run(1.5f);
        var label = game.Get<MaintanceView>().RemainingTimeText;
        // A hidden label counts as null whatever text it still holds.
        Assert.Equal((estimate, false), (label.Object.Active ? label.Text : null, Starting.OffersStart));

        _server.Publish("ServerStatus", "200");
        game.Tap("TryAgain");
        game.RunUntil(() => Starting.OffersStart);
    }

    [Fact]
    public void Whoever_waits_for_the_server_soon_reads_so()
    {
        using var game = new GameHost(new GameOptions { Begin = _ => HostedServices.Connect(new ServiceSettings().WithDatabase("http://127.0.0.1:1")) });
        Scene.Load(BootScene.Name);
        game.Run(5f);
        Assert.Equal("Waiting for the server", game.Get<LoadingBar>().Bar.Caption.Text);
    }

    [Fact]
    public void The_notice_of_a_server_that_is_away_goes_when_it_answers_after_all()
    {
        using var game = new GameHost(Device);
        Line.IsOffline = true;
        Scene.Load(BootScene.Name);
        game.Run(10f);
        Assert.True(UIController.IsShowing("MaintanceView"));

        Line.IsOffline = false;
        // Nobody taps anything here: the game has to notice the returning server by itself and
        // close the notice.
        game.RunUntil(() => Starting.OffersStart, withinSeconds: 10f);
        Assert.False(UIController.IsShowing("MaintanceView"));
    }

    /// <summary>
    /// A version with two parts, or none at all, logs an error but doesn't keep the player out. The
    /// tuple below demands exactly one outcome: either the update notice or the start.
    /// </summary>
    [Theory]
    [InlineData("\"999.0.0\"", true, null)]
    [InlineData("\"0.10.0\"", false, null)]
    [InlineData("\"999.2\"", false, "Invalid version format")]
    [InlineData("null", false, "No data found")]
    public void Only_a_clearly_newer_version_asks_for_an_update(string newest, bool asks, string? error)
    {
        _server.Publish("GameVersion/Android", newest);
        using var game = new GameHost(Devices.On(_server));
        if (error is not null)
            game.Expect(error);
        Scene.Load(BootScene.Name);
        game.Run(1.5f);
        Assert.Equal((asks, !asks), (UIController.IsShowing("UpdateNotificationView"), Starting.OffersStart));
    }

    [Fact]
    public void A_player_who_is_sent_away_during_the_entry_gets_in_by_taking_the_account_back()
    {
        using var game = Starting.AtSplash(Device);
        // Takes the session over after every kind of record that loads, so the kick falls in the
        // middle of the entry. The handler must be detached before the player starts again, or the
        // retaken account would be lost once more.
        GameManager.BroadCastAnyHandlerLoaded += TakeOver;
        game.Expect("Firebase write failed");
        game.Tap("Start");
        game.RunUntil(() => Starting.OffersStart);
        GameManager.BroadCastAnyHandlerLoaded -= TakeOver;
        Assert.Equal((Translate.T("HintMessage/RemoteLoginKicked"), false), (Starting.Message, GameManager.HasCompletedSaveLoad));

        game.PressStart();
        Assert.False(GameManager.Instance!.gamePaused);
        // Flushing shows that writes, which stop when the account is lost, get through again after
        // it is taken back.
        Assert.True(game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);

        void TakeOver(string kind, float share) => _server.Publish($"users/{SaveHandler.UserGuid}/Session/Current/SessionId", "\"another\"");
    }

    [Theory]
    [InlineData(GetItemHandler.ChestView)]
    [InlineData(GetItemHandler.QuickView)]
    public void No_reward_lies_over_a_kick(int view)
    {
        using var game = MissionScene.Play(9, Devices.On(_server));
        ShowReward();
        ShowReward(); // a second chest waits for the first
        _server.Publish($"users/{SaveHandler.UserGuid}/Session/Current/SessionId", "\"another\"");
        game.RunUntil(() => Starting.OffersStart);
        // A reward requested while the start screen is up must not open over it, nor may the one
        // still waiting from before.
        ShowReward(); // of a show that has ended meanwhile
        game.Run(0.5f);

        Assert.False(CoverView.IsAnyOpen);
        game.PressStart();
        // Time must run at full speed after the return; a reward dropped by the kick may not leave
        // it stopped or slowed.
        Assert.Equal(1f, TimeScale.Current);

        void ShowReward() => GetItemHandler.ShowItemsInView([new CurrencySaveData { KEY = "Gem", amount = 5 }], view);
    }

    [Fact]
    public void A_kick_lies_over_every_screen_and_a_failed_resume_can_be_tried_again()
    {
        using var game = MissionScene.Play(9, Devices.On(_server));
        var faults = HostedServices.Host.Faults;
        PartyView.Open();
        game.Run(1f);
        _server.Publish($"users/{SaveHandler.UserGuid}/Session/Current/SessionId", "\"another\"");
        game.RunUntil(() => Starting.OffersStart);

        // The |= keeps the line broken once it has been cut, even when later requests are reads.
        // The claim itself has taken effect, so the failure falls on the reload that follows.
        faults.TookEffect = request => faults.IsOffline |= request.Method != HttpMethod.Get; // the line breaks right after the claim
        game.Expect("account data reload");
        TapStartUntilBlocked("account data reload");

        (faults.TookEffect, faults.IsOffline) = (null, false);
        // The second attempt gets past the reload and fails one stage later, in a handler of the
        // game. Only when this is detached can the third succeed.
        GameManager.OnAllSaveLoadedCompleted += Fail;
        game.Expect("a loose screw");
        game.Expect("STARTUP-EXCEPTION");
        TapStartUntilBlocked("post-login initialization");

        GameManager.OnAllSaveLoadedCompleted -= Fail;
        game.PressStart();
        Assert.False(GameManager.Instance!.gamePaused || AccountSessionManager.AreWritesSuspended);

        void TapStartUntilBlocked(string stage)
        {
            game.Run(0.5f);
            game.Tap("Start");
            // Looks for the stage as well as the button, since Start is already on offer from the
            // attempt before. Until a resume has fully succeeded, writes must stay suspended.
            game.RunUntil(() => Starting.OffersStart && Starting.Message.EndsWith($"Stage: {stage}", StringComparison.Ordinal));
            Assert.True(AccountSessionManager.AreWritesSuspended);
        }

        static void Fail() => throw new InvalidOperationException("a loose screw");
    }

    [Fact]
    public void A_session_that_seems_lost_for_a_moment_sends_nobody_away()
    {
        using var game = MissionScene.Play(2, Devices.On(_server));
        var session = $"users/{SaveHandler.UserGuid}/Session/Current/SessionId";
        _server.Publish(session, "\"another\"");
        game.Focus(true);
        game.Run(0.5f);
        // Puts the game's own session id back after half a second. Two more seconds give a kick
        // that was wrongly decided time to show itself.
        _server.Publish(session, $"\"{AccountSessionManager.CurrentSessionId}\"");
        game.Run(2f);
        Assert.False(SessionGuard.IsAwaitingRemoteKickResume);
    }
}
