using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Purchases;

/// <summary>
/// Asks before something is bought or used up: <c>PurchaseConfirmationView.Open(Shop)?.SetConfirmation(...)</c>. Passes and offers change
/// at midnight, so a question ends with its day.
/// </summary>
public sealed class PurchaseConfirmationView : PopUpView
{
    public const string Shop = "PurchaseConfirmationView_Shop";
    public const string Craft = "PurchaseConfirmationView_Craft";
    public const string CoreRune = "PurchaseConfirmationView_CoreRune";

    private Action? _action; // null once it has run: a second tap does nothing
    private (CurrencyType Currency, long Cost)? _price;
    private long _askedAt;

    public required Label TitleText { get; set; }
    public required SceneObject ItemContainer { get; set; }
    public required PurchaseButton PurchaseButton { get; set; }

    protected override bool UsePopupOpenBounce => true;

    protected override void OnActivated()
    {
        base.OnActivated();
        _askedAt = GameTimerManager.LocalTimeTick;
        GameTimerManager.OnTicked += CloseAfterMidnight;
    }

    protected override void OnDeactivated()
    {
        GameTimerManager.OnTicked -= CloseAfterMidnight;
        base.OnDeactivated();
    }

    /// <param name="over">What asks, so that the question is not hidden under its screen.</param>
    /// <returns>Null while the same question is open.</returns>
    public static PurchaseConfirmationView? Open(string template = Shop, SceneObject? over = null) => UIController.IsShowing(template)
        ? null
        : UIController.PopupOver(over, Template.Named(template), UILayers.Prompts)?.Get<PurchaseConfirmationView>();

    /// <summary>Takes a price when the player agrees.</summary>
    /// <param name="purchaseItemCard">A copy of it is shown.</param>
    public void SetView(long cost, CurrencyType currencyType, Action purchaseSuccessAction, SceneObject? purchaseItemCard = null)
    {
        (_action, _price) = (purchaseSuccessAction, (currencyType, cost));
        purchaseItemCard?.Clone(ShowItems().Object).Active = true;
        PurchaseButton.SetCost(currencyType, cost);
    }

    /// <summary>Only asks: the action takes what it needs.</summary>
    /// <param name="meaning"><see cref="Meaning.Danger"/> for what destroys something.</param>
    public void SetConfirmation(string message, string confirmButtonText, Action confirmAction, Meaning meaning = Meaning.Spend)
    {
        ConfigureConfirmation(confirmAction);
        LocalizedText.Write(TitleText, message);
        PurchaseButton.SetCostText(confirmButtonText);
        PurchaseButton.SetAvailabilityGradients(Palette.Of(meaning), Palette.Unusable);
        PurchaseButton.SetAvailablity(true);
    }

    public void SetConfirmation(string message, string confirmButtonText, Sprite? itemIcon, int itemAmount, Action confirmAction)
    {
        SetConfirmation(message, confirmButtonText, confirmAction);
        ShowItems().ItemCard().Show(new ItemLook(itemIcon, "", 0), ItemCardReference.Times(Math.Max(0, itemAmount)));
    }

    /// <summary>Shows how much universal material a craft takes, and what it stands in for.</summary>
    public void SetCraftConfirmation(string confirmButtonText, CraftRecipeItemViewData universal, Action confirmAction)
    {
        SetConfirmation("Crafting/UseUniversal", confirmButtonText, confirmAction);
        var row = ShowItems();
        row.ItemCard("Universal").Show(ItemLook.Of(universal.RawItem), ItemCardReference.Times(universal.UsedAmount));
        row.Icon("ArrowRight", 60f);
        var replaced = row.Row("RecipeContainer");
        foreach (var (material, amount) in universal.UniversalReplacements)
            replaced.ItemCard(material.Key).Show(ItemLook.Of(material), ItemCardReference.Times(amount));
    }

    internal void ConfigureConfirmation(Action confirmAction) => (_action, _price) = (confirmAction, null);

    private Pane ShowItems()
    {
        ItemContainer.DestroyChildren();
        ItemContainer.Active = true;
        return Kit.In(ItemContainer);
    }

    private void CloseAfterMidnight()
    {
        if (GameTimerManager.DayHasPassed(_askedAt))
            CloseView();
    }

    private void Confirm()
    {
        CloseAfterMidnight(); // the clock ticks only once a second
        if (IsClosing)
            return;
        if (_action is not { } action || (_price is var (currency, cost) && !Wallet.TryPay(currency, cost)))
            return;

        _action = null;
        UIController.CloseUIImmediately(Object); // this very popup, and before the action, which may open another
        action();
    }

    [TemplateFamily]
    private static IEnumerable<Template> All() => new[] { Shop, Craft, CoreRune }.Select(static name => new Template(name, Build));

    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Purchase/Title");
        var message = window.Text("Purchase/Question", "Message", Letters.Centered with { Size = 40f });
        var items = window.Row("Items").Object;
        items.Active = false;
        var buttons = window.Row("Buttons");
        var cancel = buttons.Button("Cancel", "Purchase/Cancel", Meaning.Plain);
        var confirm = buttons.PriceButton("Confirm");
        var view = window.AsPopup(new PurchaseConfirmationView { TitleText = message, ItemContainer = items, PurchaseButton = confirm });
        view.CloseButtons.Add(cancel);
        view.PurchaseButton.OnClick.Wire(view.Confirm);
    }
}
