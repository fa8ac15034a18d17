using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Drops.Kinds;

/// <summary>A coin.</summary>
public sealed class DropItemCurrency_Gold : DropItemCurrency
{
    [field: ThreadStatic]
    public static event Action<int>? OnGoldItemPickedUp;

    /// <summary>Gold that the hero has already, while its coins are still coming to him.</summary>
    internal static long OnTheWay
    {
        get
        {
            var (drops, gold) = (GetDropItems(), 0L);
            for (var i = 0; i < drops.Count; i++)
                gold += drops[i] is DropItemCurrency_Gold { IsGiven: true } coin ? coin.Amount : 0;
            return gold;
        }
    }

    protected override HapticType GetCollectHapticType() => HapticType.Light;

    protected override void Collect()
    {
        PickedUpGameActor?.OnGoldPickUp.Invoke();
        OnGoldItemPickedUp?.Invoke(Amount);
        CoinBurstController.Instance?.PlayCoinBurst(ItemType.Gold, Transform, count: 1, radius: 0f); // a coin that lingered would hide the hero
        base.Collect();
    }
}
