/*
 * Works out what a number of crafts of one recipe takes, then checks it and carries it out. The
 * constructor builds the plan from the materials owned at that moment, and the check, the lines
 * for the popups and the payment all read that same plan. An order is therefore a snapshot: build
 * a new one after anything was spent or gained, and call Validate just before Make, which checks
 * nothing itself.
 */
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Crafting;

/// <summary>So many of a recipe, with what they would take of the player's present materials.</summary>
public sealed class CraftOrder
{
    public const int MaximumCraftQuantity = 99;

    public CraftingData Recipe { get; }
    public int Quantity { get; }
    public List<CraftingIngredientConsumption> Plan { get; }
    public bool HasAllIngredients { get; }

    /// <summary>
    /// Widened to long before the multiplication, so that a high price times the quantity can't
    /// overflow an int. A negative price counts as 0.
    /// </summary>
    public long GoldCost => Math.Max(0, (long)Recipe.GoldNeed * Quantity);
    public int UniversalAmount => CraftingData.GetTotalUniversalAmount(Plan);

    public CraftOrder(CraftingData recipe, int quantity)
    {
        (Recipe, Quantity) = (recipe, quantity);
        Plan = recipe.BuildIngredientConsumptionPlan(RawItemSaveData.GetAmount, RarityOf, quantity, out var hasAll);
        HasAllIngredients = hasAll;
    }

    /// <summary>
    /// Without universal material its stock is reported as 0, so the result is what the recipe's
    /// own materials and the gold allow, up to 99.
    /// </summary>
    public static int GetMaximumCraftableQuantity(CraftingData recipe, bool withUniversal = true) => recipe.GetMaxCraftableQuantity(
        key => withUniversal || !CraftingData.IsUniversalRawItemKey(key) ? RawItemSaveData.GetAmount(key) : 0,
        RarityOf, Wallet.Amount(CurrencyType.Gold), MaximumCraftQuantity);

    public static GetItem ResultOf(CraftingData recipe, int amount = 1) =>
        new() { itemType = recipe.GetResultItemType(), itemKey = recipe.Result_ItemKey, value = amount };

    /// <summary>Whether it can be made; tells the player why not.</summary>
    public bool Validate()
    {
        if (!GetItemHandler.CanGrant(ResultOf(Recipe)))
        {
            Log.Warning($"[CraftingPanel] The result of recipe '{Recipe.Key}' cannot be granted.");
            return false;
        }

        if (!HasAllIngredients)
        {
            HintViewManager.PlayMessage("MissingRecipeItems");
            PopupBundleManager.Instance?.RequestContextualBundle(
                PopupBundleContextualCondition.UniversalCraftingMaterialShortage, CraftingData.UniversalRawItemKey);
            return false;
        }

        return Wallet.CheckPrice(CurrencyType.Gold, GoldCost);
    }

    /// <summary>Each material once, and last the universal one if any of it is taken.</summary>
    public List<CraftRecipeItemViewData> GetRecipeItemViewData()
    {
        var lines = new List<CraftRecipeItemViewData>();
        var replacements = new List<CraftUniversalReplacementViewData>();
        var universal = UniversalAmount;
        // Two slots may name the same material, so they are summed by key, whatever its case:
        // slots taking 2 and 3 become one line of 5.
        foreach (var slots in Plan.GroupBy(static line => line.ItemKey, StringComparer.OrdinalIgnoreCase))
        {
            var direct = slots.Sum(static line => line.DirectAmount);
            // A recipe can ask for the universal material itself. That share joins what stands in
            // for others: 2 asked for and 3 standing in make one line of 5.
            if (CraftingData.IsUniversalRawItemKey(slots.Key))
            {
                universal += direct;
            }
            else if (RawItemData.Find(slots.Key) is { } material)
            {
                lines.Add(new(material, RawItemSaveData.GetAmount(material.Key), direct, []));
                if (slots.Sum(static line => line.UniversalReplacementAmount) is > 0 and var replaced)
                    replacements.Add(new(material, replaced));
            }
        }

        // Added after the loop because CraftingPanel.ConfirmCraft takes the last line to be the
        // universal one.
        if (universal > 0 && RawItemData.Find(CraftingData.UniversalRawItemKey) is { } row)
            lines.Add(new(row, RawItemSaveData.GetAmount(row.Key), universal, replacements));
        return lines;
    }

    /// <summary>Pays and grants in one frame, so that both are stored together or not at all.</summary>
    public void Make()
    {
        Wallet.Take(CurrencyType.Gold, GoldCost);
        var materials = Plan.Select(static line => (line.ItemKey, line.DirectAmount));
        Wallet.TakeMaterials([.. materials, (CraftingData.UniversalRawItemKey, UniversalAmount)]);
        // Raw materials stack, so 3 of them are one reward with a value of 3; anything else
        // becomes 3 rewards of one each.
        GetItem[] results = Recipe.GetResultItemType() == ItemType.RawItem
            ? [ResultOf(Recipe, Quantity)]
            : [.. Enumerable.Repeat(ResultOf(Recipe), Quantity)];
        GetItemHandler.GetItemsFromCode(results, GetItemHandler.QuickView);
    }

    /// <summary>
    /// A key without a row counts as rarity 0.
    /// </summary>
    private static int RarityOf(string key) => RawItemData.Find(key)?.Rarity ?? 0;
}
