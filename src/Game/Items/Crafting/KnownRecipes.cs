using Velmoor.Engine.Storage;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Crafting;

/// <summary>Which recipes the player has come across. This is remembered on the device, and what was bought or found in the account, too.</summary>
public static class KnownRecipes
{
    private const string Seen = "CraftingRecipeSeen_";
    private const string Unlocked = "CraftingRecipeUnlocked_";
    private const string HintShown = "CraftingRecipeHintShown_";
    private const string HandedOver = "CraftingRecipesHandedOver";

    [field: ThreadStatic]
    public static event Action<string>? OnRecipeUnlocked;

    public static IEnumerable<CraftingData> Available =>
        (GameDataManager.Instance.GetAllGameData<CraftingData>() ?? []).Where(static recipe => recipe.Available);

    /// <summary>What the player knows, and can make now.</summary>
    public static IEnumerable<CraftingData> Craftable =>
        Available.Where(static recipe => ShouldDisplayRecipe(recipe) && CraftOrder.GetMaximumCraftableQuantity(recipe) > 0);

    public static bool IsRecipeUnlocked(string recipeKey) =>
        IsSet(Unlocked, recipeKey) || PartySaveData.GetPartySaveData().RecipeKeys.Contains(recipeKey);

    public static bool HasSeenRecipeBefore(string recipeKey) => IsSet(Seen, recipeKey);

    public static void MarkRecipeSeen(string recipeKey) => TrySet(Seen, recipeKey);

    public static bool TryMarkRecipeUnlocked(string recipeKey)
    {
        if (IsRecipeUnlocked(recipeKey) || !TrySet(Unlocked, recipeKey))
            return false;

        OnRecipeUnlocked?.Invoke(recipeKey);
        return true;
    }

    /// <summary>For what was bought when only the device remembered it. Nobody knows by whom: the account that starts first gets it.</summary>
    internal static void KeepBought()
    {
        if (Preferences.GetInt(HandedOver) == 1)
            return;

        Preferences.SetInt(HandedOver, 1);
        PartySaveData.GetPartySaveData().KeepRecipes(
            Available.Where(static recipe => recipe.NotesToUnlock > 0 && IsSet(Unlocked, recipe.Key)).Select(static recipe => recipe.Key));
    }

    public static bool ShouldDisplayRecipe(CraftingData recipe)
    {
        string[] revealing = recipe.HasExplicitUnlockItem() ? [recipe.UnlockItemKey] : [recipe.Item1Key, recipe.Item2Key, recipe.Item3Key];
        return recipe.Available
            && (recipe.ID == 0 || HasSeenRecipeBefore(recipe.Key) || IsRecipeUnlocked(recipe.Key)
                || revealing.Any(static key => RawItemSaveData.GetAmount(key) > 0));
    }

    /// <summary>Unlocks all that a found material reveals, and says so once.</summary>
    internal static void TryShowUnlockedCraftingRecipeHint(string rawItemKey)
    {
        string[] found =
            [.. Available.Where(recipe => recipe.ID != 0 && recipe.IsUnlockedByRawItemKey(rawItemKey)).Select(static recipe => recipe.Key)];
        var hasNews = found.Count(TryMarkRecipeUnlocked) > 0;
        PartySaveData.GetPartySaveData().KeepRecipes(found); // also what the device knows already, maybe from somebody else
        if (hasNews && TrySet(HintShown, rawItemKey))
            HintViewManager.PlayMessage("UnlockedNewCraftingRecipe");
    }

    private static bool IsSet(string flag, string key) => Preferences.GetInt(flag + key) == 1;

    private static bool TrySet(string flag, string key)
    {
        if (string.IsNullOrWhiteSpace(key) || IsSet(flag, key))
            return false;

        Preferences.SetInt(flag + key, 1);
        Preferences.Save(); // before the notes that were paid for it are gone from the account
        return true;
    }
}
