/*
 * Sells the press of a floating button for a currency. CheckCondition checks and pays in one step
 * through the wallet, while RefreshView repaints price and colour at each change of an amount as
 * long as the button is active.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Props.Treasure;

/// <summary>A floating button that takes a price.</summary>
public sealed class InteractiveButton_UseCurrency : InteractiveButton
{
    public CurrencyType CurrencyType { get; set; }
    /// <summary>
    /// Setting this does not repaint the button; the new price shows at the next RefreshView.
    /// </summary>
    public int AmountNeed { get; set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        CurrencySaveData.OnAmountChanged += RefreshView;
        // Amounts may have changed while the button was not listening.
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        CurrencySaveData.OnAmountChanged -= RefreshView;
        base.OnDeactivated();
    }

    public override bool CheckCondition() => Wallet.TryPay(CurrencyType, AmountNeed);

    private void RefreshView()
    {
        var owned = SaveHandler.IsInitialized ? Wallet.Amount(CurrencyType) : 0;
        // The price comes first: needing 5 and owning 3 gives 5/3 with the 3 in red. Owning
        // exactly 5 is enough.
        SetCost($"{AmountNeed}/" + $"{owned}".RedIf(owned < AmountNeed));
        Button.Panel.Look = owned < AmountNeed ? Palette.Unusable : Palette.Of(Meaning.Spend);
    }

    [Template("UnsealButton")]
    private static void Build(SceneObject root)
    {
        var button = Kit.Button(root, "Open", "Levels/Open", Meaning.Spend, icon: "CurrencyIcons/Stamina", note: "").Sized(270f, 132f);
        AddTo(root, new InteractiveButton_UseCurrency { Button = button, CurrencyType = CurrencyType.Stamina, AmountNeed = 5 });
    }
}
