/*
 * Cuts the line to an embedded database while the game plays, and checks that the changes kept in
 * the data folder reach the account later, once, and only where nobody else has taken it over. The
 * server lives as long as the test, so games opened through On meet the same account.
 * PlayWhileAway leaves purchases unsent and returns the folder, or a copy of it as a kill would
 * leave it. A purchase through Shop turns one gold into one gem and one note, so an account that
 * began with 100 gold shows at a glance what arrived.
 */
using System.Net;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Save.Cloud;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Damage;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Tests.CampCombat;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Embedded;
using Velmoor.Tests;

namespace Velmoor.Game.Tests.Save;

/// <summary>The database is away, and the player doesn't wait for it.</summary>
public sealed class AwayTests : IDisposable
{
    /// <summary>
    /// Holds the data folders of one test side by side: the one that is played in, and the copies
    /// that stand for killed games.
    /// </summary>
    private readonly DirectoryInfo _folders = Directory.CreateTempSubdirectory("velmoor");
    private readonly EmbeddedServer _server = new(TimeProvider.System);

    public void Dispose()
    {
        // The games of a test are closed by then. The server goes before the folders are deleted.
        _server.Dispose();
        _folders.Delete(recursive: true);
    }

    [Theory]
    [InlineData(false, null)]
    [InlineData(true, null)]
    [InlineData(true, Damage.Removed)]
    [InlineData(true, Damage.Cut)]
    [InlineData(true, Damage.Junk)]
    public void A_game_that_ends_while_the_database_is_away_goes_on_from_there(bool isKilled, Damage? damage)
    {
        // One gem is stored before the line goes and seven are bought after it: 100 - 8 = 92 gold.
        var folder = PlayWhileAway(gems: 7, isKilled);
        // Without damage this is skipped. Single demands that all seven purchases lie in one file
        // at the top, so the harm hits that very file, and still nothing may be lost.
        if (damage is { } harm)
            DamagedFile.Harm(FindUnsent(folder).Single(), harm, at: 100, length: 1);

        using (Open(folder))
            Assert.Equal(new Shop(Gold: 92, Gems: 8, Noted: 8), Shop.Now);
        // Once the changes are delivered their file must go, or a later start would send them
        // again.
        Assert.Empty(FindUnsent(folder));
    }

    /// <param name="name">What is on the disk is called by the account and the session.</param>
    [Theory]
    [InlineData("{0}.json", true, 92)] // an older version has kept it: there was one file for all sessions
    [InlineData("{0}-{1}.json", false, 99)] // a power cut has spoilt it
    [InlineData("{0}-{1}.json.new", false, 99)] // a kill came in the middle of the first writing
    public void A_start_takes_up_what_can_be_read_and_clears_away_the_rest(string name, bool isWhole, long gold)
    {
        var folder = PlayWhileAway(gems: 7, isKilled: true);
        foreach (var file in FindUnsent(folder, SearchOption.AllDirectories))
        {
            // The session follows the last dash. What stands before it still has the folder in
            // front, so the renamed file stays where it was: x/unsent-A-S.json becomes
            // x/unsent-A.json under the first pattern.
            var session = file.LastIndexOf('-');
            File.Move(file, string.Format(name, file[..session], Path.GetFileNameWithoutExtension(file[(session + 1)..])));
        }

        // Does nothing for the whole file. The others are emptied in the subfolders too, so that
        // no second copy can help out, and only the one stored gem is left: 99 and 1.
        foreach (var file in FindUnsent(folder, SearchOption.AllDirectories).Where(_ => !isWhole))
            File.WriteAllText(file, "");

        using (Open(folder))
            Assert.Equal(new Shop(gold, Gems: 100 - gold, Noted: 100 - gold), Shop.Now);
        Assert.Empty(FindUnsent(folder, SearchOption.AllDirectories));
    }

