/*
 * Harms the files a played game leaves behind and checks that the next start keeps the account and
 * tells the player when it should. PlayBefore plays a mission, saves in steps and returns the
 * folder with the account as an unharmed copy reads it. DamagedFile.Harm or a deletion then
 * changes the folder, and PlayOn starts a game on it, compares the account before anything is
 * played, clicks through the dialog and returns its text. Other tests cover a folder that served
 * strangers or is deleted in play.
 */
using System.Text.Json.Nodes;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Damage;
using Velmoor.Game.Tests.Startup;
using Velmoor.Services.Embedded;
using Velmoor.Tests;

namespace Velmoor.Game.Tests.Save;

/// <summary>Damages the files of a data folder, and plays on.</summary>
public sealed class DamagedFolderTests : IDisposable
{
    private const int Mission = 20;
    private const int Page = 4096;
    private const string StoreFile = "services/services.db";
    /// <summary>
    /// PlayBefore reaches the first amount before its long wait and the second in nine saved steps,
    /// 112 to 120, so an account that lost its latest steps still lies between the two.
    /// </summary>
    private const int GoldInCopy = 111, Gold = 120;

    private readonly DirectoryInfo _folders = Directory.CreateTempSubdirectory("velmoor");

    public void Dispose() => _folders.Delete(recursive: true);

    [Theory]
    [InlineData("services.db", Damage.Emptied)]
    [InlineData("services.db", Damage.Junk)]
    [InlineData("account-*.json", Damage.Removed)]
    public void A_player_hears_of_a_damaged_file_and_plays_on_with_everything(string file, Damage damage)
    {
        var (folder, expected) = PlayBefore(wasKilled: false);
        DamagedFile.Harm(Directory.GetFiles(Path.Combine(folder, "services"), file).Single(), damage, at: 0, length: 1);
        Assert.NotEmpty(PlayOn(folder, expected));
    }

    [Theory]
    [InlineData("PlayOn", true)]
    [InlineData("NewGame", false)]
    public void A_device_that_has_forgotten_its_player_asks_before_it_begins_anew(string answer, bool playsOn)
    {
        var (folder, _) = PlayBefore(wasKilled: false);
        foreach (var signIn in Directory.GetFiles(folder, "account-*.json", SearchOption.AllDirectories))
            File.Delete(signIn);

        using (var game = Starting.AtSplash(Later(folder)))
        {
            game.Tap("Start");
            game.RunUntil(() => Scene.Find<DamagedSaveView>() is not null);
            Assert.Contains("Is it yours?", Scene.Get<DamagedSaveView>().Text.Text);
            game.Tap(answer);
            game.RunUntil(() => MissionScene.IsPlaying, what: "The start");
            // Checks both answers at once: playing on means no new save and 120 gold, a new game
            // means a new save and another amount.
            Assert.Equal((!playsOn, playsOn), (GameManager.Instance!.isNewSave, Wallet.Amount(CurrencyType.Gold) == Gold));
        }

        Assert.Equal("", PlayOn(folder, expected: null)); // it knows them again
    }

    [Fact]
    public void A_folder_that_served_others_first_takes_none_of_them_for_its_player()
    {
        var folder = _folders.CreateSubdirectory("served").FullName;
        // The server, its port and the friend are closed before the game opens the same folder,
        // which then holds an account that isn't the player's.
        using (var server = new EmbeddedServer(TimeProvider.System, folder))
        using (var port = Stranger.OpenPort(server))
        using (var friend = new Stranger(port.Address))
            Assert.True(friend.Put($"users/{friend.Id}/PlayerSave/Player/playerName", "Setri"));

        using var game = Starting.Playing(new GameOptions { DataFolder = folder }); // which nothing holds up
        Assert.True(GameManager.Instance!.isNewSave);
    }

    [Fact]
    public void A_folder_that_is_deleted_in_play_is_written_again()
    {
        if (OperatingSystem.IsWindows())
            return; // which doesn't let go of an open file

        var folder = _folders.CreateSubdirectory("live").FullName;
        using (var game = MissionScene.Play(Mission, new GameOptions { DataFolder = folder }))
        {
            Directory.Delete(folder, recursive: true);
            CommonSteps.Own(CurrencyType.Gold, Gold);
            game.Run(1f);
            Assert.Contains("nothing is missing", CommonSteps.Toast);
        }

        using var again = Starting.Playing(Later(folder));
        Assert.Equal(Gold, Wallet.Amount(CurrencyType.Gold));
    }

