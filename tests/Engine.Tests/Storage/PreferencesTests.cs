/*
 * Checks that saved preferences survive a restart, a damaged file, a refusing disk and a killed
 * process. Play stands for one run of the game: it opens a host on a folder, runs an action, and
 * returns the lines logged meanwhile, so calling it twice on a folder shows what was really
 * stored. For the last test WriteUntilKilled turns a second process into an endless writer, and
 * the numbers it printed are compared with those found on disk.
 */
using System.Runtime.CompilerServices;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Logging;
using Velmoor.Engine.Storage;
using Velmoor.Tests;

namespace Velmoor.Engine.Tests.Storage;

public sealed class PreferencesTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("preferences").FullName;

    /// <summary>
    /// Hides System.IO.File inside this class, which is why the tests write that name out in full.
    /// </summary>
    private string File => Path.Combine(_folder, "preferences.json");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Values_have_one_kind_and_outlast_the_game_once_saved()
    {
        Play(() =>
        {
            Preferences.SetInt("a", 1);
            // A key holds one kind at a time: the float replaces the integer, so GetInt("a", 5)
            // later falls back to 5.
            Preferences.SetFloat("a", 0.1f);
            Preferences.SetInt("b", int.MinValue);
            Preferences.SetText("c", "ü\n\"");
            Preferences.SetInt("d", 1);
            Preferences.Save();
            Preferences.Delete("d");
            Preferences.Save();
            // Set after the last Save and therefore lost: the next run still finds int.MinValue.
            Preferences.SetInt("b", 7);
        });

        Play(() =>
        {
            Assert.Equal((5, 0.1f, ""), (Preferences.GetInt("a", 5), Preferences.GetFloat("a"), Preferences.GetText("a")));
            Assert.Equal((int.MinValue, "ü\n\""), (Preferences.GetInt("b"), Preferences.GetText("c")));
            Assert.Equal((true, false), (Preferences.Has("c"), Preferences.Has("d")));
        });
    }

    [Theory]
    [InlineData("")]
    [InlineData("null")]
    [InlineData("{\"Ints\":{\"a\":2")]
    [InlineData("\0\0\0\0")]
    public void A_damaged_file_is_set_aside_and_the_last_good_one_used(string damage)
    {
        Play(() => SaveInt(1));
        // The second save leaves the first as the last good version, so after the damage 1 is
        // found and not 2.
        Play(() => SaveInt(2));
        System.IO.File.WriteAllText(File, damage);

        Assert.Single(Play(() =>
        {
            Assert.Equal(1, Preferences.GetInt("a"));
            SaveInt(3);
        }));

        Assert.Equal(damage, System.IO.File.ReadAllText(File + ".damaged"));
        // Saving 3 has repaired the state: this run logs nothing and reads the new value.
        Assert.Empty(Play(() => Assert.Equal(3, Preferences.GetInt("a"))));

        static void SaveInt(int value)
        {
            Preferences.SetInt("a", value);
            Preferences.Save();
        }
    }

    [Fact]
    public void A_refusing_disk_is_reported_and_tried_again()
    {
        Directory.CreateDirectory(File + ".next"); // in the way of the new version
        using var game = new GameHost(new GameOptions { DataFolder = _folder });
        game.Expect("could not be saved");
        Preferences.SetInt("a", 1);

        Assert.False(Preferences.Save());
        Directory.Delete(File + ".next");
        // Nothing was set in between, so the failed attempt must have left the value waiting to be
        // saved.
        Assert.True(Preferences.Save());
        Assert.True(System.IO.File.Exists(File));
    }

    /// <summary>Another process saves without a pause and tells each number it has saved, until it is killed in the middle.</summary>
    [Fact]
    public async Task Nothing_saved_is_lost_when_the_game_is_killed()
    {
        await Task.WhenAll(Enumerable.Range(0, 4).Select(game => Task.Run(async () =>
        {
            var folder = Path.Combine(_folder, $"{game}");
            for (var kill = 0; kill < 5; kill++)
            {
                // Varies the moment of the kill: game 3 at kill 4 waits for 1 + (3 + 28) % 20 = 12
                // lines.
                var told = await KilledProgram.RunAsync(folder, lines: 1 + (game + kill * 7) % 20);
                var saved = int.Parse(told[^1]);
                Assert.Empty(Play(folder, () =>
                {
                    var found = Preferences.GetInt("number");
                    Assert.InRange(found, saved, saved + 1); // the next one may have been saved and not told
                    // The text is computed from the number, so a mixture of two saves would show
                    // here.
                    Assert.Equal(TextOf(found), Preferences.GetText("text"));
                }));
            }
        })));
    }

    /// <summary>Turns this very program into the writer, before it looks for tests.</summary>
    [ModuleInitializer]
    internal static void WriteUntilKilled()
    {
        // A module initializer runs in ordinary test runs too, where no order is given and it must
        // return at once.
        if (!KilledProgram.HasOrder(out var folder))
            return;

        using var game = new GameHost(new GameOptions { DataFolder = folder });
        for (var number = Preferences.GetInt("number") + 1; ; number++)
        {
            Preferences.SetInt("number", number);
            Preferences.SetText("text", TextOf(number));
            Preferences.Save();
            // Told only after Save has returned, so a printed number is one whose loss would be an
            // error.
            Console.WriteLine(number);
        }
    }

    /// <summary>
    /// The length jumps with the number, so saves differ in size: 1000 gives 37000 % 20000 = 17000
    /// times the letter m.
    /// </summary>
    private static string TextOf(int number) => new((char)('a' + number % 26), number * 37 % 20000);

    private List<string> Play(Action play) => Play(_folder, play);

    private static List<string> Play(string folder, Action play)
    {
        var warnings = new List<string>();
        // Disposed on return, so one run has ended before the next opens the same folder.
        using var game = new GameHost(new GameOptions { DataFolder = folder });
        Log.Listen(line => warnings.Add(line.Text));
        play();
        return warnings;
    }
}
