using Velmoor.Game.Analytics;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services.Database;

namespace Velmoor.Game.Tests.Save;

/// <summary>What one account holds after some shopping: three records that must always agree.</summary>
internal sealed record Shop(long Gold, long Gems, long Noted)
{
    public static Shop Now => new(
        Gold: CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount,
        Gems: CurrencySaveData.GetCurrencySave(CurrencyType.Gem).amount,
        Noted: SaveHandler.GetWithKey<GARecordSaveData>("Gem")?.triggerTimes ?? 0);

    public static DatabaseReference Account(string? userGuid = null) =>
        HostedServices.Database.Root().Child($"users/{userGuid ?? SaveHandler.UserGuid}");

    /// <summary>Gives a new account gold, and what else it must have.</summary>
    public static void Open(GameHost game, int gold)
    {
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(gold);
        game.Await(Account().UpdateAsync(new Dictionary<string, object?>
        {
            ["PlayerSave/Player"] = new { GameVersion = "1.0.0" },
            ["PartySave/PartySave"] = new { LeaderHeroID = 1 },
            ["HeroSaves/1"] = new { Level = 3 },
        }));
    }

    public static void BuyGem()
    {
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(-1);
        CurrencySaveData.GetCurrencySave(CurrencyType.Gem).ChangeAmount(1);
        GameAnalyticEventHandler.SendDesignEvent("Gem", repeatable: true);
    }

    /// <summary>What the database holds.</summary>
    public static Shop Stored(GameHost game, string? userGuid = null)
    {
        var account = game.Await(Account(userGuid).ReadAsync());
        return new Shop(Number("Currency/Gold/amount"), Number("Currency/Gem/amount"), Number("GARecords/Gem/triggerTimes"));

        long Number(string path) => account.Child(path).Value as long? ?? 0;
    }
}
