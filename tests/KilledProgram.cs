using System.Diagnostics;

namespace Velmoor.Tests;

/// <summary>This test program once more, as a game that works until it is killed. It tells each thing done with a line.</summary>
internal static class KilledProgram
{
    private const string OrderVariable = "VELMOOR_WORK_UNTIL_KILLED";

    /// <summary>Gives the program an order, and kills it some time after it has told so many lines, in the middle of its work.</summary>
    /// <returns>All that it told.</returns>
    public static async Task<List<string>> RunAsync(string order, int lines, TimeSpan andThen = default)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [Environment.GetCommandLineArgs()[0]])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            Environment = { [OrderVariable] = order },
        };
        using var program = Process.Start(start)!;
        var told = new List<string>();
        while (told.Count < lines)
            told.Add(await program.StandardOutput.ReadLineAsync() ?? throw new InvalidOperationException("It ended by itself"));
        await Task.Delay(andThen);
        program.Kill();
        while (await program.StandardOutput.ReadLineAsync() is { } line)
            told.Add(line);
        await program.WaitForExitAsync();
        return told;
    }

    /// <summary>For a module initializer, which runs before the program looks for tests: the order that this process is to follow, if any.</summary>
    public static bool HasOrder(out string order)
    {
        order = Environment.GetEnvironmentVariable(OrderVariable) ?? "";
        if (order == "")
            return false;

        InvariantCulture.Begin(); // this may run first
        new Thread(() =>
        {
            Console.In.ReadToEnd(); // lasts as long as the tests that gave the order
            Environment.Exit(1);
        })
        {
            IsBackground = true,
        }.Start();
        return true;
    }
}
