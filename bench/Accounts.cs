using System.Diagnostics;
using Velmoor.Engine.Hosting;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services;

namespace Velmoor.Bench;

/// <summary>A piece of equipment with all that it carries: the largest record of which an account has many.</summary>
[SavedIn("BenchPieces")]
public sealed class PieceSaveData : ISaveDataInstance
{
    public int ID = 1204;
    public int Level = 17;
    public int Rarity = 3;
    public bool IsLocked;
    public long CreatedAt = 1_800_000_000;
    public string SetKey = "Emberguard";
    public List<string> AffixKeys = ["Attack", "CriticalRate", "Fire"];
    public List<int> AffixValues = [120, 35, 8];

    public string KEY { get; set; } = "";
}

/// <summary>What saving costs the frames of a game in a window, and how long its start waits for the account.</summary>
public static class Accounts
{
    [Measurement("account")]
    private static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("velmoor-bench-");
        using (var game = Open(folder))
        {
            for (var i = 0; i < 5000; i++)
                SaveHandler.Set(new PieceSaveData { KEY = $"{i}" });
            Play(game, SaveHandler.FlushPendingWritesAsync());

            var piece = SaveHandler.GetWithKey<PieceSaveData>("7")!;
            game.Step();
            var times = new List<double>();
            for (var i = 0; i < 1000; i++)
            {
                Thread.Sleep(1); // what was changed before is stored by now, so this change is sent within its frame
                var start = Stopwatch.GetTimestamp();
                piece.Level++;
                SaveHandler.Set(piece);
                game.Step();
                times.Add(Stopwatch.GetElapsedTime(start).TotalMicroseconds);
            }

            times.Sort();
            Console.WriteLine($"  a frame in which a record changes {times[500]:0} us, the slowest of a hundred {times[990]:0} us");
        }

        Meter.Print("an account of 5,000 records is opened", () => Open(folder).Dispose(), rounds: 10);
        folder.Delete(recursive: true);
    }

    private static GameHost Open(DirectoryInfo folder)
    {
        var game = new GameHost(new GameOptions
        {
            DataFolder = folder.FullName,
            StartUtc = null,
            Begin = _ => HostedServices.Connect(new ServiceSettings(), TimeProvider.System),
        });
        Play(game, SaveHandler.InitializeAsync());
        return game;
    }

    private static void Play(GameHost game, Task work)
    {
        var watch = Stopwatch.StartNew();
        while (!work.IsCompleted)
        {
            game.Step((float)watch.Elapsed.TotalSeconds);
            watch.Restart();
        }
    }
}
