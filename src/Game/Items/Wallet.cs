using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items;

/// <summary>Paying, as every screen does it.</summary>
public static class Wallet
{
    public static long Amount(CurrencyType currency) => CurrencySaveData.AmountOf(currency);

    /// <summary>Whether there is enough; tells the player when not. For a price that is taken later.</summary>
    public static bool CheckPrice(CurrencyType currency, long price)
    {
        var isEnough = Amount(currency) >= price;
        if (!isEnough)
            HintViewManager.PlayNotEnoughCurrency(currency);
        return isEnough;
    }

    /// <summary>Takes a price, or tells the player what is missing and takes nothing.</summary>
    public static bool TryPay(CurrencyType currency, long price)
    {
        if (!CheckPrice(currency, price))
            return false;

        if (price > 0)
            CurrencySaveData.GetCurrencySave(currency).ChangeAmount(-price);
        return true;
    }
}
