/*
 * Writes the state of the extractor view and the clicks on its cards to the log, one line for each
 * call. The lines about the view carry its object name and id, so that two instances can be told
 * apart. Values are read at the moment of the call, so the place of a call in the view's flow
 * decides what its line shows.
 */
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Save;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>The lines by which a developer follows the extractor and its cards in the log.</summary>
internal static class CoreRuneUITrace
{
    private const string Prefix = "[CoreRuneUI]";

    public static void CardClicked(CoreRuneHandmadeCardView card, bool isSelectable) => Log.Info(
        $"{Prefix} Card click received. card='{card.Object.Name}' id={card.Id} selectable={isSelectable} callbackAssigned={isSelectable} "
        + $"sprite='{SpriteOf(card)}' label='{card.Face.Foot.Text}'.");

    public static void Starting(CoreRuneExtractorView view) => Log.Info($"{Prefix} View starting. instance='{view.Object.Name}' id={view.Id}.");

    public static void RefreshBegin(CoreRuneExtractorView view) => Log.Info(
        $"{Prefix} Refresh begin. instance='{view.Object.Name}' id={view.Id} "
        + $"family={view.Recipe.Family} saveInitialized={SaveHandler.IsInitialized}.");

    public static void RefreshComplete(CoreRuneExtractorView view) => Log.Info(
        $"{Prefix} Refresh complete. instance='{view.Object.Name}' id={view.Id} "
        + $"family={view.Recipe.Family} costText='{view.CostText.Text}'.");

    /// <summary>
    /// Call it before the recipe takes the new family: stagedFamily is read from the recipe and
    /// next from the argument, and afterwards both would show the same.
    /// </summary>
    public static void MaterialSelected(CoreRuneExtractorView view, CoreRuneFamily next) => Log.Info(
        $"{Prefix} Material selected. instance='{view.Object.Name}' id={view.Id} stagedFamily={view.Recipe.Family} next={next} "
        + $"coreQuantity={view.Recipe.Embryos} familyQuantity={view.Recipe.FamilyEmbryos}.");

    /// <summary>
    /// The material is read from the recipe here, so the call has to come before the reset for the
    /// line to show the previous one.
    /// </summary>
    public static void RecipeReset(CoreRuneExtractorView view) => Log.Info(
        $"{Prefix} Recipe reset. instance='{view.Object.Name}' id={view.Id} previousMaterial='{view.Recipe.MaterialKey ?? "<none>"}'.");

    public static void RecipeCleared(CoreRuneExtractorView view) =>
        Log.Info($"{Prefix} Recipe cleared. instance='{view.Object.Name}' id={view.Id}.");

    public static void MemoryRecipeRefreshed(CoreRuneExtractorView view, int ownedMemory) => Log.Info(
        $"[CoreRuneUI] Core Memory recipe refreshed. instance='{view.Object.Name}' id={view.Id} "
        + $"quantity={view.Recipe.Exchanges} memory={ownedMemory}/{view.Recipe.Memory}.");

    /// <summary>
    /// Pairs read owned/needed: coreEmbryo=3/2 means that three are there and two are asked for.
    /// The caller passes the owned embryos, while the gold is read here.
    /// </summary>
    public static void RecipeRefreshed(CoreRuneExtractorView view, int ownedEmbryos, int ownedFamilyEmbryos)
    {
        var recipe = view.Recipe;
        var familySprite = recipe.FamilyEmbryos > 0 ? SpriteOf(view.FamilyCard) : "<none>";
        Log.Info(
            $"{Prefix} Recipe refreshed. instance='{view.Object.Name}' id={view.Id} "
            + $"family={recipe.Family} coreQuantity={recipe.Embryos} familyQuantity={recipe.FamilyEmbryos} "
            + $"familyEmbryo={ownedFamilyEmbryos}/{recipe.FamilyEmbryos} coreEmbryo={ownedEmbryos}/{recipe.Embryos} "
            + $"gold={CoreRuneTransactionService.Default.GetGold()}/{recipe.Embryos * CoreRuneTransactionService.CraftGoldCost} "
            + $"baseSprite='{SpriteOf(view.MaterialCard)}' familySprite='{familySprite}' resultSprite='{SpriteOf(view.ResultCard)}' "
            + $"costText='{view.CostText.Text}'.");
    }

    /// <summary>
    /// A missing sprite and one that is not an IconSprite both read "&lt;null&gt;".
    /// </summary>
    private static string SpriteOf(CoreRuneHandmadeCardView card) => (card.Face.Icon.Sprite as Engine.Sprites.IconSprite)?.Name ?? "<null>";
}