    [Fact]
    public void What_comes_twice_counts_once()
    {
        var folder = PlayWhileAway(gems: 7, isKilled: true);
        var kept = FindUnsent(folder).Single();
        var text = File.ReadAllText(kept);
        using (var game = new GameHost(On(folder)))
        {
            HostedServices.Host.Faults.LosesAnswers = true; // they arrive, and the game hears nothing of it
            // The kept changes arrive, but without an answer the start has to give up and report
            // failures.
            game.Await(SaveHandler.InitializeAsync(), withinSeconds: 30f);
            Assert.NotEmpty(SaveHandler.GetInitialLoadFailures());
        }

        // An unconfirmed delivery must leave the file as it was, because the game can't know that
        // it arrived.
        Assert.Equal(text, File.ReadAllText(kept));
        // The second start sends the same seven purchases again. The result is 92 and 8, not 85
        // and 15.
        using (Open(folder))
            Assert.Equal(new Shop(Gold: 92, Gems: 8, Noted: 8), Shop.Now);
    }

    [Fact]
    public void Who_presses_start_again_and_again_until_the_database_is_back_has_lost_nothing()
    {
        var folder = PlayWhileAway(gems: 7, isKilled: true);
        using var game = new GameHost(On(folder));
        Line.IsOffline = true;
        // Two failed starts in one game: the second must not take the first one's empty state for
        // play and write it over the file.
        for (var i = 0; i < 2; i++)
        {
            game.Await(SaveHandler.InitializeAsync());
            Assert.NotEmpty(SaveHandler.GetInitialLoadFailures());
        }

        Line.IsOffline = false;
        game.Await(SaveHandler.InitializeAsync());
        // A minute of play gives late or repeated sending the time to spoil the amounts, if it
        // could.
        game.Run(60f);
        Assert.Equal(new Shop(Gold: 92, Gems: 8, Noted: 8), Shop.Now);
        Assert.Null(SaveHandler.LostPlay);
    }

    [Fact]
    public void One_record_that_the_database_would_never_take_keeps_neither_the_player_out_nor_the_others()
    {
        // A key of 800 characters is longer than the 768 bytes that Firebase allows, so this
        // record is refused at each attempt. The seven purchases kept with it must get through all
        // the same.
        var folder = PlayWhileAway(gems: 7, isKilled: true, andThen: static () => new RawItemSaveData { KEY = new string('x', 800) }.ChangeAmount(1, invoke: false));
        using var game = new GameHost(On(folder));
        game.Await(SaveHandler.InitializeAsync());
        Assert.Equal(new Shop(Gold: 92, Gems: 8, Noted: 8), Shop.Now);
    }

    /// <summary>On a slow line, where a start gives up after 20 seconds.</summary>
    [Theory]
    [InlineData("", "null", false)] // the account is deleted
    [InlineData("/Session/Current/SessionId", "\"another\"", true)] // or taken over, in just this moment
    public void Whose_play_is_refused_as_a_whole_need_not_wait_until_each_record_is(string node, string value, bool isPlayLost)
    {
        var folder = PlayWhileAway(gems: 7, isKilled: true, andThen: static () =>
        {
            // Sent one by one at 0.1 seconds each, 300 records would need 30 seconds, more than a
            // start has.
            for (var i = 0; i < 300; i++)
                new RawItemSaveData { KEY = $"{i}" }.ChangeAmount(1, invoke: false);
        });
        using var game = new GameHost(On(folder));
        var account = HostedServices.Accounts.Current!.Id;
        Line.Delay = TimeSpan.FromSeconds(0.1);
        // Runs when a request has taken effect on the server. The account changes right after the
        // session was asked for, so the game has just seen it in order when its play is refused.
        Line.TookEffect = request =>
        {
            if (request.RequestUri!.AbsolutePath.EndsWith("SessionId.json", StringComparison.Ordinal))
                _server.Publish($"users/{account}{node}", value);
        };

        // Two seconds suffice only if the game stops after the refusal of the whole.
        game.Await(SaveHandler.InitializeAsync(), withinSeconds: 2f);
        Assert.Empty(SaveHandler.GetInitialLoadFailures());
        // Play is called lost only when somebody else has the account. With the account deleted
        // there is nothing to come back to, and no loss is told.
        Assert.Equal(isPlayLost, SaveHandler.LostPlay is not null);
    }

