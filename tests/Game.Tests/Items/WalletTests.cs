/*
 * Checks the currency records below the wallet: how an amount changes, when listeners are told,
 * and that separate holders of one currency share a record. The tests that change amounts set up
 * an in-memory save first.
 */
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Tests.Items;

public class WalletTests
{
    [Theory]
    [InlineData("Gold", 300, -500, 0, 1)]
    [InlineData("Gold", 300, 20_000_000, 20_000_300, 1)] // there is no upper end
    [InlineData("Shard", 3, -5, -2, 0)] // retired: neither kept nor told
    public void A_currency_never_falls_below_zero(string key, long before, long delta, long after, int timesTold)
    {
        using var game = new GameHost();
        SaveHandler.InitializeInMemory();
        var told = 0;
        CurrencySaveData.OnAmountChanged += () => told++;

        var record = new CurrencySaveData { KEY = key, amount = before };
        record.ChangeAmount(delta);

        // Gold at 300 less 500 stops at 0. A retired currency is not held at zero: 3 less 5 gives
        // -2, with no event raised.
        Assert.Equal((after, timesTold), (record.amount, told));
        // A change that is told also stores this very record; a retired one leaves nothing under
        // its key.
        Assert.Equal(timesTold > 0, SaveHandler.GetWithKey<CurrencySaveData>(key) == record);
    }

    [Fact]
    public void Two_who_held_an_empty_purse_fill_the_same_one()
    {
        using var game = new GameHost();
        SaveHandler.InitializeInMemory();
        // Both are fetched before anything is stored. Were they separate records, the sum at the
        // end would be 5 or 7, not 12.
        var (counter, chest) = (CurrencySaveData.GetCurrencySave(CurrencyType.Gold), CurrencySaveData.GetCurrencySave(CurrencyType.Gold));
        counter.ChangeAmount(5);
        chest.ChangeAmount(7);
        Assert.Equal(12, CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount);
    }

    [Fact]
    public void Every_currency_has_a_name_and_an_icon()
    {
        foreach (var type in Enum.GetValues<CurrencyType>())
        {
            var item = new CurrencyItem { currencyType = type };
            Assert.NotEqual("", item.GetItemName());
            Assert.NotNull(item.GetSpriteIcon());
        }
    }
}
