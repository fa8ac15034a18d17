using System.Runtime.CompilerServices;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Tests;

namespace Velmoor.Game.Tests.Save;

/// <summary>This program once more, as a game in real time that buys gems until it is killed.</summary>
internal static class KilledGame
{
    public const int Budget = 1_000_000;

    /// <param name="moves">Whether the save moves to another login again and again.</param>
    /// <returns>What the game found at its start, and the gems whose arrival it heard of last.</returns>
    public static async Task<(Shop Found, long Confirmed)> RunAsync(string folder, bool moves, TimeSpan life)
    {
        var told = await KilledProgram.RunAsync($"{(moves ? "move" : "stay")} {folder}", lines: 1, life);
        var found = told[0].Split(' ').Select(Number).ToArray();
        return (new Shop(found[0], found[1], found[2]), told.Skip(1).Select(Number).LastOrDefault());

        static long Number(string text) => long.Parse(text);
    }

    [ModuleInitializer]
    internal static void PlayUntilKilled()
    {
        if (!KilledProgram.HasOrder(out var order))
            return;

        var moves = order.StartsWith("move ", StringComparison.Ordinal);
        using var game = new GameHost(new GameOptions
        {
            DataFolder = order["move ".Length..],
            StartUtc = null,
            Begin = _ => HostedServices.Connect(new ServiceSettings(), TimeProvider.System),
        });
        Play(game, SaveHandler.InitializeAsync());
        if (Shop.Now.Gold == 0)
            Shop.Open(game, Budget);
        Play(game, SaveHandler.FlushPendingWritesAsync());
        Console.WriteLine($"{Shop.Now.Gold} {Shop.Now.Gems} {Shop.Now.Noted}");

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
