/*
 * Times single records and a whole account against a database in a temporary folder, then the
 * start of a headless game with a guest's sign-in. The first part talks to a ServiceHost directly;
 * the second goes through HostedServices of a new GameHost in each round.
 */
using Velmoor.Engine.Hosting;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Bench;

/// <summary>An account's records on their way to the player's disk and back, as a game in a window sends them.</summary>
public static class SaveRecords
{
    private const string Equipment = """
        {"ID":1204,"Level":17,"Rarity":3,"IsLocked":false,"IsNew":true,"AffixKeys":["Attack","CriticalRate","Fire"],
        "AffixValues":[120,35,8],"SetKey":"Emberguard","EquippedBy":101,"CreatedAt":1800000000}
        """;

    [Measurement("records")]
    private static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("velmoor");
        using (var services = new ServiceHost(new ServiceSettings(), TimeProvider.System, folder.FullName))
        {
            var guest = services.Accounts.SignInAsGuestAsync().Result;
            var account = services.Database.Root().Child($"users/{guest.Id}");
            Write(account, records: 5000);
            // This overwrites item0 to item99, so the account still has 5,000 records when it is
            // loaded below.
            Meter.Print("100 records are written", () => Write(account, records: 100));
            Meter.Print("one record is read", () => account.Child("EquipmentSaves/item7").ReadAsync().Wait(), rounds: 2000);
            Meter.Print("an account of 5,000 records is loaded", () => account.ReadAsync().Wait(), rounds: 10);
        }

        // The inner using has disposed the host by now; the folder must outlive it.
        folder.Delete(recursive: true);
        Meter.Print("a headless game starts and signs a guest in", () =>
        {
            using var game = new GameHost();
            game.Await(HostedServices.Accounts.SignInAsGuestAsync());
        });
    }

    /// <summary>
    /// Starts all the writes before waiting, so they may overlap; a failed one throws here.
    /// </summary>
    private static void Write(DatabaseReference account, int records) => Task.WaitAll(
        Enumerable.Range(0, records).Select(i => account.Child($"EquipmentSaves/item{i}").SetRawJsonAsync(Equipment)));
}
