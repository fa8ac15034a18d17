namespace Velmoor.Game.Items.Crafting;

/// <summary>What one ingredient of a recipe takes: some of the material itself, and universal material for what is missing.</summary>
/// <param name="SlotIndex">From 1 to 3.</param>
/// <param name="UniversalAmount">Units of the universal material.</param>
/// <param name="UniversalReplacementAmount">Units of the ingredient that they stand in for.</param>
public sealed record CraftingIngredientConsumption(
    int SlotIndex, string ItemKey, int AmountNeed, int DirectAmount, int UniversalAmount, int UniversalReplacementAmount)
{
    public int TotalAmount => DirectAmount + UniversalReplacementAmount;
}
