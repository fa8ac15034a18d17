using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Items.Purchases;

/// <summary>Makes the button of its object take a fixed price, at once or after a question.</summary>
public class PurchaseWithCurrency : Component
{
    private Action? _purchaseOverride;

    public event Action? PurchaseSucceeded;

    public EventList OnPurchaseSuccess { get; } = new() { OutlivesListeners = true };
    public CurrencyType CurrencyType { get; set; }
    public int AmountNeed { get; set; }
    public bool ShowConfirmView { get; set; }

    /// <summary>The question shows a copy of this.</summary>
    public SceneObject? PurchaseItemCard { get; set; }

    protected override void OnCreated() => Find<Button>()?.OnClick.Add(Purchase);

    /// <summary>What a tap does in place of buying, as during a lesson; null buys again.</summary>
    public void SetPurchaseOverride(Action? action) => _purchaseOverride = action;

    public virtual void Purchase()
    {
        if (TryPurchaseOverride() || Find<GetItemHandler>()?.CheckReward() == false)
            return;

        if (ShowConfirmView)
            PurchaseConfirmationView.Open(PurchaseConfirmationView.Shop, over: Object)?.SetView(AmountNeed, CurrencyType, Succeed, PurchaseItemCard);
        else if (Wallet.TryPay(CurrencyType, AmountNeed))
            Succeed();
    }

    protected bool TryPurchaseOverride()
    {
        var action = _purchaseOverride;
        action?.Invoke();
        return action is not null;
    }

    protected void NotifyPurchaseSucceeded() => PurchaseSucceeded?.Invoke();

    private void Succeed()
    {
        Audio.Play("interface/Buy");
        if (this.Exists())
            Find<GetItemHandler>()?.PlayRewardBurst(Transform);
        OnPurchaseSuccess.Invoke();
        NotifyPurchaseSucceeded();
    }
}
