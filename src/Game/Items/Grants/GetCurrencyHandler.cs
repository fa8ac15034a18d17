/*
 * Grants the set amount through ItemSystem first, and only then lets icons fly from its own place,
 * which changes no balance.
 */
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Items.Grants;

/// <summary>Gives some of a currency when a button or an animation calls it.</summary>
public sealed class GetCurrencyHandler : Component
{
    public CurrencyType CurrencyType { get; set; }
    public int Amount { get; set; }
    public bool ShowBurstEffect { get; set; }

    public void GetCurrency()
    {
        Log.Info($"Get Currency: {CurrencyType}, amount: {Amount}");
        ItemSystem.GetCurrency(CurrencyType, Amount);
        // A currency that has no item type is still granted, only without icons.
        if (ShowBurstEffect && GetItemsData.TryGetItemType(CurrencyType, out var itemType))
            CoinBurstController.Instance?.PlayRewardBurst(itemType, Amount, Transform);
    }
}
