using Velmoor.Game.Clock;
using Velmoor.Game.Items;

namespace Velmoor.Game.EndlessDungeon.Runs;

/// <summary>What the present run costs. It is taken with the first cleared floor: who gets no farther has had nothing for it.</summary>
internal sealed class RunPrice
{
    private readonly bool _isFree = FreeEntries.Amount > 0;
    private readonly long _enteredAt = GameTimerManager.LocalTimeTick;

    public void Take()
    {
        if (!_isFree)
            Wallet.Take(CurrencyType.EndlessDungeonPremiumKey, 1);
        else if (!FreeEntries.HaveComeBackSince(_enteredAt)) // else it was one of the day before, and is gone
            FreeEntries.TryConsume();
    }
}