    [Theory]
    [InlineData(1, "a few seconds")]
    [InlineData(50, "a minute")]
    [InlineData(100, "2 minutes")]
    [InlineData(3590, "an hour")]
    [InlineData(86000, "a day")]
    [InlineData(259200, "3 days")]
    public void Lost_time_is_told_as_one_would_say_it(int seconds, string words)
    {
        using var game = new GameHost();
        // Times go to the nearest unit and not down: 100 seconds are 1.67 minutes and become 2,
        // and 86000 seconds are 23.9 hours and become a day.
        Assert.Equal(words, DamagedSave.Describe(TimeSpan.FromSeconds(seconds)));
    }

    /// <summary>Ten gems at once, for a price that the game sees only once it is stored. Others are bought while it waits.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)] // once the database has taken it, and before it can say so
    public void A_purchase_that_waited_is_paid_and_there_however_the_game_ends(bool isKilled)
    {
        var folder = _folders.CreateSubdirectory("live").FullName;
        using (var game = Open(folder))
        {
            Shop.Open(game, gold: 100);
            Shop.BuyGem();
            game.Run(1f);
            Line.IsOffline = true;
            // The amounts are worked out from the 99 and 1 of this moment. The task can't end
            // while the line is cut, so nobody awaits it.
            SaveHandler.CommitAtomicallyAsync([new CurrencySaveData { KEY = "Gold", amount = 89 }, new CurrencySaveData { KEY = "Gem", amount = 11 }]).Forget();
            // Bought while the other waits, so the waiting purchase must count as 10 gold less and
            // 10 gems more. Stored as plain amounts it would wipe this one out. Together: 99 - 10
            // - 1 = 88.
            Shop.BuyGem();
            game.Run(1f);
            Line.IsOffline = false;
            if (isKilled)
            {
                // Waits for the first request that writes. The folder is copied when the server
                // has it and the game doesn't know yet, and then the line is cut for good. The
                // check for IsOffline keeps later requests from making another copy.
                Line.TookEffect = request =>
                {
                    if (request.Method == HttpMethod.Get || Line.IsOffline)
                        return;
                    folder = KilledGames.Copy(folder, _folders.CreateSubdirectory("killed"));
                    Line.IsOffline = Line.LosesAnswers = true;
                };
                game.Run(5f);
                game.Expect("Pending writes have NOT been confirmed by the server.");
            }
        }

        // Unless it was killed, the game had its line back only at its very end, so closing it had
        // to send everything.
        using (Open(folder))
            Assert.Equal(new Shop(Gold: 88, Gems: 12, Noted: 2), Shop.Now);
    }

