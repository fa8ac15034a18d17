using System.Diagnostics;
using System.Globalization;
using System.Runtime.CompilerServices;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services;

namespace Velmoor.Game.Tests.Save;

/// <summary>This program once more, as a game in real time that buys gems until it is killed.</summary>
internal static class KilledGame
{
    public const int Budget = 1_000_000;

    private const string FolderVariable = "VELMOOR_PLAY_UNTIL_KILLED", MovesVariable = "VELMOOR_MOVES";

    /// <param name="moves">Whether the save moves to another login again and again.</param>
    /// <returns>What the game found at its start, and the gems whose arrival it heard of last.</returns>
    public static async Task<(Shop Found, long Confirmed)> RunAsync(string folder, bool moves, TimeSpan life)
    {
        var program = new ProcessStartInfo(Path.ChangeExtension(typeof(KilledGame).Assembly.Location, OperatingSystem.IsWindows() ? ".exe" : null)!)
        {
            RedirectStandardOutput = true,
            Environment = { [FolderVariable] = folder, [MovesVariable] = moves ? "yes" : "", ["DOTNET_TieredPGO"] = "0" },
        };
        using var game = Process.Start(program)!;
        var first = await game.StandardOutput.ReadLineAsync() ?? throw new InvalidOperationException("It ended by itself");
        var numbers = first.Split(' ').Select(text => long.Parse(text, CultureInfo.InvariantCulture)).ToArray();
        await Task.Delay(life);
        game.Kill();
        var confirmed = 0L;
        while (await game.StandardOutput.ReadLineAsync() is { } line)
            confirmed = long.Parse(line, CultureInfo.InvariantCulture);
        await game.WaitForExitAsync();
        return (new Shop(numbers[0], numbers[1], numbers[2]), confirmed);
    }

#pragma warning disable CA2255 // the test runner must not start in this process
    [ModuleInitializer]
    internal static void PlayUntilKilled()
    {
        if (Environment.GetEnvironmentVariable(FolderVariable) is not { Length: > 0 } folder)
            return;

        using var game = new GameHost(new GameOptions
        {
            DataFolder = folder,
            StartUtc = null,
            Begin = _ => HostedServices.Connect(new ServiceSettings(), TimeProvider.System),
        });
        Play(game, SaveHandler.InitializeAsync());
        if (Shop.Now.Gold == 0)
            Shop.Open(game, Budget);
        Play(game, SaveHandler.FlushPendingWritesAsync());
        Console.WriteLine($"{Shop.Now.Gold} {Shop.Now.Gems} {Shop.Now.Noted}");

        var moves = Environment.GetEnvironmentVariable(MovesVariable) == "yes";
        while (true)
        {
            var gems = Shop.Now.Gems;
            var work = moves ? MoveAsync() : SaveHandler.FlushPendingWritesAsync();
            do
                Shop.BuyGem();
            while (!Play(game, work, frames: 1));
            Console.WriteLine(gems);
        }
    }
#pragma warning restore CA2255

    private static async Task MoveAsync()
    {
        var login = await HostedServices.Host.VisitAsync(accounts => accounts.SignUpAsync($"{Guid.NewGuid():N}@mill.example", "blue door"));
        await SaveHandler.CloneSaveDataToNewUID(login);
    }

    /// <summary>Plays in real time, as a window does.</summary>
    private static bool Play(GameHost game, Task work, int frames = int.MaxValue)
    {
        for (; frames > 0 && !work.IsCompleted; frames--)
        {
            Thread.Sleep(1);
            game.Step(0.001f);
        }

        if (work.IsCompleted)
            work.GetAwaiter().GetResult();
        return work.IsCompleted;
    }
}
