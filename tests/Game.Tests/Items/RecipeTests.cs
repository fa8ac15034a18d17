using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Tests.Items;

public class RecipeTests
{
    [Theory]
    [InlineData("Wool:3", "Wool:1 Universal:7", 1, "1 Wool 3: 1 + 2 for 6")]
    [InlineData("Wool:4", "Universal:3", 1, "1 Wool 4: 0 + 1 for 3", false)] // only whole units are replaced
    [InlineData("Wool:2 UniversalRawMaterial:3", "Universal:8", 1, "1 Wool 2: 0 + 2 for 6|2 UniversalRawMaterial 3: 2 + 0 for 0", false)]
    [InlineData("Wool:3 wool:3", "Wool:5", 1, "1 Wool 3: 3 + 0 for 0|2 wool 3: 2 + 0 for 0", false)]
    [InlineData("Wool:2 :5 Clay:0", "Wool:9", 4, "1 Wool 8: 8 + 0 for 0")]
    [InlineData("Wool:2000000000", "", 2, "1 Wool 2147483647: 0 + 0 for 0", false)]
    [InlineData("Wool:2", "Wool:9", 0, "", false)]
    public void Universal_material_fills_the_gaps_of_a_recipe(
        string ingredients, string owned, int quantity, string expected, bool isComplete = true)
    {
        var plan = Recipe(ingredients).BuildIngredientConsumptionPlan(key => Owned(owned, key), _ => 2, quantity, out var hasAll);

        Assert.Equal(expected, string.Join('|', plan.Select(line =>
            $"{line.SlotIndex} {line.ItemKey} {line.AmountNeed}: {line.DirectAmount} + {line.UniversalReplacementAmount} for {line.UniversalAmount}")));
        Assert.Equal(isComplete, hasAll);
    }

    [Theory]
    [InlineData("Wool:2", "Wool:20", 1499, 2)] // gold for two
    [InlineData("Wool:2", "Wool:7 Universal:3", 99999, 4)]
    [InlineData("", "", 99999, 99)]
    [InlineData("Wool:1", "", 99999, 0)]
    public void As_many_are_made_as_materials_and_gold_allow(string ingredients, string owned, long gold, int expected) =>
        Assert.Equal(expected, Recipe(ingredients).GetMaxCraftableQuantity(key => Owned(owned, key), _ => 2, gold, maximumQuantity: 99));

    [Fact]
    public void Universal_material_is_not_made_of_itself()
    {
        var recipe = new CraftingData { Item1Key = "Wool", Item1Need = 4, Result_ItemKey = CraftingData.UniversalRawItemKey };
        Assert.Equal(0, recipe.GetMaxCraftableQuantity(key => Owned("Universal:99", key), _ => 0, availableGold: 0, maximumQuantity: 99));
    }

    private static CraftingData Recipe(string ingredients)
    {
        var slots = ingredients.Split(' ').Concat([":0", ":0", ":0"]).Select(slot => (slot + ":").Split(':')).ToList();
        return new CraftingData
        {
            GoldNeed = 500,
            Item1Key = slots[0][0],
            Item1Need = Amount(slots[0][1]),
            Item2Key = slots[1][0],
            Item2Need = Amount(slots[1][1]),
            Item3Key = slots[2][0],
            Item3Need = Amount(slots[2][1]),
        };
    }

    private static int Owned(string owned, string key) =>
        Amount(owned.Split(' ').FirstOrDefault(entry =>
            key.StartsWith(entry.Split(':')[0], StringComparison.OrdinalIgnoreCase) && entry.Length > 0)?.Split(':')[1]);

    private static int Amount(string? text) => int.TryParse(text, out var amount) ? amount : 0;
}
