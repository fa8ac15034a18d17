using System.Runtime.CompilerServices;
using Velmoor.Services.Database;
using Velmoor.Services.Database.Server;
using Velmoor.Services.Embedded;
using Velmoor.Tests;

namespace Velmoor.Services.Tests.Database;

/// <summary>This program once more, as a game that does nothing but save until it is killed.</summary>
internal static class KilledProcess
{
    /// <summary>Saves into the file until the given number of records is confirmed, and dies while it saves the next.</summary>
    /// <returns>The last record that was confirmed.</returns>
    public static async Task<int> RunAsync(string file, int confirmations) => int.Parse((await KilledProgram.RunAsync(file, confirmations))[^1]);

    public static DatabaseReference Open(EmbeddedStore store)
    {
        var services = new EmbeddedHandler(TimeProvider.System, new EmbeddedDatabase(store, new Tokens(null), TimeProvider.System));
        return new RealtimeDatabase(new HttpClient(services), EmbeddedHandler.Address, new Tokens("mira"), TimeProvider.System).Root().Child("users/mira");
    }

    [ModuleInitializer]
    internal static void SaveUntilKilled()
    {
        if (!KilledProgram.HasOrder(out var file))
            return;

        using var store = new EmbeddedStore(file, Console.WriteLine);
        var account = Open(store);
        var last = account.Child("Last").ReadAsync().Result.Value as long? ?? 0;
        while (true)
        {
            last++;
            account.UpdateAsync(new Dictionary<string, object?>
            {
                [$"Records/{last}"] = new { Level = last, Name = $"record {last}", Bag = new[] { last, last } },
                ["Last"] = last,
            }).Wait();
            Console.WriteLine(last);
        }
    }
}
