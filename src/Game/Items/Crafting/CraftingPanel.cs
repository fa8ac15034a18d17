/*
 * Shows one recipe with its result, ingredients and price, and leads a tap on its button through
 * to the craft. AttempCraftItem checks a single piece and opens the quantity popup, whose callback
 * is ConfirmCraft. That builds a new order for the chosen number, asks again if universal material
 * is involved, and only then pays, grants and raises OnItemCrafted. The card's own price and
 * colour follow changes of currency while it is active.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Crafting;

/// <summary>The card of one recipe, and the way from its button to the finished thing.</summary>
/// <remarks>A craft makes the list build its cards anew, so the steps after the first tap are static and need no card.</remarks>
public sealed class CraftingPanel : Component
{
    private const float IngredientSide = 126f;

    private CraftingData? _recipe;

    /// <summary>Comes once for each thing that was made.</summary>
    [field: ThreadStatic]
    public static event Action? OnItemCrafted;

    public required PurchaseButton PurchaseButton { get; set; }
    public required ItemCardReference ResultCard { get; set; }
    public required Label ResultItemNameText { get; set; }
    public required SceneObject RecipeContainer { get; set; }

    /// <summary>
    /// Paired with OnDeactivated: the event is static and would otherwise keep calling, and holding
    /// on to, a card that is gone.
    /// </summary>
    protected override void OnActivated() => CurrencySaveData.OnAmountChanged += RefreshPrice;

    protected override void OnDeactivated() => CurrencySaveData.OnAmountChanged -= RefreshPrice;

    /// <summary>Shows a recipe, which counts as seen from then on.</summary>
    public void Bind(CraftingData recipe)
    {
        _recipe = recipe;
        var result = CraftOrder.ResultOf(recipe);
        ResultCard.Show(result);
        // Has to be read before the next line marks the recipe as seen, or the mark for new ones
        // would never show.
        ResultCard.Card.New.Active = !KnownRecipes.HasSeenRecipeBefore(recipe.Key);
        KnownRecipes.MarkRecipeSeen(recipe.Key);
        ResultItemNameText.Text = ItemLook.Of(result).NameWithWarning;

        RecipeContainer.DestroyChildren();
        new CraftOrder(recipe, quantity: 1).Plan.ForEach(AddIngredient);
        RefreshPrice();
    }

    public void AttempCraftItem()
    {
        // Checked for one piece, so the popup opens only when at least one can be made; otherwise
        // Validate has told the player why not.
        if (_recipe is not { } recipe || !new CraftOrder(recipe, quantity: 1).Validate())
            return;
        if (UIController.IsShowing(nameof(CraftQuantitySelectionView)))
            return;

        // Looked up now and passed along, since the later steps run without this card and still
        // need a screen to open over.
        var screen = FindInParents<PopUpView>()?.Object;
        // The 0 means that no universal amount has been agreed to yet.
        UIController.PopupOver(screen, Template.Named(nameof(CraftQuantitySelectionView)), UILayers.Prompts)?.Get<CraftQuantitySelectionView>()
            .SetView(recipe, quantity => ConfirmCraft(recipe, quantity, confirmedUniversalAmount: 0, screen));
    }

    /// <summary>Nobody pays another amount of universal material than the one that was shown: when it differs, ask again.</summary>
    private static void ConfirmCraft(CraftingData recipe, int quantity, int confirmedUniversalAmount, SceneObject? screen)
    {
        // Planned anew on each pass, because the stock may have changed while a popup was open.
        var order = new CraftOrder(recipe, quantity);
        if (!order.Validate())
            return;

        // If 3 units were shown and agreed to, the second pass goes through when the new plan
        // still takes 3. If it now takes 4, the player is asked again with 4; a plan that takes
        // none needs no question.
        if (order.UniversalAmount > 0 && order.UniversalAmount != confirmedUniversalAmount)
        {
            // The last line is the universal one, which GetRecipeItemViewData adds after all
            // others.
            PurchaseConfirmationView.Open(PurchaseConfirmationView.Craft, screen)?.SetCraftConfirmation(
                Translate.T("Common_Confirm"), order.GetRecipeItemViewData()[^1],
                () => ConfirmCraft(recipe, quantity, order.UniversalAmount, screen));
            return;
        }

        order.Make();
        for (var i = 0; i < quantity; i++)
            OnItemCrafted?.Invoke();
    }

    private void AddIngredient(CraftingIngredientConsumption line)
    {
        if (RawItemData.Find(line.ItemKey) is not { } material)
            return;

        var owned = RawItemSaveData.GetAmount(material.Key);
        var card = Kit.In(RecipeContainer).ItemCard(material.Key, IngredientSide);
        // Red only when universal material can't fill the gap either. With 2 of 5 owned and 3
        // replaced the total is 5, so "2/5" stays plain and the badge tells what the gap costs.
        card.Show(material, owned, ItemCardReference.OwnedOfNeeded(owned, line.AmountNeed, isShort: line.TotalAmount < line.AmountNeed));
        card.SetSupplementalMaterial(RawItemData.Find(CraftingData.UniversalRawItemKey)?.GetIcon(), line.UniversalAmount);
    }

    private void RefreshPrice()
    {
        // The currency event can arrive before Bind has set a recipe.
        if (_recipe is null)
            return;

        ShowGold(PurchaseButton, _recipe.GoldNeed);
        // The colour counts gold, materials and universal material together, so a button can look
        // unavailable though the gold suffices.
        PurchaseButton.SetAvailabilityColor(CraftOrder.GetMaximumCraftableQuantity(_recipe) > 0);
    }

    /// <summary>Some work is done for the materials alone.</summary>
    internal static void ShowGold(PurchaseButton button, long gold)
    {
        if (gold > 0)
            button.SetCost(CurrencyType.Gold, gold);
        else
            button.SetCostText(Translate.T("ShopRelated/ShopView_Free"));
    }

    internal static CraftingPanel Add(Pane list, string name)
    {
        var panel = list.Panel(name, padding: 18f);
        var row = panel.Row(alignment: Spot.Left);
        var result = row.ItemCard("Result", 180f);
        var middle = row.Column("Recipe", spacing: 18f, alignment: Spot.Left);
        middle.Box.FlexibleWidth = 1f;
        var card = panel.Object.Add(new CraftingPanel
        {
            ResultCard = result,
            ResultItemNameText = middle.Heading("", "Name"),
            RecipeContainer = middle.Row("RecipeContainer", alignment: Spot.Left).Object,
            PurchaseButton = row.PriceButton("Craft", "EnchantView_Craft").Sized(216f, 126f),
        });
        card.PurchaseButton.OnClick.Wire(card.AttempCraftItem);
        return card;
    }
}
