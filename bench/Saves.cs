/*
 * Times saving the preferences after one of them has changed, in a temporary data folder that is
 * deleted once the game is disposed.
 */
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Storage;

namespace Velmoor.Bench;

public static class Saves
{
    /// <summary>One follows every drop of gold.</summary>
    [Measurement("preferences")]
    private static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("velmoor-bench-").FullName;
        using (var game = new GameHost(new GameOptions { DataFolder = folder }))
        {
            for (var i = 0; i < 200; i++)
                Preferences.SetInt($"CraftingRecipeSeen_{i}", 1);
            var gold = 0;
            Meter.Print("a changed number among 200 is saved", () =>
            {
                // Counting up gives each round a new value, so no save finds the number unchanged.
                Preferences.SetInt("Gold", ++gold);
                Preferences.Save();
            }, rounds: 2000);
        }

        Directory.Delete(folder, recursive: true);
    }
}
