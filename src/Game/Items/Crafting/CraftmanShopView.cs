using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Crafting;

/// <summary>The crafter's counter, where recipe notes buy recipes that the player has not found yet.</summary>
public sealed class CraftmanShopView : PopUpView
{
    public required SceneObject Offers { get; set; }

    protected override void OnCreated()
    {
        foreach (var recipe in KnownRecipes.Available.Where(static recipe => recipe.NotesToUnlock > 0))
            AddOffer(recipe);
    }

    private void AddOffer(CraftingData recipe)
    {
        var result = CraftOrder.ResultOf(recipe);
        var row = Kit.In(Offers).ListRow(recipe.Key, icon: null, ItemLook.Of(result).NameWithWarning);
        var card = row.ItemCard("Result", 132f);
        card.Object.SiblingIndex = 0;
        card.Show(result);

        var known = row.Text("Crafting/Known", "Known", color: Palette.FadedInk).Object;
        known.Active = KnownRecipes.ShouldDisplayRecipe(recipe);
        if (known.Active)
            return;

        var offer = new CraftingRecipeUnlockPurchase { CraftingRecipeKey = recipe.Key, Cost = recipe.NotesToUnlock, HideWhenUnlocked = true };
        row.PriceButton("Learn", "Crafting/Learn").Sized(240f, 126f).Object.Add(offer).OnPurchaseSuccess.Add(() => known.Active = true);
    }

    [Template(nameof(CraftmanShopView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Crafting/ShopTitle", isFull: true, isBroad: true);
        var head = window.Row("Head");
        head.Text("Crafting/ShopNote").Flexible(width: 1f);
        head.Counter(CurrencyType.CraftingRecipe, 180f);
        window.AsPopup(new CraftmanShopView { Offers = window.Scroll("Offers").Grid("Rows", leastWidth: 850f).Object });
    }
}
