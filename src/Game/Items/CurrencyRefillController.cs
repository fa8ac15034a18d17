using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Clock.Timers;
using Velmoor.Game.Items.Records;

namespace Velmoor.Game.Items;

/// <summary>Gives back stamina, one for each cycle, until it is full.</summary>
public sealed class CurrencyRefillController : GameTimerControllerBase
{
    public CurrencyType CurrencyType { get; set; } = CurrencyType.Stamina;

    private int Missing => CurrencyType == CurrencyType.Stamina
        ? (int)Math.Max(0, CurrencySaveData.StaminaMaxAmount - Wallet.Amount(CurrencyType))
        : 0;

    protected override void OnActivated()
    {
        base.OnActivated();
        CurrencySaveData.OnAmountChanged += CheckTimer; // the first one spent starts the refill
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        CurrencySaveData.OnAmountChanged -= CheckTimer;
    }

    protected override void DoTimeCompleteAction()
    {
        if (Missing > 0)
            Wallet.Add(CurrencyType, 1);
    }

    protected override bool StartTimerConditionMeet() => Missing > 0;

    protected override int GetMaxOfflineCompletionCount(GameTimerData row, GameTimerSaveData timer) => Missing;
}
