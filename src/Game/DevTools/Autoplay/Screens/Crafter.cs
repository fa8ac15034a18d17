/*
 * Picks a recipe worth crafting and works the crafting screen until nothing more is wanted.
 * FindRecipe decides from recipes, mission and budget without touching the screen, so a caller can
 * also use it to ask whether a visit is worthwhile. CraftAsync asks it anew before each craft,
 * taps the panel named by the recipe's key, and goes on only while the materials shrink.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>The test player's errand at the forge: what a mission asks for, and weapons to merge.</summary>
internal sealed class Crafter(Hands hands, Budget budget)
{
    public CraftingData? FindRecipe()
    {
        var possible = KnownRecipes.Craftable;
        // A mission for any item takes the recipe with the least universal material, then the
        // least gold. Otherwise false sorts before true, so a recipe for the worn weapon's own key
        // beats a cheaper one for another weapon.
        return Objective == MissionObjective.CraftAnyItem
            ? possible.MinBy(recipe => (new CraftOrder(recipe, 1).UniversalAmount, recipe.GoldNeed))
            : possible.Where(recipe => MakesWeapon(recipe) && budget.WouldPayForPiece(recipe.GoldNeed / 2))
                .Where(recipe => recipe.GoldNeed <= budget.SpareGold)
                .MinBy(recipe => (recipe.Result_ItemKey != GearChoice.Weapon.Row!.Key, recipe.GoldNeed));
    }

    public async Task CraftAsync()
    {
        var isOpen = await hands.OpenAsync("Bar/Crafting");
        while (isOpen && FindRecipe() is { } recipe)
        {
            // A tap that crafts nothing leaves this count as it was, which ends the loop instead
            // of trying the same recipe for ever.
            var materials = CountMaterials(recipe);
            await hands.TapAsync(() => FindPanel(recipe)?.PurchaseButton.Object);
            while (await hands.TapAsync("Confirm")) // the quantity, then the universal material
                await Hands.Pause(0.2f);
            isOpen = CountMaterials(recipe) < materials;
        }
    }

    /// <summary>Each craft takes some of these, even where it makes a Whatsit.</summary>
    private static int CountMaterials(CraftingData recipe) =>
        RawItemSaveData.GetAmount(recipe.Item1Key) + RawItemSaveData.GetAmount(CraftingData.UniversalRawItemKey);

    private static CraftingPanel? FindPanel(CraftingData recipe) =>
        Scene.InPlay<CraftingPanel>().FirstOrDefault(panel => panel.Object.Name == recipe.Key);

    private static bool MakesWeapon(CraftingData recipe) =>
        GameDataManager.Instance.GetGameDataWithKey<EquipmentData>(recipe.Result_ItemKey) is { } row
        && row.GetEquipmentGroup() == EquipmentGroup.Weapon && GearChoice.Suits(row);
}