    [Theory(Explicit = true)] // each file in some twenty ways: for changes to what lies in the data folder
    [InlineData(false)]
    [InlineData(true)]
    public void No_single_damage_loses_an_account(bool wasKilled)
    {
        var (folder, expected) = PlayBefore(wasKilled);
        var cases = Directory.GetFiles(folder, "*", SearchOption.AllDirectories)
            .SelectMany(file => WaysToHarm(new FileInfo(file).Length).Select(harm => (File: Path.GetRelativePath(folder, file), harm)))
            .ToList();

        var failures = new List<string>();
        Parallel.ForEach(cases, new ParallelOptions { MaxDegreeOfParallelism = 4 }, (damaged, _, number) =>
        {
            var copy = KilledGames.Copy(folder, _folders.CreateSubdirectory($"{wasKilled}{number}"));
            var (damage, at, length) = damaged.harm;
            var target = Path.Combine(copy, damaged.File);
            File.Copy(Path.Combine(folder, damaged.File), target, overwrite: true);
            // Measured before the harm, which may change the length. In a file of 8000 bytes, harm
            // from byte 4000 on counts as the end.
            var isAtEnd = damage == Damage.Cut || at >= new FileInfo(target).Length / 2;
            DamagedFile.Harm(target, damage, at, length);
            var failure = Record.Exception(() => Devices.PlayOnAnother(() =>
            {
                var isLog = damaged.File.EndsWith("-wal", StringComparison.Ordinal);
                var told = PlayOn(copy, expected, mayBeOlder: isLog);
                // Harm to the store, or to the first half of a killed game's log, has to be told.
                // Harm to files other than logs and sign-ins has to pass in silence. For the rest
                // both are accepted, and just the account counts.
                if (damaged.File == StoreFile || (isLog && wasKilled && !isAtEnd)) // without its end, a log is as after an earlier kill
                    Assert.NotEmpty(told);
                else if (!isLog && !damaged.File.StartsWith("services/account", StringComparison.Ordinal)) // where a byte may mean nothing
                    Assert.Empty(told);
            }));
            // The cases run on up to four threads, and List takes no concurrent writes. Failures
            // are gathered so that one bad case doesn't hide the others.
            lock (failures)
            {
                if (failure is not null)
                    failures.Add($"{damaged.File} {damaged.harm}: {failure.Message}");
            }
        });

        // Keeps the test from passing on a folder with hardly any files.
        Assert.True(cases.Count > 100, $"{cases.Count} cases");
        Assert.True(failures.Count == 0, string.Join("\n", failures));
    }

    /// <summary>Earns gold, goes on until a copy is made, and earns more.</summary>
    /// <returns>The folder, and the account in it.</returns>
    private (string Folder, JsonNode Account) PlayBefore(bool wasKilled)
    {
        var folder = _folders.CreateSubdirectory("live").FullName;
        using (var game = MissionScene.Play(Mission, new GameOptions { DataFolder = folder }))
        {
            CommonSteps.Own(CurrencyType.Gold, GoldInCopy);
            game.Pass(seconds: 301);
            for (var i = 0; i < 9; i++)
            {
                CommonSteps.Own(CurrencyType.Gold, GoldInCopy + 1 + i);
                game.Await(SaveHandler.FlushPendingWritesAsync());
            }

            // Copied while the game is still open, so the files are as a kill would leave them,
            // without what closing does.
            if (wasKilled)
                folder = KilledGames.Copy(folder, _folders.CreateSubdirectory("killed"));
        }

        // Reads the account from one more copy, as starting a game on the folder itself could
        // change the files that are to be harmed.
        using var whole = Starting.AtSplash(Later(KilledGames.Copy(folder, _folders.CreateSubdirectory("whole"))));
        return (folder, ReadAccount(whole));
    }

    /// <returns>What the player is told before the game goes on.</returns>
    private static string PlayOn(string folder, JsonNode? expected, bool mayBeOlder = false)
    {
        using var game = Starting.AtSplash(Later(folder));
        var account = ReadAccount(game);
        if (mayBeOlder)
            Assert.InRange((long)account["Currency"]!["Gold"]!["amount"]!, GoldInCopy, Gold);
        else if (expected is not null)
            Assert.True(JsonNode.DeepEquals(expected, account), "Something is missing");

        var told = "";
        game.Tap("Start");
        // Looks again after each click, so several dialogs in a row are passed and the text of the
        // last one is returned; without a dialog it stays empty.
        game.RunUntil(
            () =>
            {
                if (Scene.Find<DamagedSaveView>() is not { } view)
                    return MissionScene.IsPlaying;
                told = view.Text.Text;
                view.PlayOn.Click();
                return false;
            },
            what: "The start");
        return told;
    }

    private static GameOptions Later(string folder) => new() { DataFolder = folder, StartUtc = new GameOptions().StartUtc!.Value.AddHours(1) };

    private static JsonNode ReadAccount(GameHost game) =>
        JsonNode.Parse(game.Await(Shop.Account(HostedServices.Accounts.Current!.Id).ReadAsync()).RawJson)!;

    private static IEnumerable<(Damage Damage, int At, int Length)> WaysToHarm(long size)
    {
        yield return (Damage.Removed, 0, 0);
        // An empty file has nothing to cut or overwrite, so removal is its one case.
        if (size == 0)
            yield break;

        yield return (Damage.Emptied, 0, 0);
        yield return (Damage.Cut, (int)size / 2, 0);
        yield return (Damage.Junk, 0, (int)size);
        // Single bytes at each eighth: 0, 12, 25, 37 and so on for 100 bytes.
        for (var i = 0; i < 8; i++)
            yield return (Damage.Junk, (int)(size * i / 8), 1);
        // Whole blocks at the quarters, rounded down to a multiple of Page, for files above 32768
        // bytes. With 40960 bytes there are 10 blocks, and those at 0, 2, 5 and 7 are harmed.
        for (var i = 0; i < 4 && size > 8 * Page; i++)
            yield return (Damage.Junk, (int)(size / Page * i / 4) * Page, Page);
    }
}