    [Theory]
    [InlineData(1, false, 88)]
    [InlineData(0, true, 99)] // the player was told so, and may have chosen something else
    public void A_purchase_that_waits_outlives_a_kill_unless_it_was_refused(int gemsKeptBefore, bool isRefused, long gold)
    {
        var folder = _folders.CreateSubdirectory("live").FullName;
        using (var game = Open(folder))
        {
            Shop.Open(game, gold: 100);
            Shop.BuyGem();
            game.Run(1f);
            Line.IsOffline = true;
            // With one gem kept before, there is already a file when the purchase comes. With
            // none, the purchase itself has to start one.
            for (var i = 0; i < gemsKeptBefore; i++)
                Shop.BuyGem();
            game.Run(1f);
            var purchase = SaveHandler.CommitAtomicallyAsync([new CurrencySaveData { KEY = "Gold", amount = 88 }, new CurrencySaveData { KEY = "Gem", amount = 12 }]);
            game.Run(1f);
            if (isRefused)
            {
                (Line.IsOffline, Line.Refusal) = (false, HttpStatusCode.BadRequest);
                // The line is back but refuses, until the purchase fails for the caller. From then
                // on it may not be taken up again.
                game.RunUntil(() => purchase.IsFaulted);
                game.Run(1f);
            }

            folder = KilledGames.Copy(folder, _folders.CreateSubdirectory("killed"));
            (Line.IsOffline, Line.Refusal) = (false, null);
            // The copied game is the killed one, while this one goes on with a good line. If it
            // delivers the purchase, the copy must not pay a second time.
            game.Run(10f);
        }

        // Kept: 100 - 1 - 1 - 10 = 88. Refused: only the gem bought at the start counts, which
        // leaves 99.
        using (Open(folder))
            Assert.Equal(new Shop(gold, Gems: 100 - gold, Noted: 1 + gemsKeptBefore), Shop.Now);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Two_purchases_that_wait_are_both_paid(bool isKilled)
    {
        var folder = _folders.CreateSubdirectory("live").FullName;
        using (var game = Open(folder))
        {
            Shop.Open(game, gold: 100);
            game.Run(1f);
            Line.IsOffline = true;
            SaveHandler.CommitAtomicallyAsync([new CurrencySaveData { KEY = "Gold", amount = 90 }, new CurrencySaveData { KEY = "Gem", amount = 10 }]).Forget();
            game.Run(1f);
            // The first purchase isn't visible yet, so this one too is worked out from 100 gold.
            // Both count as differences: 100 - 10 - 5 = 85.
            SaveHandler.CommitAtomicallyAsync([new CurrencySaveData { KEY = "Gold", amount = 95 }, new CurrencySaveData { KEY = "Gem", amount = 5 }]).Forget();
            game.Run(1f);
            if (isKilled)
                folder = KilledGames.Copy(folder, _folders.CreateSubdirectory("killed"));
            Line.IsOffline = false;
            game.Run(5f);
        }

        using (Open(folder))
            Assert.Equal(new Shop(Gold: 85, Gems: 15, Noted: 0), Shop.Now);
    }

    [Fact]
    public void What_arrived_in_the_end_never_comes_back_over_what_is_newer()
    {
        var folder = "";
        using (var game = Open(_folders.CreateSubdirectory("live").FullName))
        {
            Shop.Open(game, gold: 100);
            for (var outage = 0; outage < 3; outage++)
            {
                // Each round buys one gem without a line and one with it, so three rounds make
                // six.
                Line.IsOffline = true;
                Shop.BuyGem();
                game.Run(3f);
                Line.IsOffline = false;
                game.Run(5f);
                Shop.BuyGem();
                game.Step(); // and in this moment it is killed
                // Only the copy from the last round is opened. If it still held the play of the
                // outage, it would set 95 gold and 5 gems over the newer 94 and 6.
                folder = KilledGames.Copy(game.Options.DataFolder!, _folders.CreateSubdirectory($"{outage}"));
            }
        }

        using (Open(folder))
            Assert.Equal(new Shop(Gold: 94, Gems: 6, Noted: 6), Shop.Now);
    }

    [Fact]
    public void What_a_full_disk_could_not_take_never_goes_back_to_what_it_took_before()
    {
        var folder = _folders.CreateSubdirectory("live").FullName;
        long shown;
        using (var game = Open(folder))
        {
            Shop.Open(game, gold: 1000);
            Line.IsOffline = true;
            Play(seconds: 3);
            // A folder with the name of the new file makes writing fail, while the older file with
            // the first 90 gems stays readable.
            var full = Directory.CreateDirectory(FindUnsent(folder).Single() + ".new"); // no new file can be written
            Play(seconds: 3);
            (Line.IsOffline, Line.Delay) = (false, TimeSpan.FromSeconds(0.05));
            // Now the database takes what the disk can't. From here on the older file is behind
            // what is stored.
            Play(seconds: 10);
            shown = Shop.Now.Gems;
            // Removed before the copy, so that the next start can write again.
            full.Delete();
            folder = KilledGames.Copy(folder, _folders.CreateSubdirectory("killed"));
            game.Run(1f);

            void Play(int seconds)
            {
                for (var frame = 0; frame < seconds * 30; frame++)
                {
                    Shop.BuyGem();
                    game.Step();
                }
            }
        }

        // 16 seconds at 30 purchases each make 480. The last few may have been on their way when
        // the game was killed, but a fall back to the older file would show far fewer.
        using (Open(folder))
            Assert.InRange(Shop.Now.Gems, shown - 10, shown);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_answer_to_older_play_leaves_what_the_disk_has_taken_since(bool isFullAgain)
    {
        var folder = _folders.CreateSubdirectory("live").FullName;
        using (var game = Open(folder))
        {
            Shop.Open(game, gold: 100);
            Line.IsOffline = true;
            BuyGems(10);
            var full = Directory.CreateDirectory(FindUnsent(folder).Single() + ".new"); // no new file can be written
            // The answer to this update lets the game send the following one, which holds only
            // what was bought up to here.
            LetOneUpdateThrough(); // the next is on its way from here on
            BuyGems(10);
            full.Delete();
            // The disk takes files again and now has all 30 gems, more than the update on its way.
            BuyGems(10);
            if (isFullAgain)
                full.Create();
            // This gem is the 31st. It reaches the disk only if the disk wasn't filled again.
            BuyGems(1);
            // The answer confirms the older play only. It may not clear or replace the file, which
            // knows more.
            LetOneUpdateThrough();
            folder = KilledGames.Copy(folder, _folders.CreateSubdirectory("killed"));
            game.Expect("Pending writes have NOT been confirmed by the server.");

            void BuyGems(int count)
            {
                for (var i = 0; i < count; i++)
                {
                    Shop.BuyGem();
                    game.Run(0.5f);
                }
            }

            void LetOneUpdateThrough()
            {
                (Line.IsOffline, Line.TookEffect) = (false, _ => Line.IsOffline = true);
                // Sends at once, without a frame in between. The line goes again as soon as one
                // request has taken effect, which the assertion below makes sure of.
                Shop.Account().RetryNow();
                Assert.True(Line.IsOffline);
            }
        }

        using (Open(folder))
            Assert.Equal(isFullAgain ? 30 : 31, Shop.Now.Gems);
    }

    [Theory]
    [InlineData(false, "Account/NotSaving")]
    [InlineData(true, "Account/Kept_Full")]
    public void Who_plays_on_safely_is_told_once_and_not_each_minute(bool isDatabaseFull, string term)
    {
        using var game = MissionScene.Play(7, On(_folders.CreateSubdirectory("desk").FullName) with { FrameSeconds = 1f / 20f });
        (Line.IsOffline, Line.Refusal) = (!isDatabaseFull, isDatabaseFull ? HttpStatusCode.InsufficientStorage : null);
        var secondsTold = 0;
        for (var second = 0; second < 150; second++)
        {
            // Another amount in each second keeps something waiting to be saved, so the game has
            // reason to repeat the message all the time.
            Own(CurrencyType.Gold, second);
            game.Run(1f);
            secondsTold += Scene.FindAll<Label>().Any(label => label.Text == Translate.T(term)) ? 1 : 0;
        }

        game.Expect("timed out after 1000ms"); // nor does the window hang for long when it is closed
        // Counts the seconds at whose end the message stood there. A single showing may last up to
        // 10 of the 150.
        Assert.InRange(secondsTold, 1, 10);
    }

    [Fact]
    public void An_account_that_was_played_elsewhere_since_is_that_one_whole_and_the_player_is_told()
    {
        var folder = _folders.CreateSubdirectory("desk").FullName;
        using (var game = Starting.Playing(On(folder)))
        {
            game.Await(HostedServices.Accounts.SignUpAsync("mira@mill.example", "blue door"));
            Own(CurrencyType.Gold, 100);
            game.Step();
            Line.IsOffline = true;
            // Stays unsent on the desk: 99 gold and a gem, against the 100 gold that the phone
            // will find.
            Shop.BuyGem();
            game.Expect("Pending writes have NOT been confirmed by the server.");
        }

        Devices.PlayOnAnother(() =>
        {
            using var phone = new GameHost(Devices.On(_server));
            phone.Await(HostedServices.Accounts.SignInAsync("mira@mill.example", "blue door"));
            phone.Await(SaveHandler.InitializeAsync());
            Own(CurrencyType.Gold, 40);
        });

        // The first start tells the player what was lost. The second must begin without that view,
        // as it was told already.
        for (var start = 0; start < 2; start++)
        {
            using var game = Starting.AtSplash(On(folder));
            game.Tap("Start");
            if (start == 0)
            {
                game.RunUntil(() => Scene.Find<DamagedSaveView>() is not null);
                Assert.Contains("played elsewhere", Scene.Get<DamagedSaveView>().Text.Text);
                game.Tap("PlayOn");
            }

            game.RunUntil(() => MissionScene.IsPlaying, what: "The start");
            // The phone's 40 gold stand alone. The gem from the desk isn't mixed in, or the
            // account would hold a purchase nobody paid for there.
            Assert.Equal((40, 0), (Wallet.Amount(CurrencyType.Gold), Wallet.Amount(CurrencyType.Gem)));
        }
    }

    /// <summary>The second takes the account over, and plays on while the database is away. The first is closed last.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the database went before it heard of the other
    public void Two_windows_on_one_folder_leave_each_other_s_play_alone(bool firstPlaysOn)
    {
        var folder = _folders.CreateSubdirectory("desk").FullName;
        using (var game = Starting.Playing(On(folder)))
        {
            Own(CurrencyType.Gold, 100);
            game.Step();
            // Offline from here, the first window can't learn that the second takes the account
            // over.
            Line.IsOffline = firstPlaysOn;
            Devices.PlayOnAnother(() =>
            {
                using var second = Starting.Playing(On(folder));
                // The second has claimed the account by now, so its 70 gold are the rightful play,
                // though they lie unsent in the shared folder.
                Line.IsOffline = true;
                Own(CurrencyType.Gold, 70);
                second.Run(20f);
                second.Expect("Pending writes have NOT been confirmed by the server.");
            });
            if (firstPlaysOn)
            {
                // Puts a second unsent play into the same folder, under the first window's
                // session. Neither file may replace the other.
                Own(CurrencyType.Gold, 130);
                game.Run(20f);
                game.Expect("Pending writes have NOT been confirmed by the server.");
            }
            else
            {
                game.RunUntil(() => SessionGuard.IsAwaitingRemoteKickResume && Starting.OffersStart, withinSeconds: 90f);
            }
        }

        using (var game = Starting.AtSplash(On(folder)))
        {
            game.Tap("Start");
            if (firstPlaysOn)
            {
                // The 130 gold can't be sent, since the second window had claimed the account. The
                // player hears of it and then has the 70.
                game.RunUntil(() => Scene.Find<DamagedSaveView>() is not null);
                game.Tap("PlayOn");
            }

            game.RunUntil(() => MissionScene.IsPlaying, what: "The start");
            Assert.Equal(70, Wallet.Amount(CurrencyType.Gold));
        }

        // Both plays are cleared away, the delivered one and the refused one.
        Assert.Empty(FindUnsent(folder));
    }

    /// <summary>The first has its line back in just the moment when one of the second's requests was answered.</summary>
    [Theory]
    [InlineData(2, true)]
    [InlineData(3, false)] // for a single update
    [InlineData(4, true)]
    [InlineData(5, true)]
    public void What_the_first_window_buys_while_a_second_starts_counts_once(int request, bool isBackForGood)
    {
        using var first = new Device();
        first.Start(_server, new GameOptions().StartUtc!.Value);
        first.Do(static game =>
        {
            game.RunUntil(() => MissionScene.IsPlaying);
            Line.IsOffline = true;
            Own(CurrencyType.Gold, 150);
            game.Run(1f);
            // Leaves 100 gold and 50 gems, still unsent when the second window starts on the same
            // folder.
            Buy(CurrencyType.Gem, 50);
            game.Run(1f);
        });

        using var second = new GameHost(On(first.Folder));
        Line.TookEffect = _ =>
        {
            // Counts the second window's requests down and breaks in at exactly one of them.
            // Further requests take the number below zero and do nothing.
            if (--request == 0)
                first.Do(PlayOn);
        };
        second.Await(SaveHandler.InitializeAsync());
        // Makes sure that the start had that many requests, as the test would prove nothing
        // otherwise.
        Assert.True(request <= 0);
        // Which window's play wins depends on the moment, but goods are swapped one for one, so
        // the sum is 150 whenever each purchase is there once and whole.
        Assert.Equal(150, Wallet.Amount(CurrencyType.Gold) + Wallet.Amount(CurrencyType.Gem) + Wallet.Amount(CurrencyType.MagicKey));

        void PlayOn(GameHost game)
        {
            game.Expect("Firebase write failed"); // where the account is the second's already
            Line.IsOffline = false;
            // For a single update the line goes again once the first request has taken effect, so
            // the first window sends one thing and can't send the next.
            Line.TookEffect = _ => Line.IsOffline = !isBackForGood;
            SaveHandler.FlushPendingWritesAsync().Forget(); // the player has looked away, which sends all at once
            game.Run(0.5f);
            Buy(CurrencyType.MagicKey, 100);
            game.Run(0.5f);
        }

        static void Buy(CurrencyType goods, int amount)
        {
            Wallet.Take(CurrencyType.Gold, amount);
            Wallet.Add(goods, amount);
        }
    }

    [Fact]
    public void What_a_second_window_sends_for_the_first_is_not_called_lost()
    {
        var folder = _folders.CreateSubdirectory("desk").FullName;
        using (var game = Starting.Playing(On(folder)))
        {
            Line.IsOffline = true;
            Own(CurrencyType.Gold, 70);
            // Long enough for the 70 gold to be kept on the disk, where the second window finds
            // and delivers them.
            game.Run(20f);
            Devices.PlayOnAnother(() =>
            {
                using var second = Starting.Playing(On(folder));
                Assert.Equal(70, Wallet.Amount(CurrencyType.Gold));
            });
            Line.IsOffline = false;
            game.Expect("Firebase write failed");
            // The first window is still turned away, because the account has passed to the second.
            game.RunUntil(() => SessionGuard.IsAwaitingRemoteKickResume && Starting.OffersStart, withinSeconds: 90f);
        }

        // The first window's write was refused, yet its play had arrived through the other. So
        // there is no loss to tell.
        using (Starting.Playing(On(folder)))
            Assert.Equal((70, null), (Wallet.Amount(CurrencyType.Gold), SaveHandler.LostPlay));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_game_that_was_refused_for_a_while_loses_nothing_unless_somebody_else_has_played(bool hasPlayedElsewhere)
    {
        using var game = Starting.Playing(On(_folders.CreateSubdirectory("desk").FullName));
        Own(CurrencyType.Gold, 100);
        game.Step();
        Line.IsOffline = true;
        Own(CurrencyType.Gold, 70);
        game.Run(15f);
        // Remembered so that the account can be given back to this very session below.
        var session = AccountSessionManager.CurrentSessionId;
        Publish("another");
        Line.IsOffline = false;
        game.Expect("Firebase write failed");
        game.RunUntil(() => SessionGuard.IsAwaitingRemoteKickResume && Starting.OffersStart, withinSeconds: 90f);

        // With its own session there again, the game may deliver the 70 gold. With a stranger's,
        // the stored 100 stand and the 70 are told as lost.
        if (!hasPlayedElsewhere) // it was another database, and the right one is back
            Publish(session!);
        game.Tap("Start");
        if (hasPlayedElsewhere)
        {
            game.RunUntil(() => Scene.Find<DamagedSaveView>() is not null);
            game.Tap("PlayOn");
        }

        game.RunUntil(() => MissionScene.IsPlaying && Scene.Find<SplashScreen>() is null, what: "The return");
        Assert.Equal(hasPlayedElsewhere ? 100 : 70, Wallet.Amount(CurrencyType.Gold));

        // The server takes JSON, so the name needs quotes of its own.
        void Publish(string player) => _server.Publish($"users/{SaveHandler.UserGuid}/Session/Current/SessionId", $"\"{player}\"");
    }

    [Fact]
    public void Who_stays_because_a_deletion_found_no_database_goes_on_from_the_latest_play()
    {
        var folder = _folders.CreateSubdirectory("desk").FullName;
        using (var game = MissionScene.Play(2, On(folder)))
        {
            Line.IsOffline = true;
            Own(CurrencyType.Gold, 70);
            game.Run(15f);
            UIController.PopupUI(Template.Named("SettingView"), UILayers.Screens);
            game.Run(0.5f);
            game.Expect("Failed to delete account");
            game.Press("DeleteAccount");
            // Suspended writes show that the deletion has begun. Writes resumed show that it has
            // given up, and only then does the line come back.
            game.RunUntil(() => AccountSessionManager.AreWritesSuspended);
            Controls.ReleaseAll();
            game.RunUntil(() => !AccountSessionManager.AreWritesSuspended, withinSeconds: 60f);
            Line.IsOffline = false;
            game.Run(30f);
            // Must win over the 70 gold kept from before the deletion, both in the database and at
            // the next start.
            Own(CurrencyType.Gold, 200);
            game.Run(5f);
        }

        using (Open(folder))
            Assert.Equal(200, Wallet.Amount(CurrencyType.Gold));
    }

    [Fact]
    public void What_a_return_could_not_send_either_outlives_the_game()
    {
        var folder = _folders.CreateSubdirectory("desk").FullName;
        using var game = Open(folder);
        // A second keeper for the same account, beside the game's own, with a session that isn't
        // the current one.
        var unsent = new UnsentChanges(SaveHandler.UserGuid) { Session = "refused" };
        unsent.Keep(() => new() { ["Currency/Gold/amount"] = 70 }, price: null);
        // Gives the change time to reach the disk before it is given up.
        game.Run(15f);
        unsent.GiveUp();

        Line.IsOffline = true;
        unsent.DeliverAsync().Forget();
        // Nothing new to keep must not be read as nothing left to send: the delivery is still
        // under way, and the file is the only copy.
        unsent.Keep(() => [], price: null); // as the game does at its end
        Assert.NotEmpty(FindUnsent(folder));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_looks_in_while_another_database_answers_has_the_hero_again_with_the_right_one(bool beginsAnew)
    {
        var folder = PlayWhileAway(gems: 7, isKilled: true);
        // This server has never seen the account. The game inside is closed before the server
        // goes.
        using (var wrong = new EmbeddedServer(TimeProvider.System))
        using (Starting.AtSplash(Devices.On(wrong) with { DataFolder = folder }))
        {
            Assert.Equal(Translate.T("Account/NoLongerThere"), Starting.Message);
            // Even a new beginning on the wrong database must leave the old account and its unsent
            // play in the folder.
            if (beginsAnew)
                GameHost.Current.PressStart();
        }

        using var game = Starting.AtSplash(On(folder));
        Assert.Equal("", Starting.Message);
        game.Await(SaveHandler.InitializeAsync());
        Assert.Equal(new Shop(Gold: 92, Gems: 8, Noted: 8), Shop.Now);
    }

    /// <summary>
    /// Finds half-written ".new" files as well, but no folders, so the one that plays a full disk
    /// isn't counted. Subfolders are searched only on request.
    /// </summary>
    private static string[] FindUnsent(string folder, SearchOption where = SearchOption.TopDirectoryOnly) =>
        Directory.GetFiles(Path.Combine(folder, "services"), "*unsent*", where);

    /// <summary>
    /// Two games given the same folder here are two windows on one device.
    /// </summary>
    private GameOptions On(string folder) => Devices.On(_server) with { DataFolder = folder };

    private GameHost Open(string folder)
    {
        var game = new GameHost(On(folder));
        game.Await(SaveHandler.InitializeAsync());
        Assert.Empty(SaveHandler.GetInitialLoadFailures());
        return game;
    }

    /// <summary>Has 100 gold, and buys one gem before the database goes.</summary>
    /// <returns>The data folder.</returns>
    private string PlayWhileAway(int gems, bool isKilled, Action? andThen = null)
    {
        var folder = _folders.CreateSubdirectory("live").FullName;
        using var game = Open(folder);
        Shop.Open(game, gold: 100);
        Shop.BuyGem();
        // Lets the first gem reach the database, which then holds 99 and 1. Tests that lose the
        // file fall back to this.
        game.Run(1f);
        Line.IsOffline = true;
        for (var i = 0; i < gems; i++)
        {
            Shop.BuyGem();
            // A second for each purchase, so that it is kept on the disk and not only in memory.
            game.Run(1f);
        }

        // Whatever a test adds is changed without a line too, and the second after it brings it to
        // the disk.
        andThen?.Invoke();
        game.Run(1f);
        game.Expect("Pending writes have NOT been confirmed by the server.");
        // The copy is taken while the game still runs, so it lacks whatever closing would have
        // written. Without a kill, the game is closed before the caller gets the folder.
        return isKilled ? KilledGames.Copy(folder, _folders.CreateSubdirectory("killed")) : folder;
    }
}
