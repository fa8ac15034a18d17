/*
 * Lets the player pick a quantity for a recipe and redraws the costs at every change. Build wires
 * the stepper and buttons to the view, and SetView then supplies the recipe, the limits and the
 * callback. Each change of the stepper reaches RefreshView, which plans a fresh CraftOrder and
 * rebuilds the material rows from it. Confirming closes the popup and hands the number to the
 * callback, which has to validate it again.
 */
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Crafting;

/// <summary>Asks how many of a recipe are to be made, and shows what they take. It makes nothing itself.</summary>
public sealed class CraftQuantitySelectionView : PopUpView
{
    private CraftingData? _recipe;
    private Action<int>? _confirmAction; // null once it has run: a second tap does nothing
    /// <summary>
    /// Worked out once in SetView, for the maximum button. With 4 here and 7 possible in all, a tap
    /// at 1 selects 4 and the next one 7; with 0 or 1 here the first tap goes straight to 7.
    /// </summary>
    private int _maximumWithoutUniversal;

    public required ItemCardReference ItemCard { get; set; }
    public required Label ItemNameText { get; set; }
    public required SceneObject RecipeContainer { get; set; }

    /// <summary>The universal material, and what it stands in for.</summary>
    public required SceneObject UniversalRow { get; set; }
    public required Stepper Quantity { get; set; }
    public required Button MaximumButton { get; set; }
    public required Button ResetButton { get; set; }
    public required PurchaseButton ConfirmButton { get; set; }

    protected override bool UsePopupOpenBounce => true;

    public void SetView(CraftingData recipe, Action<int> onConfirm)
    {
        (_recipe, _confirmAction) = (recipe, onConfirm);
        _maximumWithoutUniversal = CraftOrder.GetMaximumCraftableQuantity(recipe, withUniversal: false);
        ItemNameText.Text = ItemLook.Of(CraftOrder.ResultOf(recipe)).NameWithWarning;
        // Never below 1, the stepper's least value, even when nothing can be made any more and the
        // maximum is 0.
        Quantity.Most = Math.Max(1, CraftOrder.GetMaximumCraftableQuantity(recipe));
        // Drawn directly, so that the first view doesn't depend on the stepper reporting a change.
        RefreshView(Quantity.Value);
    }

    /// <summary>First as many as need no universal material, and from there on all that can be made.</summary>
    private void SelectMaximumQuantity() =>
        Quantity.Value = Quantity.Value < _maximumWithoutUniversal ? _maximumWithoutUniversal : Quantity.Most;

    /// <summary>
    /// Setting the value is enough: the stepper's change event does the redrawing.
    /// </summary>
    private void ResetQuantity() => Quantity.Value = 1;

    private void ConfirmQuantity()
    {
        if (_confirmAction is not { } action)
            return;

        _confirmAction = null;
        // Closed before the callback runs, because that may open the confirmation for universal
        // material over the same screen.
        UIController.CloseUIImmediately(Object);
        action(Quantity.Value);
    }

    private void RefreshView(int quantity)
    {
        // The stepper can report a change before SetView has supplied a recipe.
        if (_recipe is null)
            return;

        var order = new CraftOrder(_recipe, quantity);
        ItemCard.Show(CraftOrder.ResultOf(_recipe, quantity));
        MaximumButton.Interactable = quantity < Quantity.Most;
        ResetButton.Interactable = quantity > 1;
        CraftingPanel.ShowGold(ConfirmButton, order.GoldCost);

        // Both rows are rebuilt from nothing at each change, or the lines of the former quantity
        // would stay beside the new ones.
        RecipeContainer.DestroyChildren();
        UniversalRow.DestroyChildren();
        // A material that is wholly replaced has a used amount of 0. If 5 are needed and none is
        // owned, it gets no line of its own and shows only behind the arrow of the universal one.
        foreach (var line in order.GetRecipeItemViewData().Where(static line => line.UsedAmount > 0)) // whatsits stand in for the rest
            AddLine(Kit.In(line.IsUniversal ? UniversalRow : RecipeContainer), line);
    }

    private static void AddLine(Pane row, CraftRecipeItemViewData line)
    {
        var amounts = ItemCardReference.OwnedOfNeeded(line.OwnedAmount, line.UsedAmount, isShort: line.OwnedAmount < line.UsedAmount);
        row.ItemCard(line.RawItem.Key).Show(line.RawItem, line.OwnedAmount, amounts);
        // Only the universal line carries replacements, so the arrow and the smaller cards appear
        // in its row alone.
        if (line.UniversalReplacements.Count > 0)
            row.Icon("ArrowRight", 48f);
        foreach (var (material, amount) in line.UniversalReplacements)
            row.ItemCard("For" + material.Key, 114f).Show(ItemLook.Of(material), ItemCardReference.Times(amount));
    }

    [Template(nameof(CraftQuantitySelectionView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "EnchantView_Craft");
        var card = window.Row("Result").ItemCard("Result", 210f);
        var name = window.Text("", "Name", Letters.Heading with { Align = TextAlign.Center });

        // Of one height, so that the buttons stay under the finger when the universal row comes.
        var takes = window.Panel("Takes");
        takes.Box.MinHeight = 420f;
        takes.Object.Get<LayoutGroup>().Alignment = Spot.Center;
        takes.Text("Crafting/Takes", style: Letters.Centered, color: Palette.FadedInk);
        var materials = takes.Row("RecipeContainer").Object;
        var universal = takes.Row("Universal").Object;

        var choice = window.Row("Choice", spacing: 30f);
        var reset = choice.Button("Reset", "Crafting/Reset", Meaning.Plain);
        // The upper limit of 1 holds only until SetView puts in the real one.
        var quantity = choice.Stepper("Quantity", least: 1, most: 1);
        var maximum = choice.Button("Maximum", "Crafting/Maximum", Meaning.Plain);
        var view = window.AsPopup(new CraftQuantitySelectionView
        {
            ItemCard = card,
            ItemNameText = name,
            RecipeContainer = materials,
            UniversalRow = universal,
            Quantity = quantity,
            ResetButton = reset,
            MaximumButton = maximum,
            ConfirmButton = window.PriceButton("Confirm", "EnchantView_Craft").Sized(height: 126f),
        });
        // Wired last, since the handlers belong to the view, which itself needs the finished
        // controls.
        quantity.OnChanged.Wire(view.RefreshView);
        reset.OnClick.Wire(view.ResetQuantity);
        maximum.OnClick.Wire(view.SelectMaximumQuantity);
        view.ConfirmButton.OnClick.Wire(view.ConfirmQuantity);
    }
}
