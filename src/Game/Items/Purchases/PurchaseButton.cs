using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Purchases;

/// <summary>
/// A button that shows a price against the wallet: <c>row.PriceButton("Buy").SetCost(CurrencyType.Gold, 150)</c>. It is grey while the
/// player can't pay, and takes nothing.
/// </summary>
public class PurchaseButton : Component
{
    private PanelLook _availableLook = Palette.Of(Meaning.Spend);
    private PanelLook _unavailableLook = Palette.Unusable;
    private Func<string>? _writeCost;
    private (CurrencyType Currency, long Amount)? _cost;
    private bool _isAvailable = true;

    public KitButton Button => field ??= Get<KitButton>();
    public EventList OnClick => Button.OnClick;
    public Label CostText => Button.Note ?? Button.Caption!;

    protected override void OnActivated()
    {
        CurrencySaveData.OnAmountChanged += RefreshCost;
        RefreshCost();
    }

    protected override void OnDeactivated() => CurrencySaveData.OnAmountChanged -= RefreshCost;

    /// <param name="showCost">Writes "owned/cost" in place of the cost alone.</param>
    /// <param name="highlightCurrentWhenInsufficient">Colours what is owned when it is too little, and not the cost.</param>
    /// <param name="showPaidCost">Counts what is left after paying as owned.</param>
    public static string GetCostText(
        CurrencyType currencyType, long cost, bool showCost = false, bool showCurrencyIcon = true,
        bool highlightCurrentWhenInsufficient = false, bool showPaidCost = false)
    {
        var tag = showCurrencyIcon ? CurrencyItem.GetSpriteTag(currencyType) : "";
        var owned = Math.Max(0, Wallet.Amount(currencyType) - (showPaidCost ? cost : 0));
        if (!showCost)
            return tag + Marked(cost);
        return highlightCurrentWhenInsufficient ? $"{tag}{Marked(owned)}/{cost}" : $"{tag}{owned}/{Marked(cost)}";

        string Marked(long number) => $"{number}".RedIf(owned < cost);
    }

    /// <summary>Shows a price, and follows the wallet from then on.</summary>
    public virtual void SetCost(
        CurrencyType currencyType, long cost, bool showCost = false, bool showCurrencyIcon = true, bool highlightCurrentWhenInsufficient = false)
    {
        _cost = (currencyType, cost);
        _writeCost = () => GetCostText(currencyType, cost, showCost, showCurrencyIcon, highlightCurrentWhenInsufficient);
        RefreshCost();
    }

    /// <summary>Shows a text in place of a price.</summary>
    public virtual void SetCostText(string text)
    {
        (_writeCost, _cost) = (null, null);
        AmountLabel.Write(CostText, text);
        RefreshLook();
    }

    /// <summary>One that is not available takes no taps and hides its price.</summary>
    public virtual void SetAvailablity(bool available)
    {
        Button.Interactable = CostText.Object.Active = available;
        SetAvailabilityColor(available);
    }

    /// <summary>Only the colour: a tap still comes through, so that the screen can say what is missing.</summary>
    /// <param name="available">Whether it can be had, apart from its price.</param>
    public void SetAvailabilityColor(bool available)
    {
        _isAvailable = available;
        RefreshLook();
    }

    /// <summary>How it looks when the player can have it, and when not.</summary>
    public void SetAvailabilityGradients(PanelLook available, PanelLook unavailable) =>
        (_availableLook, _unavailableLook) = (available, unavailable);

    private void RefreshCost()
    {
        if (_writeCost is null)
            return;

        AmountLabel.Write(CostText, _writeCost());
        RefreshLook();
    }

    private void RefreshLook()
    {
        var canPay = _cost is not var (currency, amount) || Wallet.Amount(currency) >= amount;
        Button.Panel.Look = _isAvailable && canPay ? _availableLook : _unavailableLook;
    }

    public static T AddTo<T>(Pane parent, string name, string text = "", Meaning meaning = Meaning.Spend) where T : PurchaseButton, new()
    {
        var button = text.Length == 0 ? parent.Button(name, "0", meaning) : parent.Button(name, text, meaning, note: "0");
        button.Note?.Style = Letters.Caption with { Size = 34f, Wrap = false };
        button.Note?.Outline = button.Caption!.Outline;
        var price = button.Object.Add(new T());
        price.SetAvailabilityGradients(Palette.Of(meaning), Palette.Unusable);
        return price;
    }
}
