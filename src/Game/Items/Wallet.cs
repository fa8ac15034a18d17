using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items;

/// <summary>Paying, as all of the game does it. What the player earns comes through <see cref="ItemSystem"/>.</summary>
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

        Take(currency, price);
        return true;
    }

    /// <summary>Takes a price that was checked before.</summary>
    public static void Take(CurrencyType currency, long price)
    {
        if (price > 0)
            CurrencySaveData.GetCurrencySave(currency).ChangeAmount(-price);
    }

    /// <summary>For refills and refunds: missions don't count it as collected.</summary>
    public static void Add(CurrencyType currency, long amount)
    {
        if (amount > 0)
            CurrencySaveData.GetCurrencySave(currency).ChangeAmount(amount);
    }

    /// <summary>Takes materials, by the keys of their rows, that were counted before. Listeners hear of all of them at once.</summary>
    public static void TakeMaterials(params IEnumerable<(string Key, int Amount)> costs)
    {
        var due = costs.Where(static cost => cost.Amount > 0).ToList();
        foreach (var (key, amount) in due)
            RawItemSaveData.Find(key)!.ChangeAmount(-amount, invoke: false);
        if (due.Count > 0)
            RawItemSaveData.NotifySaveDataChanged();
    }
}
