using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items;

/// <summary>Paying, as every screen does it.</summary>
public static class Wallet
{
    public static long Amount(CurrencyType currency) => CurrencySaveData.AmountOf(currency);

    /// <summary>Takes a price, or tells the player what is missing and takes nothing.</summary>
    public static bool TryPay(CurrencyType currency, long price)
    {
        if (Amount(currency) < price)
        {
            HintViewManager.PlayNotEnoughCurrency(currency);
            return false;
        }

        if (price > 0)
            CurrencySaveData.GetCurrencySave(currency).ChangeAmount(-price);
        return true;
    }
}
