using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.Items.Purchases;

/// <summary>Buys a hero for gold, and lets that hero lead.</summary>
public sealed class PurchaseButton_UnlockHero : PurchaseButton
{
    public HeroUnlockCondition HeroUnlockCondition { get; set; }

    /// <summary>The price in gold.</summary>
    public long UnlockValue { get; set; }
    public int HeroID { get; set; }

    /// <summary>Shows its own price, whatever it is told.</summary>
    public override void SetCost(
        CurrencyType currencyType, long cost, bool showCost = false, bool showCurrencyIcon = true, bool highlightCurrentWhenInsufficient = false)
    {
        if (HeroUnlockCondition == HeroUnlockCondition.Gold)
            base.SetCost(CurrencyType.Gold, UnlockValue, showCost, showCurrencyIcon, highlightCurrentWhenInsufficient);
    }

    public void PurchaseHero()
    {
        if (HeroUnlockCondition != HeroUnlockCondition.None && HeroSaveData.GetHeroSaveData(HeroID) is null)
        {
            if (HeroUnlockCondition != HeroUnlockCondition.Gold || !Wallet.TryPay(CurrencyType.Gold, UnlockValue))
                return;
            HeroSaveData.UnlockHero(HeroID);
        }

        if (PartyManager.Instance is { } party)
            party.ChangeHero(HeroID);
        else
            PartySaveData.GetPartySaveData().ChangeHero(HeroID);
    }
}
