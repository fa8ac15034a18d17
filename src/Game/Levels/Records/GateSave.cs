using Velmoor.Game.Items;
using Velmoor.Game.Levels.Props.Gates;

namespace Velmoor.Game.Levels.Records;

/// <summary>The gold that a gate has taken so far.</summary>
public sealed class GateSave
{
    public int GateID;
    public int AmountDeposited;
    public bool Unlocked;

    /// <summary>Comes before the tier's record is stored.</summary>
    [field: ThreadStatic]
    public static event Action<GateSave>? OnGateUnlocked;

    [field: ThreadStatic]
    public static event Action<GateSave>? OnGateProgressChanged;

    /// <summary>Moves gold from the wallet into this gate of the current area: never more than is there or is missing.</summary>
    public void ChangeAmount(int deductAmount)
    {
        if (Unlocked)
            return;

        var cost = MapProp_Gate.GetUnlockCost(GateID);
        if (AmountDeposited >= cost) // it has become cheaper since
        {
            Wallet.Add(CurrencyType.Gold, AmountDeposited - cost);
            AmountDeposited = cost;
            Unlock();
            LevelSaveData.SaveAtCurrentTier();
            return;
        }

        var amount = (int)Math.Min(Math.Min(cost - AmountDeposited, deductAmount), Wallet.Amount(CurrencyType.Gold));
        if (amount < 1)
            return;

        Wallet.Take(CurrencyType.Gold, amount);
        AmountDeposited += amount;
        if (AmountDeposited >= cost)
            Unlock();
        LevelSaveData.SaveAtCurrentTier();
        OnGateProgressChanged?.Invoke(this);
    }

    private void Unlock()
    {
        Unlocked = true;
        OnGateUnlocked?.Invoke(this);
    }
}
